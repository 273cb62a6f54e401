/*
 * Runs the window where a bag's wait is started, cut short for gems, or followed by opening the
 * bag. beginLoad takes a slot number, and loading goes on only once follow has found a bag there.
 * stateNow derives the state from that entry, enterState redraws, and a press acts on the current
 * state. Pings notice the end of the wait, and both ways to open a bag meet in openNow. The
 * drawing methods read userEntry unchecked, so they rely on loading being rejected without one.
 */
#include "account/UserServiceApi.h"
#include "assets/WebImage.h"
#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "engine/blueprint/States.h"
#include "engine/interface/Button.h"
#include "engine/interface/Label.h"
#include "features/progression/GolfFTUEManager.h"
#include "features/store/BagOpening.h"
#include "features/store/MysteryBoxServiceApi.h"
#include "features/store/Spending.h"
#include "features/store/StoreUIUtil.h"
#include "features/store/boxes/MysteryBoxSlot.h"
#include "net/PeriodicPing.h"
#include "ui/localization/LocManager.h"
#include "ui/modals/TellFailure.h"
#include "ui/views/UIScreen.h"
#include "ui/views/UIStateTransition.h"
#include "ui/views/ViewExample.h"

namespace Game {

// What the window can offer. LOCKED_ONLY and TIME_UP lead to a free action, LOCKED_MULTIPLE and
// UNLOCKING to one that costs gems. DEFAULT offers nothing, and stateNow never returns it.
enum class MysterBoxModalState {
    DEFAULT,
    LOCKED_ONLY,      // its waiting time can be started
    LOCKED_MULTIPLE,  // another bag is waiting
    UNLOCKING,
    TIME_UP,
};

namespace {

constexpr const char* lockKey = "MYSTERY_BOX_MODAL_INPUT_LOCK";

// Cuts off a fraction: 12.7 shows as 12. speedUpRewards converts to int in the same way, so the
// number shown and the number sent agree for the same price.
std::string plain(const CurrencyPrice& price) { return toText(std::int64_t(price.price), NumberFormat::Plain); }

// The window of a bag that cannot be opened for nothing yet: it starts the waiting time, or opens the bag at once for
// gems. When the waiting time is over, it opens the bag for nothing. The window opens with the number of the slot.
class MysteryBoxUnlockModalController : public UIScreen, public IUIStateTransition<MysterBoxModalState> {
public:
    void onButtonPress() {
        // user is null until beginLoad has accepted a slot number.
        if (opening.isUnderWay() || !user) return;
        switch (transition.currentState) {
            case MysterBoxModalState::LOCKED_ONLY: return startWait();
            // While another bag is waiting, this one cannot start its own wait, so gems are the
            // way to open it.
            case MysterBoxModalState::LOCKED_MULTIPLE:
            case MysterBoxModalState::UNLOCKING: return speedUpRewards();
            case MysterBoxModalState::TIME_UP: return openCase();
            case MysterBoxModalState::DEFAULT: return;
        }
    }

    // Nothing fades here, so the next state may enter at once.
    void exitState(MysterBoxModalState, MysterBoxModalState, Promise<> exitPromise) override { exitPromise.resolve(); }

    void enterState(MysterBoxModalState) override { updateUI(); }

    void cleanupStateTransition() override {}

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override {
        const int* slot = data.as<int>();
        // The window cannot work without a slot, so data of another type ends the loading.
        if (!slot) return loadPromise.reject(std::invalid_argument("No slot was named"));
        slotIndex = *slot;
        user = getService<UserServiceApi>().getUser();
        firstUpdate->then(this, [=, this] {
            // follow resolves firstUpdate for an empty slot too, and leaves userEntry null. So the
            // window fails to load instead of waiting forever for a bag.
            if (!userEntry) return loadPromise.reject(NonFatalException("The slot is empty"));
            UIScreen::beginLoad(loadPromise, data, restoreState);
        });
        hear<MysteryBoxUpdatedEvent>(
            this, [this](const MysteryBoxUpdatedEvent& event) { follow(*event.mysteryBoxUserData); });
    }

