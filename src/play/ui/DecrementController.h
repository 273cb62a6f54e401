#pragma once
#include "assets/WebImage.h"
#include "core/events/EventBus.h"
#include "engine/interface/Label.h"
#include "models/Inventory.h"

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
    struct DecrementControllerEvent : EventBase {
        std::vector<bool> showingPins;  // one for each slot
        bool showBallDecrement = false;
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
    void showDecrement(const std::vector<bool>& showingPins, bool showBallDecrement);  // at once

    void created() override;
    static void describe(Fields<DecrementController>& f);

private:
    static constexpr std::size_t mostPins = 3;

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
