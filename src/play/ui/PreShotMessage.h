#pragma once
#include "engine/interface/Label.h"
#include "models/ReplayAction.h"

namespace Game {

enum class HoleResult;

// The message before a shot. The mode writes it before the state is entered.
struct PreShotMessage {
    enum class MessageType {
        none,
        preDetermined,  // a text that the mode or state has chosen
        readySetGo,
        closestToPin,
        determinePossibleWinMessage,   // a hole-out would win the hole
        determinePossibleDrawMessage,  // or draw it
        determineMessage,              // says what a hole-out would score, or how far it is
        timesUp,
        tournamentHoleStart,
        luckyShotStart,
    };
    MessageType messageType{};
    // Each of them may be empty.
    std::string message, headerMessage, headerHoleParLabel;
    HoleResult holeResult{};          // what a hole-out would score
    float holdTime = 3;               // seconds that it stays; 0 or less: until the state is left
    Ref<Label> externalMessageField;  // shown in the label of another widget

    bool hasMessage() const { return !message.empty(); }
    void reset() { *this = {.holeResult = holeResult}; }  // each message is shown once
};

struct PreShotMessageEvent final : UserAction<PreShotMessageEvent, "PreAimMessage">, PreShotMessage {
    PreShotMessageEvent() = default;
    explicit PreShotMessageEvent(const PreShotMessage& message) : PreShotMessage(message) {}
    static void describe(auto& f) {
        using M = PreShotMessage;
        UserAction::describe(f), f("messageType", &M::messageType), f("message", &M::message);
        f("holdTime", &M::holdTime), f("headerMessage", &M::headerMessage);
        f("headerHoleParLabel", &M::headerHoleParLabel);
    }
};

struct PostShotMessage {
    enum class MessageType { none };
    MessageType messageType{};
    std::string distanceMessage, resultMessage;
    HoleResult holeResult{};
    float holdTime = 3;
    Ref<Label> externalResultField, externalDistanceField;

    bool hasMessage() const { return !distanceMessage.empty() && !resultMessage.empty(); }
    void reset() { *this = {.holeResult = holeResult}; }
};

}
