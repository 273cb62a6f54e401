#pragma once
#include "engine/interface/Button.h"
#include "engine/interface/Picture.h"
#include "ui/repertoire/EventMessengers.h"

// Components that switch between looks and pages by number, for code. Blueprints use their own states, which have
// names.
namespace Game {

// Steps from one state's number to the next; after the last one comes the first.
struct StateSteps {
    static int next(int active, std::size_t count) { return active + 1 >= int(count) ? 0 : active + 1; }
    static int previous(int active, std::size_t count) {
        return active >= 1 && active <= int(count) ? active - 1 : int(count) - 1;
    }
    static int other(int active, std::size_t count);  // a random one other than `active`, if there is any
};

// Shows the nodes of one state and hides all others among its children. State -1 hides everything.
class SceneNodeStateManager : public Component {
public:
    struct State {
        std::string stateName;
        bool allowRefresh = false;  // going to the active state again counts
        bool active = false;
        std::vector<Ref<Node>> enableObjects;
        Event<> onStateActive;  // before the nodes change
        static void describe(Fields<State>& f);
    };
    std::vector<State> states;
    std::vector<Ref<Node>> objectsInAllStates;
    std::vector<Ref<Node>> allSceneNodes;  // its children, unless the blueprint says others

    void GoToState(int requestedIndex);
    void GoToNextState() { GoToState(StateSteps::next(activeState, states.size())); }
    void GoToPreviousState() { GoToState(StateSteps::previous(activeState, states.size())); }
    void GoToRandomState() { GoToState(StateSteps::other(activeState, states.size())); }
    int getActiveState() const { return activeState; }

    void created() override;
    static void describe(Fields<SceneNodeStateManager>& f);

private:
    int activeState = -1, previousIndex = -1;
    bool allowRefresh = false;
};

// Gives some graphics other colours in each state, at once or over a while.
class ColorStateManager : public Component {
public:
    struct Item {
        Ref<Graphic> graphic;
        Color color{1, 1, 1, 1};
        float tweenDelay = 0, tweenDuration = 0;  // seconds
        bool isGreyed = false;
        static void describe(Fields<Item>& f);
    };
    struct State {
        std::string stateName;
        bool active = false;
        std::vector<Item> graphics;
        Event<> onStateEnter;
        static void describe(Fields<State>& f);
    };
    int activeState = 0;  // shown each time the component is enabled
    std::vector<State> states;

    void SnapToState(int index) { goTo(index, How::AtOnce); }
    void TweenToState(int index) { goTo(index, How::Smoothly); }
    void SnapToNextState() { SnapToState(StateSteps::next(activeState, states.size())); }
    void TweenToNextState() { TweenToState(StateSteps::next(activeState, states.size())); }
    void SnapToPreviousState() { SnapToState(StateSteps::previous(activeState, states.size())); }
    void TweenToPreviousState() { TweenToState(StateSteps::previous(activeState, states.size())); }
    void TweenToRandomState() { TweenToState(StateSteps::other(activeState, states.size())); }
    void KillTweens();

    void enabled() override;
    void disabled() override { KillTweens(); }
    static void describe(Fields<ColorStateManager>& f);

private:
    enum class How { AtOnce, Smoothly };
    void goTo(int index, How how);
    int previousIndex = -1;
    std::vector<Tween> tweenList;
};

// Sends "true" to the messengers of one state and "false" to all others.
class BooleanEventStateManager : public Component {
public:
    struct State {
        std::string stateName;
        bool allowRefresh = false;
        bool active = false;
        std::vector<Ref<BooleanEventMessenger>> BooleanEventMessengers;
        Event<> onStateActive;
        static void describe(Fields<State>& f);
    };
    std::vector<State> states;
    std::vector<Ref<BooleanEventMessenger>> messengersInAllStates;
    std::vector<Ref<BooleanEventMessenger>> allMessengers;  // the ones named above, unless the blueprint names others

    void GoToState(int requestedStateIndex);
    void GoToNextState() { GoToState(StateSteps::next(activeState, states.size())); }
    void GoToPreviousState() { GoToState(StateSteps::previous(activeState, states.size())); }
    void GoToActiveState();  // again, even if the state does not allow a refresh

    void created() override;
    void enabled() override;
    static void describe(Fields<BooleanEventStateManager>& f);

private:
    int activeState = -1;
};

// A bar that shows whether something would be better or worse than it is now.
class ComparisonProgressBar : public Component {
public:
    enum class States { Normal, Better, Worse };
    Ref<Picture> TargetFillImage;
    States State = States::Normal;
    PictureName NormalFill, BetterFill, WorseFill;  // without a picture, the colour is used
    Color NormalColor{1, 1, 1, 1}, BetterColor{1, 1, 1, 1}, WorseColor{1, 1, 1, 1};

    void SwitchState();
    void update() override;
    static void describe(Fields<ComparisonProgressBar>& f);

private:
    States lastState = States::Normal;
};

}
