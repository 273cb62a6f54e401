#pragma once
#include "ui/widgets/AnimatorParameterSetter.h"

// Components that report an animator's states to the rest of a blueprint, or vary with numbers what the states show:
//     + StateEnteredReporter
//     + StateEnteredReporterBehaviour  state=won
//     Node fanfare
//       + StateEnteredMessenger  activeStates=won
//         stateEnteredMessages  DelayTime=0.5 Messages=trumpet.PlayNow
namespace Game {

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
