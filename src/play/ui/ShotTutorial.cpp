/*
 * Fades the signs of a shot tutorial in and out, keeps the hand moving, and tracks the one box
 * that is on screen. isBallHeld overrules requests to show the hand, and handWay sets where both
 * the hand and the release sign end up.
 */
#include "play/ui/ShotTutorial.h"

#include "core/AnalyticsServiceApi.h"
#include "engine/tween/MotionSetting.h"

namespace Game {

static constexpr Seconds handTime{1.6};

void ShotTutorial::describe(Fields<ShotTutorial>& f) {
    f("handAnimationGroup", &ShotTutorial::handAnimationGroup);
    f("releaseHereGroup", &ShotTutorial::releaseHereGroup);
    f("hand", &ShotTutorial::hand);
    f.optional("handWay", &ShotTutorial::handWay);
}

void ShotTutorial::showWay(const Vec2& way) {
    handWay = way;
    Element::on(releaseHereGroup->node()).setAnchoredPosition(way);
}

void ShotTutorial::setBallHeld(bool isHeld) {
    constexpr Seconds fadeOutTime{0.1};
    // Set before appear is called, because appear refuses the hand while this is true.
    isBallHeld = isHeld;
    if (isHeld)
        disappear(handAnimationGroup, fadeOutTime);
    else
        appear(handAnimationGroup);
}

void ShotTutorial::appear(const Ref<CanvasGroup>& sign) {
    if (isBallHeld && sign == handAnimationGroup) return;
    sign->node().setActive(true);
    sign->fadeTo(1, fadeInTime);
    if (sign == handAnimationGroup) moveHand();
}

void ShotTutorial::disappear(const Ref<CanvasGroup>& sign, Seconds duration) {
    if (!sign->node().isActive()) return;
    Tween fade = sign->fadeTo(0, duration).onComplete([sign] { sign->node().setActive(false); });
    // With no duration the fade is finished here rather than left to a later frame, which also
    // runs the step that deactivates the node.
    if (duration == Seconds(0)) fade.finish();
}

void ShotTutorial::moveHand() {
    handTween.kill();
    if (world().part<MotionSetting>().isReduced()) return hand->setAnchoredPosition(handWay);
    handTween = tween(hand.get(), Vec2(0), handWay, handTime,
                      [this](Vec2 way) {
                          hand->setAnchoredPosition(way);
                          // The loop has no end of its own, so it stops itself once the group is
                          // inactive.
                          if (!handAnimationGroup->node().isActive()) handTween.kill();
                      })
                    .ease(Ease::inOutCubic)
                    .loops(-1)
                    .onRealTime();
}

void ShotTutorial::showBox(const Ref<TutorialBox>& box) {
    currentTutorialBox = box;
    if (box) box->show();
}

void ShotTutorial::hideBox() {
    if (currentTutorialBox) currentTutorialBox->hide();
    currentTutorialBox = nullptr;
}

void ShotTutorial::report(const char* what, float how) {
    AnalyticsUtils::post("ftue-step-info", {{"WHAT", what}, {"HOW", how}, {"TRIES", numTries}, {"MODE", "ftue"}});
    // Raised after the post, so the first failed try is sent as number 1.
    ++numTries;
}

}
