/*
 * Fetches prop pin results from the server, announces concluded ones to listeners, and holds the
 * static helpers that compute and word what pins bring. The service class is hidden in this file,
 * so others get it through makePinService as a PinServiceApi. The helpers use no service state and
 * depend on their arguments and the constant table alone.
 */
#include <cmath>

#include "core/events/EventHub.h"
#include "core/services/ServiceLocator.h"
#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "features/equipment/PinServiceApi.h"
#include "features/equipment/service/InventoryCommands.h"
#include "models/Pins.h"
#include "net/services/ConnectionServiceApi.h"

namespace Game {

namespace {

// Read in both directions by the two store id lookups below. A special pin without a row gets an
// empty id, and an unknown id gets no pin.
constexpr std::pair<std::string_view, SpecialPin> specialPinStoreIds[] = {{"practicePins", SpecialPin::PRACTICE_PIN}};

class PinService final : public Object, public PinServiceApi {
public:
    PinService() : connection(getService<ConnectionServiceApi>()) {}

    Promise<std::vector<PropPinResult>> getPropPinResults(const std::string& matchId, int holeIndex,
                                                          int stageIndex) override {
        return connection.runCommand<GetPropPinResultsCommand>({matchId, holeIndex, stageIndex})
            .then(this, [](const GetPropPinResultsCommand::Result& result) { return result.propPinResults; });
    }

    // Sends nothing to the server; it only publishes the event, taking the list by value so that
    // it can be moved along.
    void showPropConclusion(std::vector<PropPinResult> completedProps) override {
        propsConcluded.publish({.completedProps = std::move(completedProps)});
    }

private:
    ConnectionServiceApi& connection;
    Published<PropPinConclusionEvent> propsConcluded;
};

}

std::shared_ptr<PinServiceApi> makePinService() { return std::make_shared<PinService>(); }

// Boosts build on one another in list order, so the order matters. From 10, a 25 percent boost
// adds 2.5 rounded up to 3, and a flat 5 then makes 18. With the flat 5 first, 25 percent of 15 is
// 3.75, rounded up to 4, which makes 19.
int PinServiceApi::getValueBoostedByProps(const std::vector<PropPinResult>& completedPropPins, int inputValue,
                                          RewardBoost::RewardTypes rewardType) {
    int value = inputValue;
    for (auto& result : completedPropPins) {
        const auto& boost = result.rewardBoost;
        // The test for a zero amount is needed because a percentage adds at least 1 below, so a
        // boost of 0 percent would otherwise still pay.
        if (!boost || !result.rewardTier || boost->rewardType != rewardType || boost->amount == 0) continue;
        value += boost->increaseType == RewardBoost::IncreaseType::Flat
                     ? boost->amount
                     : int(std::ceil(std::max(float(boost->amount) / 100 * float(value), 1.0f)));
    }
    return value;
}

std::string PinServiceApi::getPropPinRewardString(int amount, RewardBoost::IncreaseType increaseType,
                                                  RewardBoost::RewardTypes rewardType) {
    // The number is put into text with its thousands first, and the percent form is wrapped around
    // that text.
    const std::string number = toText(amount, NumberFormat::Thousands);
    const bool isShare = increaseType == RewardBoost::IncreaseType::Percentage;
    return (isShare ? inPercent(number) : number) + " " + spriteTagOf(rewardType);
}

std::string PinServiceApi::getSpecialPinPath(SpecialPin specialPinType) {
    // Images in this folder have to be named after the enum's text in lower case.
    return "Images/pins/Special/" + inLowerCase(enumText(specialPinType));
}

std::string PinServiceApi::getSpecialPinStoreId(SpecialPin specialPinType) {
    for (auto& [id, type] : specialPinStoreIds)
        if (type == specialPinType) return std::string(id);
    return {};
}
std::optional<SpecialPin> PinServiceApi::getSpecialPinOfStoreId(std::string_view storeId) {
    for (auto& [id, type] : specialPinStoreIds)
        if (id == storeId) return type;
    return std::nullopt;
}

// Boost and tier may both be absent after reading, which is why getValueBoostedByProps tests them
// first.
void PropPinResult::describe(Fields<PropPinResult>& f) {
    f("pinId", &PropPinResult::pinId), f("rewardBoost", &PropPinResult::rewardBoost);
    f("rewardTier", &PropPinResult::rewardTier);
}

}
