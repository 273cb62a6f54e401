/*
 * Takes one entry from the press of a button to the loaded round, as a chain of promises. enter()
 * and restart() note the division and call begin(); then a waiting round goes through resume(), a
 * replay through beginAnew(), and a new entry through confirm(), pay() and play(). `underWay`
 * turns further presses away, so that `division` and `payment` stay the same for all steps. The
 * offer is worked out afresh in the later steps, since time passes in windows and downloads. end()
 * opens the way for the next press.
 */
#include "features/tournaments/entry/EntryRoad.h"

#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "features/leaderboards/QSchoolServiceApi.h"
#include "features/store/Spending.h"
#include "features/tournaments/EntryWindow.h"
#include "features/tournaments/TournamentWindows.h"
#include "features/tournaments/entry/RoundPreparation.h"
#include "net/commands/RequestException.h"
#include "ui/modals/AskInWindow.h"
#include "ui/modals/NotificationController.h"
#include "ui/views/FlowManager.h"
#include "ui/views/InputLockManager.h"
#include "ui/views/UIManager.h"

namespace Game {

// Has to run before enter() or restart(): these read the tournament without a check, and
// fetchHoles() does so with the bar and the node. Both are kept beyond this call.
void EntryRoad::setup(TournamentInfoPointer newTournament, DownloadBarController& bar, Node& shownWhileDownloading) {
    tournament = std::move(newTournament);
    downloadBar = bar;
    whileDownloading = shownWhileDownloading;
}

// Tickets count only if the player chose them and the offer has a ticket price; otherwise the
// usual price applies, which may be none.
std::optional<CurrencyPrice> EntryRoad::feeOf(const RoundOffer& offer) const {
    return payment == Payment::Tickets && offer.tickets ? offer.tickets : offer.price;
}

void EntryRoad::begin() { underWay = true, changed(); }
void EntryRoad::end() {
    // The flag is cleared before `changed` is raised, so listeners already see isUnderWay() as
    // false. A second end() raises nothing.
    if (std::exchange(underWay, false)) changed();
}

// --- may the player enter?

bool EntryRoad::refuses(RoundOffer::Refusal refusal) {
    using enum RoundOffer::Refusal;
    if (refusal == DivisionTooHigh) {
        UIManager::instance()->showNotification(tournamentAlertModal,
                                                std::make_shared<TournamentAlertModalController::LoadData>(*division));
        return true;
    }
    const char* key = nullptr;
    if (refusal == DivisionFull) key = "hub.division-full";
    if (refusal == DivisionTooLow) key = "division-over-alert-body";
    if (refusal == NotQualified) key = "hub.not-qualified-body";
    if (key) showNotice(translate("tournaments", key));
    return key != nullptr;
}

void EntryRoad::enter(const DivisionOf<TournamentConfigItem>& newDivision, Payment newPayment) {
    if (underWay || !newDivision) return;
    division = newDivision, payment = newPayment;
    const RoundOffer now = offer();
    using enum RoundOffer::Kind;
    // refuses() comes first, so that a refused player learns the reason even where the kind alone
    // would end this silently. begin() follows after these returns, which therefore need no end().
    if (refuses(now.refusal) || now.kind == Nothing || now.kind == Soon || now.kind == Processing) return;
    begin();
    // A waiting round goes on without the question about the time left and without the entry
    // window.
    if (now.kind == Continue) return resume();
    acceptsTimeLeft(tournament->config->getStageEndTime() - TimeUtil::gameTimeNow())
        .then(this, [this, kind = now.kind](bool goesOn) {
            if (!goesOn) return end();
            fetchHoles().then(this, [this, kind] {
                if (kind == Replay)
                    beginAnew();
                else
                    confirm();
            });
        });
}

// Does not resolve when the holes cannot be had; the player was told why, and the way ends here.
Promise<> EntryRoad::fetchHoles() {
    const std::size_t stage = std::size_t(tournament->config->getActiveStageIndex());
    // A negative index becomes a huge value by the cast and is caught here as well: -1 resolves at
    // once, with no download, just like index 3 in a division of three stages.
    if (stage >= division->stages.size()) return Promise<>::resolved();
    Promise<> ready;
    // The callback resolves a copy of `ready`, which shares its state with the promise returned.
    // On failure nobody resolves it, so the steps chained to it do not run.
    bringHoles(division->stages[stage], *downloadBar, *whileDownloading)
        .then(this, [ready] { ready.resolve(); })
        .catchError(this, [this](const Failure&) { end(); });
    return ready;
}

// --- the round that waits

void EntryRoad::resume() {
    fetchHoles().then(this, [this] {
        lockedWhile(lockKey, getService<TournamentServiceApi>().resumeEvent(tournament->id, division->divisionType,
                                                                            tournament->config->getActiveStageIndex()))
            .then(this, [this] { toTheTee(); })
            .catchError(this, [this](const Failure& failure) { fail(failure); });
    });
}

void EntryRoad::restart(const DivisionOf<TournamentConfigItem>& newDivision) {
    if (underWay || !newDivision) return;
    division = newDivision;
    // Without a waiting round this is a usual entry with all its checks. enter() has to be called
    // before begin(), since it returns at once while a way is under way.
    if (offer().kind != RoundOffer::Kind::Continue) return enter(newDivision, Payment::Usual);
    begin();
    fetchHoles().then(this, [this] { beginAnew(); });
}
void EntryRoad::beginAnew() {
    FlowManager::instance()->restartTournament(tournament, {}, "Menus", false);
    end();
}

// --- a new one

void EntryRoad::confirm() {
    // Asked again, because the player may have spent a while on the warning and the download. The
    // window must show the fee of this moment.
    const RoundOffer now = offer();
    TournamentEnterModalController::LoadData window;
    window.division = division;
    window.fee = feeOf(now);
    window.isCrestalCupEnabled = tournament->config->zcPointsEnabled;
    window.stageEnd = tournament->config->getStageEndTime(now.stage);
    // Pins are offered in the first stage only, index 0, and once the school has unlocked them.
    window.askForMasteryPin = now.stage == 0 && isUnlockedBySchool(QSchoolUnlock::StorePinsSection);
    askInWindow(tournamentEnterModal, window, &TournamentEnterModalController::LoadData::onEnterPromise)
        .then(this, [this](const TournamentEnterModalController::ModalResult& result) { pay(result.usingMasteryPin); })
        .catchError(this, [this](const Failure&) { end(); });
}

// The server takes fees in the game's own money. With real money the player first buys a token, unless one is there
// already, for example from an entry that the server refused.
void EntryRoad::pay(bool usingMasteryPin) {
    const CurrencyPrice fee = feeOf(offer()).value_or(CurrencyPrice());
    // A price of 0 skips the store whatever its currency. Where feeOf() gives none, play() still
    // gets a default CurrencyPrice, as the server call needs a currency and a price.
    if (fee.price == 0 || fee.currency != CurrencyType::RealMoney) return play(usingMasteryPin, fee);
    spendMoney(this, getService<TournamentServiceApi>().getStoreItem(fee.price), fee.price, lockKey)
        .then(this, [this, usingMasteryPin, fee] { play(usingMasteryPin, fee); })
        .catchError(this, [this] { end(); });
}

void EntryRoad::play(bool usingMasteryPin, const CurrencyPrice& fee) {
    auto& service = getService<TournamentServiceApi>();
    const RoundOffer now = offer();
    const bool isBuyingBack = now.kind == RoundOffer::Kind::BuyBack;
    // `now` and `fee` are captured by value, so a call made after rejoinTournament() still sends
    // the stage, replays and fee read before it.
    auto enter = [this, &service, now, fee, isBuyingBack, usingMasteryPin] {
        return service.playEvent(tournament->id, division->divisionType, now.replays, fee.currency, now.stage,
                                 isBuyingBack, usingMasteryPin, fee.price);
    };
    // A buy-back has to rejoin first, and playEvent() follows when that has succeeded; other kinds
    // call it directly. The lock spans both calls, and a failure of either ends in fail().
    lockedWhile(lockKey, isBuyingBack ? service.rejoinTournament(tournament->id).then(this, enter) : enter())
        .then(this, [this] { toTheTee(); })
        .catchError(this, [this](const Failure& failure) { fail(failure); });
}

void EntryRoad::toTheTee() {
    FlowManager::instance()->loadGameMode(tournamentGameMode, std::make_shared<TournamentInfo>(tournament->forRound()));
    end();
}

void EntryRoad::fail(const Failure& failure) {
    // Null for a failure of another type. Just the code DIVISION_FULL has a text of its own; the
    // rest share the general alert.
    const auto* refusal = failure.as<ServiceApiException>();
    if (refusal && refusal->errorCode == "DIVISION_FULL")
        showNotice(translate("tournaments", "hub.division-full"));
    else
        showNotice(translate("tournaments", "alert-expired"), translate("battle", "alert-title"));
    end();
}

}
