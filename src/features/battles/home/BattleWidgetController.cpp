/*
 * Keeps one line of text about the battles up to date and opens their home when pressed. Schedule
 * events and periodic pings both end in updateUI(), which builds the text from the last schedule
 * received.
 */
#include "features/battles/home/BattleWidgetController.h"

#include "core/AnalyticsServiceApi.h"
#include "core/events/Hear.h"
#include "core/text/Translation.h"
#include "features/battles/BattleScreens.h"
#include "features/battles/home/BattleMenu.h"
#include "features/battles/results/BattleRewardsProcessor.h"
#include "features/leaderboards/QSchoolServiceApi.h"
#include "net/PeriodicPing.h"
#include "ui/modals/TellFailure.h"
#include "ui/views/UIManager.h"

namespace Game {

static const ComponentClass<BattleWidgetController> battleWidgetClass("BattleWidgetController");

void BattleWidgetController::describe(Fields<BattleWidgetController>& f) {
    f.inherit<UIView>();
    f("status", &BattleWidgetController::status);
    f.method("onPressed", &BattleWidgetController::onPressed);
}

void BattleWidgetController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                       const ViewData& restoreState) {
    // Listening starts before the base class goes on with loading.
    hear<BattleScheduleUpdatedEvent>(this, [this](const BattleScheduleUpdatedEvent& event) {
        // An event may come without a schedule; the last one is then kept.
        if (event.scheduledBattles) scheduledBattles = *event.scheduledBattles;
        updateUI();
    });
    hear<PeriodicPingEvent>(this, [this](const PeriodicPingEvent&) { updateUI(); });
    UIView::beginLoad(loadPromise, data, restoreState);
}

void BattleWidgetController::updateUI() {
    const std::string locked = matchesUntilOpen(QSchoolUnlock::Battles);
    // An empty text means that the battles are open. Otherwise the text about the matches still
    // needed takes the place of the news.
    status->setText(locked.empty() ? battleNews(scheduledBattles) : locked);
}

// A reward that waits to be claimed comes before the battles' home.
void BattleWidgetController::onPressed() {
    if (!passesSchool(QSchoolUnlock::Battles)) return;
    BattleRewardsProcessor::processRewardsForEventEndFlow()
        .then(this,
              [](bool isOnTheWay) {
                  if (!isOnTheWay) openWindow(battleHomeScreen);
              })
        .catchError(tellFailure);
    // Posted without waiting for the rewards, so it also counts presses that lead to a reward
    // first.
    AnalyticsUtils::post("enter-menu", {{"MENU", "BATTLE"}});
}

}
