#pragma once
#include "assets/WebImage.h"
#include "engine/interface/Label.h"
#include "features/store/BagOpening.h"
#include "features/store/MysteryBoxServiceApi.h"
#include "features/store/MysteryBoxSlotApi.h"
#include "ui/views/UIStateTransition.h"
#include "ui/views/UIView.h"

namespace Game {

// How long a bag takes that has not begun: "3 h", as long as it is whole hours.
std::string waitText(Duration whole);

// A place for a bag. A tap on one that still waits opens its window, one that is ready is opened on the spot.
class MysteryBoxSlot : public UIView, public MysteryBoxSlotApi, public IUIStateTransition<MysteryBoxSlotState> {
public:
    MysteryBoxSlotState getCurrentState() const override { return transition.currentState; }
    void setState(MysteryBoxSlotState state) override { transition.setState(state); }
    void refreshState() override { setState(slotStateOf(userEntry.get())); }
    void simplify() override;
    void localizeText() override;
    void onButtonPress() override;
    Element& container() const override { return Element::on(node()); }

    void exitState(MysteryBoxSlotState currentState, MysteryBoxSlotState nextState, Promise<> exitPromise) override;
    void enterState(MysteryBoxSlotState newState) override;
    void cleanupStateTransition() override { fade.kill(); }

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    static void describe(Fields<MysteryBoxSlot>& f);

private:
    void follow(const MysteryBoxUserData& boxes);
    void updateUI();
    void open();

    UIStateTransition<MysteryBoxSlotState> transition{*this};
    std::optional<Promise<>> firstState;  // until it has one
    BagOpening opening;
    Tween fade;
    bool hasWords = true;

    Ref<CanvasGroup> emptyGroup, notEmptyGroup;
    Ref<Label> emptyText, footText;
    Ref<Node> footIcon, priceBadge;
    Ref<Label> priceText;
    Ref<WebImage> bagImage;
};

// The row of them. Home keeps it in a place of its own, so that it can move.
class MysteryBoxesController : public UIView {
public:
    static void describe(Fields<MysteryBoxesController>& f) { f.inherit<UIView>(); }
};

}
