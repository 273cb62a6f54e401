/*
 * Translates between the game's event names for a moment, the tokens of the service for installs
 * and texts for people. One constant table has a row for each moment but `unknown`, and the
 * functions search it from the top, so the first fitting row wins. What they do not find comes
 * back as `unknown` or the text "unknown", not as an error.
 */
#include "analytics/InstallEvents.h"

#include "analytics/AnalyticsConstants.h"
#include "models/GlobalGameData.h"

namespace Game {

namespace Happened = AnalyticsConstants::Event;

namespace {
struct InstallEvent {
    AdjustEventType type;
    const char *event, *token;  // `event` is null if no event stands for it, `token` if it has none
    const char* description;
};
constexpr InstallEvent installEvents[] = {
    {AdjustEventType::facebook_login_enabled, Happened::FIRST_FACEBOOK_LOGIN, "r4kd8w", "Facebook Login Enabled"},
    {AdjustEventType::first_time_purchase, Happened::FIRST_PURCHASE, nullptr,
     "First Time Purchase"},  // the service's account has no token for this
    {AdjustEventType::revenue, nullptr, "b7xq2m", "Revenue"},
    {AdjustEventType::tutorial_completed, Happened::FTUE_COMPLETE, "t9cn5h", "Tutorial Completed"},
    {AdjustEventType::season_points_earned_100, Happened::SEASON_POINTS_EARNED_100, "p3vy6z",
     "Earned 100 Season Points - first time only"},
    {AdjustEventType::view_store_item_1, Happened::VIEW_STORE_ITEM_1, "w8ja1f", "Viewed Store Item - first time only"},
    {AdjustEventType::purchase_flow_1, Happened::PURCHASE_FLOW_1, "m2gs7k", "Purchase Flow 1 - first time only"},
    {AdjustEventType::spent_premium_currency_1, Happened::SPENT_PREMIUM_CURRENCY_1, "d6te9r",
     "Spent Premium Currency - first time only"},
    {AdjustEventType::exit_h2h_10, Happened::EXIT_H2H_10, "h5bu3x", "Played 10 H2H Matches"},
    {AdjustEventType::entered_tournament_1, Happened::ENTERED_TOURNAMENTS_1, "n1zl4q",
     "Entered a tournament - first time only"},
    {AdjustEventType::upgrade_club, Happened::UPGRADE_CLUB_ADJUST, "c9fo8v", "{0} Total times clubs upgraded"},
    {AdjustEventType::lucky_shot_update, Happened::LUCKY_SHOT_UPDATE_ADJUST, "y7ip2d", "{0} Lucky shots played"},
};
}

AdjustEventType adjustEventTypeOf(const std::string& analyticsEvent) {
    // The null test has to come before the comparison, because a std::string must not be compared
    // with a null pointer. `revenue` has no event name, so no name leads to it.
    for (auto& each : installEvents)
        if (each.event && analyticsEvent == each.event) return each.type;
    return AdjustEventType::unknown;
}

std::string adjustTokenOf(AdjustEventType type) {
    // A row without a token is passed over, so `first_time_purchase` gives "unknown", just like a
    // type without a row.
    for (auto& each : installEvents)
        if (each.type == type && each.token) return each.token;
    return "unknown";
}

AdjustEventType adjustEventTypeOfToken(const std::string& token) {
    for (auto& each : installEvents)
        if (each.token && token == each.token) return each.type;
    return AdjustEventType::unknown;
}

std::string getDescriptionByAdjustEvent(AdjustEventType type, const GlobalGameData* gameData) {
    const auto* config = gameData && gameData->analyticsClientConfig ? &*gameData->analyticsClientConfig : nullptr;
    for (auto& each : installEvents) {
        if (each.type != type) continue;
        std::string text = each.description;
        // With a threshold of 5, "{0} Lucky shots played" becomes "5 Lucky shots played"; without
        // a config the number is left out and the rest stays. Each type but `upgrade_club` gets
        // the lucky shot threshold, so another text with "{0}" needs its own case here.
        if (const std::size_t place = text.find("{0}"); place != text.npos)
            text.replace(place, 3,
                         !config ? ""
                         : type == AdjustEventType::upgrade_club
                             ? std::to_string(config->upgradeClubAdjustThreshold)
                             : std::to_string(config->luckyShotUpdateAdjustThreshold));
        return text;
    }
    return "unknown";
}

}
