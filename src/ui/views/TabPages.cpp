#include "ui/views/TabPages.h"

#include "assets/AssetManager.h"
#include "engine/blueprint/Blueprint.h"
#include "ui/modals/TellFailure.h"

namespace Game {

static const ComponentClass<TabPages> tabPagesClass("TabPages");
static constexpr const char* missingPagePath = "Blueprints/Components/MissingPage";

void TabPages::describe(Fields<TabPages>& f) {
    f.inherit<UILayer>();
    f("tabs", &TabPages::tabs);
    f.method("showPage", &TabPages::showPage);
}

void TabPages::created() {
    UILayer::created();
    // Lets a page that is still being hidden come back at once; without it the layer rejects the
    // load.
    for (UIView* page : pages()) page->cache = true;
    tabs->onSelected.subscribe(this, [this](int index) {
        if (mayOpen && !mayOpen(index)) return markTab();
        showPage(index);
    });
}

// The first page waits until its screen is shown, because it is opened with the screen's data.
void TabPages::started() {
    UIView* screen = node().findAbove<UIView>();
    if (!screen || screen->isShowing || world().part<Blueprints>().isPreview) return showSelected();
    screen->onShow.subscribe(this, [this] { showSelected(); });
}

void TabPages::showSelected() {
    // Runs at each show of the screen, so a page that is already there is kept. No selected tab, a
    // negative index, means page 0.
    if (!getCurrentView()) showPage(std::max(tabs->selected(), 0));
}

std::vector<UIView*> TabPages::pages() const {
    std::vector<UIView*> all;
    for (Node* child : node().children())
        if (UIView* page = child->get<UIView>()) all.push_back(page);
    return all;
}

ViewPromise TabPages::showPage(int index) {
    const auto all = pages();
    // An index out of range gives null, which `loadView` rejects; the handler below then shows no
    // failure message.
    UIView* page = index >= 0 && index < int(all.size()) ? all[std::size_t(index)] : nullptr;
    if (world().part<Blueprints>().isPreview) {  // a preview loads nothing
        for (UIView* each : all) each->node().setActive(each == page);
        return ViewPromise::resolved(page);
    }
    tabs->select(index);
    tabs->tellsAgain = false;
    if (missingPage) missingPage->destroy();
    const UIView* screen = node().findAbove<UIView>();
    auto shown = loadView(page, screen ? dataOf(*screen) : ViewData());
    shown.catchError(this, [this, index, page = Ref<UIView>(page)](const Failure& failure) {
        markTab();  // selects the tab of the page that is still there
        if (page && !getCurrentView()) tellMissing(index);
        if (page) tellFailure(failure);
        return page;
    });
    // This is the promise from before the handler, so the caller still gets the rejection.
    return shown;
}

void TabPages::tellMissing(int index) {
    if (missingPage) missingPage->destroy();
    missingPage = makeFromTemplate(world(), missingPagePath, &node());
    if (missingPage) missingPage->findBelow<Button>()->onClick.subscribe(this, [this, index] { showPage(index); });
}

void TabPages::markTab() {
    const auto all = pages();
    const auto current = std::ranges::find(all, getCurrentView());
    // If page 1 fails while page 0 is current, tab 0 is selected again.
    tabs->tellsAgain = current == all.end();  // no page is there: a tap on the same tab loads it anew
    if (current != all.end()) tabs->select(int(current - all.begin()));
}

}
