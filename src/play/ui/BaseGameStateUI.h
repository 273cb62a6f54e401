#pragma once
#include "engine/animation/Animator.h"
#include "play/states/GameState.h"
#include "ui/views/UIView.h"

namespace Game {

// The interface of one game state. The state enters and exits it. It is made together with its parent view, and its
// blueprint has `autoShowHide=false`. If the state enters again while the interface is still being hidden, that
// hide has no effect.
class BaseGameStateUI : public UIView {
public:
    std::optional<Promise<>> uiCanExitPromise;  // for a state that waits for its interface

    void enterState(GameState& state);  // takes effect once the view has loaded
    void exitState();                   // does nothing unless it was entered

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

    Seconds fadeInTime{0}, fadeOutTime{0};  // for interfaces that fade
    Ref<GameState> gameState;               // the last one that entered
    Ref<Animator> animator;                 // on its own node; its "on" says whether the interface is entered

private:
    void enterNow();
    void setOn(bool isOn);
    bool isEntered = false, pendingEnterState = false;
    std::uint32_t visit = 0;  // counts entries and exits
};

// Makes the interface of a state from States/ of the gameplay's blueprints, below the node of its mode, so that it
// loads with the mode's view. None if it cannot be made; that is reported, and the state goes on without.
Node* instantiateStateUI(const std::string& name, Node* container);
template <class T>
T* makeStateUI(const std::string& name, Node* container) {
    Node* made = instantiateStateUI(name, container);
    return made ? made->get<T>() : nullptr;
}

// A state that is told when its interface has shown everything.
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

// The whole interface of play, which players may hide to see only the course while the ball is on its way.
namespace GameplayLayer {
void setVisible(bool isVisible);  // does nothing unless the player's settings say so
}

}
