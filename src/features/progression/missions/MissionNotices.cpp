/*
 * Turns progress of missions into notices that are shown one at a time. `take` compares each new
 * state of the tasks with the amounts in `lastProgress` and puts those that advanced into
 * `waiting`. `next` picks the first entry that fits where the player is now, and both the question
 * whether something is waiting and `showNext` rely on it. `showNext` takes the entry out of the
 * queue and gives a copy to the notification window, which closes itself and settles its
 * `hidePromise` when it is destroyed.
 */
#include "features/progression/missions/MissionNotices.h"

#include "account/UserServiceApi.h"
#include "core/events/Hear.h"
#include "core/text/Translation.h"
#include "features/progression/missions/MissionTexts.h"
#include "play/modes/GameModeManager.h"
#include "play/states/GameState.h"
#include "presentation/PlayParts.h"
#include "ui/views/UIManager.h"
#include "ui/views/ViewExample.h"
#include "ui/widgets/ProgressBars.h"

namespace Game {

namespace {

const ComponentClass<MissionNotices> missionNoticesClass("Game.MissionNotices");

// Compared with the action in a task's configuration. While a game mode is running, `next` passes
// over these entries; they keep their place in the queue, and later entries may be told before
// them.
const std::set<std::string> ofMatches{"Birdies",
                                      "Eagles",
                                      "DriveDistanceBall",
                                      "H2HMatchesPlayed",
                                      "H2HTourWins",
                                      "H2HTourMatchesPlayed",
                                      "H2HWins",
                                      "H2HConsecutiveWins",
                                      "H2HTourConsecutiveWins",
                                      "H2HTiebreakerDistance"};

// Counted from `didShow`: the bar starts to move after 0.5 s, and the notice closes after 0.5 +
// 2.5 = 3 s.
constexpr Seconds untilTheBarMoves = 0.5s, shownAfterwards = 2.5s;

// Shows the task, and its bar as it moves on from the old value.
class MissionsNotificationController final : public UIScreen {
public:
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override {
        UIScreen::beginLoad(loadPromise, data, restoreState);
        // The cast gives null if the window was opened with another kind of data. The widgets then
        // stay as they are, and `didShow` still closes the notice.
        loadData = std::dynamic_pointer_cast<MissionNoticeLoadData>(data.shared<NotificationLoadData>());
        if (!loadData || !loadData->entry.item.config) return;
        const auto& task = *loadData->entry.item.config;
        description->setText(getLocalizedDescription(task));
        done->setActive(loadData->entry.item.hasRewardsToClaim());
        // The bar starts at the old amount without an animation, so that `didShow` can let it run
        // from there to the new one.
        progressBar->setFillAmountInstant(loadData->entry.previousProgress, float(task.maxProgress()));
    }
    void didShow() override {
        UIScreen::didShow();
        callLater(this, untilTheBarMoves, [this] {
            // `beginLoad` may have returned early for the same reasons, so this has to be checked
            // again before the entry is read.
            if (!loadData || !loadData->entry.item.config) return;
            const auto& [id, item, previous, now] = loadData->entry;
            (void)progressBar->setFillAmount(now, float(item.config->maxProgress()), previous, false);
        }).onRealTime();
        // Set up whether or not there is a task to show, so that an empty notice cannot stay open
        // and hold up the ones behind it.
        callLater(this, untilTheBarMoves + shownAfterwards, [this] { dismiss(); }).onRealTime();
    }
    void destroyed() override {  // also if something else has closed it: the next notice waits for this
        if (loadData && loadData->hidePromise) loadData->hidePromise->resolveIfPending();
        UIScreen::destroyed();
    }
    static void describe(Fields<MissionsNotificationController>& f) {
        using C = MissionsNotificationController;
        f.inherit<UIScreen>();
        f("description", &C::description), f("done", &C::done), f("progressBar", &C::progressBar);
    }

private:
    std::shared_ptr<MissionNoticeLoadData> loadData;
    Ref<Label> description;
    Ref<Node> done;
    Ref<ProgressBarController> progressBar;
};
const ComponentClass<MissionsNotificationController> missionsNotificationClass("MissionsNotificationController");

}

void MissionNotices::created() {
    SceneBehaviourSingleton::created();
    hear<UserAchievementDataUpdatedEvent>(
        this, [this](const UserAchievementDataUpdatedEvent& event) { take(*event.achievement); });
}

static bool wasTold(const std::string& id) {
    return std::ranges::count(player().clientSettings->achievementItemNotifsSeen, id) > 0;
}

// The account remembers it, as long as the task is there.
void MissionNotices::noteSeen(const std::string& id) {
    // Without this check the id would be stored twice and the settings sent again for nothing.
    if (wasTold(id)) return;
    auto& seen = player().clientSettings->achievementItemNotifsSeen;
    // Drops the ids of tasks that `take` no longer tracks, which keeps the list short. It relies
    // on `lastProgress` having been filled, because with an empty map every older id would go.
    std::erase_if(seen, [this](auto& old) { return !lastProgress.contains(old); });
    seen.push_back(id);
    getService<UserServiceApi>().updateClientSettings(player().clientSettings).ifPossible();
}

// When there are new groups, their first state is only remembered as the starting point.
void MissionNotices::take(const AchievementUserData& missions) {
    std::vector<std::string> ids;
    for (auto& [id, group] : missions.activeAchievements)
        if (!group.completed()) ids.push_back(id);
    // `ids` is copied into the member and compared with the former list. Any difference clears the
    // amounts, also when a group has gone or has been completed.
    if (std::exchange(currentAchievementIds, ids) != ids) lastProgress.clear();
    for (auto& id : ids)
        for (auto& item : missions.activeAchievements.at(id).items) {
            const std::string key = id + "-" + std::to_string(item.itemIndex);
            const auto known = lastProgress.find(key);
            // True for a task met for the first time that can already be claimed and was not told
            // before, as after a restart.
            const bool isUntold = known == lastProgress.end() && item.hasRewardsToClaim() && !wasTold(key);
            // Such a task gets a starting point one lower, so that it counts as an advance: with 5
            // done, `before` is 4 and a notice is queued. Other new tasks start at their present
            // amount and stay silent. For a known task that went from 3 to 5, `before` is 3.
            const int before = known != lastProgress.end() ? known->second : item.progressAmount - isUntold;
            lastProgress[key] = item.progressAmount;
            // `lastProgress` must be written before this, or a task without a change would never
            // get its starting point.
            if (before == item.progressAmount) continue;
            MissionsNotificationEntry entry{key, item, float(before), float(item.progressAmount)};
            // A task has at most one entry. A newer one replaces it in the same place: after 2 to
            // 3 and then 3 to 5, the notice runs from 3 to 5. An amount that has fallen can only
            // replace an entry, never add one.
            const auto same = std::ranges::find(waiting, key, &MissionsNotificationEntry::id);
            if (same != waiting.end())
                *same = std::move(entry);
            else if (before < item.progressAmount)
                waiting.push_back(std::move(entry));
        }
}

// On the course a notice would lie over the flag, the aim and the players' clocks, and while the ball flies it would
// give away the result. The hole's own screens leave room for it.
static bool isCourseInView() {
    const auto* states = GameStateManager::instance();
    return states && states->getCurrentState() && !UIManager::viewOn(LayerType::Screen);
}

// The iterator points into `waiting` and is good only until the queue changes. Outside a game mode
// the first entry is taken; inside one, an entry without a configuration also qualifies, as its
// action cannot be checked.
std::deque<MissionsNotificationEntry>::const_iterator MissionNotices::next() const {
    if (isCourseInView()) return waiting.end();
    const bool isPlaying = GameModeManager::getCurrentGameMode() != nullptr;
    return std::ranges::find_if(waiting, [&](const MissionsNotificationEntry& entry) {
        return !isPlaying || !entry.item.config || !ofMatches.contains(entry.item.config->action);
    });
}

// `showNext` does not look at the battle itself, so its caller has to ask here first.
bool MissionNotices::suits() const { return !PlayParts::isPlayingBattle() && isWaiting(); }

Promise<> MissionNotices::showNext() {
    const auto entry = next();
    if (entry == waiting.end()) return Promise<>::resolved();
    auto notice = std::make_shared<MissionNoticeLoadData>();
    notice->entry = *entry;
    // Only finished tasks are noted, since only those are told again by `take` after a restart.
    // This and the copy above must come before the erase, which ends the life of `entry`.
    if (entry->item.hasRewardsToClaim()) noteSeen(entry->id);
    waiting.erase(entry);
    return UIManager::instance()->showNotification(missionsNotificationModal, notice);
}

}
