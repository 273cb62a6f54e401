/*
 * Answers which features are open, how many matches are played, whether all is claimed and which
 * reward to tell next. Progress lives in the user object and the steps in the game data; school()
 * and track() look both up on each call, and the other answers build on them. Three hub events
 * feed the service, and changes go out through updated. Since track() is empty whenever school()
 * is null, code that has a step in hand can use school() without a check.
 */
#include "account/UserServiceApi.h"
#include "core/events/EventHub.h"
#include "engine/files/Preferences.h"
#include "engine/text/PlainText.h"
#include "features/leaderboards/QSchoolServiceApi.h"
#include "features/leaderboards/leaderboards/LeaderboardCommands.h"
#include "features/leaderboards/qschool/QSchoolTexts.h"
#include "features/store/RewardServiceApi.h"
#include "models/GameDataServiceApi.h"
#include "net/services/ConnectionServiceApi.h"

namespace Game {

namespace {

class QSchoolService final : public Object, public QSchoolServiceApi {
public:
    QSchoolService() : users(getService<UserServiceApi>()), connection(getService<ConnectionServiceApi>()) {
        EventHub::instance()->subscribe<SidebandDataUpdatedEvent>(this, [this](const SidebandDataUpdatedEvent& event) {
            const auto user = users.getUser();
            if (!user || !event.sidebandData || !event.sidebandData->qSchool) return;
            // Replaced before publishing, because isQSchoolCompleteAndClaimed() reads the new
            // progress through school().
            user->qSchool = event.sidebandData->qSchool;
            updated.publish({.completeAndClaimed = isQSchoolCompleteAndClaimed(), .updatedData = user->qSchool});
        });
        // Until the steps are known every feature is open. Some may be locked from now on.
        EventHub::instance()->subscribe<GlobalGameDataEvent>(this, [this](const GlobalGameDataEvent& event) {
            gameData = event.globalGameData;
            updated.publishState();
        });
        EventHub::instance()->subscribe<GlobalRewardsToClaimUpdatedEvent>(
            this, [this](const GlobalRewardsToClaimUpdatedEvent&) {
                if (gameData && isQSchoolCompleteAndClaimed()) updated.publishState();
            });
    }

    // When several steps open a feature, the first one counts.
    bool isUnlocked(QSchoolUnlock checkingFeature, const Hook& lockedEvent, const Hook& unlockedEvent) override {
        const auto& steps = track();
        const auto step = std::ranges::find_if(
            steps, [&](const QSchoolItem& each) { return std::ranges::count(each.unlocks, checkingFeature) > 0; });
        // A feature that no step opens counts as open. The end check also comes first because
        // school() can be null when there are no steps.
        const bool isOpen = step == steps.end() || school()->isDone(step->id);
        if (const Hook& event = isOpen ? unlockedEvent : lockedEvent) event();
        return isOpen;
    }

    bool isQSchoolCompleteAndClaimed() override {
        // Without steps the answer is true but isOver stays false, so the question is worked out
        // again once steps arrive. Only the last return sets isOver, when every step is done and
        // no grant waits.
        if (isOver || !isAvailable()) return true;
        const auto& progress = *school();
        if (!std::ranges::all_of(track(), [&](const QSchoolItem& step) { return progress.isDone(step.id); }))
            return false;
        return isOver = schoolGrantsOf(*users.getUser()).empty();
    }

    bool isAvailable() const override { return !track().empty(); }

    Promise<> skipQSchoolItem(const std::optional<std::string>& itemToSkip) override {
        // The answer holds nothing to apply. This class takes in new progress in its sideband
        // handler.
        return connection.runCommand<SkipQSchoolItemCommand>({itemToSkip}).then(this, [](const Empty&) {});
    }

