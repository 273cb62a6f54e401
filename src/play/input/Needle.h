#pragma once
#include "play/input/SwingEvents.h"

namespace Game {

// The needle of an accuracy meter, which goes from one end of its arc to the other and back. Angles in degrees, 0 in
// the middle. What it does is told by the event that it keeps.
class Needle {
public:
    explicit Needle(float widestAngle) : widest(widestAngle) { reset(); }

    NeedlePositionUpdateEvent state;

    void reset();                    // a little before the middle, on its way
    void setOff(double secondsAgo);  // the same, when the finger pulled far enough between two frames
    // One frame, at so many seconds for there and back. True when it turned around.
    bool advance(float roundTrip);
    // To where it was so many seconds before this frame, but not before the last one: there the ball was let go.
    void goBack(double seconds);
    float angle() const;
    // Whether the next frame brings it to the middle or past it, going on as it went from there to here. Not after a
    // jump.
    static bool isAboutToPassMiddle(float from, float to);

private:
    float widest;
    std::optional<float> firstStep;  // seconds
    float lastStep = 0;              // share of its way in the last frame
};

}
