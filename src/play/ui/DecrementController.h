#pragma once
#include "assets/WebImage.h"
#include "engine/interface/Label.h"
#include "models/Inventory.h"
#include "models/ReplayAction.h"

namespace Game {

struct SidebandData;

// One ball or pin, and how many are left.
class DecrementItem : public Component {
public:
    Ref<Label> itemCount;
    Ref<WebImage> itemImage;
    static void describe(Fields<DecrementItem>& f);
};

// Shows after a shot which of the player's limited balls and pins it has used up, once the server has said so.
class DecrementController : public Component {
public:
    static constexpr std::size_t mostPins = 3;
    using Pins = std::array<bool, mostPins>;  // one for each slot
    struct DecrementControllerEvent final : UserAction<DecrementControllerEvent, "DecrementEvent"> {
        Pins showingPins{};
        bool showBallDecrement = false;
        static void describe(auto& f) {
            UserAction::describe(f), f("showingPins", &DecrementControllerEvent::showingPins);
            f("showBallDecrement", &DecrementControllerEvent::showBallDecrement);
        }
    };
    // What a blueprint does for each number of pins that were used up.
    struct StateEvent {
        Event<> callback;
        static void describe(Fields<StateEvent>& f);
    };
    std::vector<StateEvent> onWithBallDecrement;  // with no pin, one, two ...
    std::vector<StateEvent> onNoBallDecrement;    // with one pin, two ...

    void setBallInventoryItem(const InventoryBall& ball);
    void setPinInventoryItems(const std::vector<std::shared_ptr<InventoryPin>>& pins);  // a slot may be empty
    // Shows it with the server's next report.
    void showDecrement() { waitsForReport = true; }
    void showDecrement(const Pins& showingPins, bool showBallDecrement);  // at once

    void created() override;
    static void describe(Fields<DecrementController>& f);

private:
    void take(const SidebandData& report);
    void showPins(const std::vector<InventoryPin>& pins);

    Ref<DecrementItem> ballItem;
    std::vector<Ref<DecrementItem>> pinItems;
    // As they were before the shot: the report changes the player's own ones.
    std::optional<InventoryBall> currentInventoryBall;
    std::vector<std::optional<InventoryPin>> currentInventoryPins;
    bool waitsForReport = false;
};

}
