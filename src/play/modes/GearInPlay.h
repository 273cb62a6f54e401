#pragma once
#include "core/events/Published.h"
#include "engine/object/Event.h"
#include "play/modes/GearEvents.h"

namespace Game {

class Golfer;
class GolfGameModeBaseDriver;

// The ball and the pins that the local player plays with. They change when a mode settles them at the start of a hole,
// when the player picks others while he aims, and when a shot locks them in: from then on what he picks counts no more.
//
// Each time the golfer gets them at once, then the mode is told, and a frame later everybody who subscribes to
// SelectedGamePlayBallEvent or SelectedGamePlayPinEvent. Who subscribes later hears the present choice.
class GearInPlay final : public Object {
public:
    explicit GearInPlay(GolfGameModeBaseDriver& mode) : mode(mode) {}

    // A ball that is used up is replaced by the first unlimited one, unless it is locked in.
    void setCorrectBallAndPublish(const std::string& selectedBallId, bool lockedIn);
    // Pins that are used up or not owned leave their slot empty, unless they are locked in.
    void setCorrectPinAndPublish(const std::optional<std::vector<std::string>>& selectedPinIds, bool lockedIn);
    void publishSelectedGamePlayBallEvent(std::shared_ptr<InventoryBall> ball, bool lockedIn);
    void publishSelectedGamePlayPinEvent(std::optional<std::vector<std::shared_ptr<InventoryPin>>> pins, bool lockedIn);

    std::shared_ptr<InventoryBall> ownedBall(const std::string& ballId) const;  // or none, as the next one
    std::shared_ptr<InventoryPin> ownedPin(const std::string& pinId) const;

    Event<const SelectedGamePlayBallEvent&> onBall;  // for the mode: the golfer has it
    Event<const SelectedGamePlayPinEvent&> onPins;

    // While the mode is loaded: only then anybody is told, and the player's picks count.
    void begin();
    void end();

private:
    const SelectedGamePlayBallEvent& presentBall();
    const SelectedGamePlayPinEvent& presentPins();
    void followInventory();

    GolfGameModeBaseDriver& mode;
    std::optional<SelectedGamePlayBallEvent> lastBall;
    std::optional<SelectedGamePlayPinEvent> lastPins;
    std::unique_ptr<Published<SelectedGamePlayBallEvent>> balls;
    std::unique_ptr<Published<SelectedGamePlayPinEvent>> pins;
};

// To any golfer, also one whom records play: what he holds, and what his next shot is computed with.
void giveBall(Golfer& golfer, std::shared_ptr<InventoryBall> ball);
void givePins(Golfer& golfer, std::vector<std::shared_ptr<InventoryPin>> pins);  // a slot may be empty

}
