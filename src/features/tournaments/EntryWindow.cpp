/*
 * Runs the window in which an entry is confirmed, from showing the fee to closing after payment. A
 * derived class calls showEntry first, then offerPins, which reads the entry stored there.
 * Whichever way the question of pins ends, onEnter takes the payment and dismisses the window, and
 * hasEntered and usesMasteryPin then hold the answer. The alert about a division that is too high
 * is defined here as well.
 */
#include "features/tournaments/EntryWindow.h"

#include "core/text/Translation.h"
#include "features/store/Spending.h"

namespace Game {

void EntryWindow::describe(Fields<EntryWindow>& f) {
    f.inherit<UIScreen>();
    f("freeButton", &EntryWindow::freeButton), f("fee", &EntryWindow::fee);
    f("masteryPins", &EntryWindow::masteryPins), f("cupSign", &EntryWindow::cupSign);
    f.method("onAskForMasteryPin", &EntryWindow::onAskForMasteryPin);
}

void EntryWindow::showEntry(Entry newEntry) {
    entry = std::move(newEntry);
    // A fee with a price of 0 shows the free button, just as a missing fee does.
    const bool isFree = !entry.fee || entry.fee->price <= 0;
    freeButton->setActive(isFree);
    fee->node().setActive(!isFree);
    if (!isFree) fee->setEntry(*entry.fee, entry.token.get());
    cupSign->show(entry.isCrestalCupEnabled, entry.end);
}

void EntryWindow::offerPins(const MasteryPinEntryController::LoadData& pins, NothingToGain without) {
    const auto doWithout = [this, without] {
        // Clearing the flag makes a later press of the enter button go straight to onEnter,
        // without asking about pins again.
        entry.asksForPins = false;
        masteryPins->node().setActive(false);
        if (without == NothingToGain::Enters) onEnter(false);
    };
    if (!entry.asksForPins || !MasteryPinEntryController::isWorthAsking(pins.masteryPinCost)) return doWithout();
    isOpening = true;
    // The callback can run while initialize is still working. isOpening tells that case apart: an
    // answer during the call means there is nothing to ask, a later one is the player's choice.
    masteryPins->initialize([this, doWithout](bool usesPins) { isOpening ? doWithout() : onEnter(usesPins); }, pins);
    isOpening = false;
}

void EntryWindow::onAskForMasteryPin() {
    if (entry.asksForPins)
        masteryPins->askForMasteryPin();
    else
        onEnter(false);
}

// The server takes the fee together with the entry. Here, a player who has too little is only offered to get more.
void EntryWindow::onEnter(bool useMasteryPin) {
    // A second press is ignored while a payment runs or once the entry is made, so the fee isn't
    // spent twice.
    if (isPaying || enterPressed) return;
    usingMasteryPin = useMasteryPin;
    auto enter = [this] {
        // Set before dismiss, so that hasEntered is already true for code that runs as the window
        // closes.
        enterPressed = true;
        dismiss();
    };
    if (!entry.fee) return enter();
    isPaying = true;
    // A failed payment only clears isPaying: the window stays open and the player can press again.
    spend(this, *entry.fee, {.on = entry.on, .type = "entry_fee"})
        .then(this, enter)
        .catchError(this, [this](const Failure&) { isPaying = false; });
}

static const ComponentClass<TournamentAlertModalController> tournamentAlertModalClass("TournamentAlertModalController");

TournamentAlertModalController::LoadData::LoadData(const IDivisionConfig& division)
    : NotificationLoadData(translate("tournaments", "division-alert-title", {{"division", division.getName()}}),
                           translate("tournaments", "division-alert-body", {{"division", division.getName()}}), 0.f,
                           2.f),
      division(division.getDivisionType()) {}

void TournamentAlertModalController::describe(Fields<TournamentAlertModalController>& f) {
    f.inherit<NotificationController>();
    f("divisionImage", &TournamentAlertModalController::divisionImage);
}

void TournamentAlertModalController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                               const ViewData& restoreState) {
    NotificationController::beginLoad(loadPromise, data, restoreState);
    // With data of another type, or none, the image stays as it is.
    if (const auto* alert = dynamic_cast<const LoadData*>(modalData.get()))
        divisionImage->setResourceImageDefaultOnFail("Images/divisions/type_" + std::string(enumText(alert->division)));
}

}
