#pragma once
#include "play/ui/TutorialBox.h"

namespace Game {

// What the tutorials of swing and putt share: a hand that shows how to pull the ball, a sign where to let go, and a box
// with the next step. Later on, the hand also helps players who hesitate.
class ShotTutorial : public Component {
public:
    float currentPower = 0;  // as the interface had it at the last step
    int numTries = 1;

    // Sets how the ball is to be pulled: the hand moves that way, and the sign stands at its end.
    void showWay(const Vec2& way);
    void setBallHeld(bool isHeld);  // while the player holds the ball, the hand would be in the way

    static void describe(Fields<ShotTutorial>& f);

protected:
    static constexpr Seconds fadeInTime{0.3};

    void appear(const Ref<CanvasGroup>& sign);
    void disappear(const Ref<CanvasGroup>& sign, Seconds duration);
    void showBox(const Ref<TutorialBox>& box);
    void hideBox();
    void report(const char* what, float how);  // a failed try

    // The hand is part of its group, at the ball, and repeats its move.
    Ref<CanvasGroup> handAnimationGroup, releaseHereGroup;
    Ref<Element> hand;
    Vec2 handWay{0, -500};
    Ref<TutorialBox> currentTutorialBox;

private:
    void moveHand();
    bool isBallHeld = false;
    Tween handTween;
};

}
