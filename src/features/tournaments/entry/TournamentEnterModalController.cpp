/*
 * Runs the window in which a player agrees to a tournament round. beginLoad() copies the given
 * data and shows the fee, afterLoad() offers the pins when loading is done, and closed() settles
 * the promise that the opener waits for. The answer about club points passes from the first to the
 * second through `hasAnyClubPoints`.
 */
#include "features/tournaments/entry/TournamentEnterModalController.h"

#include "core/Failures.h"
#include "features/clubs/GuildServiceApi.h"
#include "features/equipment/CourseMasteryServiceApi.h"
#include "features/tournaments/entry/RoundPreparation.h"

namespace Game {

static const ComponentClass<TournamentEnterModalController> tournamentEnterModalClass("TournamentEnterModalController");

void TournamentEnterModalController::describe(Fields<TournamentEnterModalController>& f) {
    f.inherit<EntryWindow>();
    f("title", &TournamentEnterModalController::title), f("body", &TournamentEnterModalController::body);
}

void TournamentEnterModalController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                               const ViewData& restoreState) {
    const auto* given = data.as<LoadData>();
    // The later steps read the division without a check, so data without one is turned down here.
    if (!given || !given->division) throw std::logic_error("An entry belongs to a division");
    loadData = *given;
    if (!loadData.customTitle.empty()) title->setText(loadData.customTitle);
    if (!loadData.customBody.empty()) body->setText(loadData.customBody);
    const bool isMoney = loadData.fee && loadData.fee->currency == CurrencyType::RealMoney;
    showEntry({.fee = loadData.fee,
               .token = isMoney ? entryToken(*loadData.fee) : nullptr,
               .on = "tournament",
               .asksForPins = loadData.askForMasteryPin,
               .isCrestalCupEnabled = loadData.isCrestalCupEnabled,
               .end = loadData.stageEnd});
    auto& clubs = getService<GuildServiceApi>();
    // The answer is a load dependency, so that afterLoad() can use it. `hasAnyClubPoints` stays
    // false unless one arrives.
    if (loadData.division.config->guildPointsEnabled)
        addLoadDependency(
            clubs
                .hasAnyClubPointsForGameType(loadData.division->divisionType, GameType::TOURNAMENT,
                                             clubs.computeTournamentGuildPointsMultipliers(&*loadData.division))
                .then(this, [this](bool hasAny) { hasAnyClubPoints = hasAny; })
                .ifPossible());
    EntryWindow::beginLoad(loadPromise, data, restoreState);
}

// A window with a text of its own waits until that was read, and one that has only the fee to ask about until that was
// agreed to.
void TournamentEnterModalController::afterLoad() {
    EntryWindow::afterLoad();
    // A fee of 100 without pins makes the window wait, and so does any custom body. With no pins,
    // no fee and no custom body it gets NothingToGain::Enters.
    const bool hasOnlyItsFee = !loadData.askForMasteryPin && loadData.fee && loadData.fee->price > 0;
    offerPins({.masteryPinCost = getService<CourseMasteryServiceApi>().getTournamentPinCost(*loadData.division),
               .showClubPoints = hasAnyClubPoints,
               .showVc = loadData.division->hasVCReward()},
              loadData.customBody.empty() && !hasOnlyItsFee ? NothingToGain::Enters : NothingToGain::Waits);
}

void TournamentEnterModalController::closed() {
    // A promise that is settled already is left alone. One still pending has to be settled here on
    // either way out: EntryRoad, for example, stays under way until it hears of it.
    if (!loadData.onEnterPromise.isPending()) return;
    if (hasEntered())
        loadData.onEnterPromise.resolve(ModalResult{usesMasteryPin()});
    else
        loadData.onEnterPromise.reject(NonFatalException("Cancelled"));
}

}
