#pragma once
#include <string>

namespace Game {

struct GlobalGameData;

// What the service for installs hears of: moments that say what a player is worth to a campaign. It knows them by
// tokens.
enum class AdjustEventType {
    facebook_login_enabled,
    first_time_purchase,
    revenue,
    tutorial_completed,
    season_points_earned_100,
    view_store_item_1,
    purchase_flow_1,
    spent_premium_currency_1,
    exit_h2h_10,
    entered_tournament_1,
    upgrade_club,
    lucky_shot_update,
    unknown
};

AdjustEventType adjustEventTypeOf(const std::string& analyticsEvent);  // `unknown` for what it does not hear of
std::string adjustTokenOf(AdjustEventType type);                       // 6 small letters and digits, or "unknown"
// For people. Two of them say after how many times, which stands in the game data.
std::string getDescriptionByAdjustEvent(AdjustEventType type, const GlobalGameData* gameData);
AdjustEventType adjustEventTypeOfToken(const std::string& token);

}
