#include "features/tournaments/entry/TournamentEnterModalController.h"

#include "account/UserServiceApi.h"
#include "core/Failures.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "features/equipment/CourseMasteryServiceApi.h"
#include "features/leaderboards/CrestalCupUserData.h"
#include "features/store/Spending.h"
#include "features/tournaments/entry/EntryPrice.h"
#include "models/User.h"

namespace Game {

static const ComponentClass<TournamentEnterModalController> tournamentEnterModalClass("TournamentEnterModalController");

void TournamentEnterModalController::describe(Fields<TournamentEnterModalController>& f) {
    using Window = TournamentEnterModalController;
    f.inherit<UIScreen>();
    f("title", &Window::title), f("body", &Window::body), f("freeButton", &Window::freeButton), f("fee", &Window::fee);
    f("masteryPins", &Window::masteryPins), f("cupSign", &Window::cupSign), f("cupText", &Window::cupText);
    f("cupLogo", &Window::cupLogo);
    f.method("onAskForMasteryPin", &Window::onAskForMasteryPin);
}

void TournamentEnterModalController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                               const ViewData& restoreState) {
    const auto* given = data.as<LoadData>();
    if (!given || !given->division) throw std::logic_error("An entry belongs to a division");
    loadData = *given;
    if (!loadData.customTitle.empty()) title->setText(loadData.customTitle);
    if (!loadData.customBody.empty()) body->setText(loadData.customBody);
    showFee();
    showCup();
    UIScreen::beginLoad(loadPromise, data, restoreState);
}

void TournamentEnterModalController::showFee() {
    const bool isFree = !loadData.fee || loadData.fee->price <= 0;
    freeButton->setActive(isFree);
    fee->node().setActive(!isFree);
    if (!isFree) showEntryPrice(*fee, *loadData.fee);
}

// Whether the round counts is of interest as long as the player is in a cup.
void TournamentEnterModalController::showCup() {
    const auto user = getService<UserServiceApi>().getUser();
    const auto cups = user ? user->crestalCupUserData : nullptr;
    const bool isInCup = cups && cups->activeEntry;
    cupSign->setActive(isInCup);
    if (!isInCup) return;
    cupText->setText(translate("crestalCup", loadData.isCrestalCupEnabled ? "awards-points" : "awards-no-points"));
    if (!cups->activeEntry->logoImageUrl.empty()) cupLogo->setImageUrl(cups->activeEntry->logoImageUrl).ifPossible();
}

void TournamentEnterModalController::afterLoad() {
    UIScreen::afterLoad();
    masteryPins->initialize([this](bool usesPins) { onEnter(usesPins); },
                            {.masteryPinCost = getService<CourseMasteryServiceApi>().getTournamentPinCost(*loadData.division),
                             .showClubPoints = false,
                             .showVc = loadData.division->hasVCReward()});
}

void TournamentEnterModalController::onAskForMasteryPin() {
    if (loadData.askForMasteryPin) masteryPins->askForMasteryPin();
    else onEnter(false);
}

// The server takes the fee when the round begins; here the player is led to more where he has too little.
void TournamentEnterModalController::onEnter(bool useMasteryPin) {
    if (isPaying || enterPressed) return;
    result.usingMasteryPin = useMasteryPin;
    auto enter = [this] {
        enterPressed = true;
        dismiss();
    };
    if (!loadData.fee) return enter();
    isPaying = true;
    spend(this, *loadData.fee, {.on = "tournament", .type = "entry_fee"})
        .then(this, enter)
        .catchError(this, [this](const Failure&) { isPaying = false; });
}

void TournamentEnterModalController::closed() {
    if (!loadData.onEnterPromise.isPending()) return;
    if (enterPressed) loadData.onEnterPromise.resolve(result);
    else loadData.onEnterPromise.reject(NonFatalException("Cancelled"));
}

}