    void afterLoad() override {
        UIScreen::afterLoad();
        // userEntry is set by now, since loading was rejected otherwise. The picture is chosen
        // once, because follow never swaps in a bag with another id.
        bagImage->setResourceImageDefaultOnFail(StoreUIUtil::bagPicture(userEntry->bagType));
        localizeText();
        using enum MysterBoxModalState;
        // Just opening the window completes a lesson about tapping a bag; which one depends on the
        // state. A bag whose wait is over completes neither.
        if (transition.currentState == LOCKED_ONLY)
            GolfFTUEManager::complete(GolfFTUEManager::TAP_LOCKED_MYSTERY_BOX);
        else if (transition.currentState != TIME_UP)
            GolfFTUEManager::complete(GolfFTUEManager::TAP_UNLOCKED_MYSTERY_BOX);
        hear<PeriodicPingEvent>(this, [this](const PeriodicPingEvent&) {
            // These are the states that the clock can change: this bag's wait ends, or the other
            // bag's does. LOCKED_ONLY changes through follow, and TIME_UP has no wait left.
            if (transition.currentState == UNLOCKING || transition.currentState == LOCKED_MULTIPLE)
                transition.setState(stateNow());
            updateUI();
        });
        if (auto* texts = LocManager::instance())
            texts->onLocalizationUpdated.subscribe(this, [this] { localizeText(); });
    }

    // Each lesson points at the place of the button, whichever button is there by then.
    void didShow() override {
        UIScreen::didShow();
        auto* lessons = GolfFTUEManager::instance();
        if (!lessons) return;
        const char* step = nullptr;
        // The lesson about speeding up is given only if the player can pay the price. A bag whose
        // wait is over gets no lesson here.
        if (transition.currentState == MysterBoxModalState::LOCKED_ONLY)
            step = GolfFTUEManager::UNLOCK_MYSTERY_BOX;
        else if (transition.currentState != MysterBoxModalState::TIME_UP &&
                 !isTooDear(getService<MysteryBoxServiceApi>().getSpeedUpCost(*userEntry)))
            step = GolfFTUEManager::SPEEDUP_MYSTERY_BOX;
        if (step && !lessons->isTutorialStepComplete(step)) lessons->openFtueStep(step, FTUETarget{action});
    }

    static void describe(Fields<MysteryBoxUnlockModalController>& f) {
        using M = MysteryBoxUnlockModalController;
        f.inherit<UIScreen>();
        f("title", &M::title), f("subtitle", &M::subtitle), f("details", &M::details), f("timer", &M::timer);
        f("timerText", &M::timerText), f("flagButton", &M::flagButton), f("priceButton", &M::priceButton);
        f("flagText", &M::flagText), f("priceText", &M::priceText), f("action", &M::action),
            f("bagImage", &M::bagImage);
        f.method("onButtonPress", &M::onButtonPress);
    }

private:
    void follow(const MysteryBoxUserData& boxes) {
        const MysteryBoxServiceApi::Entry found = boxes.inSlot(slotIndex);
        // At the first update userEntry is still null, so whatever bag is in the slot is accepted.
        // Later a bag with another id means that the one shown has gone.
        const bool isGone = !found || (userEntry && found->id != userEntry->id);
        if (isGone && !firstUpdate) {
            // While this window opens the bag itself, the bag's disappearance is expected, and
            // openNow closes the window after the answer.
            if (!opening.isUnderWay()) dismiss();  // opened elsewhere
            return;
        }
        // The entry is replaced first, because stateNow reads it.
        if (!isGone) userEntry = found, transition.setState(stateNow());
        if (auto first = std::exchange(firstUpdate, std::nullopt)) first->resolve();
    }

    MysterBoxModalState stateNow() const {
        // An entry that is not locked has begun its wait. It counts as UNLOCKING as long as it can
        // be sped up, and as TIME_UP after that.
        if (!userEntry->locked)
            return userEntry->canBeSpeedUp() ? MysterBoxModalState::UNLOCKING : MysterBoxModalState::TIME_UP;
        return user->mysteryBoxUserData->isOneWaiting() ? MysterBoxModalState::LOCKED_MULTIPLE
                                                        : MysterBoxModalState::LOCKED_ONLY;
    }

    // Sets the texts that depend only on the bag and the language; updateUI adds those that change
    // with state and time.
    void localizeText() {
        title->setText(
            translate("common", "mystery-bag", {{"bagType", BagTypeUtil::getBagTypeDisplayName(userEntry->bagType)}}));
        subtitle->setText(translate("common", "label.tour", {{"value", std::to_string(userEntry->tier)}}));
        details->setText(
            translate("openMystery", "total-items", {{"quantity", std::to_string(userEntry->numClubCards)}}));
        updateUI();
    }

