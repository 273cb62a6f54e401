#pragma once
#include "ui/widgets/AnimatorParameterSetter.h"

// What an animator's states tell the rest of a blueprint, and numbers that vary what they show:
//     + StateEnteredReporter
//     + StateEnteredReporterBehaviour  state=won
//     Node fanfare
//       + StateEnteredMessenger  activeStates=won
//         stateEnteredMessages  DelayTime=0.5 Messages=trumpet.PlayNow
namespace Game {

// A new state silences what the last one still had to say.
class StateEnteredMessenger : public Component {
public:
    struct MessageGroup {
        std::string GroupName;  // for who writes the blueprint
        float DelayTime = 0;    // seconds, counted in frames
        Event<> Messages;
        static void describe(Fields<MessageGroup>& f);
    };
    std::vector<std::string> activeStates;  // any other one counts as leaving them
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

// Passes states on to the messengers on its children, or to another reporter.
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

// Another number each time, so that a crowd does not do the same twice in a row.
class OnStateEnteredIntRandomizer : public AnimatorBehaviour {
public:
    int minValue = 1, maxValue = 3;
    std::string intName = "int Name";
    void stateEntered(Animator& animator) override;
    static void describe(Fields<OnStateEnteredIntRandomizer>& f);

private:
    int previousValue = 0;
};

// A point of a sine wave each time that it is switched on.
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
