#pragma once
#include "engine/animation/Animator.h"
#include "engine/interface/Canvas.h"
#include "engine/picture/Camera.h"

namespace Game {

using namespace engine;

struct VisibilityManagerEvents {
    Event<> onShow, onHidden;
    static void describe(auto& f) {
        f.event("onShow", &VisibilityManagerEvents::onShow);
        f.event("onHidden", &VisibilityManagerEvents::onHidden);
    }
};

// Counts who needs its canvases and cameras, and switches them off while nobody does. Canvases wait a while first, so
// that a part that comes back soon does not flicker. The derived classes decide which clock that wait uses.
class VisibilityCount : public Component {
public:
    std::vector<Ref<Canvas>> disableCanvasesWhenOff;
    std::vector<Ref<Camera>> disableCamerasWhenOff;
    VisibilityManagerEvents events;
    float disableCanvasesDelayTime = 2.5f;  // seconds

    void IncrementVisible();
    void DecrementVisible();
    int getVisible() const { return visible; }  // how many need it now
    // Changes neither the count nor fires events.
    void setCamerasCanvasesAndComponentsEnabled(bool enabled);
    void setCanvasesEnabled(bool enabled);
    void setCamerasEnabled(bool enabled);
    virtual void stopCanvasDisableStepperIfExists() = 0;

    void created() override { visible = 0; }
    void enabled() override { setCamerasCanvasesAndComponentsEnabled(visible > 0); }
    void destroyed() override { stopCanvasDisableStepperIfExists(); }
    static void describe(Fields<VisibilityCount>& f);

protected:
    virtual void disableCanvasesLater() = 0;  // must end with switchCanvases(false)
    void switchCanvases(bool enabled);
    void setVisible(int count);
    int visible = 0;
};

// The visibility count that tween managers and animators use. Its canvases wait by frames, so the clock of the game
// does not matter.
class VisibilityManager : public VisibilityCount {
public:
    bool IsVisible() const { return visible > 0; }
    void SwitchOn() { setVisible(1); }  // whatever the count was before
    void SwitchOff() { setVisible(0); }
    void stopCanvasDisableStepperIfExists() override;
    static void describe(Fields<VisibilityManager>& f);

private:
    void disableCanvasesLater() override;
};

// Marks a component that a UIComponentDisabler may switch off together with its node, whatever its class.
class IDisableUIWhenInvisible {
protected:
    ~IDisableUIWhenInvisible() = default;
};

// Marks a node whose components a UIComponentDisabler leaves alone.
class UIComponentDisablerIgnore : public Component {
public:
    bool includeChildren = false;  // also for everything inside
    static void describe(auto& f) { f.optional("includeChildren", &UIComponentDisablerIgnore::includeChildren); }
};

// Switches off everything that is drawn or touched on its node and below, one frame after it was told to, so that a
// hidden part of a screen costs nothing.
class UIComponentDisabler : public Component {
public:
    std::vector<Ref<Component>> components;  // found when the blueprint is built
    bool allowPopulationOnlyOnce = false;

    void populateComponents();
    void populateComponentOnce();
    Routine disableComponents();  // runs as a routine of the component that starts it
    void disableComponentsRoutine();
    void enableComponents();  // also cancels a switch-off that is still waiting

    void created() override { populateComponentOnce(); }
    static void describe(Fields<UIComponentDisabler>& f);

private:
    void collect(Node& from);
    void setAll(bool enabled);
    bool hasPopulated = false;
};

class UIComponentDisablerMessenger : public Component {
public:
    Ref<UIComponentDisabler> uiComponentDisabler;
    void OnEnableComponents();
    void OnDisableComponents();
    static void describe(Fields<UIComponentDisablerMessenger>& f);
};

// An animator's "off" state: on entering it, the animator's parts are switched off and counted down; the next state
// brings them back.
class OffStateBehaviour : public AnimatorBehaviour {
public:
    void stateEntered(Animator& animator) override;
    void stateLeft(Animator& animator) override;
    static void describe(Fields<OffStateBehaviour>& f) { f.inherit<AnimatorBehaviour>(); }

private:
    bool firstEntry = true;  // there is no count to take back yet
};

// A state in which the canvases and cameras of the node's VisibilityManager are off, whatever its count.
class VisibilityZeroBehaviour : public AnimatorBehaviour {
public:
    void stateEntered(Animator& animator) override;
    void stateLeft(Animator& animator) override;
    static void describe(Fields<VisibilityZeroBehaviour>& f) { f.inherit<AnimatorBehaviour>(); }

private:
    Ref<VisibilityManager> visibilityManager;
};

}
