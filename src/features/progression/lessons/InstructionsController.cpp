#include "features/progression/lessons/InstructionsController.h"

namespace Game {

static const ComponentClass<InstructionsController> instructionsClass("InstructionsController");

void InstructionsController::describe(Fields<InstructionsController>& f) {
    f.inherit<UIScreen>();
    f("tabGroup", &InstructionsController::tabGroup);
    f("pages", &InstructionsController::pages);
}

void InstructionsController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                       const ViewData& restoreState) {
    for (Node* child : pages->node().children())
        if (auto* page = child->get<UIView>()) views.emplace_back(page), page->cache = true;
    tabGroup->setSelected(0);
    if (views.empty()) return UIScreen::beginLoad(loadPromise, data, restoreState);
    pages->loadView(views[0].get())
        .then(this, [=, this](const Ref<UIView>&) { UIScreen::beginLoad(loadPromise, data, restoreState); })
        .catchError(this, [loadPromise](const Failure& failure) { loadPromise.reject(failure); });
}

void InstructionsController::afterLoad() {
    UIScreen::afterLoad();
    tabGroup->onTabSelected.subscribe(this, [this](int tab, UISelectableBase*) { show(tab); });
}

void InstructionsController::show(int tab) {
    if (tab >= 0 && tab < int(views.size()))
        pages->loadView(views[std::size_t(tab)].get());
    else
        pages->unloadAndHideAllViews();
}

}
