/*
 * Gives the client its view of course mastery and mastery pins. Information on the courses comes
 * from the server once and is kept as a promise, while the player's progress is read afresh from
 * the user's data, which sideband messages replace. Tiers, boosts and costs are worked out from
 * the cached game data and fall back to a default until that is there. Changes reach the listeners
 * through the three published events. The last functions belong to the interface itself and need
 * no state of the service.
 */
#include "account/UserServiceApi.h"
#include "core/events/EventHub.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "engine/text/PlainText.h"
#include "features/equipment/CourseMasteryServiceApi.h"
#include "features/equipment/MasteryPinRules.h"
#include "features/equipment/service/CourseMasteryCommands.h"
#include "models/GameDataServiceApi.h"
#include "models/SidebandData.h"
#include "net/services/ConnectionServiceApi.h"

namespace Game {

namespace {

// Looks up progress in the player's data instead of the course information, since the latter is
// cached and doesn't change after a claim. A player with mastery data must be there.
const CourseMasteryProgress& playersProgress(const CourseMasteryInfo& course) {
    return player().courseMastery->progressOn(course.course);
}

class CourseMasteryService final : public Object, public CourseMasteryServiceApi {
public:
    // The services are fetched once, here, so they must be available before this one is made.
    CourseMasteryService()
        : connection(getService<ConnectionServiceApi>()),
          users(getService<UserServiceApi>()),
          gameData(getService<GameDataServiceApi>()),
          userDataUpdated([this](auto& tell) {
              // Tells the state as it is at that moment, and nothing while no user is there.
              if (const auto user = users.getUser()) tell({.courseMasteryUserData = user->courseMastery});
          }) {
        EventHub::instance()->subscribe<SidebandDataUpdatedEvent>(this, [this](const SidebandDataUpdatedEvent& event) {
            const auto user = users.getUser();
            // Most of these checks are for messages about something else: without mastery data in
            // the sideband the user's present data stays.
            if (!user || !event.sidebandData || !event.sidebandData->courseMastery) return;
            // Must come before publishState, which takes its content from the user's data and
            // would otherwise tell the old progress.
            user->courseMastery = event.sidebandData->courseMastery;
            userDataUpdated.publishState();
        });
    }

    Promise<Map<std::string, CourseMasteryInfo>> getCourseMasteryInfo() override {
        // The promise is kept, not its result, so callers that come before the answer share one
        // request. After success the same answer serves every later call. After a failure the next
        // call asks again.
        if (!courseMasteryInfoCache || courseMasteryInfoCache->isRejected())
            courseMasteryInfoCache = connection.runCommand<GetCourseMasteryInfoCommand>().then(
                this, [](const GetCourseMasteryInfoCommand::Result& result) {
                    // Throwing here rejects the promise, so a failure that the server reports in
                    // its answer is also asked anew next time, instead of being cached as an empty
                    // map.
                    if (result.exception) throw ServiceApiException(*result.exception);
                    return result.courseInfo;
                });
        return *courseMasteryInfoCache;
    }

    Promise<int> claimCourseMasteryChallengePoints(const std::string& course, const std::string& challengeId,
                                                   CourseMasteryTier tierCompleted) override {
        using Command = ClaimCourseMasteryChallengePointsCommand;
        // Nothing is stored here. The new progress arrives as sideband data and is taken over by
        // the subscription in the constructor. A result of 0 is a normal answer, not an error.
        return connection.runCommand<Command>({course, challengeId, tierCompleted})
            .then(this, [](const Command::Result& result) { return result.pointsEarned; });
    }
    Promise<RewardedItem> claimCourseMasteryTierCompletionReward(const std::string& course,
                                                                 CourseMasteryTier tier) override {
        using Command = ClaimCourseMasteryTierCompletionRewardCommand;
        // An empty reward is passed on as it is, so the caller has to look whether there is
        // something to show.
        return connection.runCommand<Command>({course, tier}).then(this, [](const Command::Result& result) {
            return result.reward;
        });
    }

    // Without game data the answer is BRONZE whatever the percentage, so a caller can't tell that
    // case from a real BRONZE.
    CourseMasteryTier getMasteryTierByPercentComplete(float percentageCompleted) const override {
        const GameData data = gameData.getCachedGlobalGameData();
        return data ? masteryTierOf(data->courseMasteryPins, percentageCompleted) : CourseMasteryTier::BRONZE;
    }

    // The pair is the player's part first and the total second, so 2 of 5 tiers comes back as {2,
    // 5}. The points below keep the same order.
    Pair<int, int> getCourseMissionCompletion(const CourseMasteryInfo& course) const override {
        const auto claims = course.claimsOf(playersProgress(course));
        return {claims.tiers, claims.allTiers};
    }
    Pair<int, int> getCoursePointsCompletion(const CourseMasteryInfo& course) const override {
        const auto claims = course.claimsOf(playersProgress(course));
        return {claims.points, claims.allPoints};
    }
    // Goes by what has been claimed. A tier whose challenges are done but whose reward is still
    // waiting is not complete here.
    bool getTierCompleteForCourse(const CourseMasteryInfo& course, CourseMasteryTier tier) const override {
        return course.isClaimed(tier, playersProgress(course));
    }

