#include "app/GameFlowManager.h"
#include "assets/BlueprintPaths.h"
#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "features/store/StoreServiceApi.h"
#include "features/store/TransactionError.h"
#include "features/tournaments/TournamentServiceApi.h"
#include "features/tournaments/TournamentWindows.h"
#include "ui/modals/NotificationController.h"
#include "ui/views/InputLockManager.h"

// Another round of a tournament, from the question what it costs to the first tee.
namespace Game {

static constexpr const char* restartLock = "RESTART_TOURNAMENT_LOCK";
static constexpr float noticeShowsFor = 2;  // seconds

// Resolves when a price in real money is paid; all others the server takes.
static Promise<> payForRound(Object* flow, const CurrencyPrice& price) {
    const auto& tournaments = getService<TournamentServiceApi>();
    if (tournaments.isRoundFreeForUser(price) || price.currency != CurrencyType::RealMoney) return Promise<>::resolved();
    const auto item = tournaments.getStoreItem(price.price);
    auto lock = std::make_shared<InputLock>(restartLock);
    const auto bought = item ? getService<StoreServiceApi>().purchaseItem(*item, price.currency, price.price)
                             : Promise<PurchaseItemCommand::Result>::rejected(
                                   StoreException(StoreException::ErrorCode::INVALID_ITEM));
    return bought
        .then(flow, [lock](const PurchaseItemCommand::Result&) { lock->release(); })
        .catchError(flow, [lock](const Failure& failure) {
            lock->release();
            showTransactionError(failure);
            throw NonFatalException("The round was not paid", failure);
        });
}

void GameFlowManager::restartTournament(std::shared_ptr<const TournamentInfo> tournament,
                                        std::optional<Promise<>> restartPromise, std::string whereOpened,
                                        bool showCurrencyBalance) {
    auto& tournaments = getService<TournamentServiceApi>();
    const auto entry = tournaments.getActiveUserTournamentEntry(tournament->id);
    const DivisionOf<TournamentConfigItem> division =
        entry ? DivisionOf<TournamentConfigItem>(tournament->config, entry->division) : DivisionOf<TournamentConfigItem>();
    const auto showExpired = [] {
        UIManager::instance()->showNotification(std::make_shared<NotificationLoadData>(
            translate("common", "alert"), translate("tournaments", "alert-expired"), 0, noticeShowsFor));
    };
    if (!division) return showExpired();  // it has ended meanwhile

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

    // The round on the screen is over as soon as the next one has begun: nobody may play on in it while the notice shows.
    const auto begin = [this, tournament, restartPromise, left = division->maxReplays - replays - 1] {
        auto lock = std::make_shared<InputLock>(restartLock, false);
        const auto message =
            translate("tournaments", "message.restarting", {{"quantity", toText(left, NumberFormat::Plain)}});
        UIManager::instance()
            ->showNotification(std::make_shared<NotificationLoadData>(std::nullopt, message, 0, noticeShowsFor))
            .then(this, [this, tournament, restartPromise, lock] {
                lock->release();
                if (restartPromise && restartPromise->isPending()) restartPromise->resolve();
                loadGameMode(GameModeLaunchData{BlueprintPaths::TournamentGameMode, tournament->forRound()});
            });
    };
    const auto play = [this, id = tournament->id, type = division->divisionType, replays, stage, begin,
                       showExpired](const CurrencyPrice& price) {
        auto lock = std::make_shared<InputLock>(restartLock);
        getService<TournamentServiceApi>()
            .playEvent(id, type, replays + 1, price.currency, stage, false, false)
            .then(this,
                  [lock, begin](const PlayTournamentResult&) {
                      lock->release();
                      begin();
                  })
            .catchError(this, [lock, showExpired](const Failure&) {
                lock->release();
                showExpired();
            });
    };
    question.resultPromise
        .then(this,
              [this, play](const std::optional<CurrencyPrice>& chosen) {
                  const CurrencyPrice price = chosen.value_or(CurrencyPrice());
                  payForRound(this, price).then(this, [play, price] { play(price); }).catchError(this, [] {});
              })
        .catchError(this, [] {});  // he would rather not
    UIManager::instance()->loadViewIntoLayer(BlueprintPaths::RestartModal, LayerType::Popups, std::move(question));
}

}
