#pragma once
#include "play/modes/GameModeManager.h"
#include "play/states/GameState.h"
#include "ui/views/UIScreen.h"

namespace Game {

struct User;
enum class LayerType;

// A game mode is a screen of the gameplay layer. This base class registers it as the running mode, tells it when its
// states are done, keeps the device awake, and tells the flow manager when there is something to see.
class GameModeBaseDriver : public UIScreen {
public:
    virtual GameModeKind kind() const { return GameModeKind::Golf; }
    std::string text() const;  // the name of its class

    virtual void reset() {}
    virtual void quit() {}
    virtual std::string getDebuggingInfo() const { return {}; }

    // Called at once if the mode is ready already. The callback ends with its owner.
    void registerReadyToShowCB(Object* owner, std::function<void()> callback);
    void unregisterReadyToShowCB(const Object* owner) { onReadyToShow.unsubscribe(owner); }

    void created() override;
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void afterLoad() override;
    void beginUnload(const ViewPromise& unloadPromise) override;
    void destroyed() override;

protected:
    void raiseReadyToShow();
    // The layer for windows of the mode: above the loading picture as long as that covers everything.
    LayerType windowLayer() const;
    virtual void handleGameStateDone(GameState&) {}
    virtual void handleGameStateChanged(GameState*, GameState&) {}
    virtual void handleGameStateCancelled(GameState&) {}

    std::shared_ptr<User> user;  // the player as of when the mode was made
    Ref<GameStateManager> gameStateMgr;

private:
    bool isReadyToShow = false;
    Event<> onReadyToShow;
};

}
