#pragma once
#include "play/ui/TutorialBox.h"

namespace Game {

// What the tutorials of swing and putt share: a hand that shows how to pull the ball, a sign where to let go, and a box
// with the next step. The hand also helps who hesitates later on.
class ShotTutorial : public Component {
public:
    float currentPower = 0;  // as the interface had it at the last step
    int numTries = 1;

    // How the ball is to be pulled: there goes the hand, and there is the sign where to let go.
    void showWay(const Vec2& way);
    void setBallHeld(bool isHeld);  // by the player's own hand: then the other one is in its way

    static void describe(Fields<ShotTutorial>& f);

protected:
    static constexpr Seconds fadeInTime{0.3};

    void appear(const Ref<CanvasGroup>& sign);
    void disappear(const Ref<CanvasGroup>& sign, Seconds duration);
    void showBox(const Ref<TutorialBox>& box);
    void hideBox();
    void report(const char* what, float how);  // a failed try

    // The hand lies in its group, at the ball; it goes this way again and again.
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
