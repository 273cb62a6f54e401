#include "features/equipment/bag/BagInventoryScreenController.h"

#include "account/UserServiceApi.h"
#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "features/equipment/BagEvents.h"
#include "features/equipment/bag/BagInventoryClubController.h"
#include "features/leaderboards/QSchoolGate.h"
#include "features/leaderboards/QSchoolServiceApi.h"
#include "models/User.h"

namespace Game {

namespace {

const ComponentClass<BagInventoryScreenController> bagScreenClass("BagInventoryScreenController");
enum Tab { Clubs, Balls, Pins };

QSchoolUnlock neededFor(int tab) { return tab == Clubs ? QSchoolUnlock::ClubBag : QSchoolUnlock::PinBag; }

}

void BagInventoryScreenController::describe(Fields<BagInventoryScreenController>& f) {
    using C = BagInventoryScreenController;
    f.inherit<MenuScreen>();
    f.optional("isInRound", &C::isInRound);
    f("tabGroup", &C::tabGroup), f("clubView", &C::clubView);
    f.method("leave", &C::leave);
}

void BagInventoryScreenController::created() {
    MenuScreen::created();
    node().findBelow<TabPages>()->mayOpen = [](int tab) { return tab == Tab::Balls || passesSchool(neededFor(tab)); };
    tabGroup->onSelected.subscribe(this, [this](int index) { handleTabSelected(index); });
}

void BagInventoryScreenController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                             const ViewData& restoreState) {
    const auto* wanted = data.as<BagInventoryLoadData>();
    disableInteraction = wanted && wanted->disableInteraction;
    hear<QSchoolUpdatedEvent>(this, [this](const QSchoolUpdatedEvent&) { updateTabs(); });
    updateTabs();
    if (isUnlockedBySchool(QSchoolUnlock::ClubBag))
        handleTabSelected(Clubs);
    else
        tabGroup->select(Tab::Balls);
    MenuScreen::beginLoad(loadPromise, data, restoreState);
}

void BagInventoryScreenController::didShow() {
    MenuScreen::didShow();
    if (isInRound) eventBus().Publish(ClubScreenToggleEvent(true));
    if (disableInteraction) canvasGroup->blocksRaycasts = false;
}

void BagInventoryScreenController::handleTabSelected(int index) {
    if (index == Tab::Balls || !isUnlockedBySchool(neededFor(index))) return;
    noteVisit(index == Clubs ? &GlobalSettings::hasViewedClubBag : &GlobalSettings::hasViewedPinBag);
    updateTabs();
}

// Clubs and pins have a lock while they cannot be opened yet. The pins' tab has a dot until the player has opened it once.
void BagInventoryScreenController::updateTabs() {
    const auto& tabs = tabGroup->toggles();
    if (tabs.size() <= Pins) return;
    const bool isOpen = isUnlockedBySchool(QSchoolUnlock::PinBag);
    const bool isNew = isOpen && !player().clientSettings->hasViewedPinBag;
    tabs[Pins]->node().child("texts/badge")->setActive(isNew);
    tabs[Pins]->node().child("texts/lock")->setActive(!isOpen);
    tabs[Clubs]->node().child("texts/lock")->setActive(!isUnlockedBySchool(QSchoolUnlock::ClubBag));
}

void BagInventoryScreenController::leave() { isInRound ? dismiss() : goHome(); }

void BagInventoryScreenController::dismiss() {
    eventBus().Publish(ClubScreenToggleEvent(false));
    MenuScreen::dismiss();
}

Promise<> BagInventoryScreenController::onBackButton() {
    leave();
    return Promise<>::resolved();
}

void BagInventoryScreenController::handleClubScrollRectPos(float scrollPos) {
    clubView->handleScrollRectPos(scrollPos);
}
void BagInventoryScreenController::handleToggleClubInfo(const std::string& clubId, bool open) {
    clubView->handleClubInfoToggle(clubId, open);
}
void BagInventoryScreenController::handleClubSelect(const std::set<std::string>& selectedClubIds) {
    clubView->handleClubSelect(selectedClubIds);
}
void BagInventoryScreenController::handleClubUpgrade(const std::shared_ptr<InventoryClub>& updatedInventoryClub) {
    clubView->handleClubUpgrade(updatedInventoryClub);
}

}
