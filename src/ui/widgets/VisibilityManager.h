#pragma once
#include "engine/animation/Animator.h"
#include "ui/widgets/VisibilityCount.h"

namespace Game {

// The one that tween managers and animators count; canvases wait by frames, whatever the clock of the game does.
class VisibilityManager : public VisibilityCount {
public:
    bool IsVisible() const { return visible > 0; }
    void SwitchOn() { setVisible(1); }  // whoever asked before
    void SwitchOff() { setVisible(0); }
    void stopCanvasDisableStepperIfExists() override;
    static void describe(Fields<VisibilityManager>& f);

private:
    void disableCanvasesLater() override;
};

// What is drawn or touched on a node is switched off with it only when it says so here, whatever its class.
class IDisableUIWhenInvisible {
protected:
    ~IDisableUIWhenInvisible() = default;
};

// A UIComponentDisabler leaves alone what stands on this node.
class UIComponentDisablerIgnore : public Component {
public:
    bool includeChildren = false;  // and all inside
    static void describe(Fields<UIComponentDisablerIgnore>& f) {
        f.optional("includeChildren", &UIComponentDisablerIgnore::includeChildren);
    }
};

// Switches everything off that is drawn or touched on its node and below, one frame after it was told to: a hidden part
// of a screen costs nothing.
class UIComponentDisabler : public Component {
public:
    std::vector<Ref<Component>> components;  // found when the blueprint is built
    bool allowPopulationOnlyOnce = false;

    void populateComponents();
    void populateComponentOnce();
    Routine disableComponents();  // runs on whoever starts it
    void disableComponentsRoutine();
    void enableComponents();  // a switching off that waits is given up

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

// In an animator's "off" state: what belongs to it is switched off and counted down, and comes back with the next
// state.
class OffStateBehaviour : public AnimatorBehaviour {
public:
    void stateEntered(Animator& animator) override;
    void stateLeft(Animator& animator) override;
    static void describe(Fields<OffStateBehaviour>& f) { f.inherit<AnimatorBehaviour>(); }

private:
    bool firstEntry = true;  // nobody has counted it up before
};

// In such a state the canvases and cameras of the node's VisibilityManager are off, whatever its count.
class VisibilityZeroBehaviour : public AnimatorBehaviour {
public:
    void stateEntered(Animator& animator) override;
    void stateLeft(Animator& animator) override;
    static void describe(Fields<VisibilityZeroBehaviour>& f) { f.inherit<AnimatorBehaviour>(); }

private:
    Ref<VisibilityManager> visibilityManager;
};

}
