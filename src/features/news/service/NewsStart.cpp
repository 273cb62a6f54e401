/*
 * Connects the message services to the start of the game and to the main menu. Messages are shown
 * at two kinds of moments, before the menu and on arriving there, each time by a new processor for
 * one channel. Banners and the alert are worked out from the current message list when their
 * functions are called, so no state is kept here.
 */
#include "app/FeatureStart.h"
#include "core/AnalyticsServiceApi.h"
#include "core/time/TimeUtil.h"
#include "features/battles/BattleScreens.h"
#include "features/leaderboards/QSchoolServiceApi.h"
#include "features/news/MessagingProcessor.h"
#include "features/news/alerts/Alerts.h"
#include "features/news/inbox/NewsScreenController.h"
#include "features/news/service/MessagingService.h"
#include "ui/modals/TellFailure.h"

namespace Game {

namespace {

const std::string mainMenu(MessageItem::channel_mainMenu), bootFlow(MessageItem::channel_bootFlow);

// The processor lives as long as what it shows.
Promise<> showMessages(UIView* over, const std::string& channel) {
    const auto processor = std::make_shared<MessagingProcessor>(over);
    // The empty function is there for what it captures: it owns the processor until the promise
    // settles. Without it, the processor would be destroyed on return, while its messages are
    // still to be shown.
    return processor->processAllMessages(channel).finally(detached([processor] {}));
}
Promise<> showLuckyShot(UIView& home) {
    const auto processor = std::make_shared<MessagingProcessor>(&home);
    return processor->processLuckyShotMOTD().finally(detached([processor] {}));
}

// Looks only at the main menu's channel; unseen messages of other channels raise no alert.
bool hasAlert() {
    return !QorAlertsController::unseen({.messages = getService<MessagingServiceApi>().getMessages()}, mainMenu)
                .empty();
}

void follow(const std::string& link) {
    auto* flow = FlowManager::instance();
    // Both ways give a promise, so a screen that fails to load and a link that fails are reported
    // to the player alike.
    const auto opened = link.empty() ? flow->loadFrontEndScreen(battleHomeScreen) : flow->loadHyperlink(link);
    opened.catchError(tellFailure);
}

// The events that the server announces. A message without a link is about the battles.
std::vector<MenuEntries::Banner> eventBanners() {
    std::vector<MenuEntries::Banner> banners;
    const Instant now = TimeUtil::now();
    for (auto& event :
         MessagingUpdatedEvent{.messages = getService<MessagingServiceApi>().getMessages()}.all<EventMessageItem>()) {
        // An event needs both the main menu among its channels and a picture; otherwise it gets no
        // banner.
        if (!std::ranges::count(event->channels, mainMenu) || event->toasterImage.empty()) continue;
        // An event is over at the very moment of its `purgeTime`, not just after it. One without
        // that time stays as long as the server lists it.
        if (event->purgeTime && *event->purgeTime <= now) continue;
        // Without a link the banner would open the battles, so it waits until they are unlocked.
        // Events with a link of their own are shown regardless.
        if (event->link.empty() && !isUnlockedBySchool(QSchoolUnlock::Battles)) continue;
        MenuEntries::Banner banner{.id = event->id, .rank = 1, .start = event->startDate};
        banner.title = event->localizedHeader(), banner.caption = event->localizedDescription();
        banner.picture = event->toasterImage;
        // The time left is above zero here, since events that are over were skipped above. The
        // countdown also has to be asked for by `showPurgeTime`.
        if (event->purgeTime && event->showPurgeTime)
            banner.countdown = TimeUtilFormatter::timeRemainingFormatShort(*event->purgeTime - now);
        // The link is copied into the function, because the banner is opened long after this loop
        // and its event are gone.
        banner.open = [link = event->link] {
            AnalyticsUtils::post("enter-menu", {{"MENU", "BATTLE"}});
            follow(link);
        };
        banners.push_back(std::move(banner));
    }
    return banners;
}

}

const Feature newsFeature("news", [](FeatureStart& game) {
    game.addService<MessagingServiceApi, MessagingService>();
    game.addService<UserMessageServiceApi, UserMessageService>();
    game.links.addScreen("news", newsScreen);

    // There is no home view to show messages over at this point, hence the null pointer. The
    // arrivals below pass the home view that they are given.
    game.steps.beforeTheMenu.push_back(
        {.name = "messages", .run = [] { return showMessages(nullptr, bootFlow); }, .maySendElsewhere = true});
    game.menu.arrivals.push_back({.moment = MenuEntries::Moment::Messages,
                                  .name = "messages",
                                  .run = [](UIView& home) { return showMessages(&home, mainMenu); },
                                  .maySendElsewhere = true});
    game.menu.arrivals.push_back({.moment = MenuEntries::Moment::LuckyShot,
                                  .name = "lucky shot",
                                  .run = showLuckyShot,
                                  .maySendElsewhere = true});
    // The function is handed over, not its result. That way the messages, the clock and the
    // unlocked battles are looked at when the banners are wanted, not once at the start.
    game.menu.banners.push_back({"events", eventBanners});
    game.menu.widgets.push_back(
        {.place = MenuEntries::Place::Alert, .blueprint = "Components/AlertBanner", .isWanted = hasAlert});
    game.menu.widgets.push_back(
        {.place = MenuEntries::Place::Buttons, .rank = 10, .blueprint = "Components/NewsButton"});
});
}
