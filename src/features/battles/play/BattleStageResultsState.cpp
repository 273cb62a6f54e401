/*
 * Decides on entry what the player sees after a stage: the end flow, a short word followed by the
 * table, or the table alone. loadData drives that choice, so setData has to come before the state
 * is entered. The screens open asynchronously, so the callbacks that lead on carry the number of
 * their entry and do nothing once another entry is current.
 */
#include "features/battles/play/BattleStageResultsState.h"

#include "core/Failures.h"
#include "features/battles/play/BattleEnd.h"
#include "ui/views/UIManager.h"

namespace Game {

static const ComponentClass<BattleStageResultsState> battleStageResultsStateClass("BattleStageResultsState");

static constexpr Seconds wordStays = 2s;

BattleStageResult BattleStageResultsState::getStageResult() const {
    using enum BattleStageResult;
    constexpr int top = 10, placed = 25;
    using Advancing = BattleRoundResultsLoadData::AdvancingState;
    // Before the last stage only the advancing state counts, and the rank is not looked at.
    if (!loadData.isLastStage) {
        if (loadData.advancingState == Advancing::ADVANCING) return ADVANCED;
        return loadData.advancingState == Advancing::ELIMINATED ? ELIMINATED : NONE;
    }
    // A missing row or rank becomes 0 and so ends as NONE. Rank 1 gives OVER_WINNER, 10 still
    // OVER_TOP_10, 11 OVER_TOP_25, and 26 NONE again.
    const int rank = loadData.userLBEntry ? loadData.userLBEntry->rank.value_or(0) : 0;
    if (rank < 1 || rank > placed) return NONE;
    if (rank == 1) return OVER_WINNER;
    return rank <= top ? OVER_TOP_10 : OVER_TOP_25;
}

void BattleStageResultsState::onEnterState() {
    GolfGameState::onEnterState();
    isTableMissing = false;
    // After a battle with featured players, the comparison with them comes first.
    if (loadData.isLastStage && !loadData.featuredUserIds.empty()) return openBattleEndFlow(endFlowAfter(loadData));
    const BattleStageResult result = getStageResult();
    if (result == BattleStageResult::NONE) return showResults();
    // This relies on the order of the enum: the OVER_ results must stand after those of the
    // earlier stages.
    const bool isOver = result >= BattleStageResult::OVER_WINNER;
    const auto rank = loadData.userLBEntry ? loadData.userLBEntry->rank : std::nullopt;
    const auto goOn = [this, number = entry()] {
        if (!isCurrentEntry(number)) return;
        resultsScreenDelayedCall = callLater(this, wordStays, [this] { showResults(); }).onRealTime();
    };
    // Both outcomes lead to goOn, so a word that cannot be opened is reported but does not keep
    // the table from coming.
    openScreen(loadWindow(isOver ? battleOverModal : battleStageOverModal, {result, rank}))
        .then(this, [goOn](const Ref<UIView>&) { goOn(); })
        .catchError(this, [goOn](const Failure& failure) { reportFailure(failure), goOn(); });
}

void BattleStageResultsState::showResults() {
    const auto done = [this, number = entry()] {
        if (isCurrentEntry(number)) raiseDoneEvent();
    };
    openScreen(loadWindow(battleRoundResultsScreen, loadData))
        .then(this, [done](const Ref<UIView>&) { done(); })
        .catchError(this, [this, done](const Failure& failure) {
            reportFailure(failure);
            // Set before done is raised, so that whoever reacts to it already gets the right
            // answer from hasFailed().
            isTableMissing = true;
            done();
        });
}

void BattleStageResultsState::shutDown(Leaving how) {
    // The pending call goes first; otherwise it could open the table after the screen has been
    // closed.
    resultsScreenDelayedCall.kill();
    closeScreen();
    // The next stage does not wait until the player closes what lies over the table, such as a profile.
    if (auto* interface = UIManager::instance(); interface && how == Leaving::Exited)
        interface->getUILayer(LayerType::Popups)->unloadAndHideAllViews().ifPossible();
    GolfGameState::shutDown(how);
}

}
