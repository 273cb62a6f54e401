#include "models/PlayerFigures.h"

#include "models/FeatureRecords.h"
#include "models/User.h"

namespace Game {

// Reads the figures from the written form of the records, which stays the same even if a feature changes its class.
template <class Record>
static Json written(const std::shared_ptr<Record>& record) {
    return record ? toJson(*record) : Json();
}

PlayerFigures figuresOf(const User& user) {
    PlayerFigures figures;
    if (const Json battles = written(user.battleUserData); !battles.isNull()) {
        const int complete = int(battles["completedEntries"].size());
        figures.battles = {int(battles["activeEntries"].size()) + complete, complete};
    }
    const Json challenges = written(user.friendChallenge);
    if (const auto* friends = challenges["stats"].as<Json::Object>()) {
        auto& sum = figures.challenges.emplace();
        for (auto& [id, stats] : *friends)
            sum.wins += int(stats["wins"].asInt()), sum.losses += int(stats["losses"].asInt());
    }
    const Json referrals = written(user.referralUserData);
    if (const auto* code = referrals["code"].as<std::string>()) figures.friendCode = *code;
    return figures;
}

}
