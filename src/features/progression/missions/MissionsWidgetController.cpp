/*
 * Draws a small card for the season that also announces rewards and new missions. Events bring two
 * snapshots, missions and season. Together with the player's pins and unlocks, state() reduces
 * them to one MissionsWidgetState, and updateUIState turns that into texts, a look and the tab for
 * the next tap. Both snapshots can still be null, since beginLoad draws once without waiting for
 * an event. The periodic ping refreshes only the time left.
 */
#include "account/UserServiceApi.h"
#include "assets/WebImage.h"
#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "engine/blueprint/States.h"
#include "features/leaderboards/QSchoolServiceApi.h"
#include "features/progression/missions/MissionsScreenController.h"
#include "models/User.h"
#include "models/UserEvents.h"
#include "net/PeriodicPing.h"
#include "ui/localization/LocManager.h"
#include "ui/views/UIManager.h"

namespace Game {

namespace {

// One state holds at a time, and the order of the tests in state() decides between several that
// would fit. None and InProgress look alike on the card: no news, the plain look, and a tap that
// leads to the missions.
enum class MissionsWidgetState { None, New, InProgress, RewardAvailable, Season };

// The card in the main menu: the season and the player's rank in it. If a reward can be claimed or there are new
// missions, it says that instead. A tap opens the right page.
class MissionsWidgetController final : public UIView {
public:
    void onMissionsButtonPressed() {
        // A tap on a locked card ends here, although updateUIState has chosen a tab for it.
        if (!passesSchool(QSchoolUnlock::Seasons)) return;
        openWindow(missionsScreen, {currentMissionTabToOpen});
    }

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override {
        hear<UserAchievementDataUpdatedEvent>(this, [this](const UserAchievementDataUpdatedEvent& event) {
            missions = event.achievement;
            updateUIState();
        });
        hear<UserRewardSeasonDataUpdatedEvent>(this, [this](const UserRewardSeasonDataUpdatedEvent& event) {
            season = event.rewardSeason;
            updateUIState();
            seasonProgressBar->onSeasonPointsUpdated(season.get());
        });
        hear<QSchoolUpdatedEvent>(this, [this](const QSchoolUpdatedEvent&) { updateUIState(); });
        hear<PinsEarnedUpdatedEvent>(this, [this](const PinsEarnedUpdatedEvent&) { updateUIState(); });
        hear<PeriodicPingEvent>(this, [this](const PeriodicPingEvent&) { updateTimer(); });
        if (auto* texts = LocManager::instance())
            texts->onLocalizationUpdated.subscribe(this, [this] { updateUIState(); });
        updateUIState();
        UIView::beginLoad(loadPromise, data, restoreState);
    }

    static void describe(Fields<MissionsWidgetController>& f) {
        using W = MissionsWidgetController;
        f.inherit<UIView>();
        f("title", &W::title), f("news", &W::news), f("timerLabel", &W::timerLabel), f("looks", &W::looks);
        f("seasonProgressBar", &W::seasonProgressBar), f("backgroundImage", &W::backgroundImage);
        f.method("onMissionsButtonPressed", &W::onMissionsButtonPressed);
    }

private:
    // Points into the season snapshot, so it is fetched anew for each use and not kept across
    // events.
    const RewardSeasonUserData::Entry* entry() const {
        return season && season->activeEntry ? &*season->activeEntry : nullptr;
    }
    bool isMissionWaiting() const {
        // A full chest counts like a finished task, but only once the chest is unlocked. If 10
        // pins are required, the tenth makes this true even when no task can be claimed.
        if (isUnlockedBySchool(QSchoolUnlock::PinBag) &&
            player().numberOfPinsEarned >= getService<UserServiceApi>().getPinsRequired())
            return true;
        return missions && missions->tasksToClaim() > 0;
    }

    MissionsWidgetState state() const {
        using enum MissionsWidgetState;
        // A locked card shows the season and announces nothing. After that a reward goes before
        // new missions, and these go before the season. With a task to claim and unseen ids the
        // result is RewardAvailable. With all ids seen it is Season while one runs, and otherwise
        // InProgress.
        if (!isUnlockedBySchool(QSchoolUnlock::Seasons)) return Season;
        if (isMissionWaiting() || (entry() && entry()->rewardsToClaim() > 0)) return RewardAvailable;
        const auto ids = missions ? missions->activeIds() : std::vector<std::string>();
        // The lists are compared with their order. The page of missions stores the ids when it
        // draws them, so New ends with the next update after the player has been there.
        if (!ids.empty() && ids != player().clientSettings->lastSeenActiveMissionIds) return New;
        if (entry()) return Season;
        return ids.empty() ? None : InProgress;
    }

    void updateUIState() {
        using enum MissionsWidgetState;
        const auto now = state();
        // RewardAvailable has two sources, so the missions are asked again. With one task and two
        // ranks to claim the tap opens the missions, and with ranks alone it opens the season.
        const bool leadsToSeason = now == Season || (now == RewardAvailable && !isMissionWaiting());
        currentMissionTabToOpen =
            leadsToSeason ? MissionsScreenController::seasonTab : MissionsScreenController::missionsTab;
        title->setText(entry() && entry()->config ? localizedText(entry()->config->metadata.name)
                                                  : translate("missions", "widget.none"));
        news->setText(now == New               ? translate("missions", "widget.new")
                      : now == RewardAvailable ? translate("missions", "widget.claim")
                                               : "");
        // Season without an entry arises only from the lock in state(), because the later branch
        // requires an entry. Such a card gets the plain look.
        setState(*looks, now == New                 ? "fresh"
                         : now == RewardAvailable   ? "reward"
                         : now == Season && entry() ? ""
                                                    : "plain");
        seasonProgressBar->updateSeasonProgress(season.get());
        loadHeaderImage();
        updateTimer();
    }
    void loadHeaderImage() {
        const std::string address = entry() && entry()->config ? entry()->config->metadata.buttonImageUrl : "";
        // The address is noted after a successful load only, so a picture that failed is tried
        // again at the next update.
        if (address.empty() || address == currentHeaderImage) return;
        backgroundImage->replaceBy(address)
            .then(this, [this, address] { currentHeaderImage = address; })
            .ifPossible();  // the last one stays
    }
    void updateTimer() {
        const auto* running = entry();
        if (running && running->config)
            timerLabel->setText(
                TimeUtilFormatter::timeRemainingFormat(running->config->expirationTime() - TimeUtil::gameTimeNow()));
    }

    std::shared_ptr<const AchievementUserData> missions;
    std::shared_ptr<const RewardSeasonUserData> season;
    // Holds the choice of the last updateUIState, so a tap follows what the card showed and not a
    // state worked out anew.
    int currentMissionTabToOpen = 0;
    std::string currentHeaderImage;  // its address
    Ref<WebImage> backgroundImage;
    Ref<Label> title, news, timerLabel;
    Ref<Node> looks;
    Ref<SeasonProgressBarController> seasonProgressBar;
};
const ComponentClass<MissionsWidgetController> missionsWidgetClass("MissionsWidgetController");

}

}
