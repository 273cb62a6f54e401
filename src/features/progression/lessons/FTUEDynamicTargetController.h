#pragma once
#include "ui/views/UIScreen.h"
#include "ui/widgets/SpotlightController.h"

namespace Game {

// A lesson in which the player can only touch one element: the one that it opens with (FTUETarget), or that its
// blueprint names. It ends when that element is gone, or when the lesson is over (FTUEDismissWhenComplete).
class FTUEDynamicTargetController : public UIScreen {
public:
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void update() override;
    void beginUnload(const ViewPromise& unloadPromise) override;
    static void describe(Fields<FTUEDynamicTargetController>& f);

private:
    Ref<Element> targetRect;
    Ref<SpotlightController> spotlight;
    bool hasTarget = false;
};

// Closes the view around it when a lesson is over.
class FTUEDismissWhenComplete : public Component {
public:
    void created() override;
    void update() override;
    static void describe(Fields<FTUEDismissWhenComplete>& f);

private:
    std::string ftueStepId;
    bool isOver = false;
};

}
