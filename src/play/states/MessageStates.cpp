#include "play/states/MessageStates.h"

#include "assets/AssetManager.h"
#include "core/CrashManager.h"
#include "core/text/Translation.h"
#include "engine/blueprint/States.h"
#include "play/ui/PreAimStateUI.h"
#include "ui/views/FlowManager.h"
#include "ui/views/UIManager.h"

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

static const ComponentClass<GameModeLoadingState> gameModeLoadingStateClass("GameModeLoadingState");

const char* GameModeLoadingState::screenPath() const { return FlowManager::gameModeLoadingScreen; }

void GameModeLoadingState::onEnterState() {
    GolfGameState::onEnterState();
    auto* assets = AssetManager::instance();
    if (!UIManager::instance() || !assets) return;
    const std::string path = assets->constructAssetPath(false, screenPath(), ".blueprint");
    openScreen(UIManager::instance()->loadViewIntoLayer(path, LayerType::Notification))
        .then([](const Ref<UIView>& view) {
            if (view) setState(view->node(), "hole");  // names it
        })
        .catchError([](const Failure& failure) { CrashManager::logNonFatalHandledException(failure); });
}

}
