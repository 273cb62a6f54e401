#include "engine/interface/Button.h"
#include "ui/scrolling/PageTurner.h"
#include "ui/views/UIView.h"

namespace Game {

namespace {

// The rules, a card each. The dots below follow the cards, and lead to them.
class CrestalCupRulesRewardsTabController final : public UIView {
public:
    void afterLoad() override {
        UIView::afterLoad();
        horizontalSnap->onRest.subscribe(this, [this](int page) { tabs->select(page); });
        tabs->onSelected.subscribe(this, [this](int page) { horizontalSnap->goTo(page); });
        tabs->select(horizontalSnap->page());
    }
    void beginUnload(const ViewPromise& unloadPromise) override {
        horizontalSnap->onRest.unsubscribe(this);
        tabs->onSelected.unsubscribe(this);
        UIView::beginUnload(unloadPromise);
    }
    static void describe(Fields<CrestalCupRulesRewardsTabController>& f) {
        f.inherit<UIView>();
        f("horizontalSnap", &CrestalCupRulesRewardsTabController::horizontalSnap);
        f("tabs", &CrestalCupRulesRewardsTabController::tabs);
    }

private:
    Ref<PageTurner> horizontalSnap;
    Ref<ToggleGroup> tabs;
};
const ComponentClass<CrestalCupRulesRewardsTabController> rulesTabClass("CrestalCupRulesRewardsTabController");

}

}
