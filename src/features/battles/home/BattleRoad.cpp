/*
 * Follows one tap on a battle to its end. A battle that is over for the player leads to its
 * standings, one that can't be entered leads to a notice, and otherwise the holes are downloaded
 * before the player pays and joins, waits in the lobby or plays. The steps hand over through
 * promises and share the division and the flag underWay. Each way that sets the flag must reach
 * end(), or later taps would be ignored.
 */
#include "features/battles/home/BattleRoad.h"

#include "account/UserServiceApi.h"
#include "analytics/AnalyticsUtils.h"
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "features/battles/BattleScreens.h"
#include "features/store/Spending.h"
#include "features/tournaments/EntryWindow.h"
#include "models/User.h"
#include "net/commands/RequestException.h"
#include "ui/modals/NotificationController.h"
#include "ui/modals/TellFailure.h"
#include "ui/views/FlowManager.h"
#include "ui/views/InputLockManager.h"
#include "ui/views/UIManager.h"

namespace Game {

// Whether the player waits or plays in another battle. A player who is out of that one may enter the next.
static bool isInAnother(const BattleConfig& battle) {
    // An entry without a match id still waits, and one with an active match is being played. An
    // entry that has a match id but no active match does not hold the player back.
    return std::ranges::any_of(player().battleUserData->activeEntries, [&](auto& each) {
        const BattleEntry& entry = each.second;
        return entry.battleId != battle.id && (entry.activeMatch || entry.battleMatchId.empty());
    });
}

static bool wasIn(const BattleConfig& battle) {
    return std::ranges::count(player().battleUserData->completedEntries, battle.id, &BattleEntry::battleId) > 0;
}

void BattleRoad::setup(DownloadBarController& bar, Node& shownWhileDownloading) {
    downloadBar = bar;
    whileDownloading = shownWhileDownloading;
}

void BattleRoad::enter(const BattleDivision& newDivision) {
    // The flag guards division too: later steps read it long after the tap, so it must not change
    // before end().
    if (underWay || !newDivision) return;
    division = newDivision;
    const BattleConfig& battle = *division.config;
    using enum BattleEventState;
    // The state is read once and captured below, so after the download the way goes on as it stood
    // at the tap.
    const BattleEventState state = stateOf(division);
    const bool isPlaying = state == JOINED && !isOutOf(battle);
    // Two cases lead to the standings: a complete battle that the player has a finished entry for,
    // and a joined battle that the player is out of, even if it still runs for others.
    if ((battle.isComplete() && wasIn(battle)) || (state == JOINED && !isPlaying)) return showStandings();
    // A player who is already in skips these checks, which are for new entries. Reach is tested
    // first because it has a notice of its own.
    if (!isPlaying && state != JOINED_WAITING_FOR_START) {
        if (isOutOfReach(division)) return tellOutOfReach();
        if (state != JOINABLE || isInAnother(battle)) return refuse();
    }
    underWay = true;
    fetchHoles().then(this, [this, state] {
        if (state == JOINED)
            play();
        else if (state == JOINABLE)
            confirm();
        else
            toLobby();
    });
}

void BattleRoad::tellOutOfReach() {
    UIManager::instance()->showNotification(tournamentAlertModal,
                                            std::make_shared<TournamentAlertModalController::LoadData>(*division));
}

void BattleRoad::showStandings() {
    const BattleEventEndFlowLoadData standings{
        .battleId = division.config->id, .stageCount = int(division.config->stages.size()), .gotoStandingScreen = true};
    FlowManager::instance()->loadFrontEndScreen(battleEventEndFlow, standings).catchError(tellFailure);
}

static const char* whyNot(const BattleConfig& battle) {
    // The first match wins, so the battle's state comes before the player's entries: someone who
    // is in another battle and taps a complete one reads that it is closed.
    if (battle.isPending()) return "alert-not-started";
    if (battle.isActive() || battle.isCohorting()) return "alert-started";
    if (battle.isComplete()) return "alert-closed";
    return isInAnother(battle) ? "alert-in-another" : "alert-already-entered";
}

void BattleRoad::refuse() {
    const BattleConfig& battle = *division.config;
    // A cancelled battle gets no popup; the tap ends here.
    if (battle.state == BattleState::CANCELLED) return;
    const std::string why = whyNot(battle);
    // The cast drops part minutes, so 90 seconds become 1. Title and text share one key, as in
    // alert-closed-title and alert-closed.
    const auto opensBefore = std::chrono::duration_cast<std::chrono::minutes>(battle.joinDuration).count();
    UIManager::instance()->openGenericPopup(translate("battle", why + "-title"),
                                            translate("battle", why, {{"time", std::to_string(opensBefore)}}));
}

// When the holes do not come, the way ends here: the player has been told why.
Promise<> BattleRoad::fetchHoles() {
    std::vector<DownloadBarController::CourseHoleInfo> holes;
    // A stage whose hole has no config item names no asset to download and is left out.
    for (const auto& stage : division->stages)
        if (stage.holeInfo.configItem) holes.push_back({stage.holeInfo.configItem->asset, stage.holeInfo.hole});
    Promise<> ready("the holes of a battle");
    // The promise is resolved on success and otherwise stays open, so the step that waits in
    // enter() does not run after a failed download. Calling end() lets the next tap through.
    downloadBar->bringHoles(holes, *whileDownloading).then(this, [ready] { ready.resolve(); }).catchError(this, [this] {
        end();
    });
    return ready;
}

// --- a new entry

void BattleRoad::confirm() {
    BattleEnterLoadData window{.division = division};
    // The answer is hooked up before the window is loaded. If the promise is rejected, there is no
    // choice to pay for and the way is over.
    window.onEnterPromise.then(this, [this](const BattleEnterLoadData::Choice& choice) { pay(choice); })
        .catchError(this, [this] { end(); });
    // This handler is for a window that fails to load, where the player has seen nothing yet and
    // must be told.
    lockedWhile(enterLockKey, loadWindow(battleEnterModal, window)).catchError(this, [this](const Failure& failure) {
        end();
        tellFailure(failure);
    });
}

// The server takes fees in the game's own currencies. For real money the player buys a token first, unless there is one
// already, such as from an entry that the server refused.
void BattleRoad::pay(const BattleEnterLoadData::Choice& choice) {
    const CurrencyPrice cost = division->cost.value_or(CurrencyPrice());
    const auto& service = getService<BattleServiceApi>();
    if (choice.currencyType != CurrencyType::RealMoney || service.isFreeForUser(cost)) return join(choice);
    // The purchase has its own lock, and join() takes the enter lock afterwards. If the purchase
    // fails, nothing is joined.
    spendMoney(this, service.getStoreItem(cost.price), cost.price, purchaseLockKey)
        .then(this, [this, choice] { join(choice); })
        .catchError(this, [this] { end(); });
}

static Json::Object toldOf(const BattleDivision& division) {
    const auto session = getService<BattleServiceApi>().getCurrentMatchSession();
    Json::Object told{{"MODE", "battle"},
                      {"BATTLE_ID", division.config->id},
                      {"MATCH_ID", session ? session->matchInfo->id : "unknown"},
                      {"BATTLE_NAME", localizedText(division.config->getName())},
                      {"EVENT_DIFFICULTY", std::string(enumText(division->divisionType))}};
    // These are written last, so they replace a value already stored under the same key.
    for (auto& [key, value] : AnalyticsUtils::playersDivisions()) told[key] = value;
    return told;
}

void BattleRoad::join(const BattleEnterLoadData::Choice& choice) {
    // The division's price goes along with the request, and the error OTHER_PRICE gets a text of
    // its own below.
    lockedWhile(enterLockKey, getService<BattleServiceApi>().joinEvent(division.config->id, division->divisionType,
                                                                       choice.currencyType, choice.usingMasteryPin,
                                                                       division->cost.value_or(CurrencyPrice()).price))
        .then(this,
              [this] {
                  Json::Object told = toldOf(division);
                  const CurrencyPrice cost = division->cost.value_or(CurrencyPrice());
                  told["CURRENCY"] = std::string(enumText(cost.currency));
                  told["COST"] = cost.price;
                  // Counts down to the start: 90 when the battle begins in a minute and a half,
                  // negative once it has begun.
                  told["SECONDS_UNTIL_START"] = toSeconds(division.config->startTime - TimeUtil::now());
                  AnalyticsUtils::post("start-battle", told);
                  // The flag stays set here, since toLobby() calls end() itself when the lobby has
                  // loaded or failed.
                  toLobby();
              })
        .catchError(this, [this](const Failure& failure) {
            // The error code sits one level down, in the cause of a BattleException. Either step
            // gives null for another kind of failure, and the general text is shown then.
            const auto* refusal = failure.as<BattleException>();
            const auto* why = refusal ? refusal->cause.as<ServiceApiException>() : nullptr;
            const bool isOtherPrice = why && why->errorCode == "OTHER_PRICE";
            showNotice(translate("battle", isOtherPrice ? "alert-fee-changed" : "alert-started-excpt"),
                       translate("common", "alert"));
            end();
        });
}

// --- a battle that the player is in

void BattleRoad::toLobby() {
    // Because finally comes before catchError, the way is freed whether or not the lobby loads,
    // and a failure is still told.
    loadWindow(battleStagingScreen, {division}).finally(this, [this] { end(); }).catchError(tellFailure);
}

// Enters a battle that the player has joined, so there is no window and no fee. The game mode is
// loaded once the service has answered, and both outcomes call end().
void BattleRoad::play() {
    lockedWhile(enterLockKey, getService<BattleServiceApi>().playJoinedEvent(division.config->id))
        .then(this,
              [this] {
                  FlowManager::instance()->loadGameMode(battleGameMode, battleStageLoadingScreen);
                  Json::Object told = toldOf(division);
                  // Runs the other way round from the figure in join(): it grows after the start.
                  told["SECONDS_SINCE_START"] = toSeconds(TimeUtil::now() - division.config->startTime);
                  AnalyticsUtils::post("restart-battle", told);
                  end();
              })
        .catchError(this, [this](const Failure& failure) {
            end();
            tellFailure(failure);
        });
}

}
