#pragma once
#include "app/ScreenFlow.h"

namespace Game {

// Takes the player to where the link leads that opened the game: to the main menu or the store. Links to other places
// wait for the screens that know them.
class DeepLinkGuide : public Component {
public:
    static constexpr const char* DEEP_LINK_LOCK = "DEEP_LINK_LOCK";

    bool isReady = false;  // the start is over, and the player may be taken elsewhere
    void follow();         // each frame in which nothing else is going on
    bool rewardRequested() const;

private:
    void open(const std::string& path);
};

}
