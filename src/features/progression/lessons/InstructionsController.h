#pragma once
#include "ui/views/UILayer.h"
#include "ui/views/UIScreen.h"
#include "ui/widgets/UITabGroup.h"

namespace Game {

// Pages of instructions with tabs. One page is shown at a time, beginning with the first.
class InstructionsController : public UIScreen {
public:
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void afterLoad() override;
    static void describe(Fields<InstructionsController>& f);

private:
    void show(int tab);
    Ref<UITabGroup> tabGroup;
    Ref<UILayer> pages;
    std::vector<Ref<UIView>> views;  // in the order of the tabs
};

}
