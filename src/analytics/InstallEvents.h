#pragma once
#include <string>

namespace Game {

struct GlobalGameData;

// The moments that the service for installs is told of. They show what a player is worth to a campaign. The service
// knows them by tokens.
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

AdjustEventType adjustEventTypeOf(const std::string& analyticsEvent);  // `unknown` if the service is not told it
std::string adjustTokenOf(AdjustEventType type);                       // 6 small letters and digits, or "unknown"
// A description for people. Two of them say after how many times the moment comes; that number is in the game data.
std::string getDescriptionByAdjustEvent(AdjustEventType type, const GlobalGameData* gameData);
AdjustEventType adjustEventTypeOfToken(const std::string& token);

}
