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
#include "ui/modals/Notice.h"
#include "ui/modals/NotificationController.h"
#include "ui/views/LockedWhile.h"

// Starts another round of a tournament or challenge: from the question about its price to the first tee.
namespace Game {

static constexpr const char *restartLock = "RESTART_TOURNAMENT_LOCK", *purchaseLock = "PURCHASE_CHALLENGE_LOCK",
                            *playLock = "PLAY_CHALLENGE_LOCK";

static Promise<> payForRound(Object* flow, const CurrencyPrice& price) {
    const auto& tournaments = getService<TournamentServiceApi>();
    if (tournaments.isRoundFreeForUser(price) || price.currency != CurrencyType::RealMoney)
        return Promise<>::resolved();
    return spendMoney(flow, tournaments.getStoreItem(price.price), price.price, restartLock);
}

static void showExpired() { showNotice(translate("tournaments", "alert-expired"), translate("common", "alert")); }

void GameFlowManager::restartTournament(std::shared_ptr<const TournamentInfo> tournament,
                                        std::optional<Promise<>> restartPromise, std::string whereOpened,
                                        bool showCurrencyBalance) {
    auto& tournaments = getService<TournamentServiceApi>();
    const auto entry = tournaments.getActiveUserTournamentEntry(tournament->id);
    const DivisionOf<TournamentConfigItem> division =
        entry ? DivisionOf<TournamentConfigItem>(tournament->config, entry->division)
              : DivisionOf<TournamentConfigItem>();
    if (!division) return showExpired();  // the tournament has ended meanwhile

    const int stage = tournament->config->getActiveStageIndex();
    const int replays = entry->getStageReplays(stage);
    RestartLoadData question;
    question.tournamentInfo = tournament;
    question.division = division;
    question.restartCost = division->replayCost;
    question.sponsorshipCost = division->sponsorshipCost;
    question.showCurrencyBalance = showCurrencyBalance;
    question.whereOpened = std::move(whereOpened);
    question.isFreeForUser = tournaments.isRoundFreeForUser(division->replayCost.value_or(CurrencyPrice()));
    question.hasActiveMatch = entry->activeMatch.has_value();
    question.replaysRemaining = division->maxReplays - replays;

    // The round on the screen is over as soon as the next one has begun, so nobody may play on in it while the notice
    // shows. Since the player has to wait, the notice only stays as long as it takes to read.
    const auto begin = [this, tournament, restartPromise, left = division->maxReplays - replays - 1] {
        auto lock = std::make_shared<InputLock>(restartLock, false);
        const auto message =
            translate("tournaments", "message.restarting", {{"quantity", toText(left, NumberFormat::Plain)}});
        UIManager::instance()
            ->showNotification(std::make_shared<NotificationLoadData>(std::nullopt, message, 0, 0))
            .ifPossible()
            .then(this, [this, tournament, restartPromise, lock] {
                lock->release();
                if (restartPromise) restartPromise->resolveIfPending();
                loadGameMode(tournamentGameMode, tournament->forRound());
            });
    };
    const auto play = [this, id = tournament->id, type = division->divisionType, replays, stage,
                       begin](const CurrencyPrice& price) {
        auto lock = std::make_shared<InputLock>(restartLock);
        getService<TournamentServiceApi>()
            .playEvent(id, type, replays + 1, price.currency, stage, false, false)
            .then(this,
                  [lock, begin](const PlayTournamentResult&) {
                      lock->release();
                      begin();
                  })
            .catchError(this, [lock](const Failure&) {
                lock->release();
                showExpired();
            });
    };
    askInWindow(restartModal, std::move(question), &RestartLoadData::resultPromise)
        .then(this,
              [this, play](const std::optional<CurrencyPrice>& chosen) {
                  const CurrencyPrice price = chosen.value_or(CurrencyPrice());
                  payForRound(this, price).then(this, [play, price] { play(price); }).orTold();
              })
        .orTold();  // the player decided against it
}

// --- challenges

Promise<> GameFlowManager::purchaseChallengeEntry(std::optional<CurrencyPrice> fee, bool isFreeForUser) {
    if (!fee || isFreeForUser || fee->currency != CurrencyType::RealMoney) return Promise<>::resolved();
    return spendMoney(this, TournamentUtils::getChallengeTokenStoreItem(fee->price), fee->price, purchaseLock);
}

void GameFlowManager::startChallenge(std::shared_ptr<const TournamentInfo> info,
                                     std::optional<CurrencyPrice> entryOption) {
    auto& challenges = getService<ChallengeServiceApi>();
    const auto challenge = info->connectedChallenge;
    auto& matches = getService<MatchServiceApi>();
    matches.holdEvents(true);  // the running attempt ends when this one begins, and goes on when this one is refused
    lockedWhile(playLock, challenges.playChallenge(challenge->id,
                                                   entryOption ? std::optional(entryOption->currency) : std::nullopt))
        .then(this,
              [this, info](const std::shared_ptr<const MatchInfo>& match) {
                  const DivisionOf<TournamentConfigItem> division(info->config,
                                                                  info->config->divisions.front().divisionType);
                  getService<TournamentServiceApi>().playChallenge(match, division);
                  loadGameMode(tournamentGameMode, *info);
              })
        .catchError(this, [&matches](const Failure&) {
            matches.holdEvents(false);
            showExpired();
        });
}

Promise<bool> GameFlowManager::restartChallenge(std::shared_ptr<const TournamentInfo> info, std::string whereOpened) {
    const auto& challenge = *info->connectedChallenge;
    const auto entry = getService<ChallengeServiceApi>().getActiveUserChallengeEntry(challenge.id);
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
    const bool isFree = question.isFreeForUser = entry->retriesRemaining > 0 || challenge.isChallengeFree() ||
                                                 TournamentUtils::hasChallengeToken(challenge.getNonTicketEntryFee());
    return askInWindow(restartModalChallenge, std::move(question), &RestartLoadData::resultPromise)
        .then(this,
              [this, info, isFree](const std::optional<CurrencyPrice>& chosen) {
                  return purchaseChallengeEntry(chosen, isFree).then(this, [this, info, chosen] {
                      startChallenge(info, chosen);
                      return true;
                  });
              })
        .catchError(this, [] { return false; });
}

}
