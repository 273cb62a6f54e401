#include "features/battles/results/BattleRoundResultsScreen.h"

#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "engine/interface/Pictures.h"
#include "features/battles/service/BattleRules.h"
#include "features/battles/windows/BattleWindows.h"
#include "features/equipment/CourseMasteryServiceApi.h"
#include "features/equipment/PinServiceApi.h"
#include "net/PeriodicPing.h"
#include "physics/ground/Cup.h"
#include "play/modes/HoleGameMode.h"
#include "play/ui/GolfTextUtil.h"
#include "presentation/audio/SoundComponents.h"

namespace Game {

static const ComponentClass<BattleRoundResultsScreen> battleRoundResultsClass("BattleRoundResultsScreen");

static constexpr Duration untilNextRound = BattleClock::resultsAreShown + BattleClock::untilNextStage;

using Advancing = BattleRoundResultsLoadData::AdvancingState;

void BattleRoundResultsScreen::describe(Fields<BattleRoundResultsScreen>& f) {
    using S = BattleRoundResultsScreen;
    f.inherit<UIScreen>();
    f("resultSign", &S::resultSign), f("resultField", &S::resultField), f("titleField", &S::titleField);
    f("loadingRoundText", &S::loadingRoundText), f("figures", &S::figures), f("loadingPart", &S::loadingPart);
    f("continueButton", &S::continueButton), f("leaveButton", &S::leaveButton), f("clubsTab", &S::clubsTab);
    f("playersPage", &S::playersPage), f.method("onLeave", &S::onLeave);
    f("clubsPage", &S::clubsPage), f("statCells", &S::statCells), f("players", &S::players), f("clubs", &S::clubs);
    f.method("onContinue", &S::onContinue), f.method("handleTabSelected", &S::handleTabSelected);
}

bool BattleRoundResultsScreen::isOver() const {
    return loadData.isLastStage || loadData.advancingState == Advancing::ELIMINATED ||
           loadData.advancingState == Advancing::ROUND_OVER;
}

void BattleRoundResultsScreen::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                         const ViewData& restoreState) {
    const auto* given = data.as<BattleRoundResultsLoadData>();
    if (!given) throw NonFatalException("There is no round whose results could be shown");
    loadData = *given;
    showResult();
    showFigures();
    clubsTab->setActive(loadData.guildBonusEnabled);
    handleTabSelected(0);
    if (loadData.matchSession) tellWhatPinsBrought();
    UIScreen::beginLoad(loadPromise, data, restoreState);
}

void BattleRoundResultsScreen::afterLoad() {
    UIScreen::afterLoad();
    if (loadData.leaderboard)
        players->show(*loadData.leaderboard,
                      {.index = stageIndex(), .isLast = loadData.isLastStage, .isComplete = true});
    else
        players->clear();
    hear<PeriodicPingEvent>(this, [this](const PeriodicPingEvent&) { showWhenItGoesOn(); });
    showWhenItGoesOn();
}

void BattleRoundResultsScreen::beginShow() {
    UIScreen::beginShow();
    ScreenMusic::play(SoundClipTypes::Golf_PR_ScorecardMusicLoop);
}
void BattleRoundResultsScreen::beginHide() {
    UIScreen::beginHide();
    if (!isLeaving) ScreenMusic::play(SoundClipTypes::GP_MusicLoop);
}

// --- in a word, and in figures

void BattleRoundResultsScreen::showResult() {
    int rank = loadData.userLBEntry ? loadData.userLBEntry->rank.value_or(0) : 0;
    if (loadData.isLastStage && rank < 1 && loadData.leaderboard)
        rank = int(loadData.leaderboard->rows.size());  // players without a shot share the last place
    const bool isOut = loadData.advancingState == Advancing::ELIMINATED;
    resultField->setText(loadData.isLastStage && rank > 0
                             ? toOrdinal(rank)
                             : translate("battle", isOut ? "result-out" : "result-through"));
    const char* sign = loadData.isLastStage ? "icons/trophy" : "icons/done";
    resultSign->setSprite(world().part<Pictures>().find(isOut ? "icons/close" : sign));
    const auto number = [](int value) { return std::to_string(value); };
    std::string title = loadData.isLastStage ? translate("battle", "round-result-title-final")
                                             : translate("battle", "round-result-title-normal",
                                                         {{"num", number(loadData.stageSettings.stage)}});
    if (rank > 0 && !loadData.isLastStage && loadData.leaderboard)
        title = translate("battle", "round-result-place",
                          {{"round", title},
                           {"place", toOrdinal(rank)},
                           {"players", number(int(loadData.leaderboard->rows.size()))}});
    titleField->setText(title);
    continueButton->setActive(isOver());
    for (auto& part : {loadingPart, leaveButton}) part->setActive(!isOver());
}

