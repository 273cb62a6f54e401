#pragma once
#include "app/ScreenFlow.h"

namespace Game {

// Takes the player to where a link leads that opened the game: to the main menu or the store. Links to other places
// wait for the screens that know them.
class DeepLinkGuide : public Component {
public:
    static constexpr const char* DEEP_LINK_LOCK = "DEEP_LINK_LOCK";

    bool isReady = false;  // the start is over, so the player may be led elsewhere
    void follow();         // called in each frame in which nothing else is going on
    bool rewardRequested() const;
};

}
