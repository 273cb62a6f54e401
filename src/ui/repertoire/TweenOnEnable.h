#pragma once
#include "engine/interface/Group.h"
#include "engine/interface/Label.h"
#include "engine/interface/LayoutGroup.h"
#include "engine/picture/Camera.h"
#include "ui/widgets/AnimatorParameterSetter.h"

// Components that move a value when they are switched on, and components that follow a distance.
namespace Game {

class TweenCameraFOVOnEnable : public Component {
public:
    Ref<Camera> camera;
    float fov = 60, startDelay = 0, duration = 2;  // degrees, seconds
    Curve animationCurve = Curve::easeInOut();
    void TweenIt(float newFov);
    void enabled() override { TweenIt(fov); }
    void disabled() override { fovTween.kill(); }
    static void describe(Fields<TweenCameraFOVOnEnable>& f);

private:
    Tween fovTween;
};

// Is closed at first and opens to the least size that the blueprint gives.
class TweenLayoutElement : public Component {
public:
    Ref<LayoutElement> layoutElement;
    bool initialOnState = false, fireOnce = true;
    float duration = 1;
    Curve animationCurve = Curve::easeInOut();
    void TweenNow(bool value);
    void created() override;
    static void describe(Fields<TweenLayoutElement>& f);

private:
    Vec2 whole{0};
    bool hasFired = false;
};

// Counts from the number on its label to the target, in the digits of the player's language.
class TweenTypesetNumericalValue : public Component {
public:
    std::int64_t TargetValue = 0;
    Ref<Label> typesetLabel;
    float tweenDuration = 1;
    Curve easeCurve = Curve::easeInOut();
    void OnTweenValue();
    void SetDuration(float duration) { tweenDuration = duration; }
    void disabled() override { counting.kill(); }
    static void describe(Fields<TweenTypesetNumericalValue>& f);

private:
    Tween counting;
};

// Moves its node to a place and an angle in the world, and then switches something else on.
class TweenTransformOnEnable : public Component {
public:
    Ref<Node> tweenTarget, chainTween;
    Vec3 position{0}, rotation{0};
    Curve positionCurve = Curve::easeInOut(), rotationCurve = Curve::easeInOut();
    float positionDuration = 2, rotationDuration = 2;
    bool tweenPosition = true, tweenRotation = true;
    void EnableChainTween();
    void created() override;
    void enabled() override;
    void disabled() override;
    static void describe(Fields<TweenTransformOnEnable>& f);

private:
    Tween posTween, rotTween;
};

// Moves its node to wherever a state says that it belongs.
class TweenTransformOnUpdate : public Component {
public:
    Vec3 position{0}, rotation{0};
    Curve curve = Curve::easeInOut();
    float duration = 2;
    void started() override;
    void update() override;
    void disabled() override { moving.kill(); }
    static void describe(Fields<TweenTransformOnUpdate>& f);

private:
    void go();
    Vec3 lastPosition{0}, lastRotation{0};
    Tween moving;
};

// Tells an animator, a group or another node how near the target is.
class TransformProximityAction : public AnimatorParameterBase {
public:
    enum class AnimatorOptions { None, SetBool, SetTrigger, SetFloat, SetBoth };
    // The second node is on while the target is within reach.
    Ref<Node> targetTransform, enableDisableMessenger;
    float actionThreshold = 20;  // units of the world
    AnimatorOptions actionOptions = AnimatorOptions::None;
    std::string animatorFloatName, animatorBoolName, animatorTriggerName;
    Ref<CanvasGroup> canvasGroup;
    float blocksRaycastsThreshold = 0.2f;
    void started() override { act(); }
    void update() override { act(); }
    static void describe(Fields<TransformProximityAction>& f);

private:
    void act();
    float lastDistance = -1, lastFloatValue = 0;
    bool lastBoolValue = false;
};

class TransformProximityScaleTarget : public Component {
public:
    static void describe(Fields<TransformProximityScaleTarget>&) {}
};
// Makes its element smaller and paler the further it is from the first such target.
class TransformProximityScale : public Component {
public:
    Ref<Element> scaleTarget;
    Ref<CanvasGroup> canvasGroup;
    float scaleThresholdDistance = 20, scaleAtThreshold = 0.8f, minimumAlpha = 0;
    bool setBlocksRaycasts = false;
    float blocksRaycastsDistance = 0.2f;
    void started() override;
    void update() override;
    static void describe(Fields<TransformProximityScale>& f);

private:
    Ref<TransformProximityScaleTarget> proximityTarget;
    float lastDistance = -1;
};

}
