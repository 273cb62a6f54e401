#include "play/states/MessageStates.h"

#include "core/text/Translation.h"
#include "play/ui/PreAimStateUI.h"

namespace Game {

static const ComponentClass<PostShotState> postShotStateClass("PostShotState");
static const ComponentClass<TimesUpState> timesUpStateClass("TimesUpState");
static const ComponentClass<WaitForShotConfirmationState> waitForShotStateClass("WaitForShotConfirmationState");
static const ComponentClass<MatchCompleteState> matchCompleteStateClass("MatchCompleteState");
static const ComponentClass<PlaceGolferState> placeGolferStateClass("PlaceGolferState");

void MessageState::load() { ui = makeUI<PreAimStateUI>("PreAimStateUI"); }
PreShotMessage& MessageState::preShotMessage() { return ui ? ui->preShotMessage : unseen; }

void MessageState::onEnterState() {
    GolfGameState::onEnterState();
    writeMessage(preShotMessage());
    if (ui)
        ui->enterState(*this);
    else if (auto* waiting = dynamic_cast<IStateUIDone*>(this))
        waiting->uiDone();
}
void TimesUpState::writeMessage(PreShotMessage& message) {
    message.messageType = PreShotMessage::MessageType::timesUp;
    message.message = translate("game", "message.times-up");
}
void WaitForShotConfirmationState::writeMessage(PreShotMessage& message) {
    message.messageType = PreShotMessage::MessageType::preDetermined;
    message.message = translate("game", "waiting-for-server");
    message.holdTime = 0;
}
void MatchCompleteState::writeMessage(PreShotMessage& message) {
    message.messageType = PreShotMessage::MessageType::preDetermined;
    message.message = "Match Complete";
}

}
