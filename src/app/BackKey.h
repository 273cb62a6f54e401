#pragma once
#include "ui/views/UIManager.h"

namespace Game {

// The device's back key: closes the newest popup, else asks the screen or the game that is running, else offers to
// leave. One press at a time.
class BackKey : public Component {
public:
    bool allowQuit = false;  // the server says whether the game may be left this way

    // Handles a press that ended in this frame; false when there was none, and nothing goes on from the one before.
    bool handle();

    void created() override;

private:
    void closePopup(UILayer& popups);
    void goBack(UIScreen& screen);
    void goHome();
    void askToLeave();

    std::int64_t releaseFrame = -1;
    bool isFieldLeft = false;  // the press ended a player's writing, and nothing else
    bool isBusy = false;
};

}