    void updateUI() {
        using enum MysterBoxModalState;
        const MysterBoxModalState state = transition.currentState;
        // Exactly one of the two buttons is active: the price button if the action costs gems,
        // else the flag button.
        const bool costs = state == LOCKED_MULTIPLE || state == UNLOCKING;
        // Before the wait has begun there is no time to show; the flag button names the length of
        // the wait instead.
        timer->setActive(state != LOCKED_ONLY);
        flagButton->node().setActive(!costs);
        priceButton->node().setActive(costs);
        if (costs) {
            const CurrencyPrice price = getService<MysteryBoxServiceApi>().getSpeedUpCost(*userEntry);
            priceText->setText(translate("openMystery", "finish-unlock", {{"price", plain(price)}}), Marks::Read);
            // A price beyond the player's means changes only the look. The button can still be
            // pressed, because speedUpRewards lets the player get more gems.
            Game::setState(priceButton->node(), isTooDear(price) ? "tooDear" : "");
        }
        switch (state) {
            case LOCKED_ONLY:
                flagText->setText(translate("openMystery", "start-unlock", {{"time", waitText(*userEntry)}}));
                break;
            case LOCKED_MULTIPLE: timerText->setText(translate("openMystery", "another-in-progress")); break;
            case UNLOCKING:
                timerText->setText(translate(
                    "openMystery", "time-left",
                    {{"time", TimeUtilFormatter::timeRemainingFormat(userEntry->openTime - TimeUtil::now())}}));
                break;
            case TIME_UP:
                timerText->setText(translate("common", "ready"));
                flagText->setText(translate("openMystery", "openBag"));
                break;
            case DEFAULT: break;
        }
    }

    void startWait() {
        lockedWhile(lockKey, getService<MysteryBoxServiceApi>().unlockMysteryBox(user, userEntry))
            .then(this,
                  [this](const MysteryBoxServiceApi::Entry& unlocked) {
                      // The window then stays open, and the lesson is not completed.
                      if (unlocked->locked) return;  // another bag was waiting after all
                      GolfFTUEManager::complete(GolfFTUEManager::UNLOCK_MYSTERY_BOX);
                      dismiss();
                  })
            .catchError(tellFailure);
    }

    // Getting more gems may take a while. So the price is worked out after that, and a bag that is ready by
    // then costs nothing.
    void speedUpRewards() {
        auto& boxes = getService<MysteryBoxServiceApi>();
        // This first price serves to make sure of the gems. Nothing is opened unless the promise
        // from spend resolves.
        spend(this, boxes.getSpeedUpCost(*userEntry),
              {.on = std::string(enumText(userEntry->bagType)) + "_" + std::to_string(userEntry->tier),
               .type = "speed_up_mystery_box"})
            .then(this,
                  [this, &boxes] {
                      if (userEntry->canBeOpened()) return openCase();
                      const CurrencyPrice now = boxes.getSpeedUpCost(*userEntry);
                      // The price is captured as a copy, so the amount sent is the one worked out
                      // here, even if the entry changes later.
                      openNow([this, &boxes, now] { return boxes.speedUpMysteryBox(user, userEntry, int(now.price)); });
                  })
            .orTold();
    }

    // Costs nothing, so it is for a bag whose wait is over: TIME_UP, or one that became ready
    // during speedUpRewards.
    void openCase() {
        openNow([this] { return getService<MysteryBoxServiceApi>().openMysteryBox(user, userEntry); });
    }

    void openNow(const std::function<Promise<BagOpening::Rewards>()>& ask) {
        const auto* lessons = GolfFTUEManager::instance();
        // Read before the bag opens, because a successful answer passes through endLessons, which
        // tells the lessons about it. Without a lessons manager the bag does not count as the
        // first.
        const bool isFirst = lessons && !lessons->isTutorialStepComplete(GolfFTUEManager::OPEN_MYSERY_BOX);
        opening
            .open(lockKey,
                  {.mysteryBagType = userEntry->bagType,
                   .locationOpened = "main-menu",
                   .rewardSource = isFirst ? "ftue-mystery-bag" : "mystery-bag"},
                  [&ask] { return endLessons(ask()); })
            .then(this,
                  [this](bool isOpen) {
                      // If the bag did not open, the window stays, so the player can press again.
                      if (isOpen) dismiss();
                  })
            .catchError(tellFailure);
    }

    int slotIndex = -1;
    // Null until follow finds a bag. After that it is replaced only by newer entries with the same
    // id.
    MysteryBoxServiceApi::Entry userEntry;
    std::shared_ptr<User> user;
    // Empty once the first update has come; follow uses that to tell an empty slot at the start
    // from a bag that went away later.
    std::optional<Promise<>> firstUpdate{Promise<>("the bag's state")};
    UIStateTransition<MysterBoxModalState> transition{*this};
    BagOpening opening;

    Ref<Label> title, subtitle, details, timerText;
    Ref<Node> timer;
    Ref<Button> flagButton, priceButton;
    Ref<Label> flagText, priceText;
    Ref<Element> action;  // holds both buttons
    Ref<WebImage> bagImage;
};
const ComponentClass<MysteryBoxUnlockModalController> unlockModalClass("MysteryBoxUnlockModalController");

// The example's data must be an int, as beginLoad accepts nothing else; 0 is the slot's number.
const ViewExample firstSlot(mysteryBoxUnlockModal, [] { return ViewData(0); });

}

}