// The best of a round, over all players who have played.
struct BestOfRound {
    int mostHoleOuts = 0;
    float closest = 0, shortestAverage = 0;  // feet from the cup
};
static BestOfRound bestOf(const BattleStageLeaderboard& table) {
    BestOfRound best;
    bool hasShots = false;
    for (const auto& row : table.rows) {
        if (row.shotCount < 1) continue;
        best.mostHoleOuts = std::max(best.mostHoleOuts, row.holeOutCount);
        const float average = row.totalDistances / float(row.shotCount);
        const float closest = row.bestShotDistances.empty() ? average : row.bestShotDistances.front();
        best.closest = hasShots ? std::min(best.closest, closest) : closest;
        best.shortestAverage = hasShots ? std::min(best.shortestAverage, average) : average;
        hasShots = true;
    }
    return best;
}

// How close the balls have come, only for stages in which that counts; and whether there is no prize.
void BattleRoundResultsScreen::showFigures() {
    const auto& own = loadData.userLBEntry;
    const bool isCloseness =
        loadData.stageSettings.stageType == BattleStageType::approach && loadData.leaderboard && own;
    figures->setActive(isCloseness || winsNothing());
    for (auto& cell : statCells) cell->node().setActive(false);
    std::size_t next = 0;
    const auto add = [&](const char* key, const std::string& value) {
        if (next == statCells.size()) return;
        statCells[next]->node().setActive(true);
        statCells[next]->setLabel(translate("battle", key));
        statCells[next++]->setValue(value);
    };
    if (isCloseness) {
        const auto feet = [](float distance) {  // to the cup's lip, as on the course
            return GolfTextUtil::getPuttingFormattedDistance(std::max(distance - Cup::outerLip, 0.0f), false);
        };
        const auto count = [](int value) { return toText(value, NumberFormat::Thousands); };
        const BestOfRound best = bestOf(*loadData.leaderboard);
        add("round-result-shots-taken", count(own->shotCount));
        if (own->holeOutCount > 0)
            add("round-result-hole-outs-user", count(own->holeOutCount));
        else
            add("round-result-closest-shot-user",
                own->bestShotDistances.empty() ? "--" : feet(own->bestShotDistances.front()));
        if (best.mostHoleOuts > 0)
            add("round-result-hole-outs-event", count(best.mostHoleOuts));
        else
            add("round-result-closest-shot-event", feet(best.closest));
        add("round-result-average-distance", feet(best.shortestAverage));
    }
    if (winsNothing()) add("round-result-prize", translate("battle", "round-result-no-prize"));
}

// As long as the prizes are not known, nothing is said of them.
bool BattleRoundResultsScreen::winsNothing() const {
    if (!isOver() || loadData.rewardToClaim || !loadData.matchSession) return false;
    const BattleDivision& division = loadData.matchSession->division;
    return division &&
           getService<BattleServiceApi>().getCachedBattleRewards(*division.config, division->divisionType).has_value();
}

void BattleRoundResultsScreen::showWhenItGoesOn() {
    if (isOver()) return;
    const int next = loadData.stageSettings.stage + 1;
    const auto results = loadData.matchSession
                             ? loadData.matchSession->getBattleStageEvent<BattleStageResultsEvent>(stageIndex())
                             : nullptr;
    const Duration left = results ? results->timestamp + untilNextRound - TimeUtil::now() : Duration(0);
    const auto seconds = std::chrono::ceil<std::chrono::seconds>(std::max(left, Duration(0))).count();
    loadingRoundText->setText(
        translate("battle", next == loadData.numStages ? "round-result-loading-final" : "round-result-loading-normal",
                  {{"num", std::to_string(next)}, {"time", std::to_string(seconds)}}));
}

void BattleRoundResultsScreen::handleTabSelected(int index) {
    playersPage->setActive(index == 0);
    clubsPage->setActive(index == 1);
    if (index == 1) clubs->show(loadData.battleId, stageIndex());
}

// What pins have brought is told by notices of their own: the results do not wait for them.
void BattleRoundResultsScreen::tellWhatPinsBrought() {
    const BattleMatchSession& session = *loadData.matchSession;
    if (!session.division || stageIndex() >= session.division->numHoles()) return;
    auto& pins = getService<PinServiceApi>();
    pins.getPropPinResults(session.matchInfo->id, session.getStageConfig(stageIndex()).holeInfo.hole, stageIndex())
        .then(this,
              [&pins](const std::vector<PropPinResult>& results) {
                  if (!results.empty()) pins.showPropConclusion(results);
              })
        .ifPossible();
    // A course pin raises the prize, which is told when it is collected.
    const auto* player = session.matchInfo->getPlayer(session.localUserId);
    if (player && player->masteryPinTier && !isOver())
        getService<CourseMasteryServiceApi>().displayMasteryPinConsumed({.tier = *player->masteryPinTier});
}

// --- the end

void BattleRoundResultsScreen::onContinue() {
    isLeaving = true;
    openBattleEndFlow(endFlowAfter(loadData));
}

// The battle goes on, and asks first.
void BattleRoundResultsScreen::onLeave() {
    if (auto* battle = dynamic_cast<HoleGameMode*>(GameModeManager::getCurrentGameMode())) battle->onBackButton();
}

Promise<> BattleRoundResultsScreen::onBackButton() {
    if (isOver())
        onContinue();
    else
        onLeave();
    return Promise<>::resolved();
}

}
