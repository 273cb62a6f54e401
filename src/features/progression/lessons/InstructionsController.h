#pragma once
#include "ui/views/UILayer.h"
#include "ui/views/UIScreen.h"
#include "ui/widgets/UITabGroup.h"

namespace Game {

// Pages of instructions under tabs, one at a time. It comes with its first page.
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
