#include "features/minigames/screens/MiniGameNow.h"

#include "account/UserServiceApi.h"
#include "assets/WebImage.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "features/minigames/LuckyShotServiceApi.h"
#include "features/minigames/LuckyShotUserData.h"

namespace Game {

namespace {

struct LogoPaths {
    const char *free, *paid;
};
constexpr LogoPaths luckyShotLogos{"Images/lucky-shot/Lucky_Shot_BigShot", "Images/lucky-shot/Lucky_Shot_CrestalShot"};
constexpr LogoPaths miniGolfLogos{"Images/MiniPutt/ui_global_miniPutt_logo_free",
                                  "Images/MiniPutt/ui_global_miniPutt_logo_premium"};

template <class Config>
MiniGameNow eventNow(MiniGames game, const char* texts, const MiniGameEvent<Config>& event) {
    MiniGameNow now;
    now.game = game, now.texts = texts;
    now.config = event.config;
    now.rings = event.maxTargetRings, now.shotsWithPurchase = event.numPaidShotsWithPurchase;
    return now;
}

}

std::optional<MiniGameNow> MiniGameNow::of(MiniGames game) {
    const User& user = player();
    std::optional<MiniGameNow> now;
    if (game == MiniGames::LUCKY_SHOT) {
        const auto event = getService<LuckyShotServiceApi>().getCurrentLuckyShotEventData();
        if (!event || !event->config.courseDefn.configItem) return std::nullopt;
        now = eventNow(game, "luckyShot", *event);
        now->shots = *user.luckyShotUserData, now->isRestricted = user.luckyShotUserData->luckyShotRestriction;
    } else {
        const auto event = getService<MiniGamesServiceApi>().getCurrentMiniGamesEventData();
        if (!event || !event->config.courseDefn.configItem) return std::nullopt;
        now = eventNow(game, "miniGolf", *event);
        now->miniGameHole = event->config.miniGameHole;
        now->difficulty = event->config.difficulty;
        if (const auto& golf = user.miniGamesUserData->miniGolf)
            now->shots = *golf, now->isRestricted = golf->miniGolfRestriction;
    }
    return now;
}

std::string MiniGameNow::pause() const {
    const Duration left = shots.cooldownEndTime.value_or(Instant()) - TimeUtil::gameTimeNow();
    if (left < Duration()) return "";
    return translate("miniGameSelect", isRestricted ? "closed-to-you" : "pause",
                     {{"time", TimeUtilFormatter::timeRemainingFormat(left)}});
}

std::vector<std::optional<BagRewardPreview::RewardDefn>> MiniGameNow::rewards(MiniGameShotType type) const {
    std::vector<std::optional<BagRewardPreview::RewardDefn>> byRing(std::size_t(std::max(rings, 0)));
    auto take = [&](const MiniGameReward& row) {
        if (row.difficultyLevel != config.difficultyLevel || row.shotType != type || row.ringIndex < 0 ||
            row.ringIndex >= rings)
            return;
        auto& reward = byRing[std::size_t(row.ringIndex)];
        if (!reward) reward = row.rewardDefn;  // the first row counts
    };
    if (game == MiniGames::LUCKY_SHOT) {
        for (auto& row : getService<LuckyShotServiceApi>().getRewards()) take(row);
    } else {
        for (auto& row : getService<MiniGamesServiceApi>().getRewards())
            if (row.holeIndex + 1 == miniGameHole) take(row);
    }
    return byRing;
}

void MiniGameNow::showLogo(WebImage& image, MiniGameShotType type) const {
    const bool isFree = type == MiniGameShotType::free;
    const LogoPaths& paths = game == MiniGames::LUCKY_SHOT ? luckyShotLogos : miniGolfLogos;
    (void)image.setResourceImageDefaultOnFail(isFree ? paths.free : paths.paid);
    const std::string& address = isFree ? config.metadata.overrideLogoFree : config.metadata.overrideLogoPremium;
    if (!address.empty()) image.setImageUrl(address).ifPossible();  // if that fails, the built-in one stays
}

}
