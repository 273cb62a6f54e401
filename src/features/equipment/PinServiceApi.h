#pragma once
#include "core/events/EventHub.h"
#include "engine/async/Promise.h"
#include "models/Rewards.h"

namespace Game {

// What a prop pin has paid for a hole or a stage.
struct PropPinResult {
    std::string pinId;
    std::optional<RewardBoost> rewardBoost;
    std::optional<int> rewardTier;  // which of the pin's rewards, from 0; without one it boosts nothing
    static void describe(Fields<PropPinResult>& f);
};

// The results of prop pins, for the notifications.
struct PropPinConclusionEvent : EventHubEvent {
    std::vector<PropPinResult> completedProps;
};

// What prop pins pay, and the pictures of special pins. InventoryServiceApi has the pins that are owned and worn.
class PinServiceApi {
public:
    virtual ~PinServiceApi() = default;

    // For the hole that has just ended. Matches of two players have the stage 0.
    virtual Promise<std::vector<PropPinResult>> getPropPinResults(const std::string& matchId, int holeIndex,
                                                                  int stageIndex) = 0;
    virtual void showPropConclusion(std::vector<PropPinResult> completedProps) = 0;

    // Applies the pins in their order: a percentage also raises what those before it have added, by 1 at least.
    static int getValueBoostedByProps(const std::vector<PropPinResult>& completedPropPins, int inputValue,
                                      RewardBoost::RewardTypes rewardType);
    static std::string getPropPinRewardString(int amount, RewardBoost::IncreaseType increaseType,
                                              RewardBoost::RewardTypes rewardType);  // with the picture of what it pays

    static std::string getSpecialPinPath(SpecialPin specialPinType);  // of its picture
    static std::string getSpecialPinStoreId(SpecialPin specialPinType);
    static std::optional<SpecialPin> getSpecialPinOfStoreId(std::string_view storeId);
};
std::shared_ptr<PinServiceApi> makePinService();

}
