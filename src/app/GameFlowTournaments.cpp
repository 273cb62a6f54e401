/*
 * Leads a player through asking, paying, requesting and loading the next round. For a tournament,
 * restartTournament asks, payForRound and playRound pay and request, and beginRound loads the
 * mode, with NextRound carrying the data between them. For a challenge, restartChallenge asks,
 * purchaseChallengeEntry pays and startChallenge does the rest. Real money is spent before the
 * server is asked for the round, while any other currency is merely named in that request.
 */
#include "app/GameFlowManager.h"
#include "core/services/ServiceLocator.h"
#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "features/matches/MatchServiceApi.h"
#include "features/store/Spending.h"
#include "features/tournaments/TournamentServiceApi.h"
#include "features/tournaments/TournamentUtils.h"
#include "features/tournaments/TournamentWindows.h"
#include "ui/modals/AskInWindow.h"
#include "ui/modals/NotificationController.h"
#include "ui/views/InputLockManager.h"

// Starts another round of a tournament or challenge: from the question about its price to the first tee. A player who
// has gone elsewhere before the server answers is not led there: the round waits on the tournament's page.
namespace Game {

namespace {

// One lock name serves the payment, the request and the notice of a tournament restart, while a
// challenge uses separate names for paying and playing.
constexpr const char *restartLock = "RESTART_TOURNAMENT_LOCK", *purchaseLock = "PURCHASE_CHALLENGE_LOCK",
                     *playLock = "PLAY_CHALLENGE_LOCK";

// Copied into each callback of a restart, so the steps do not depend on the locals of
// restartTournament. `place` is filled in when the object is built, which must therefore happen
// before the question opens.
struct NextRound {
    std::shared_ptr<const TournamentInfo> tournament;
    DivisionType division;
    int stage, replay;  // counted from 1
    int replaysLeft;    // after this one
    std::optional<Promise<>> restartPromise;
    Ref<Object> place = UIManager::placeOfPlayer();  // where they have asked for it
};

Promise<> payForRound(Object* flow, const CurrencyPrice& price) {
    const auto& tournaments = getService<TournamentServiceApi>();
    // Resolves at once where the store has nothing to charge. playRound still passes the currency
    // on to the server.
    if (tournaments.isRoundFreeForUser(price) || price.currency != CurrencyType::RealMoney)
        return Promise<>::resolved();
    return spendMoney(flow, tournaments.getStoreItem(price.price), price.price, restartLock);
}

void showExpired() { showNotice(translate("tournaments", "alert-expired"), translate("common", "alert")); }

// The round on the screen is over as soon as the next one has begun, so nobody may play on in it while the notice shows.
// Since the player has to wait, the notice only stays as long as it takes to read.
void beginRound(GameFlowManager& flow, const NextRound& round) {
    // Held by the callback below through the shared pointer, so the lock outlives this function.
    auto lock = std::make_shared<InputLock>(restartLock, false);
    const auto message =
        translate("tournaments", "message.restarting", {{"quantity", toText(round.replaysLeft, NumberFormat::Plain)}});
    UIManager::instance()
        ->showNotification(std::make_shared<NotificationLoadData>(std::nullopt, message, 0, 0))
        .ifPossible()
        .then(round.place.get(), [&flow, round, lock] {
            lock->release();
            // The caller hears of the restart just before the mode loads, while its own screen is
            // still there.
            if (round.restartPromise) round.restartPromise->resolveIfPending();
            flow.loadGameMode(tournamentGameMode, round.tournament->forRound());
        });
}

void playRound(GameFlowManager& flow, const NextRound& round, CurrencyType currency) {
    // A refused request is shown as an expired tournament, whatever the reason for the failure.
    lockedWhile(restartLock,
                getService<TournamentServiceApi>().playEvent(round.tournament->id, round.division, round.replay,
                                                             currency, round.stage, false, false))
        .then(round.place.get(), [&flow, round](const PlayTournamentResult&) { beginRound(flow, round); })
        .catchError(round.place.get(), [](const Failure&) { showExpired(); });
}

}

void GameFlowManager::restartTournament(std::shared_ptr<const TournamentInfo> tournament,
                                        std::optional<Promise<>> restartPromise, std::string whereOpened,
                                        bool showCurrencyBalance) {
    auto& tournaments = getService<TournamentServiceApi>();
    const auto entry = tournaments.getActiveUserTournamentEntry(tournament->id);
    // The entry's division is looked up in the tournament's config. Without an entry the division
    // stays empty, and the check below relies on that: the code after it dereferences entry
    // unchecked.
    const DivisionOf<TournamentConfigItem> division =
        entry ? DivisionOf<TournamentConfigItem>(tournament->config, entry->division)
              : DivisionOf<TournamentConfigItem>();
    if (!division) return showExpired();  // the tournament has ended meanwhile

    const int stage = tournament->config->getActiveStageIndex();
    // With maxReplays 5 and 2 replays made at this stage, replay is 3 and left is 2. The question
    // then offers 3 remaining replays, as this one is not yet used, and the notice in beginRound
    // says 2.
    const int replay = entry->getStageReplays(stage) + 1, left = division->maxReplays - replay;
    RestartLoadData question;
    question.tournamentInfo = tournament;
    question.division = division;
    question.restartCost = division->replayCost;
    question.sponsorshipCost = division->sponsorshipCost;
    question.showCurrencyBalance = showCurrencyBalance;
    question.whereOpened = std::move(whereOpened);
    // A division without a replay cost is checked with a default price.
    question.isFreeForUser = tournaments.isRoundFreeForUser(division->replayCost.value_or(CurrencyPrice()));
    question.hasActiveMatch = entry->activeMatch.has_value();
    question.replaysRemaining = left + 1;

    // The fields are given in order and `place` is left out, so its default notes where the player
    // is now.
    const NextRound round{tournament, division->divisionType, stage, replay, left, restartPromise};
    askInWindow(restartModal, std::move(question), &RestartLoadData::resultPromise)
        .then(round.place.get(),
              [this, round](const std::optional<CurrencyPrice>& chosen) {
                  // An empty choice becomes a default price, whose currency then goes to
                  // payForRound and playRound.
                  const CurrencyPrice price = chosen.value_or(CurrencyPrice());
                  payForRound(this, price)
                      .then(round.place.get(), [this, round, price] { playRound(*this, round, price.currency); })
                      .orTold();
              })
        .orTold();  // the player decided against it
}

// --- challenges

Promise<> GameFlowManager::purchaseChallengeEntry(std::optional<CurrencyPrice> fee, bool isFreeForUser) {
    // No fee, a free entry or another currency needs no purchase, so the caller can go straight
    // on.
    if (!fee || isFreeForUser || fee->currency != CurrencyType::RealMoney) return Promise<>::resolved();
    return spendMoney(this, TournamentUtils::getChallengeTokenStoreItem(fee->price), fee->price, purchaseLock);
}

// Needs a connected challenge and a config with at least one division, since both are used without
// a check.
void GameFlowManager::startChallenge(std::shared_ptr<const TournamentInfo> info,
                                     std::optional<CurrencyPrice> entryOption) {
    auto& challenges = getService<ChallengeServiceApi>();
    const auto challenge = info->connectedChallenge;
    auto& matches = getService<MatchServiceApi>();
    // Must come before the request, or events of the running attempt could arrive while the server
    // is answering.
    matches.holdEvents(true);  // the running attempt ends when this one begins, and goes on when this one is refused
    const auto begun = lockedWhile(
        playLock,
        challenges.playChallenge(challenge->id, entryOption ? std::optional(entryOption->currency) : std::nullopt));
    // Tied to this manager and not to the player's place: the hold has to be lifted after a
    // refusal even if the player has moved on.
    begun.catchError(this, [&matches](const Failure&) { matches.holdEvents(false); });
    auto* place = UIManager::placeOfPlayer();
    begun
        .then(place,
              [this, info](const std::shared_ptr<const MatchInfo>& match) {
                  // Challenges are played in the first division of their config.
                  const DivisionOf<TournamentConfigItem> division(info->config,
                                                                  info->config->divisions.front().divisionType);
                  // The tournament service gets the match before the mode loads.
                  getService<TournamentServiceApi>().playChallenge(match, division);
                  loadGameMode(tournamentGameMode, *info);
              })
        .catchError(place, [](const Failure&) { showExpired(); });
}

Promise<bool> GameFlowManager::restartChallenge(std::shared_ptr<const TournamentInfo> info, std::string whereOpened) {
    const auto& challenge = *info->connectedChallenge;
    const auto entry = getService<ChallengeServiceApi>().getActiveUserChallengeEntry(challenge.id);
    // Without an active entry there is nothing to restart, and no question is shown.
    if (!entry) return Promise<bool>::resolved(false);
    RestartLoadData question;
    question.tournamentInfo = info;
    question.division = DivisionOf<TournamentConfigItem>(info->config, info->config->divisions.front().divisionType);
    question.restartCost = challenge.getNonTicketEntryFee();
    question.sponsorshipCost = challenge.getTicketEntryFee();
    question.whereOpened = std::move(whereOpened);
    question.hasActiveMatch = entry->activeMatch.has_value();
    question.replaysRemaining = entry->retriesRemaining;
    question.isChallenge = true;
    // One reason is enough: retries left, a free challenge or a token that covers the fee. With 2
    // retries left the entry is free even if the challenge has a fee.
    const bool isFree = entry->retriesRemaining > 0 || challenge.isChallengeFree() ||
                        TournamentUtils::hasChallengeToken(challenge.getNonTicketEntryFee());
    question.isFreeForUser = isFree;
    auto* place = UIManager::placeOfPlayer();
    return askInWindow(restartModalChallenge, std::move(question), &RestartLoadData::resultPromise)
        .then(place,
              [this, place, info, isFree](const std::optional<CurrencyPrice>& chosen) {
                  // The same isFree that the question showed decides on the payment, so the player
                  // is charged according to what they saw.
                  return purchaseChallengeEntry(chosen, isFree).then(place, [this, info, chosen] {
                      startChallenge(info, chosen);
                      // startChallenge returns nothing, so a later refusal by the server does not
                      // change this result; the player sees the notice from there.
                      return true;
                  });
              })
        .catchError(this, [] { return false; });
}

}
