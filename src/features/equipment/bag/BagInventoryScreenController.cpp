/*
 * Holds the bag's three tabs together and decides which of them the player may open. Loading sets
 * the locks and picks the first tab; later selections note the visit, which the pins' dot depends
 * on, and changes in the school refresh the locks. As BagInventoryApi it passes a replay's actions
 * on to the club view. In a round it publishes an event when it has been shown, and dismissing it
 * publishes the opposite one.
 */
#include "account/UserServiceApi.h"
#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "features/equipment/ClubWindows.h"
#include "features/equipment/GearChangeEvents.h"
#include "features/equipment/bag/BagInventoryClubController.h"
#include "features/leaderboards/QSchoolServiceApi.h"
#include "models/Inventory.h"
#include "models/User.h"
#include "ui/views/MenuScreen.h"
#include "ui/views/TabPages.h"

namespace Game {

namespace {

// The values are the positions of the tabs in the group, used both for selections and as indexes
// into its toggles.
enum Tab { Clubs, Balls, Pins };

// Balls would get the pins' condition here, so callers deal with that tab first.
QSchoolUnlock neededFor(int tab) { return tab == Clubs ? QSchoolUnlock::ClubBag : QSchoolUnlock::PinBag; }

// The player's bag, with a tab each for clubs, balls and pins. During a round it opens above the course.
class BagInventoryScreenController : public MenuScreen, public BagInventoryApi {
public:
    // Home, or back to the round.
    void leave() { isInRound ? dismiss() : goHome(); }

    // The event goes out before the base class dismisses the screen. Leaving for home does not
    // pass through here directly.
    void dismiss() override {
        eventBus().Publish(ClubScreenToggleEvent(false));
        MenuScreen::dismiss();
    }

    Promise<> onBackButton() override {
        leave();
        return Promise<>::resolved();
    }

    void handleClubScrollRectPos(float scrollPos) override { clubView->handleScrollRectPos(scrollPos); }
    void handleToggleClubInfo(const std::string& clubId, bool open) override {
        clubView->handleClubInfoToggle(clubId, open);
    }
    void handleClubSelect(const std::set<std::string>& selectedClubIds) override {
        clubView->handleClubSelect(selectedClubIds);
    }
    void handleClubUpgrade(const std::shared_ptr<InventoryClub>& updatedInventoryClub) override {
        clubView->handleClubUpgrade(updatedInventoryClub);
    }

    void created() override {
        MenuScreen::created();
        // Asked with the index of the tab that is to open. Balls need no unlocking, so they pass
        // without a question to the school. The node has to have a TabPages below it.
        node().findBelow<TabPages>()->mayOpen = [](int tab) {
            return tab == Tab::Balls || passesSchool(neededFor(tab));
        };
        tabGroup->onSelected.subscribe(this, [this](int index) { handleTabSelected(index); });
    }

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override {
        const auto* wanted = data.as<BagInventoryLoadData>();
        // Without load data of this type the screen takes input as usual.
        disableInteraction = wanted && wanted->disableInteraction;
        hear<QSchoolUpdatedEvent>(this, [this](const QSchoolUpdatedEvent&) { updateTabs(); });
        updateTabs();
        // With clubs unlocked no tab is switched; the handler is called directly, so that this
        // first visit is noted too. Otherwise the screen goes to the balls, the one tab without a
        // lock.
        if (isUnlockedBySchool(QSchoolUnlock::ClubBag))
            handleTabSelected(Clubs);
        else
            tabGroup->select(Tab::Balls);
        MenuScreen::beginLoad(loadPromise, data, restoreState);
    }

    void didShow() override {
        MenuScreen::didShow();
        if (isInRound) eventBus().Publish(ClubScreenToggleEvent(true));
        // Blocks input for the whole canvas group, and does so after the base class has shown the
        // screen.
        if (disableInteraction) canvasGroup->blocksRaycasts = false;
    }

    static void describe(Fields<BagInventoryScreenController>& f) {
        using C = BagInventoryScreenController;
        f.inherit<MenuScreen>();
        f.optional("isInRound", &C::isInRound);
        f("tabGroup", &C::tabGroup), f("clubView", &C::clubView);
        f.method("leave", &C::leave);
    }

private:
    void handleTabSelected(int index) {
        // Balls have no visit to note, and a locked tab must not count as seen, or its dot would
        // be missing once it opens.
        if (index == Tab::Balls || !isUnlockedBySchool(neededFor(index))) return;
        noteVisit(index == Clubs ? &GlobalSettings::hasViewedClubBag : &GlobalSettings::hasViewedPinBag);
        // Reads the flags again, so that the pins' dot can go at once.
        updateTabs();
    }

    // Clubs and pins have a lock while they cannot be opened yet. The pins' tab has a dot until the player has opened
    // it once.
    void updateTabs() {
        const auto& tabs = tabGroup->toggles();
        // Pins is 2, so at least three toggles are needed; with fewer, the lock on the clubs is
        // left alone as well.
        if (tabs.size() <= Pins) return;
        const bool isOpen = isUnlockedBySchool(QSchoolUnlock::PinBag);
        // A locked tab shows its lock and no dot, even if it has never been visited.
        const bool isNew = isOpen && !player().clientSettings->hasViewedPinBag;
        tabs[Pins]->node().child("texts/badge")->setActive(isNew);
        tabs[Pins]->node().child("texts/lock")->setActive(!isOpen);
        tabs[Clubs]->node().child("texts/lock")->setActive(!isUnlockedBySchool(QSchoolUnlock::ClubBag));
    }

    bool isInRound = false;
    bool disableInteraction = false;
    Ref<ToggleGroup> tabGroup;
    Ref<BagInventoryClubController> clubView;
};
const ComponentClass<BagInventoryScreenController> bagScreenClass("BagInventoryScreenController");

}

}