    Pair<int, int> getProgress(std::optional<QSchoolUnlock> feature) const override {
        Pair<int, int> games;
        // With steps of 3, 5 and 4 matches, the first done and the second active at 2, the result
        // is 5 of 12. If the feature opens at the second step, the break comes after that step is
        // added and gives 5 of 8.
        for (const QSchoolItem& step : track()) {
            games.second += step.h2hRequired;
            if (step.id == school()->activeItemId)
                games.first += school()->itemProgress;
            else if (school()->isDone(step.id))
                games.first += step.h2hRequired;
            if (feature && std::ranges::count(step.unlocks, *feature)) break;
        }
        return games;
    }

    std::shared_ptr<QSchoolRewardGrant> getLatestNotShownQSchoolRewardGrant() const override {
        if (!isAvailable()) return nullptr;
        const auto waiting = schoolGrantsOf(*users.getUser());
        std::shared_ptr<QSchoolRewardGrant> latest;
        // The last completed step in track order wins, whatever its grant id; a step that was only
        // skipped does not count. If its grant is 44 and 41 is stored, it is returned; once 44 is
        // stored, the answer is null.
        for (const QSchoolItem& step : track()) {
            if (!std::ranges::count(school()->completedItemIds, step.id)) continue;
            const auto grant =
                std::ranges::find_if(waiting, [&](auto& each) { return each->qSchoolRewardDefn.itemId == step.id; });
            if (grant != waiting.end()) latest = *grant;
        }
        const auto shown = readNumber<std::int64_t>(World::current().part<Preferences>().text(shownKey(), "0"));
        return latest && latest->grantId > shown.value_or(0) ? latest : nullptr;
    }

    void setQSchoolRewardGrantShown(const std::shared_ptr<QSchoolRewardGrant>& grant) override {
        if (!grant) return;
        auto& preferences = World::current().part<Preferences>();
        preferences.set(shownKey(), std::to_string(grant->grantId));
        preferences.save();
    }

    void onQSchoolRewardGrantClaimed() override { updated.publishState(); }
    std::vector<QSchoolItem> getUserQSchoolItems() const override { return track(); }

private:
    // The player's state in the school, and its steps. Without a school both are empty.
    const QSchoolUserData* school() const {
        // The pointer leads into state that the user owns and the next sideband update replaces,
        // so it must not be kept.
        const auto user = users.getUser();
        return user && user->qSchool->enabled ? user->qSchool.get() : nullptr;
    }

    const std::vector<QSchoolItem>& track() const {
        // Static, so that a reference can be returned when there is no school, no game data or no
        // such group.
        static const std::vector<QSchoolItem> none;
        const auto* progress = school();
        const auto* steps = progress && gameData ? gameData->qSchoolGroups.get(progress->group) : nullptr;
        return steps ? *steps : none;
    }

    // The newest reward that was told: it and those before it are not told again, also after another start.
    std::string shownKey() const { return "qSchool.shownGrant." + users.getUserId().value_or(""); }

    UserServiceApi& users;
    ConnectionServiceApi& connection;
    GameData gameData;
    bool isOver = false;  // and stays so, whatever comes
    // Works out completion at the moment of telling and leaves updatedData unset; the sideband
    // handler is the one that fills it in.
    Published<QSchoolUpdatedEvent> updated{
        [this](auto& tell) { tell({.completeAndClaimed = isQSchoolCompleteAndClaimed()}); }};
};

}

std::shared_ptr<QSchoolServiceApi> makeQSchoolService() { return std::make_shared<QSchoolService>(); }

std::vector<std::shared_ptr<QSchoolRewardGrant>> schoolGrantsOf(const User& user) {
    std::vector<std::shared_ptr<QSchoolRewardGrant>> found;
    // The cast makes a shared_ptr of its own, so moving it into found leaves the user's list as it
    // was.
    for (auto& grant : user.rewards->rewardsToClaim)
        if (auto ofSchool = std::dynamic_pointer_cast<QSchoolRewardGrant>(grant);
            ofSchool && ofSchool->reason == GrantReason::qSchoolTierComplete)
            found.push_back(std::move(ofSchool));
    return found;
}

}
