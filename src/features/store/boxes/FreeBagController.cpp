/*
 * Shows whether the free bag is ready, counts down to the next one and opens it on a press. The
 * bag's entry comes from the player's data at first and from each MysteryBoxUpdatedEvent after
 * that; updateUI works out the rest from this entry and the clock. Events, pings, new translations
 * and the end of an opening all lead to updateUI, which does nothing until loading is done.
 */
#include "account/UserServiceApi.h"
#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "engine/blueprint/States.h"
#include "engine/interface/Button.h"
#include "engine/interface/Label.h"
#include "features/leaderboards/QSchoolServiceApi.h"
#include "features/progression/GolfFTUEManager.h"
#include "features/store/BagOpening.h"
#include "features/store/MysteryBoxServiceApi.h"
#include "models/PlayerFacts.h"
#include "net/PeriodicPing.h"
#include "ui/localization/LocManager.h"
#include "ui/modals/TellFailure.h"
#include "ui/views/UIView.h"

namespace Game {

namespace {

// The free bag: the flag that opens it, or the time until the next one. Components/FreeBag is its card.
class FreeBagController : public UIView {
public:
    bool getIsClaimable() const { return isClaimable; }
    Event<bool> onClaimUpdate;  // the bag can be opened now, or no longer

    void onButtonPressed() {
        // The press is checked afresh, because the button shows only what held at the last
        // updateUI.
        if (!GolfFTUEManager::knowsAll() || opening.isUnderWay()) return;
        if (!passesSchool(QSchoolUnlock::FreeRewards)) return;
        if (!bronzeBag || !bronzeBag->canBeOpened()) return;
        opening
            .open("CLAIM_FREE_BAG_MYSTERY_BOX",
                  {.mysteryBagType = BagType::free, .locationOpened = "main-menu", .rewardSource = "free-bag"},
                  [] {
                      return getService<MysteryBoxServiceApi>().openFreeBronzeMysteryBox(
                          getService<UserServiceApi>().getUser());
                  })
            .finally(this, [this] { updateUI(); })
            .catchError(tellFailure);
        // If the opening is under way here, this switches the button off; the call in finally
        // draws it again, after success and failure alike.
        updateUI();
    }

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override {
        bronzeBag = player().mysteryBoxUserData->bronzeBag;
        hear<MysteryBoxUpdatedEvent>(this, [this](const MysteryBoxUpdatedEvent& event) {
            bronzeBag = event.mysteryBoxUserData->bronzeBag;
            updateUI();
        });
        hear<PeriodicPingEvent>(this, [this](const PeriodicPingEvent&) { updateUI(); });
        if (auto* texts = LocManager::instance()) texts->onLocalizationUpdated.subscribe(this, [this] { updateUI(); });
        UIView::beginLoad(loadPromise, data, restoreState);
    }

    void afterLoad() override {
        UIView::afterLoad();
        updateUI();
    }

    static void describe(Fields<FreeBagController>& f) {
        using M = FreeBagController;
        f.inherit<UIView>();
        f("claimReward", &M::claimReward), f("timer", &M::timer), f("timerText", &M::timerText);
        f.optional("captionLabel", &M::captionLabel);
        f.method("onButtonPressed", &M::onButtonPressed);
    }

private:
    // The first bags that a player wins come with lessons. Until those are done, the free bag cannot be
    // opened, and says so.
    void updateUI() {
        // Events and pings may come before the view has loaded. afterLoad makes up for a drawing
        // skipped here.
        if (loadState != LoadState::DONE_LOADING) return;
        const Duration left = bronzeBag ? bronzeBag->openTime - TimeUtil::now() : Duration(0);
        // Without an entry left is 0, yet the bag is not ready. With openTime 90 s ahead left is
        // 90 s and the timer shows; from 0 downwards the flag does.
        const bool isReady = bronzeBag && left <= Duration(0), knowsBags = GolfFTUEManager::knowsAll();
        // Listeners hear only of a change. isClaimable starts as false, so a bag that still waits
        // at the first drawing sends nothing. The new value is stored before the event, so a
        // listener that calls getIsClaimable gets the same answer. The lessons do not count here,
        // only for the button and the caption.
        if (std::exchange(isClaimable, isReady) != isReady) onClaimUpdate(isReady);
        claimReward->node().setActive(isReady);
        claimReward->setInteractable(isReady && knowsBags && !opening.isUnderWay());
        timer->setActive(!isReady);
        timerText->setText(TimeUtilFormatter::timeRemainingFormat(left));
        setState(node(), hasSeasonPass(player()) ? "withPass" : "");  // there is another one earlier
        // The blueprint may leave the caption out. Unfinished lessons decide its text before
        // readiness does.
        if (captionLabel)
            captionLabel->setText(translate("freeRewards", !knowsBags ? "bag-after-first"
                                                           : isReady  ? "bag-ready"
                                                                      : "bag-next"));
    }

    MysteryBoxServiceApi::Entry bronzeBag;
    bool isClaimable = false;
    BagOpening opening;

    Ref<Button> claimReward;
    Ref<Node> timer;
    Ref<Label> timerText, captionLabel;
};
const ComponentClass<FreeBagController> freeBagClass("FreeBagController");

}

}
