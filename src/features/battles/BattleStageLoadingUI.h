#pragma once
#include "engine/animation/Animator.h"
#include "ui/views/UIScreen.h"

namespace Game {

// The screen between the menus and a hole. It tells its opener when it covers everything behind it. When loading takes
// long it shows that something is going on, and a way out; it leaves with an animation of its own.
class BattleStageLoadingUI : public UIScreen {
public:
    static constexpr Seconds coveredAfter = 1s, visualAfter = 3s, visualFade = 0.4s, exitTime = 1s;  // of real time

    struct LoadData {
        std::optional<Promise<>> showPromise;  // always settled, even when the view is closed early
        bool leadsToHole = false;              // not back to the menus
    };

    void showLoadingVisual();  // at once, without waiting for `visualAfter`
    void onLeave();            // does what the back key does

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void didShow() override;
    void update() override;
    using UIScreen::hide;
    void hide(const ViewPromise& hidePromise, bool reverseAnimation) override;
    void destroyed() override;
    static void describe(Fields<BattleStageLoadingUI>& f);

private:
    void settleShowPromise();

    std::shared_ptr<LoadData> loadData;
    Tween displayPromiseDelay, showLoadingVisualDelay;
    Ref<Animator> logoAnimation;  // has the trigger "Exit"
    Ref<CanvasGroup> loadingVisual;
    Ref<Node> leaveButton;
    bool isLong = false;
};

}
