/*
 * Adds battles to the menus as a widget, banners, results, a notice and reminders. addBattlesTo
 * makes one HeardBattles, which two event handlers fill with the latest schedule and the player
 * who waits in a lobby. The banner, notice and reminder callbacks share it and work out their
 * answer when they are called, so they reflect what was heard last. The widget keeps its own copy
 * of the schedule and renews its text on each ping.
 */
#include "features/battles/home/BattleMenu.h"

#include "account/UserServiceApi.h"
#include "core/AnalyticsServiceApi.h"
#include "core/ContentHost.h"
#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "engine/interface/Label.h"
#include "features/battles/BattleScreens.h"
#include "features/battles/BattleServiceApi.h"
#include "features/battles/home/BattleFacts.h"
#include "features/battles/results/BattleRewardsProcessor.h"
#include "features/battles/windows/BattleWindows.h"
#include "features/leaderboards/QSchoolServiceApi.h"
#include "features/social/UserInfoManager.h"
#include "models/GameNotification.h"
#include "models/User.h"
#include "net/PeriodicPing.h"
#include "ui/modals/TellFailure.h"
#include "ui/views/FlowManager.h"
#include "ui/views/UIManager.h"
#include "ui/views/UIView.h"

namespace Game {

namespace {

// Serves both as the shared memory of the menu callbacks and as the listener to which the event
// handlers and the request for a name are tied.
struct HeardBattles : Object {
    std::vector<BattleInfoPointer> schedule;
    std::string battleId, waitingPlayer, name;  // who waits in that battle; the name comes later
    std::string told;                           // of the player's own battle, and where
};

// Outside a lobby one hears of players alone. The player's own lobby tells of residents too, but no banner shows there.
void hearWhoWaits(HeardBattles& heard, const BattleUpdateLobbyEvent& event) {
    const std::string player = event.coinLeaders.empty() ? "" : event.coinLeaders.front().userId;
    // A lobby where nobody waits matters only if it is the one remembered. If a player waits in
    // battle A, an empty update from B is ignored and an empty one from A clears the player. An
    // update from B with a player replaces A.
    if (player.empty() && event.battleId != heard.battleId) return;
    heard.battleId = event.battleId;
    // The exchange stores the new player and hands back the former one. If they are the same, the
    // name already known or asked for is kept and no second request goes out.
    if (std::exchange(heard.waitingPlayer, player) == player) return;
    // The former player's name must go at once, or the banner would show it until the new one
    // arrives.
    heard.name.clear();
    if (player.empty() || !UserInfoManager::instance()) return;
    UserInfoManager::instance()
        ->getSocialUserInfoData(player)
        .then(&heard,
              [&heard, player](const SocialUserInfo& info) {
                  // Requests can overlap. An answer about somebody who is no longer the waiting
                  // player is dropped.
                  if (heard.waitingPlayer == player) heard.name = info.name;
              })
        .ifPossible();
}

MenuEntries::Banner bannerOf(const BattleConfig& battle, std::string caption) {
    MenuEntries::Banner banner{.id = battle.id, .rank = 1, .start = battle.startTime};
    banner.title = localizedText(battle.getName()), banner.caption = std::move(caption);
    banner.picture = imageHost() + "/news/putt.png";
    // Only a battle that has not started gets a countdown; for a running one the start lies in the
    // past.
    if (!battle.isActive()) banner.countdown = BattleFacts::untilStart(battle);
    return banner;
}

// The banner for the player's own battle, which doesn't wait for them; else for one in which another player waits,
// while one can still join it.
std::vector<MenuEntries::Banner> battleBannersNow(const HeardBattles& heard) {
    if (!isUnlockedBySchool(QSchoolUnlock::Battles)) return {};
    const auto& service = getService<BattleServiceApi>();
    for (const BattleInfoPointer& battle : heard.schedule) {
        // A battle without a config is given no entry, so the one check for an entry below also
        // protects each use of the config.
        const auto entry = battle->config ? service.getActiveUserBattleEntry(battle->id) : std::nullopt;
        // Being out of a running battle hides its banner, but the search goes on, as the player
        // may have entered another.
        if (!entry || battle->config->isComplete() || (battle->config->isActive() && isOutOf(*battle->config)))
            continue;
        const char* how = battle->config->isActive() ? "widget-playing" : "header-info-waiting";
        MenuEntries::Banner banner = bannerOf(*battle->config, translate("battle", how));
        // The banner may be tapped after a newer schedule has replaced this one, so it carries its
        // own division instead of pointing into the list.
        banner.open = [division = BattleDivision(battle->config, entry->division)] {
            goToLobby(division).catchError(tellFailure);
        };
        // The first battle that fits ends the search, so there is never more than one banner.
        return {std::move(banner)};
    }
    for (const BattleInfoPointer& battle : heard.schedule) {
        if (!battle->config || !battle->config->isOpenJoinable() || battle->id != heard.battleId) continue;
        // Until the name has arrived there is no banner. A player who has an entry in this battle
        // does not get one either.
        if (heard.name.empty() || service.getUserBattleEntry(battle->id)) continue;
        MenuEntries::Banner banner =
            bannerOf(*battle->config, translate("battle", "banner-waiting", {{"name", heard.name}}));
        banner.open = [] {
            AnalyticsUtils::post("enter-menu", {{"MENU", "BATTLE"}});
            FlowManager::instance()->loadFrontEndScreen(battleHomeScreen).catchError(tellFailure);
        };
        return {std::move(banner)};
    }
    return {};
}
}

// The player's battle that runs while they look around, and the page where they are: they hear of it at each change of
// page. Neither the lobby nor the way into the battle is such a page.
static std::string battleBehind() {
    // The result is the battle's id followed by the path of the page, or empty when there is
    // nothing to tell. In battle "b1" on the page "shop" it is "b1shop"; with the window "gift"
    // open above it, "b1gift". Callers compare these texts to notice a change of page.
    const auto& service = getService<BattleServiceApi>();
    const auto entry = service.getCurrentActiveUserBattleEntry();
    const UIView *screen = UIManager::viewOn(LayerType::Screen), *window = UIManager::viewOn(LayerType::Popups);
    if (!entry || service.isUserEliminated(entry->battleId, entry->activeMatch)) return "";
    if (!screen || screen->path == battleStagingScreen || screen->path == battleStageLoadingScreen) return "";
    // A view on the gameplay layer means that the player is not merely looking around, so nothing
    // is told.
    return UIManager::viewOn(LayerType::Gameplay) ? "" : entry->battleId + (window ? window : screen)->path;
}

std::string battleNews(const std::vector<BattleInfoPointer>& schedule) {
    const auto& service = getService<BattleServiceApi>();
    const BattleConfig* next = nullptr;
    for (const BattleInfoPointer& battle : schedule) {
        if (!battle->config) continue;
        const BattleConfig& config = *battle->config;
        const bool isIn = service.getUserBattleEntry(battle->id).has_value();
        // A battle the player is out of is passed over here, so the text can move on to the next
        // one.
        if (isIn && config.isActive() && !isOutOf(config)) return translate("battle", "widget-playing");
        if (isIn && (config.isOpenJoinable() || config.isCohorting()))
            return translate("battle", "widget-entered", {{"time", BattleFacts::untilStart(config)}});
        // Only the first coming battle is remembered, but the loop goes on: an entered battle
        // further down the schedule takes precedence over it.
        if (!next && (config.isOpenJoinable() || config.isPending())) next = &config;
    }
    return next ? translate("battle", "widget-next", {{"time", BattleFacts::untilStart(*next)}})
                : translate("menu", "mode.label.coming-soon");
}

void addBattlesTo(MenuEntries& menu) {
    menu.widgets.push_back({.place = MenuEntries::Place::Modes, .rank = 2, .blueprint = "Components/BattleWidget"});
    const auto heard = std::make_shared<HeardBattles>();
    // The handlers hold a plain pointer and are registered on the object itself. What keeps it
    // alive is the shared pointer in the callbacks stored in the menu.
    hear<BattleScheduleUpdatedEvent>(heard.get(), [battles = heard.get()](const BattleScheduleUpdatedEvent& event) {
        // An event without a schedule leaves the last one in use.
        if (event.scheduledBattles) battles->schedule = *event.scheduledBattles;
    });
    hear<BattleUpdateLobbyEvent>(
        heard.get(), [battles = heard.get()](const BattleUpdateLobbyEvent& event) { hearWhoWaits(*battles, event); });
    menu.banners.push_back({"battles", [heard] { return battleBannersNow(*heard); }});
    menu.results.push_back({MenuEntries::Moment::TournamentResult, "battle", BattleRewardsProcessor::waitingAtHome,
                            [](UIView& home, const std::string&) { return BattleRewardsProcessor::tellAtHome(home); }});
    menu.notices.push_back({.name = "the player's battle",
                            .needs = MenuEntries::Notice::Needs::Screen,  // the battle doesn't wait
                            .isWaiting = [] { return !battleBehind().empty(); },
                            .suits = [heard] { return heard->told != battleBehind(); },
                            .showNext =
                                [heard] {
                                    // Recorded as the notice is shown, so the same page no longer
                                    // suits afterwards.
                                    heard->told = battleBehind();
                                    return showNotice(translate("battle", "widget-playing"));
                                }});
    menu.reminders.push_back(
        {.name = "battles", .rank = 7, .list = [heard] { return battleReminders(heard->schedule); }});
}

// Reminds of the battle that the player has entered, and of a later one. Without an entry, only somebody who has played
// battles lately is reminded.
std::vector<MenuEntries::Reminder> battleReminders(const std::vector<BattleInfoPointer>& schedule) {
    constexpr Duration beforeOwn = 1min, beforeOthers = 2min, soonest = 40min, lately = 6h;
    const Instant now = TimeUtil::now();
    std::vector<MenuEntries::Reminder> reminders;
    // Both reminders have the same type and differ only in their time and text.
    const auto add = [&](Instant when, std::string_view key) {
        reminders.push_back(
            {std::string(enumText(NotificationType::BATTLE_STARTING_SOON)), when, translate("notification", key)});
    };
    const User& user = player();
    std::optional<Instant> own;
    for (const auto& [id, entry] : user.battleUserData->activeEntries)
        if (entry.startTime > now) own = entry.startTime;
    if (own) add(*own - beforeOwn, "battleSoon-body");
    const bool hasPlayed = std::ranges::any_of(user.battleUserData->completedEntries, [&](const BattleEntry& entry) {
        return now - entry.startTime < lately;
    });
    if (!own && !hasPlayed) return reminders;
    // Without an entry the battle must begin more than 40 minutes from now. At 12:00 one at 12:30
    // is passed over, and one at 13:00 gives a reminder at 12:58.
    const Instant from = own.value_or(now + soonest);
    const auto next = std::ranges::find_if(schedule, [&](const BattleInfoPointer& battle) {
        // The second comparison keeps the moment of the reminder itself in the future, not just
        // the start of the battle.
        return battle->config && battle->config->startTime > from && battle->config->startTime - beforeOthers > now;
    });
    if (next != schedule.end()) add((*next)->config->startTime - beforeOthers, "battleStartingSoon-body");
    return reminders;
}

// The way from the menu to the battles. It says when the next one begins, or that the player is in one.
class BattleWidgetController final : public UIView {
public:
    // A reward that waits to be claimed comes before the battles' home.
    void onPressed() {
        // While battles are still locked, the press ends here: no rewards are processed and
        // nothing is counted.
        if (!passesSchool(QSchoolUnlock::Battles)) return;
        BattleRewardsProcessor::processRewardsForEventEndFlow()
            .then(this,
                  [](bool isOnTheWay) {
                      // True means that a reward is already on its way to the player, so the home
                      // screen must not open as well.
                      if (!isOnTheWay) openWindow(battleHomeScreen);
                  })
            .catchError(tellFailure);
        // Posted without waiting for the rewards, so a press counts even if processing them fails.
        AnalyticsUtils::post("enter-menu", {{"MENU", "BATTLE"}});
    }

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override {
        hear<BattleScheduleUpdatedEvent>(this, [this](const BattleScheduleUpdatedEvent& event) {
            // The last schedule stays when an event brings none, and the text is renewed either
            // way.
            if (event.scheduledBattles) scheduledBattles = *event.scheduledBattles;
            updateUI();
        });
        // The text holds the time until a start, so it has to be written again even when no new
        // schedule comes.
        hear<PeriodicPingEvent>(this, [this](const PeriodicPingEvent&) { updateUI(); });
        UIView::beginLoad(loadPromise, data, restoreState);
    }

    static void describe(Fields<BattleWidgetController>& f) {
        f.inherit<UIView>();
        f("status", &BattleWidgetController::status);
        f.method("onPressed", &BattleWidgetController::onPressed);
    }

private:
    void updateUI() {
        const std::string locked = matchesUntilOpen(QSchoolUnlock::Battles);
        // While battles are locked, the text about the matches still needed takes the place of the
        // news.
        status->setText(locked.empty() ? battleNews(scheduledBattles) : locked);
    }

    std::vector<BattleInfoPointer> scheduledBattles;
    Ref<Label> status;
};
static const ComponentClass<BattleWidgetController> battleWidgetClass("BattleWidgetController");

}
