#include "engine/interface/Element.h"
#include "engine/tween/MotionSetting.h"
#include "engine/tween/Tween.h"
#include "engine/world/World.h"
#include "features/progression/GolfFTUEManager.h"
#include "ui/views/UIScreen.h"
#include "ui/widgets/SpotlightController.h"

namespace Game {

namespace {

// A lesson in which the player can only touch one element: the one that it opens with (FTUETarget), or that its
// blueprint names. It ends when that element is gone, or when the lesson is over (FTUEDismissWhenComplete).
class FTUEDynamicTargetController : public UIScreen {
public:
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override {
        if (const auto* given = data.as<FTUETarget>(); given && !targetRect) targetRect = given->target;
        hasTarget = bool(targetRect);
        spotlight->spotlightOnRect(targetRect.get());
        UIScreen::beginLoad(loadPromise, data, restoreState);
    }

    void update() override {
        if (hasTarget && !(targetRect && targetRect->node().isActiveInTree())) dismiss();
    }

    void beginUnload(const ViewPromise& unloadPromise) override {
        hasTarget = false;
        targetRect = {};
        spotlight->spotlightOnRect(nullptr);
        UIScreen::beginUnload(unloadPromise);
    }

    static void describe(Fields<FTUEDynamicTargetController>& f) {
        f.inherit<UIScreen>();
        f.optional("targetRect", &FTUEDynamicTargetController::targetRect);
        f("spotlight", &FTUEDynamicTargetController::spotlight);
    }

private:
    Ref<Element> targetRect;
    Ref<SpotlightController> spotlight;
    bool hasTarget = false;
};
const ComponentClass<FTUEDynamicTargetController> dynamicTargetClass("FTUEDynamicTargetController");

// Closes the view around it when a lesson is over.
class FTUEDismissWhenComplete : public Component {
public:
    void created() override {
        if (auto* lessons = GolfFTUEManager::instance())
            lessons->onTutorialStepComplete.subscribe(
                this, [this](const FTUEStep& step) { isOver |= step.id == ftueStepId; });
    }

    // A lesson may be over before its view has loaded. The view is then closed as soon as possible.
    void update() override {
        if (!isOver) return;
        auto* view = node().findAbove<UIView>();
        if (!view || !view->layer || view->loadState != UIView::LoadState::DONE_LOADING) return;
        isOver = false;
        view->layer->unloadAndHideView(view);
    }

    static void describe(Fields<FTUEDismissWhenComplete>& f) { f("ftueStepId", &FTUEDismissWhenComplete::ftueStepId); }

private:
    std::string ftueStepId;
    bool isOver = false;
};
const ComponentClass<FTUEDismissWhenComplete> dismissWhenCompleteClass("FTUEDismissWhenComplete");

}

using namespace engine;

namespace {

// A hand that taps the target of a lesson again and again. It does not move for players who want no motion.
class TappingHand : public Component {
public:
    void enabled() override {
        if (world().part<MotionSetting>().isReduced()) return;
        moves = tween(this, 0.0f, 1.0f, round, [this](float time) { node().setLocalScale(Vec3(size.at(time))); })
                    .loops(-1)
                    .onRealTime();
    }
    void disabled() override { moves.kill(); }

private:
    static constexpr Seconds round = 1s;
    const Curve size = Curve::through({{0, 1}, {0.1f, 0.9f}, {0.4f, 1}, {0.5f, 1.05f}, {0.7f, 1}, {1, 1}});
    Tween moves;
};
const ComponentClass<TappingHand> tappingHandClass("TappingHand");

}

}
