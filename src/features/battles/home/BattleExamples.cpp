/*
 * Registers sample data for the battle windows. The entry, rules and lobby examples take a real
 * battle from the service, and the waiting one looks for a battle with featured players; the
 * others use made-up numbers, several of them from one shared leaderboard. Each example gives a
 * lambda instead of ready data, so that no service has to be asked while the statics are set up.
 */
#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "core/time/TimeUtil.h"
#include "features/battles/home/BattleRewardsController.h"
#include "features/battles/windows/BattleWindows.h"
#include "ui/views/ViewExample.h"

// Examples for developers who open one of these windows alone: a battle after its first round.
namespace Game {

namespace {

// The next battle of the server, which knows its lobby and its rewards.
BattleDivision nextBattle() {
    const auto all = getService<BattleServiceApi>().getEligibleDivisions();
    // front() on an empty list is undefined, so having no eligible battle ends here with an
    // exception.
    if (all.empty()) throw NonFatalException("There is no battle to look at");
    return all.front();
}

std::string battleWithStars() {
    std::string found;
    // Declared after found and so destroyed before it: the callback writes to found by reference
    // and must not be called once this function has returned.
    Object once;
    EventHub::instance()->subscribe<BattleScheduleUpdatedEvent>(&once, [&](const BattleScheduleUpdatedEvent& event) {
        // The loop does not stop at the first match, so the last battle with featured players is
        // taken. Without one the id stays empty.
        if (event.scheduledBattles)
            for (auto& battle : *event.scheduledBattles)
                if (!battle->config->featuredUserIds.empty()) found = battle->id;
    });
    EventHub::instance()->update();
    return found;
}

std::shared_ptr<const BattleStageLeaderboard> exampleTable() {
    auto table = std::make_shared<BattleStageLeaderboard>();
    table->maxAdvancingRank = 12;
    // The player is put at rank 4, inside the 12 who advance. Rank 1 becomes "player-047" with
    // 1943 points and rank 24 has 1092, so the points fall from row to row.
    for (int rank = 1; rank <= 24; ++rank) {
        auto& row = table->rows.emplace_back();
        row.userId = rank == 4 ? getService<UserServiceApi>().getUserId().value_or("")
                               : "player-0" + std::to_string(40 + 7 * rank);
        row.rank = rank, row.points = 1980 - 37 * rank, row.shotCount = 4, row.ballId = "basic";
        row.bestShotDistances = {0.5f + 0.4f * float(rank), 2.0f + 0.5f * float(rank)};
        row.totalDistances = 30.0f + float(rank), row.aimSwingTimeTotal = 17.3f;
    }
    return table;
}

BattleRoundResultsLoadData exampleRound() {
    BattleRoundResultsLoadData round{.battleId = "example"};
    round.stageSettings = {.stage = 1, .secondsPerRound = 60, .stageType = BattleStageType::approach};
    round.leaderboard = exampleTable();
    // The leaderboard has to be set first. Index 3 is rank 4, the player's own row, which agrees
    // with ADVANCING below.
    round.userLBEntry = round.leaderboard->rows[3];
    round.advancingState = BattleRoundResultsLoadData::AdvancingState::ADVANCING;
    round.numStages = 3;
    round.guildBonusEnabled = true;
    return round;
}

const ViewExample enterExample(battleEnterModal,
                               [] { return ViewData(BattleEnterLoadData{.division = nextBattle()}); });
const ViewExample rulesExample(battleRulesRewardsModal,
                               [] { return ViewData(BattleRulesRewardsLoadData{nextBattle()}); });
const ViewExample lobbyExample(battleStagingScreen, [] { return ViewData(BattleStagingLoadData{nextBattle()}); });
const ViewExample roundExample(battleRoundResultsScreen, [] { return ViewData(exampleRound()); });
const ViewExample endExample(battleEventEndFlow, [] {
    auto end = endFlowAfter(exampleRound());
    end.bagTypeToClaim = BagType::gold;
    return ViewData(end);
});
// The winner's id is that of rank 1 in exampleTable(), written out by hand; if the formula there
// changes, the two no longer match.
const ViewExample resultsExample(battleEventResultsModal, [] {
    return ViewData(EventResultsLoadData{.winnerUserId = "player-047",
                                         .usersRank = 3,
                                         .isLastStage = true,
                                         .stageCount = 3,
                                         .battleId = "example",
                                         .bagTypeToClaim = BagType::gold});
});
const ViewExample vipExample("Screens/BattleRoyale/BattleVIPEventResults", LayerType::Screen, [] {
    // Both groups get the same percentiles. The player's 1980 - 37 * 4 = 1832 points lie between
    // the scores given for 78 and 96.
    BattleVIPEventResultsLoadData compared{.battleId = "example", .leaderboard = exampleTable()};
    compared.globalStats.scorePercentiles =
        compared.divisionStats.scorePercentiles = {{50, 1500}, {78, 1800}, {96, 1900}};
    compared.userLBEntry = compared.leaderboard->rows[3];
    // Indexes 0 and 7 are ranks 1 and 8, that is "player-047" and "player-096".
    compared.featuredUserLBEntries = {compared.leaderboard->rows[0], compared.leaderboard->rows[7]};
    return ViewData(compared);
});
const ViewExample waitingExample(loadingVipRoyaleMatch,
                                 [] { return ViewData(LoadingVipRoyaleMatchLoadData{battleWithStars()}); });
const ViewExample spectatorExample(battleVIPEventSpectatorResultsModal, [] {
    // The statistics are given by position, so their order has to follow the fields of the struct.
    return ViewData(BattleVIPEventSpectatorResultsLoadData{
        .userId = "player-047", .roundResultStatsUpdate = {4210, 12, 1, 34, 4.21f, {{96, 4000}}}});
});

}

}
