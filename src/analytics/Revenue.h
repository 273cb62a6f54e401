#pragma once
#include "analytics/AnalyticsEvent.h"

namespace Game {

// What a purchase for real money says. None when that cannot be told on, which is posted as a step of "purchase-flow".
struct Revenue {
    std::string transactionId, currency;
};
std::optional<Revenue> readRevenue(const SpendAnalyticsEvent& purchase, bool isEnabled, const char* failureStep);

// As money is counted: half a cent goes to the even neighbour, 0.125 to 0.12.
double roundedRevenue(float value);

// Into the player's log on the server as the event `record`, and as a step of "purchase-flow".
void tellRevenue(const SpendAnalyticsEvent& purchase, const Revenue& revenue, double amount, const char* record,
                 const char* step);

}
