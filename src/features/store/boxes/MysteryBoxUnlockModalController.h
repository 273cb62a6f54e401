#pragma once
#include "assets/WebImage.h"
#include "engine/interface/Button.h"
#include "engine/interface/Label.h"
#include "features/store/BagOpening.h"
#include "features/store/MysteryBoxServiceApi.h"
#include "ui/views/UIScreen.h"
#include "ui/views/UIStateTransition.h"

namespace Game {

enum class MysterBoxModalState {
    DEFAULT,
    LOCKED_ONLY,      // its waiting time can be started
    LOCKED_MULTIPLE,  // another bag is waiting
    UNLOCKING,
    TIME_UP,
};

// The window of a bag that cannot be opened for nothing yet: it starts the waiting time, or opens the bag at once for
// gems. When the waiting time is over, it opens the bag for nothing. The window opens with the number of the slot.
class MysteryBoxUnlockModalController : public UIScreen, public IUIStateTransition<MysterBoxModalState> {
public:
    void onButtonPress();

    void exitState(MysterBoxModalState, MysterBoxModalState, Promise<> exitPromise) override { exitPromise.resolve(); }
    void enterState(MysterBoxModalState newState) override;
    void cleanupStateTransition() override {}

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void afterLoad() override;
    void didShow() override;
    static void describe(Fields<MysteryBoxUnlockModalController>& f);

private:
    void follow(const MysteryBoxUserData& boxes);
    MysterBoxModalState stateNow() const;
    void updateUI();
    void localizeText();

    void startWait();
    void speedUpRewards();
    void openNow(const std::function<Promise<BagOpening::Rewards>()>& ask);
    void openCase();

    int slotIndex = -1;
    MysteryBoxServiceApi::Entry userEntry;
    std::shared_ptr<User> user;
    std::optional<Promise<>> firstUpdate{Promise<>("the bag's state")};
    UIStateTransition<MysterBoxModalState> transition{*this};
    BagOpening opening;
    InputLock lock;  // while the waiting time is being started

    Ref<Label> title, subtitle, details, timerText;
    Ref<Node> timer;
    Ref<Button> flagButton, priceButton;
    Ref<Label> flagText, priceText;
    Ref<Element> action;  // holds both buttons
    Ref<WebImage> bagImage;
};

}
