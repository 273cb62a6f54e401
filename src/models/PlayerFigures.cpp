#include "models/PlayerFigures.h"

#include "models/FeatureRecords.h"
#include "models/User.h"

namespace Game {

// Reads the figures from the written form of the records, which stays the same even if a feature changes its class.
PlayerFigures figuresOf(const User& user) {
    PlayerFigures figures;
    const Json battles = toJson(*user.battleUserData), challenges = toJson(*user.friendChallenge);
    const int complete = int(battles["completedEntries"].size());
    const int entered = int(battles["activeEntries"].size()) + complete;
    if (entered > 0) figures.battles = {entered, complete};
    if (const auto* friends = challenges["stats"].as<Json::Object>(); friends && friends->size() > 0) {
        auto& sum = figures.challenges.emplace();
        for (auto& [id, stats] : *friends)
            sum.wins += int(stats["wins"].asInt()), sum.losses += int(stats["losses"].asInt());
    }
    const std::string code = toJson(*user.referralUserData)["code"].asText();
    if (!code.empty()) figures.friendCode = code;
    return figures;
}

}
