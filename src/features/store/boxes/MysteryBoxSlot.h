#pragma once
#include "assets/WebImage.h"
#include "engine/interface/Label.h"
#include "features/store/BagOpening.h"
#include "features/store/MysteryBoxServiceApi.h"
#include "features/store/MysteryBoxSlotApi.h"
#include "ui/views/UIStateTransition.h"
#include "ui/views/UIView.h"

namespace Game {

// How long this player's bag will wait once it has begun: "3 h" if it is whole hours.
std::string waitText(const MysteryBoxEntry& bag);

// Passes the server's answer on. With the first bag that has opened, the lessons about bags are over.
Promise<BagOpening::Rewards> endLessons(const Promise<BagOpening::Rewards>& opened);

// A slot for a bag. A tap on a waiting bag opens its window; a bag that is ready opens at once.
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
    std::optional<Promise<>> firstState;  // until it has its first state
    BagOpening opening;
    Tween fade;
    bool hasWords = true;

    Ref<CanvasGroup> emptyGroup, notEmptyGroup;
    Ref<Label> emptyText, footText;
    Ref<Node> priceBadge;
    Ref<Label> priceText;
    Ref<WebImage> bagImage;
};

}
