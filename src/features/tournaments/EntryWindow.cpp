#include "features/tournaments/EntryWindow.h"

#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "features/leaderboards/CrestalCupUserData.h"
#include "features/store/Spending.h"
#include "models/User.h"

namespace Game {

void EntryWindow::describe(Fields<EntryWindow>& f) {
    f.inherit<UIScreen>();
    f("freeButton", &EntryWindow::freeButton), f("fee", &EntryWindow::fee);
    f("masteryPins", &EntryWindow::masteryPins), f("cupSign", &EntryWindow::cupSign);
    f("cupText", &EntryWindow::cupText), f("cupLogo", &EntryWindow::cupLogo);
    f.method("onAskForMasteryPin", &EntryWindow::onAskForMasteryPin);
}

void EntryWindow::showEntry(Entry newEntry) {
    entry = std::move(newEntry);
    const bool isFree = !entry.fee || entry.fee->price <= 0;
    freeButton->setActive(isFree);
    fee->node().setActive(!isFree);
    if (!isFree) fee->setEntry(*entry.fee, entry.token.get());
    showCup();
}

// Only players who are in a cup are told whether the round counts in it.
void EntryWindow::showCup() {
    const auto user = getService<UserServiceApi>().getUser();
    const auto cups = user ? user->crestalCupUserData : nullptr;
    const bool isInCup = cups && cups->activeEntry;
    cupSign->setActive(isInCup);
    if (!isInCup) return;
    const char* says = !entry.isCrestalCupEnabled               ? "awards-no-points"
                       : entry.end > cups->activeEntry->endTime ? "awards-too-late"
                                                                : "awards-points";
    cupText->setText(translate("crestalCup", says));
    if (!cups->activeEntry->logoImageUrl.empty()) cupLogo->setImageUrl(cups->activeEntry->logoImageUrl).ifPossible();
}

void EntryWindow::offerPins(const MasteryPinEntryController::LoadData& pins, NothingToGain without) {
    const auto doWithout = [this, without] {
        entry.asksForPins = false;
        masteryPins->node().setActive(false);
        if (without == NothingToGain::Enters) onEnter(false);
    };
    if (!MasteryPinEntryController::canSpend(pins.masteryPinCost)) return doWithout();
    isOpening = true;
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
    if (isPaying || enterPressed) return;
    usingMasteryPin = useMasteryPin;
    auto enter = [this] {
        enterPressed = true;
        dismiss();
    };
    if (!entry.fee) return enter();
    isPaying = true;
    spend(this, *entry.fee, {.on = entry.on, .type = "entry_fee"})
        .then(this, enter)
        .catchError(this, [this](const Failure&) { isPaying = false; });
}

}
