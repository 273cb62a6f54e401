#pragma once
#include "play/input/Golfer.h"

namespace Game {

// Tries out shots for a golfer that the computer plays: with the same clubs, and a ball that nobody sees. He lives as
// long as one train of thought; when he goes, the search that he waits for ends too.
class HiddenGolfer final : public Golfer {
public:
    // Where the visible golfer's ball lies, below his node.
    static HiddenGolfer& standInFor(const Golfer& visible);

    // A player takes the flag out for a short putt. The one on the course is the visible players' alone.
    bool playsWithoutFlag() const override;
    void cleanup() override { node().destroy(); }         // the bag is the other one's
    void created() override { InGamePlayer::created(); }  // without avatar and aiming aids
};

}
