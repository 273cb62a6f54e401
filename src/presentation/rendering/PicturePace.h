#pragma once
#include <optional>
#include <span>

#include "engine/picture/Scenery.h"

namespace Game {

// Share of the window's points each way, and what else makes the world's picture finer or quicker.
struct PictureStep {
    float points = 1;
    engine::PictureEdges edges = engine::PictureEdges::smooth;
    engine::PictureQuality quality = engine::PictureQuality::high;
};
// From all that there is down to what a small computer can bear.
std::span<const PictureStep> pictureSteps();

// How much of the picture a machine keeps up with. It begins with all of it, at step 0. After a second in which too many
// frames came late it goes down, several steps at once where they came much too late. After a calm while it tries the
// next better step, and waits longer each time that this was too much. Where even the last step gains little, something
// else takes the time: it goes back to where it came from, and stays there for a while.
class PicturePace {
public:
    // A frame that showed the course. Seconds: what it took, and what the screen leaves for one.
    void frame(double took, double period);
    int step() const { return now; }

private:
    // How long a frame took at a step, in seconds.
    struct Seen {
        int step;
        double took;
    };
    void judge(double period);
    void goDown(double took, int steps);
    void change(int to);

    int now = 0;
    int frames = 0, late = 0;          // of the present second
    double seconds = 0, longest = 0;   // that it has lasted, and its longest frame
    double calm = 0, patience = 20;    // seconds since something was late or changed; until the next try
    bool isTrying = false;             // the last change was a better step
    std::optional<Seen> start;         // of the present way down
    std::optional<Seen> kept;          // the way down from here was in vain
    double keeps = 0, keepsNext = 80;  // seconds for which that holds, and will hold the next time
};

}
