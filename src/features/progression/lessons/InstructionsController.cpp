/*
 * Collects the pages found under a layer and shows the one whose place matches the selected tab.
 * The first page is loaded before the screen itself, and taps on tabs are followed only once the
 * screen has loaded.
 */
#include "ui/views/UILayer.h"
#include "ui/views/UIScreen.h"
#include "ui/widgets/UITabGroup.h"

namespace Game {

namespace {

// Pages of instructions with tabs. One page is shown at a time, beginning with the first.
class InstructionsController : public UIScreen {
public:
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override {
        // Children without a view are skipped and take no tab number.
        for (Node* child : pages->node().children())
            if (auto* page = child->get<UIView>()) views.emplace_back(page), page->cache = true;
        // Nobody listens to the tabs until `afterLoad`, so this does not call `show`; the first
        // page is loaded below.
        tabGroup->setSelected(0);
        if (views.empty()) return UIScreen::beginLoad(loadPromise, data, restoreState);
        // The arguments are captured by copy because the page may finish after this method has
        // returned. If it fails, the whole screen fails to load.
        pages->loadView(views[0].get())
            .then(this, [=, this](const Ref<UIView>&) { UIScreen::beginLoad(loadPromise, data, restoreState); })
            .catchError(this, [loadPromise](const Failure& failure) { loadPromise.reject(failure); });
    }

    void afterLoad() override {
        UIScreen::afterLoad();
        tabGroup->onTabSelected.subscribe(this, [this](int tab, UISelectableBase*) { show(tab); });
    }

    static void describe(Fields<InstructionsController>& f) {
        f.inherit<UIScreen>();
        f("tabGroup", &InstructionsController::tabGroup);
        f("pages", &InstructionsController::pages);
    }

private:
    void show(int tab) {
        // A tab without a page leaves the layer empty.
        if (tab >= 0 && tab < int(views.size()))
            pages->loadView(views[std::size_t(tab)].get());
        else
            pages->unloadAndHideAllViews();
    }

    Ref<UITabGroup> tabGroup;
    Ref<UILayer> pages;
    std::vector<Ref<UIView>> views;  // in the order of the tabs
};
const ComponentClass<InstructionsController> instructionsClass("InstructionsController");

}

}
