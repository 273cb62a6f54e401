#pragma once
#include "ui/widgets/AnimatorParameterSetter.h"

// Components that go by an animator's states: they report them to the rest of a blueprint, or set what belongs to them:
//     + StateEnteredReporter
//     + StateEnteredReporterBehaviour  state=won
//     Node fanfare
//       + StateEnteredMessenger  activeStates=won
//         stateEnteredMessages  DelayTime=0.5 Messages=trumpet.PlayNow
namespace Game {

// Marks the states in which an animator is switched off at once.
class DisableAnimatorBehaviour : public AnimatorBehaviour {
public:
    void stateUpdated(Animator& animator) override { animator.setEnabled(false); }
    static void describe(Fields<DisableAnimatorBehaviour>& f) { f.inherit<AnimatorBehaviour>(); }
};

// Gives a layer of the animator its weight while an integer parameter has this value.
class AnimatorLayerWeightSetter : public AnimatorParameterBase {
public:
    std::string setLayerNamed, watchIntNamed;
    int setWeightWhenIntIs = 0;
    void SetLayerWeight();
    void started() override;
    void update() override;
    static void describe(Fields<AnimatorLayerWeightSetter>& f);

private:
    int lastIntValue = 0;
};
// Gives layers of an animator their weight while this component is enabled.
class AnimatorLayerWeightToggle : public Component {
public:
    Ref<Animator> animator;
    std::vector<std::string> layerNames;
    void enabled() override { setWeights(1); }
    void disabled() override { setWeights(0); }
    static void describe(auto& f) {
        f.optional("animator", &AnimatorLayerWeightToggle::animator);
        f("layerNames", &AnimatorLayerWeightToggle::layerNames);
    }

private:
    void setWeights(float weight);
};

// Fires its events when a state is entered. A new state cancels events of the last one that are still waiting.
class StateEnteredMessenger : public Component {
public:
    struct MessageGroup {
        std::string GroupName;  // a note for the blueprint's author
        float DelayTime = 0;    // seconds, counted in frames
        Event<> Messages;
        static void describe(Fields<MessageGroup>& f);
    };
    std::vector<std::string> activeStates;  // any other state counts as leaving these
    std::vector<MessageGroup> stateEnteredMessages, stateExitedMessages;

    void StateChanged(const std::string& newState);
    void ForceEnterState(const std::string& newState) { CheckStateNames(newState); }
    void CheckStateNames(const std::string& newState);
    void SendStateEnteredMessages() { send(stateEnteredMessages); }
    void SendStateExitedMessages() { send(stateExitedMessages); }
    void destroyed() override;
    static void describe(Fields<StateEnteredMessenger>& f);

private:
    void send(std::vector<MessageGroup>& groups);
    std::string lastState;
};

// Passes its animator's states on to the messengers on its children, or to another reporter.
class StateEnteredReporter : public Component {
public:
    std::string currentState;
    Ref<StateEnteredReporter> reportInsteadTo;
    void StateChanged(const std::string& newState);
    static void describe(Fields<StateEnteredReporter>& f);
};
class StateEnteredReporterBehaviour : public AnimatorBehaviour {
public:
    std::string stateName;  // what is reported; the state's own name when empty
    void stateEntered(Animator& animator) override;
    static void describe(Fields<StateEnteredReporterBehaviour>& f);
};

// Sets a different random number each time a state is entered, so that a crowd does not do the same thing twice in a
// row.
class OnStateEnteredIntRandomizer : public AnimatorBehaviour {
public:
    int minValue = 1, maxValue = 3;
    std::string intName = "int Name";
    void stateEntered(Animator& animator) override;
    static void describe(Fields<OnStateEnteredIntRandomizer>& f);

private:
    int previousValue = 0;
};

// Sets a number to a point of a sine wave, each time it is switched on.
class OscillateAnimatorFloat : public AnimatorParameterBase {
public:
    bool oscillate = false;
    float minValue = 0, maxValue = 1, seconds = 1;
    std::string floatName;
    void update() override;
    static void describe(Fields<OscillateAnimatorFloat>& f);

private:
    bool lastOscillate = false;
};

}
