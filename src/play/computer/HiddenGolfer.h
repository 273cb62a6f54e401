#pragma once
#include "play/input/Golfer.h"

namespace Game {

// Tries out shots for a golfer that the computer plays: with the same clubs, and a ball that nobody sees. It lives for
// one search; when it is removed, a search that is still running ends too.
class HiddenGolfer final : public Golfer {
public:
    // Makes one where the visible golfer's ball lies, below that golfer's node.
    static HiddenGolfer& standInFor(const Golfer& visible);

    // The flag is taken out for a short putt. Only the hidden ball is told so: the flag on the course belongs to
    // the visible players.
    bool playsWithoutFlag() const override;
    void cleanup() override { node().destroy(); }         // the bag belongs to the visible golfer
    void created() override { InGamePlayer::created(); }  // without avatar and aiming aids
};

}
