#pragma once
#include "engine/interface/Button.h"
#include "engine/interface/LayoutGroup.h"
#include "engine/interface/Picture.h"
#include "engine/picture/ParticleSystem.h"

// Small components with which a blueprint places, sizes and compares elements.
namespace Game {

using namespace engine;

// Once an element has been laid out, asks the layout for a height that fits its width, or for a width that fits its
// height.
class LayoutElementAspectRatio : public Component {
public:
    enum class Dimensions { width, height };
    Ref<LayoutElement> layoutElement;  // the one on its own node when none is named
    Ref<Element> rectTransform;        // its own element, too
    float aspectRatio = 1;             // the side that is given, divided by the one that is set
    // The side that is set.
    Dimensions maintainDimension = Dimensions::height;
    void SetLayoutElement();
    void enabled() override;
    void disabled() override;
    static void describe(Fields<LayoutElementAspectRatio>& f);
};

// Fires events on all items below a node, one after the other.
class LayoutItemEvent : public Component {
public:
    Event<> OnEnter, OnExit;
    void SendEnterMessage(float delay);  // seconds
    void SendExitMessage(float delay);
    void destroyed() override;
    static void describe(Fields<LayoutItemEvent>& f);
};
class LayoutItemEventManager : public Component {
public:
    float enterDelayIncrement = 0.1f, exitDelayIncrement = 0;
    void TriggerMessages(bool enter);
    static void describe(Fields<LayoutItemEventManager>& f);
};

// Keeps elements over another one and as large as it, whatever their parents are.
class MatchRectPosition : public Component {
public:
    Ref<Element> leaderRect;
    std::vector<Ref<Element>> followerRects;
    void SetLeaderRect(Element* leader) { leaderRect = leader; }
    void SetFollowerRectsActive(bool active);
    void lateUpdate() override;
    static void describe(Fields<MatchRectPosition>& f);
};

// Turns its upper side to the target, and makes a pointer long enough to reach it.
class RectLookAtTarget : public Component {
public:
    bool lookAt = true, stretch = false;
    Ref<Element> targetRect, pointerRect;  // its own element when no pointer is named
    float padding = 0;                     // how far the pointer ends before the target
    void lateUpdate() override;
    static void describe(Fields<RectLookAtTarget>& f);
};

// Reports in each frame whether its element lies over the target: the one that is named, or a marked one above it.
class RectOverlapTarget : public Component {
public:
    static void describe(Fields<RectOverlapTarget>&) {}
};
class RectOverlapEvent : public Component {
public:
    Event<> onOverlapTrue, onOverlapFalse;
    Ref<Toggle> toggle;
    Ref<Element> targetRect;
    void created() override;
    void started() override;
    void lateUpdate() override;
    static void describe(Fields<RectOverlapEvent>& f);
};

// Makes particles come out of the whole area of the element.
class RectSizeToParticleSystem : public Component {
public:
    Ref<Element> rectTransform;     // its own when none is named
    Ref<ParticleSystem> particles;  // the one on its own node when none is named
    bool runConstantly = false;
    void SetEmitterShapeSize();
    void enabled() override;  // in the next frame, when the element has its size
    void disabled() override;
    void update() override;
    static void describe(Fields<RectSizeToParticleSystem>& f);
};

class LayerSetter : public Component {
public:
    int layerNumber = -1;
    void OnSetLayerNow();
    static void describe(auto& f) {
        f("layerNumber", &LayerSetter::layerNumber);
        f.method("OnSetLayerNow", &LayerSetter::OnSetLayerNow);
    }
};
class RuntimeObjectName : public Component {
public:
    std::string runtimeName;
    void created() override;
    static void describe(auto& f) { f("runtimeName", &RuntimeObjectName::runtimeName); }
};

// Shows how much curl the player has put on the swing: a bar for each side, full at 60 degrees.
class SwingCurlIndicator : public Component {
public:
    Ref<Picture> leftImage, rightImage;
    Ref<Node> rotationTransform;
    void created() override;
    void update() override;
    static void describe(Fields<SwingCurlIndicator>& f);

private:
    float lastAngle = 0;
};

}
