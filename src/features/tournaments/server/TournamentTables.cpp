/*
 * Works out who stands where in a group by merging the rounds of residents with the stored rows of
 * players. table() leads through ofStage() to workedOut(), which takes the holes done by now, then
 * sorts and ranks, until close() has stored a final table that is returned from then on. Players'
 * rows lie in the shared state by group and stage; residents' rounds are played when asked for and
 * kept in memory. Stages rest on each other: through() reads the table of one stage to decide who
 * plays the next, so the work can go back to stage 0.
 */
#include "features/tournaments/server/TournamentTables.h"

#include <span>

#include "features/tournaments/TournamentUserData.h"
#include "models/User.h"
#include "server/GameDataPage.h"

namespace Game {

namespace {

constexpr int fieldSize = 100;
constexpr std::size_t mostFields = 128;  // that are kept at hand

using Row = TournamentTables::Row;
using Rows = TournamentTables::Rows;

// Kept by group and stage.
struct TournamentPlayers {
    // By user id; one player can have a finished best round and a running one at once.
    Map<std::string, TournamentTables::Played> played;
    // Those who may play this stage whatever their place in the one before.
    std::set<std::string> letIn;
    static void describe(Fields<TournamentPlayers>& f) {
        f("played", &TournamentPlayers::played), f("letIn", &TournamentPlayers::letIn);
    }
};
// That one is stored at all is what fixes the result of a stage, see ofStage().
struct TournamentFinalTable {
    Rows rows;
    static void describe(Fields<TournamentFinalTable>& f) { f("rows", &TournamentFinalTable::rows); }
};

// A golfer's place only counts the other golfers above: a second row of the same golfer pushes nobody down.
void rank(Rows& rows, Row::Standings standings) {
    std::ranges::sort(rows, Row::ascendingComparatorOverall(standings));
    std::set<std::string_view> above;
    for (Row& row : rows) {
        // Rows without a finished hole, or unfinished in a final table, get no place and push
        // nobody down.
        row.rank.reset();
        const bool isUnfinished = !row.roundFinal && standings == Row::Standings::Final;
        if (row.thruHole == 0 || isUnfinished) continue;
        // For rows of A, A and B in this order, A gets 0 - 0 + 1 = 1, the second A 1 - 1 + 1 = 1,
        // and B 1 - 0 + 1 = 2.
        row.rank = int(above.size() - above.count(row.userId)) + 1;
        above.insert(row.userId);
    }
}

}

Row rowOfCard(const std::string& userId, const std::vector<MatchScorecard::HoleScore>& holes,
              const TournamentConfigItem::DivisionStageConfig& stage) {
    Row row;
    row.userId = userId;
    row.scorecard.holeScores = holes;
    for (std::size_t i = 0; i < holes.size(); ++i) {
        if (!holes[i].holeCompleted) continue;
        ++row.thruHole;
        // Only finished holes count, each against its own par: 3 strokes on a par 4 and 6 on a par
        // 5 give -1 + 1 = 0.
        row.parScore += holes[i].strokes - stage.holeInfo.at(i).par;
        row.tiebreaker += holes[i].tiebreaker;
    }
    row.roundFinal = row.thruHole == stage.numHoles();
    return row;
}

std::optional<TournamentGroup> TournamentTables::findGroup(const std::string& id) {
    // The last dot, so that a tournament's id may contain dots itself.
    const auto dot = id.rfind('.');
    if (dot == std::string::npos) return std::nullopt;
    const auto division = enumValue<DivisionType>(id.substr(dot + 1));
    TournamentGroup group{plans.find(id.substr(0, dot)), division.value_or(DivisionType())};
    if (!division || !group.tournament || !group.tournament->division(*division)) return std::nullopt;
    return group;
}

// --- the field

const std::vector<ResidentRound>& TournamentTables::fieldOf(const TournamentGroup& group, int stage) {
    // The plan is part of the key, so another plan object under the same id gets a newly played
    // field.
    const std::pair name(group.idOf(stage), group.tournament->plan);
    if (const auto found = fields.find(name); found != fields.end()) return found->second;
    std::vector<ResidentRound> field;
    if (stage == 0) {
        const auto& leagues = gameDataOf(server).leagueDivisions;
        const auto isOfDivision = [&](const Resident&, const Resident::Standing& then) {
            return leagues.at(std::size_t(then.division - 1)).divisionType == group.division;
        };
        for (auto* golfer : residents(server, group.id(), group.tournament->start(), fieldSize, isOfDivision))
            field.push_back(golf.play(*golfer, group, stage));
    } else {
        // Asked before the loop takes its reference, because through() can work out tables and so
        // empty the kept fields.
        const auto goOn = through(group, stage - 1);
        for (auto& before : fieldOf(group, stage - 1))
            if (goOn.contains(before.golfer->id)) field.push_back(golf.play(*before.golfer, group, stage));
    }
    // Only after the loop, which reads a kept field. References that fieldOf() returned earlier
    // end here.
    if (fields.size() >= mostFields) fields.clear();
    return fields[name] = std::move(field);
}

const ResidentRound* TournamentTables::residentRound(const TournamentGroup& group, int stage,
                                                     const std::string& userId) {
    const auto& field = fieldOf(group, stage);
    const auto found = std::ranges::find_if(field, [&](auto& round) { return round.golfer->id == userId; });
    return found == field.end() ? nullptr : &*found;
}

const ResidentRound* TournamentTables::onCourse(const TournamentGroup& group, int stage, Instant when) {
    const ResidentRound* last = nullptr;
    // Of those playing at that moment, takes the one who finishes last; none if nobody plays.
    for (auto& round : fieldOf(group, stage))
        if (round.isOn(when) && (!last || round.doneAt.back() > last->doneAt.back())) last = &round;
    return last;
}

// --- players

const Map<std::string, TournamentTables::Played>& TournamentTables::players(const TournamentGroup& group, int stage) {
    return server.shared().get<TournamentPlayers>(group.idOf(stage)).played;
}
void TournamentTables::setRunning(const TournamentGroup& group, int stage, const std::string& userId,
                                  std::optional<Row> row) {
    // Without a row the running round goes, but the player stays in the map, with the best round
    // if there is one.
    server.shared().change<TournamentPlayers>(group.idOf(stage)).played[userId].running = std::move(row);
}
void TournamentTables::addFinished(const TournamentGroup& group, int stage, const Row& row) {
    auto& best = server.shared().change<TournamentPlayers>(group.idOf(stage)).played[row.userId].best;
    // An equal row does not replace the older one.
    if (!best || Row::ascendingComparatorOverall(Row::Standings::Final)(row, *best)) best = row;
}

std::set<std::string> TournamentTables::through(const TournamentGroup& group, int stage) {
    // Those let in are stored under the stage they enter, hence one further.
    std::set<std::string> through = server.shared().get<TournamentPlayers>(group.idOf(stage + 1)).letIn;
    const int cutLine = group.stage(stage).cutLine;
    // A cutLine of 0 lets all who finished go on. With 50, place 50 goes on, while a row without a
    // place counts as 51 and does not.
    for (const Row& row : ofStage(group, stage))
        if (row.roundFinal && (cutLine == 0 || row.rank.value_or(cutLine + 1) <= cutLine)) through.insert(row.userId);
    return through;
}
void TournamentTables::letIn(const TournamentGroup& group, int stage, const std::string& userId) {
    server.shared().change<TournamentPlayers>(group.idOf(stage)).letIn.insert(userId);
}
void TournamentTables::forget(const TournamentGroup& group, const std::string& userId) {
    for (int stage = 0; stage < group.tournament->stages(); ++stage) {
        if (!players(group, stage).contains(userId)) continue;
        auto& its = server.shared().change<TournamentPlayers>(group.idOf(stage));
        its.played.erase(userId), its.letIn.erase(userId);
    }
}
void TournamentTables::close(const TournamentGroup& group, int stage) {
    // Without players nothing is stored, and ofStage() goes on working the table out from the
    // residents.
    if (players(group, stage).empty()) return;
    const std::string name = group.idOf(stage);
    // The first result stays. workedOut() goes by the clock, so the places are final only if the
    // stage is closed by now.
    if (!server.shared().has<TournamentFinalTable>(name))
        server.shared().change<TournamentFinalTable>(name).rows = workedOut(group, stage, server.now());
}

// Everybody can open a tournament while it is shown, and for some days in the profiles of residents. After that, players
// find it through their own entries, of which their documents keep the latest.
bool TournamentTables::isAskedFor(const std::string& groupId, const std::vector<std::string>& stages) {
    const auto group = findGroup(groupId);
    if (group && server.now() < group->tournament->end() + group->tournament->config->closeDuration +
                                    TournamentPlans::inProfiles + std::chrono::days(1))
        return true;
    const auto isIts = [&](const TournamentEntry& entry) { return entry.tournamentInstanceId == groupId; };
    const auto hasEntry = [&](const std::string& userId) {
        ServerPlayer* player = server.findPlayer(userId);
        const auto* data = player ? player->get<User>().tournamentUserData.get() : nullptr;
        return data && (std::ranges::any_of(data->completedEntries, isIts) ||
                        std::ranges::any_of(data->activeEntries, [&](auto& each) { return isIts(each.second); }));
    };
    return std::ranges::any_of(stages, [&](auto& stage) {
        return std::ranges::any_of(server.shared().get<TournamentPlayers>(stage).played,
                                   [&](auto& each) { return hasEntry(each.first); });
    });
}

void TournamentTables::forgetOldOnes() {
    std::map<std::string, std::vector<std::string>> groups;  // the names of their stages
    // The names a.B/0 and a.B/1 both go to the group a.B.
    for (auto& name : server.shared().names<TournamentPlayers>())
        groups[name.substr(0, name.rfind('/'))].push_back(name);
    // Each group gets a task of its own, with copies of its names, so that the task does not
    // depend on this map.
    for (auto& [id, stages] : groups)
        server.later({}, [this, id, stages] {
            if (isAskedFor(id, stages)) return;
            for (auto& name : stages) {
                server.shared().remove<TournamentPlayers>(name);
                server.shared().remove<TournamentFinalTable>(name);
            }
        });
}

int TournamentTables::golfers(const TournamentGroup& group) {
    return int(fieldOf(group, 0).size() + players(group, 0).size());
}

// --- tables

Rows TournamentTables::table(const TournamentGroup& group, std::optional<int> stage) {
    if (group.tournament->stages() == 1) return ofStage(group, 0);
    if (!stage) return ofAllStages(group);
    const bool isThere = *stage >= 0 && *stage < group.tournament->stages();
    return isThere ? ofStage(group, *stage) : Rows();
}

Rows TournamentTables::ofStage(const TournamentGroup& group, int stage) {
    const std::string name = group.idOf(stage);
    if (server.shared().has<TournamentFinalTable>(name)) return server.shared().get<TournamentFinalTable>(name).rows;
    return workedOut(group, stage, server.now());
}

// Each golfer goes on with the score from the stage before.
static void addScoresBefore(Rows& rows, const Rows& before, const TournamentConfigItem& config) {
    std::unordered_map<std::string_view, const Row*> best;
    for (auto& row : before) best.emplace(row.userId, &row);  // it stands first
    for (Row& row : rows) {
        const auto its = best.find(row.userId);
        if (its == best.end()) continue;
        // The row before got its own base in the same way, so scores pass on from stage to stage.
        row.baseParScore = its->second->getOverallParScore();
        if (config.accumulateTiebreaker) row.baseTiebreaker = its->second->getOverallTiebreaker();
    }
}

Rows TournamentTables::workedOut(const TournamentGroup& group, int stage, Instant when) {
    const auto& config = *group.tournament->config;
    const auto& times = config.stages.at(std::size_t(stage));
    Rows rows;
    // This also keeps fieldOf() from settling the field of a later stage while the stage before is
    // still being played.
    if (when < times.startTime) return rows;
    for (const ResidentRound& round : fieldOf(group, stage)) {
        // Holes finished at this very moment count: with holes done after 5, 9 and 14 minutes, 9
        // minutes give 2.
        const auto done = std::ranges::upper_bound(round.doneAt, when) - round.doneAt.begin();
        if (done == 0) continue;
        rows.push_back(
            rowOfCard(round.golfer->id, {round.holes.begin(), round.holes.begin() + done}, group.stage(stage)));
        rows.back().submitIndex = int(toSeconds(round.doneAt[std::size_t(done - 1)] - times.startTime));
    }
    // Both rounds of a player become rows; rank() sees to it that the second takes nobody's place.
    for (auto& [id, played] : players(group, stage))
        for (auto& row : {played.best, played.running})
            if (row) rows.push_back(*row);
    // Must come before rank(), which sorts by the overall scores.
    if (stage > 0 && !config.resetStageScores) addScoresBefore(rows, ofStage(group, stage - 1), config);
    rank(rows, group.tournament->isClosed(stage, when) ? Row::Standings::Final : Row::Standings::Running);
    return rows;
}

// The row with a card that has the holes of all rounds. Each round takes up as many holes as are planned, because clients
// find a hole by its number.
static Row withEarlierRounds(Row row, const TournamentGroup& group, std::span<const Rows> earlier) {
    std::vector<MatchScorecard::HoleScore> holes;
    std::size_t planned = 0;
    for (std::size_t stage = 0; stage < earlier.size(); ++stage) {
        const auto its = std::ranges::find(earlier[stage], row.userId, &Row::userId);  // the best one stands first
        if (its != earlier[stage].end()) std::ranges::copy(its->scorecard.holeScores, std::back_inserter(holes));
        // Pads a short or missing round and cuts a long one. With two earlier rounds of 9 holes
        // and only 5 played in the first, the sizes are 9 and 18, so this row's own card begins at
        // the 19th hole.
        holes.resize(planned += group.stage(int(stage)).holeInfo.size());
    }
    auto& card = row.scorecard.holeScores;
    card.insert(card.begin(), holes.begin(), holes.end());
    return row;
}

Rows TournamentTables::ofAllStages(const TournamentGroup& group) {
    // Becomes the first stage that is not closed, or the last one if all are.
    int stage = 0;
    while (stage + 1 < group.tournament->stages() && group.tournament->isClosed(stage, server.now())) ++stage;
    const bool isOver = group.tournament->isClosed(stage, server.now());
    std::vector<Rows> tables;
    for (int each = 0; each <= stage; ++each) tables.push_back(ofStage(group, each));
    Rows all;
    const auto add = [&](const Row& row, int itsStage) {
        all.push_back(withEarlierRounds(row, group, std::span(tables).first(std::size_t(itsStage))));
    };
    // Whoever has a row from a later stage gets none from an earlier one.
    std::set<std::string> there;
    for (const Row& row : tables.back()) {
        // Golfers who went on but did not finish come after those who finished, and before those who did not go on.
        if (isOver && stage > 0 && !row.roundFinal) continue;
        add(row, stage);
        there.insert(row.userId);
    }
    while (stage-- > 0) {
        const auto goOn = through(group, stage);
        for (const Row& row : tables[std::size_t(stage)]) {
            // This also drops a golfer's second row in the same stage, which stands below the
            // first.
            if (!there.insert(row.userId).second) continue;
            add(row, stage);
            const bool isThrough = goOn.contains(row.userId);
            // With two stages, missing the cut gives 0, and going on without finishing gives 0 + 1
            // = 1. Until the tournament is over, those who went on but have no row yet are still
            // in it and get no index.
            if (!isThrough || isOver) all.back().eliminatedStageIndex = stage + isThrough;
        }
    }
    rank(all, isOver ? Row::Standings::Final : Row::Standings::Running);
    return all;
}

}
