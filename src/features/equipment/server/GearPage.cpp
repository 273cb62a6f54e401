#include "features/equipment/server/GearPage.h"

#include "features/equipment/server/InventoryPage.h"
#include "features/equipment/server/PropPins.h"
#include "server/GameDataPage.h"

namespace Game {

namespace {

bool isUnlimited(const ServerCall& call, const std::string& ballId) {
    const auto ball = gameDataOf(call.server).ballProgressionConfig.valueOr(ballId);
    return ball && ball->refillType == RefillType::unlimited;
}

// The chosen ball, or an unlimited one when it is used up. None when the player has neither.
std::shared_ptr<InventoryBall> ballToPlay(ServerCall& call, const Inventory& inventory, const InventoryBag& bag) {
    const auto* chosen = inventory.balls.get(bag.selectedBallId);
    if (chosen && ((*chosen)->quantity > 0 || isUnlimited(call, bag.selectedBallId))) return *chosen;
    for (auto& [id, ball] : inventory.balls)
        if (isUnlimited(call, id)) return ball;
    return nullptr;
}

// A pin with a task is left alone where it cannot pay.
bool isOfUse(const ServerCall& call, const PinProgressionItem* pin, const Occasion& on, int tour) {
    const auto* prop = dynamic_cast<const PropPinProgressionItem*>(pin);
    return !prop || canPay(call, *prop, on, tour);
}

}

GearUsedUp useUpGear(ServerCall& call, const Occasion& on, int tour) {
    GearUsedUp used;
    Inventory& inventory = inventoryOf(call);
    const InventoryBag* bag = bagOf(inventory);
    if (!bag) return used;
    if (const auto ball = ballToPlay(call, inventory, *bag)) {
        used.ballId = ball->ballId;
        if (!isUnlimited(call, ball->ballId)) --ball->quantity;
        int latest = 0;  // the lower, the later
        for (auto& [id, each] : inventory.balls) latest = std::min(latest, each->lastUsedIndex.value_or(0));
        ball->lastUsedIndex = latest - 1;
        tellChanged(call, ball);
    }
    for (auto& id : bag->selectedPinIds) {
        const auto* pin = inventory.pins.get(id);
        if (!pin || (*pin)->quantity <= 0) continue;
        const auto definition = gameDataOf(call.server).pinProgressionConfig.valueOr(id);
        if (!isOfUse(call, definition.get(), on, tour)) continue;
        used.pinIds.push_back(id);
        if (definition && definition->refillType == RefillType::unlimited) continue;
        --(*pin)->quantity;
        tellChanged(call, *pin);
    }
    wearPins(call, on, used.pinIds);
    call.server.tell(call, used);
    return used;
}

}
