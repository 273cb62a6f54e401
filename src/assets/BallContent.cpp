/*
 * Picks the balls from the configuration, sorts them by `orderId` and turns each `ballId` into the
 * path of its blueprint.
 */
#include "assets/BallContent.h"

#include "assets/AssetSettings.h"
#include "models/GlobalGameData.h"

namespace Game {

static constexpr std::string_view firstBall = "basic";  // every player has it
static constexpr std::string_view unpacked = "ball_7";  // in the list, but in no bundle

std::vector<std::string> ballAssets(const GlobalGameData& gameData) {
    std::vector<const BallProgressionItem*> balls;
    // Entries without a ball are skipped, and `basic` gets in even if no bundle has it.
    for (auto& [key, ball] : gameData.ballProgressionConfig)
        if (ball && key != unpacked && (ball->foundInBundles() || key == firstBall)) balls.push_back(ball.get());
    // Stable, so balls with an equal `orderId` keep the order of the configuration.
    std::ranges::stable_sort(balls, {}, [](auto* ball) { return ball->metadata.orderId; });
    const std::string folder = std::string(AssetSettings::rootSrcDlcAssetPath) + "blueprints/GolfBalls/";
    std::vector<std::string> assets;
    for (auto* ball : balls) assets.push_back(folder + ball->ballId + "/ball.blueprint");
    return assets;
}

}