    // The order is fixed: "all" at index 0, the five stats at 1 to 5, and the club types from 6
    // on. Whoever turns a chosen index back into a filter depends on it.
    std::vector<std::string> getLocalizedPinStatFilterOptions() const override {
        std::vector<std::string> options{translate("common", "all")};
        for (const char* stat : {"power", "accuracy", "top-spin", "back-spin", "draw"})
            options.push_back(translate("inventory", std::string("stat.") + stat));
        // Steps through the enum by number, so the values from Driver to SandWedge must follow one
        // another without gaps. A value added between them joins the list and needs a text of its
        // own.
        for (int option = int(StatFilterOption::Driver); option <= int(StatFilterOption::SandWedge); ++option)
            options.push_back(translate("inventory", "clubtype-" + std::string(enumText(StatFilterOption(option)))));
        return options;
    }
    std::vector<std::string> getLocalizedPinPropFilterOptions() const override {
        std::vector<std::string> options{translate("common", "all")};
        // Works like the club types above, but the translation keys are in lower case here.
        for (int option = int(PropFilterOption::ClubPoints); option <= int(PropFilterOption::PuttLength); ++option)
            options.push_back(translate("pins", "sort." + inLowerCase(enumText(PropFilterOption(option)))));
        return options;
    }
    int getMasteryPinGuildPointsBoost(std::optional<CourseMasteryTier> userTier) const override {
        return pinOf(userTier).guildPointsBoostPercent;
    }
    int getMasteryPinVCBoost(std::optional<CourseMasteryTier> userTier) const override {
        return pinOf(userTier).virtualBoostPercent;
    }

    // A cost of 0 can also mean that the game data isn't loaded yet. The same holds for the two
    // costs below.
    int getTournamentPinCost(const TournamentConfigItem::DivisionConfig& division) const override {
        const GameData data = gameData.getCachedGlobalGameData();
        return data ? MasteryPinCost::ofTournament(*data, division) : 0;
    }
    int getBattlePinCost(int stageCount) const override {
        const GameData data = gameData.getCachedGlobalGameData();
        return data ? MasteryPinCost::ofBattle(*data, stageCount) : 0;
    }
    int getH2HPinCost() const override {
        const GameData data = gameData.getCachedGlobalGameData();
        return data ? MasteryPinCost::ofMatch(*data) : 0;
    }

    void displayMasteryPinConsumed(const MasteryPinConsumeNotificationEntry& entry) override {
        pinConsumed.publish({.notificationEntry = entry});
    }

    // The new setting counts at once and is told without waiting for the save.
    void setUseMasteryPinPreference(bool usingMasteryPin) override {
        const auto& settings = player().clientSettings;
        // exchange stores the new value and returns the old one. With false stored, a call with
        // true goes on to save and tell, and a second call with true ends here.
        if (std::exchange(settings->useMasteryPinsPreference, usingMasteryPin) == usingMasteryPin) return;
        // If this cannot be saved now, it is saved with the next change.
        users.updateClientSettings(settings).ifPossible();
        preferenceUpdated.publish({.useByDefault = usingMasteryPin});
    }

private:
    // A tier that is passed in wins over the player's own. If neither is known, the tables are
    // missing or they have no such tier, the result is a default pin, so the boosts above need no
    // checks.
    CourseMasteryPin pinOf(std::optional<CourseMasteryTier> userTier) const {
        const auto user = users.getUser();
        if (!userTier && user) userTier = user->courseMastery->masteryPinTier;
        const GameData data = gameData.getCachedGlobalGameData();
        return data && userTier ? data->courseMasteryPins.valueOr(*userTier) : CourseMasteryPin();
    }

    ConnectionServiceApi& connection;
    UserServiceApi& users;
    GameDataServiceApi& gameData;
    // Empty until the first question. It lives as long as the service and isn't cleared by a
    // claim.
    std::optional<Promise<Map<std::string, CourseMasteryInfo>>> courseMasteryInfoCache;
    Published<CourseMasteryUserDataUpdatedEvent> userDataUpdated;
    Published<MasteryPinConsumedDisplayEvent> pinConsumed;
    Published<UseMasteryPinPreferenceUpdatedEvent> preferenceUpdated;
};

}

// The class is local to this source, so others can reach it only through the interface.
std::shared_ptr<CourseMasteryServiceApi> makeCourseMasteryService() { return std::make_shared<CourseMasteryService>(); }

// Gathers the rewards into two flags: one with 50 coins and another with 10 club points set both.
// If no reward has either, nothing is shown, so a pin that brought no boost stays unmentioned.
void CourseMasteryServiceApi::displayMasteryPinPaid(CourseMasteryTier tier, const std::vector<RewardedItem>& paid) {
    MasteryPinConsumeNotificationEntry entry{.tier = tier};
    for (const RewardedItem& item : paid)
        entry.boostedClubPoints |= item.clubSeasonPoints > 0, entry.boostedVC |= item.virtualCoins > 0;
    if (entry.boostedClubPoints || entry.boostedVC) displayMasteryPinConsumed(entry);
}

// --- pictures and names

std::string CourseMasteryServiceApi::getMasteryPinPath(CourseMasteryTier division) {
    // Uses the tier's text unchanged, whereas the background below needs it in lower case. The
    // names must match the picture files exactly.
    return "Images/pins/Mastery/MASTERY_PIN_" + std::string(enumText(division));
}
std::string CourseMasteryServiceApi::getMasteryPinBackgroundPath(CourseMasteryTier division) {
    return "Images/pins/Mastery/mastery_bkd_" + inLowerCase(enumText(division));
}
std::string CourseMasteryServiceApi::getLocalizedMasteryPinLevel(CourseMasteryTier pinLevel) {
    // The key is in lower case too, such as mastery.tier.bronze for BRONZE.
    const std::string key = "mastery.tier." + inLowerCase(enumText(pinLevel));
    return translate("pins", key);
}

}
