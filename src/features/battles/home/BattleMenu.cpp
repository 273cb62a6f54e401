#include "features/battles/home/BattleMenu.h"

#include "core/AnalyticsServiceApi.h"
#include "core/ContentHost.h"
#include "core/events/Hear.h"
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "features/battles/BattleScreens.h"
#include "features/battles/home/BattleFacts.h"
#include "features/leaderboards/QSchoolServiceApi.h"
#include "features/social/UserInfoManager.h"
#include "ui/modals/TellFailure.h"
#include "ui/views/FlowManager.h"

namespace Game {

namespace {

struct HeardBattles : Object {
    std::vector<BattleInfoPointer> schedule;
    std::string battleId, waitingPlayer, name;  // who waits in that battle; the name comes later
};

// Outside a lobby one hears of players alone. The player's own lobby tells of residents too, but no banner shows there.
void hearWhoWaits(HeardBattles& heard, const BattleUpdateLobbyEvent& event) {
    const std::string player = event.coinLeaders.empty() ? "" : event.coinLeaders.front().userId;
    if (player.empty() && event.battleId != heard.battleId) return;
    heard.battleId = event.battleId;
    if (std::exchange(heard.waitingPlayer, player) == player) return;
    heard.name.clear();
    if (player.empty() || !UserInfoManager::instance()) return;
    UserInfoManager::instance()
        ->getSocialUserInfoData(player)
        .then(&heard,
              [&heard, player](const SocialUserInfo& info) {
                  if (heard.waitingPlayer == player) heard.name = info.name;
              })
        .ifPossible();
}

// The banner for the battle in which another player waits, while one can still join it.
std::vector<MenuEntries::Banner> battleBannersNow(const HeardBattles& heard) {
    if (!isUnlockedBySchool(QSchoolUnlock::Battles) || heard.name.empty()) return {};
    const auto& service = getService<BattleServiceApi>();
    for (const BattleInfoPointer& battle : heard.schedule) {
        if (!battle->config || !battle->config->isOpenJoinable() || battle->id != heard.battleId) continue;
        if (service.getUserBattleEntry(battle->id)) continue;
        MenuEntries::Banner banner{.id = battle->id, .rank = 1, .start = battle->config->startTime};
        banner.title = localizedText(battle->config->getName());
        banner.caption = translate("battle", "banner-waiting", {{"name", heard.name}});
        banner.picture = imageHost() + "/news/putt.png";
        banner.countdown = BattleFacts::untilStart(*battle->config);
        banner.open = [] {
            AnalyticsUtils::post("enter-menu", {{"MENU", "BATTLE"}});
            FlowManager::instance()->loadFrontEndScreen(battleHomeScreen).catchError(tellFailure);
        };
        return {std::move(banner)};
    }
    return {};
}
}

std::string battleNews(const std::vector<BattleInfoPointer>& schedule) {
    const auto& service = getService<BattleServiceApi>();
    const BattleConfig* next = nullptr;
    for (const BattleInfoPointer& battle : schedule) {
        if (!battle->config) continue;
        const BattleConfig& config = *battle->config;
        const bool isIn = service.getUserBattleEntry(battle->id).has_value();
        if (isIn && config.isActive() && !isOutOf(config)) return translate("battle", "widget-playing");
        if (isIn && (config.isOpenJoinable() || config.isCohorting()))
            return translate("battle", "widget-entered", {{"time", BattleFacts::untilStart(config)}});
        if (!next && (config.isOpenJoinable() || config.isPending())) next = &config;
    }
    return next ? translate("battle", "widget-next", {{"time", BattleFacts::untilStart(*next)}})
                : translate("menu", "mode.label.coming-soon");
}

void addBattlesTo(MenuEntries& menu) {
    menu.widgets.push_back({.place = MenuEntries::Place::Modes, .rank = 2, .blueprint = "Components/BattleWidget"});
    const auto heard = std::make_shared<HeardBattles>();
    hear<BattleScheduleUpdatedEvent>(heard.get(), [battles = heard.get()](const BattleScheduleUpdatedEvent& event) {
        if (event.scheduledBattles) battles->schedule = *event.scheduledBattles;
    });
    hear<BattleUpdateLobbyEvent>(
        heard.get(), [battles = heard.get()](const BattleUpdateLobbyEvent& event) { hearWhoWaits(*battles, event); });
    menu.banners.push_back({"battles", [heard] { return battleBannersNow(*heard); }});
    menu.reminders.push_back(
        {.name = "battles", .rank = 7, .list = [heard] { return battleReminders(heard->schedule); }});
}

}
