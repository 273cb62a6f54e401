#pragma once
#include "analytics/AnalyticsEvent.h"

namespace Game {

// Reads the facts about a purchase for real money. None if they cannot be passed on; this is posted as a step of
// "purchase-flow".
struct Revenue {
    std::string transactionId, currency;
};
std::optional<Revenue> readRevenue(const SpendAnalyticsEvent& purchase, bool isEnabled, const char* failureStep);

// Rounds to cents. Half a cent goes to the even neighbour: 0.125 becomes 0.12.
double roundedRevenue(float value);

// Reports the purchase in the player's log on the server, as the event `record`, and as a step of "purchase-flow".
void tellRevenue(const SpendAnalyticsEvent& purchase, const Revenue& revenue, double amount, const char* record,
                 const char* step);

}
