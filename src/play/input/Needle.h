#pragma once
#include "core/collections/CircularBuffer.h"
#include "play/input/SwingEvents.h"

namespace Game {

// The needle of an accuracy meter, which goes from one end of its arc to the other and back. Angles are in degrees, 0
// in the middle. Its state is kept in the event that tells about it.
class Needle {
public:
    explicit Needle(float widestAngle) : widest(widestAngle) { reset(); }

    NeedlePositionUpdateEvent state;

    void reset();                    // a little before the middle, on its way
    void setOff(double secondsAgo);  // the same, when the finger pulled far enough between two frames
    // Moves on by one frame; `roundTrip` is the seconds for there and back. True when the needle turned around.
    bool advance(float roundTrip);
    // Goes back to where it was seen that many seconds before this frame, when the ball was let go.
    void goBack(double seconds);
    float angle() const;
    // Whether the next frame will bring the needle to the middle or past it, if it goes on as it did between these two
    // angles. False after a jump.
    static bool isAboutToPassMiddle(float from, float to);

private:
    struct Step {
        float share = 0;     // of its way from one end to the other
        double seconds = 0;  // that the frame took
    };
    bool move(float share);  // true when it turned around

    float widest;
    std::optional<float> firstStep;  // seconds
    CircularBuffer<Step> steps{8};   // of the last frames, the newest first
};

}
