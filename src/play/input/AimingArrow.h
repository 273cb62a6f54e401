#pragma once
#include "engine/picture/LineRenderer.h"
#include "engine/tween/Tween.h"
#include "play/input/Needle.h"
#include "play/input/ShotInputApis.h"

namespace Game {

// Leans over the green in front of the ball while a putt is pulled back: an arrow that shows where the ball will go,
// and an arc with the needle for its accuracy. It has the same size on the screen wherever the ball lies.
class AimingArrow : public Component {
public:
    void init(Golfer& golferRef) { golfer = golferRef; }

    void onEnterState(IBallLauncher& launchBallHandler, bool isReplay);
    void reset();  // hidden
    // `secondsAgo`: when the needle set off.
    void displayAccuracyMeter(bool isShown, double secondsAgo = 0);
    bool accuracyMeterShowing() const { return isShown; }

    // `direction` is one of the course. `angleScale` says how near it is to the widest angle that can be
    // aimed, from 0 to 1.
    void setDirection(const Vec3& direction, float angleScale);
    void setStraightZone(float accuracy);  // up to here a putt goes straight

    void updateNeedleSpeedAttributes(IBallLauncher& launchBallHandler);
    float getAccuracy();  // moves the needle on by a frame; -1 to 1
    float stoppedAt() const;
    void stopNeedle(double secondsAgo);      // the player let go where it was seen that long before this frame
    void showResult(PuttingShotType grade);  // shows for a moment how good the putt was, where the ball lay
    bool isNeedleActive() const { return needle.state.isActive; }

    // For a recorded putt.
    void updateNeedleAttributes(const NeedleAttributesUpdateEvent& recorded) { needleAttributes.set(recorded); }
    void updateNeedlePosition(const NeedlePositionUpdateEvent& recorded);

    static float getScale(const Node& node, const Camera* camera, float idealFrustumHeight);

    void created() override;
    void lateUpdate() override;
    static void describe(Fields<AimingArrow>& f);

private:
    void showAngle(float angle);
    void colorBand(const Gradient& colors);
    void endResult();
    float sizeInPicture(const Camera& camera, float scale) const;
    float sizeBesideCup(const Camera& camera, float scale) const;

    float idealFrustumHeight = 30;  // feet: at this height of the view the arrow has its own size
    float offset = 0.02f;           // feet above the ball
    float radius = 6;               // of the arc
    Ref<LineRenderer> band, middle, hand, head;

    Ref<Golfer> golfer;
    Needle needle{40};
    Gradient bandColors;  // as the blueprint has them
    Tween resultStays;
    NeedleAttributesUpdateEvent needleAttributes;
    float accuracyAngle = 0, straightZone = 0;
    bool isReplay = false, isShown = false;
};

// The line between a ball and the finger that pulls it back.
class PuttPullBackLine : public Component {
public:
    void displayPullBackLine(bool isShown);
    bool pullBackLineShowing() const { return isShowing; }
    void reset() { displayPullBackLine(false); }
    void setPositions(const Vec3& start, const Vec3& end);  // places on the course

    void created() override;
    static void describe(Fields<PuttPullBackLine>& f);

private:
    Ref<LineRenderer> ballLine;
    bool isShowing = false;
    Tween lineTween;
};

}
