#pragma once
#include "play/modes/GameModeManager.h"
#include "play/states/GameStateManager.h"
#include "ui/views/UIScreen.h"

namespace Game {

struct User;

// A game mode is a screen of the gameplay layer. This base registers it as the running one, brings it the news of its
// states, keeps the device awake and tells the flow manager when there is something to see.
class GameModeBaseDriver : public UIScreen {
public:
    virtual GameModeKind kind() const { return GameModeKind::Golf; }
    std::string text() const;  // its class

    virtual void reset() {}
    virtual void quit() {}
    virtual std::string getDebuggingInfo() const { return {}; }

    // Called at once when the mode is ready already. Ends with its owner.
    void registerReadyToShowCB(Object* owner, std::function<void()> callback);
    void unregisterReadyToShowCB(const Object* owner) { onReadyToShow.unsubscribe(owner); }

    void created() override;
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void afterLoad() override;
    void beginUnload(const ViewPromise& unloadPromise) override;

protected:
    void raiseReadyToShow();
    virtual void handleGameStateDone(GameState&) {}
    virtual void handleGameStateChanged(GameState*, GameState&) {}
    virtual void handleGameStateCancelled(GameState&) {}

    std::shared_ptr<User> user;  // as he was when the mode was made
    Ref<GameStateManager> gameStateMgr;

private:
    bool isReadyToShow = false;
    Event<> onReadyToShow;
};

}
