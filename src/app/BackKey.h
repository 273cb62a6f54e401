#pragma once
#include "ui/views/UIManager.h"

namespace Game {

// Handles the device's back key. It closes the newest popup, or asks the current screen or game, or offers to leave the
// game. One press is handled at a time.
class BackKey : public Component {
public:
    bool allowQuit = false;  // set by the server: the game may be left this way

    // Call this while touches are kept away. When that lasts long, the key ends it; true if the press has more to do.
    bool endsLongWait();
    // Handles a press that ended in this frame. False when there was no press and the last one has been dealt with.
    bool handle();

    void created() override;

private:
    void closePopup(UILayer& popups);
    void goBack(UIScreen& screen);
    void goHome();
    void askToLeave();

    std::int64_t releaseFrame = -1;
    bool isFieldLeft = false;  // the press ended text input, and does nothing else
    bool isBusy = false;
};

}
