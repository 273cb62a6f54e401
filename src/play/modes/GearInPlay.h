#pragma once
#include "core/events/Published.h"
#include "engine/object/Event.h"
#include "play/modes/GearEvents.h"

namespace Game {

class Golfer;
class GolfGameModeBaseDriver;

// What the local player plays with: his clubs, the ball and the pins.
//
// Ball and pins are settled with the first shot of a hole, in practice with each shot for itself; until then what he
// chooses counts at once, also in the middle of a swing, which begins anew. Clubs may be changed before each shot. What
// comes while a ball is on its way waits for the next shot, and a mode that lends him its own things hears none of it.
//
// Each time the golfer gets them at once, then the mode is told, and a frame later everybody who subscribes to the
// events of GearEvents.h. Who subscribes later hears the present choice.
class GearInPlay final : public Object {
public:
    explicit GearInPlay(GolfGameModeBaseDriver& mode) : mode(mode) {}

    // --- from one moment to the next
    void beginHole();  // from here on, what lies in his bag counts
    void beginShot();  // it is about to be set up
    void lockIn();     // it is on its way

    // --- for modes that settle it themselves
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

    bool isPlayersOwn() const;  // and not lent: what he chooses counts

    // While the mode is loaded: only then anybody is told, and the player's picks count.
    void begin();
    void end();

private:
    using Pins = std::vector<std::shared_ptr<InventoryPin>>;
    const SelectedGamePlayBallEvent& presentBall();
    const SelectedGamePlayPinEvent& presentPins();
    void followInventory();
    const InventoryBag* bag() const;  // none when the mode knows no player
    std::shared_ptr<InventoryBall> usableBall(const std::string& ballId) const;
    Pins usablePins(const std::vector<std::string>& pinIds) const;
    // Whether they are others than he has: then he gets them.
    bool takeBall(const std::string& ballId);
    bool takePins(const std::vector<std::string>& pinIds);
    bool takeClubs();

    GolfGameModeBaseDriver& mode;
    std::optional<SelectedGamePlayBallEvent> lastBall;
    std::optional<SelectedGamePlayPinEvent> lastPins;
    bool isShotUnderWay = false;  // from its launch until the next one is set up
    std::unique_ptr<Published<SelectedGamePlayBallEvent>> balls;
    std::unique_ptr<Published<SelectedGamePlayPinEvent>> pins;
    std::unique_ptr<Published<SelectedGamePlayClubsEvent>> clubs;
};

// To any golfer, also one whom records play: what he holds, and what his next shot is computed with.
void giveBall(Golfer& golfer, std::shared_ptr<InventoryBall> ball);
void givePins(Golfer& golfer, std::vector<std::shared_ptr<InventoryPin>> pins);  // a slot may be empty

}
