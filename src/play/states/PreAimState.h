#pragma once
#include "core/collections/Pair.h"
#include "play/states/MessageStates.h"

namespace Game {

// Comes before each shot: the camera moves to where the player aims or putts from, and a message is shown if there is
// one. The state is done when both have finished. The camera then films on for the next state.
class PreAimState : public MessageState, public IStateUIDone {
public:
    // --- set by the mode before an entry, as is the message
    bool skipUI = false, skipCameraInit = false;  // that half counts as finished
    bool enableQuickTransition = false;
    bool restoreAimingCameraInfo = false;  // the camera goes back to where it was:
    std::optional<Pair<Vec3, Vec3>> aimingCameraInfo;
    bool rematchRequested = false;  // carried for head-to-head matches

    void hurry();  // the message ends at once; the camera finishes its move
    void uiDone() override;
    void onEnterState() override;

private:
    GolfCameraSequence* makeCamera();

    // The two halves of the present entry.
    Promise<> cameraIsDone, uiIsDone;
};

}
