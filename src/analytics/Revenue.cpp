/*
 * Checks that a purchase can be reported and writes the report. A caller reads the facts first,
 * and only with those can it call tellRevenue, which wants them as a parameter. A read that fails
 * has already posted its reason when it returns nothing.
 */
#include "analytics/Revenue.h"

#include <cmath>

#include "analytics/AnalyticsConstants.h"
#include "analytics/AnalyticsUtils.h"
#include "core/text/NumberExtensions.h"

namespace Game {

namespace Told = AnalyticsConstants::Parameter;

std::optional<Revenue> readRevenue(const SpendAnalyticsEvent& purchase, bool isEnabled, const char* failureStep) {
    if (!isEnabled) {
        AnalyticsUtils::sendPurchaseFlowError(failureStep, "System disabled");
        return std::nullopt;
    }
    const auto transactionId = purchase.getValue<std::string>(Told::TRANSACTION_ID),
               currency = purchase.getValue<std::string>(Told::CURRENCY);
    if (transactionId && currency) return Revenue{*transactionId, *currency};
    AnalyticsUtils::sendPurchaseFlowError(failureStep,
                                          "Could not get all properties from event " + purchase.getSimpleString());
    return std::nullopt;
}

// The factor 100 makes cents the whole numbers: 0.375 becomes 37.5, then 38, then 0.38. The tie
// follows the current rounding mode, which is to even by default.
double roundedRevenue(float value) { return std::nearbyint(toCulturalInvariantDouble(value) * 100) / 100; }

void tellRevenue(const SpendAnalyticsEvent& purchase, const Revenue& revenue, double amount, const char* record,
                 const char* step) {
    GeneralAnalyticsEvent told(purchase.user, record, purchase.parameters);
    // The report starts with the purchase's own parameters, and these three only fill gaps.
    told.addIfMissing(Told::CURRENCY, revenue.currency);
    told.addIfMissing(Told::TRANSACTION_ID, revenue.transactionId);
    told.addIfMissing(Told::REVENUE, toCulturalInvariantString(amount));
    AnalyticsUtils::logToServer(told.getSimpleString());
    AnalyticsUtils::sendPurchaseFlowEvent(step, told.parameters);
}

}
