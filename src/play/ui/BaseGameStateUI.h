#pragma once
#include "engine/animation/Animator.h"
#include "play/states/GameState.h"
#include "ui/views/UIView.h"

namespace Game {

// The interface of one game state. The state enters and exits it; it is made together with its parent view, and its
// blueprint has `autoShowHide=false`. A hide that is still under way when the state enters again is void.
class BaseGameStateUI : public UIView {
public:
    std::optional<Promise<>> uiCanExitPromise;  // of a state that waits for its interface

    void enterState(GameState& state);  // once the view has loaded
    void exitState();                   // nothing unless it was entered

    void created() override;
    void afterLoad() override;
    using UIView::hide;
    using UIView::show;
    void show(const ViewPromise& showPromise, bool reverseAnimation) override;
    void hide(const ViewPromise& hidePromise, bool reverseAnimation) override;
    static void describe(Fields<BaseGameStateUI>& f) { f.inherit<UIView>(); }

protected:
    virtual void onEnterState() = 0;
    virtual void onExitState() = 0;

    Seconds fadeInTime{0}, fadeOutTime{0};  // for who fades
    Ref<GameState> gameState;               // the last one that entered
    Ref<Animator> animator;                 // of its own node; its "on" says whether it is entered

private:
    void enterNow();
    void setOn(bool isOn);
    bool isEntered = false, pendingEnterState = false;
    std::uint32_t visit = 0;  // counts entries and exits
};

// The interface of a state, from States/ of the gameplay's blueprints, below the node of its mode: a view that is
// loaded with the mode's. None when it cannot be made; that is reported, and the state goes on without.
Node* instantiateStateUI(const std::string& name, Node* container);
template <class T>
T* makeStateUI(const std::string& name, Node* container) {
    Node* made = instantiateStateUI(name, container);
    return made ? made->get<T>() : nullptr;
}

// A state that is told when its interface has shown all there was to say.
class IStateUIDone {
public:
    virtual ~IStateUIDone() = default;
    virtual void uiDone() = 0;
};

// Told when a part of the interface has left the screen.
class IAnimationOut {
public:
    virtual ~IAnimationOut() = default;
    virtual void animationOutComplete() = 0;
};

// Whether a recorded shot is shown instead of the player's.
class IReplayMode {
public:
    virtual ~IReplayMode() = default;
    virtual bool isInReplayMode() const = 0;
};

}
