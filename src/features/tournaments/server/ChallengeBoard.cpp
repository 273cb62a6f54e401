/*
 * Keeps the tables of the challenges, in which players' stored rounds stand beside rounds made up
 * for residents. Players' best rounds lie in the server's shared data, one record per challenge;
 * the residents' field is worked out at the first request and then kept in memory. Every table,
 * single row and count goes through all(), which joins both, sorts and ranks them, so they agree
 * with each other. The featured players stay outside the residents' field, and their shots are
 * taken from recorded golf that fits their cards.
 */
#include "features/tournaments/server/ChallengeBoard.h"

#include "features/social/server/Residents.h"
#include "features/tournaments/server/TournamentPlans.h"
#include "server/GameDataPage.h"
#include "server/RecordedGolf.h"
#include "server/WrittenContent.h"

namespace Game {

namespace {

constexpr int challengeSize = 100;
constexpr Duration allHaveCome = std::chrono::days(30);  // after the challenge was made

// The players of one challenge.
struct ChallengePlayers {
    Map<std::string, ChallengeLeaderboardEntry> best;
    // Whoever is in here also has a row in best, because add writes both. forget relies on this
    // and looks only into best.
    std::set<std::string> allDone;
    static void describe(Fields<ChallengePlayers>& f) {
        f("best", &ChallengePlayers::best), f("allDone", &ChallengePlayers::allDone);
    }
};

// Only the first stage of the first division counts. withPars refuses challenges that have none,
// so at() finds it for every challenge on the board.
const TournamentConfigItem::DivisionStageConfig& stageOf(const Challenge& challenge) {
    return challenge.challengeTournament.tournamentConfig->divisions.at(0).stages.at(0);
}

}

ChallengeLeaderboardEntry rowOfRound(const Challenge& challenge, const std::string& userId,
                                     const MatchScorecard::PlayerScorecard& card) {
    const auto& stage = stageOf(challenge);
    // The score is relative to par: 34 strokes on holes of par 36 give -2. The rank is left open,
    // since only all() knows the other rows.
    const int score = card.getStrokesOfHoles(stage.numHoles()) - stage.getParOfHoles(stage.numHoles());
    return {.userId = userId, .score = score, .tiebreaker = card.getTiebreaker(), .scorecard = card};
}
// The lower score wins, then the higher tiebreaker: at -2 each, tiebreakers 5 and 3 compare as -5
// < -3, so 5 comes first. Of two equal rounds neither is better, which the sort needs and which
// lets add keep the earlier one.
bool isBetterRound(const ChallengeLeaderboardEntry& a, const ChallengeLeaderboardEntry& b) {
    return std::pair(a.score, -a.tiebreaker) < std::pair(b.score, -b.tiebreaker);
}

// The game data stay as they are sent: this is a copy.
static Challenge withPars(Challenge challenge, const GlobalGameData& data) {
    auto& config = challenge.challengeTournament.tournamentConfig;
    if (!config || config->divisions.empty() || config->divisions[0].stages.empty())
        throw std::runtime_error("it has no holes");
    // The copied challenge still points to the same config as the game data. It needs a config of
    // its own before the bag and the pars are written, or the data that are sent would change too.
    config = std::make_shared<TournamentConfigItem>(*config);
    if (challenge.metadata && !challenge.metadata->lockedBagId.empty())
        config->clubBagId = challenge.metadata->lockedBagId;
    takePars(config->divisions[0].stages[0].holeInfo, data);
    return challenge;
}

ChallengeBoard::ChallengeBoard(GameServer& server) : server(server) {
    const GlobalGameData& data = gameDataOf(server);
    // A challenge without holes throws in withPars before emplace is reached, so it does not get
    // onto the board.
    for (auto& [id, challenge] : data.challenges)
        isOfUse(server, "gamedata/challenges.json", {"challenges", id},
                [&] { challenges.emplace(id, withPars(*challenge, data)); });
}

// Null for an unknown id. Otherwise the pointer leads into the board's own map, to the copy with
// its pars.
const Challenge* ChallengeBoard::find(const std::string& id) const {
    const auto known = challenges.find(id);
    return known == challenges.end() ? nullptr : &known->second;
}

const std::vector<ChallengeBoard::ResidentRound>& ChallengeBoard::fieldOf(const Challenge& challenge) {
    // A field is made only once per challenge, so later tables show the same rounds, with more of
    // them as time goes on.
    if (const auto known = fields.find(challenge.id); known != fields.end()) return known->second;
    std::vector<ResidentRound> field;
    const Instant made = challenge.metadata ? challenge.metadata->timeCreated : Instant();
    // Featured players have their results in the challenge itself. As residents they would get a
    // second, different round in the table.
    const auto isInvited = [&](const Resident& golfer, const Resident::Standing&) {
        return !challenge.challengeTournament.featuredUserResults.contains(golfer.id);
    };
    for (const Resident* golfer : residents(server, challenge.id, made, challengeSize, isInvited)) {
        Random chance = golfer->chance(challenge.id + " tee time");
        MatchScorecard::PlayerScorecard card;
        for (auto& hole : stageOf(challenge).holeInfo)
            card.holeScores.push_back(
                {.strokes = golfer->strokes({hole.hole, hole.par}, challenge.id).strokes, .holeCompleted = true});
        // Each round is given a moment within the 30 days after the challenge was made, and all()
        // hides it until then. A chance of 0.5 puts it at 15 days.
        field.push_back(
            {made + seconds(chance.unit() * toSeconds(allHaveCome)), rowOfRound(challenge, golfer->id, card)});
    }
    return fields[challenge.id] = std::move(field);
}

// --- players

void ChallengeBoard::add(const Challenge& challenge, const std::string& userId,
                         const MatchScorecard::PlayerScorecard& card, bool isAllDone) {
    auto& players = server.shared().change<ChallengePlayers>(challenge.id);
    const auto row = rowOfRound(challenge, userId, card);
    const auto* before = players.best.get(userId);
    // A worse or equal round leaves the stored row untouched, so a player has one row however
    // often they play.
    if (!before || isBetterRound(row, *before)) players.best[userId] = row;
    // Independent of the score: a worse round can still complete the missions, and a later round
    // without them takes nothing back.
    if (isAllDone) players.allDone.insert(userId);
}

void ChallengeBoard::forget(const std::string& userId) {
    for (auto& id : server.shared().names<ChallengePlayers>()) {
        // Looks with get first, so that change is called only for the challenges in which this
        // player has a row.
        if (!server.shared().get<ChallengePlayers>(id).best.contains(userId)) continue;
        auto& players = server.shared().change<ChallengePlayers>(id);
        players.best.erase(userId), players.allDone.erase(userId);
    }
}

// --- tables

std::vector<ChallengeLeaderboardEntry> ChallengeBoard::all(const Challenge& challenge) {
    std::vector<ChallengeLeaderboardEntry> rows;
    for (auto& [id, row] : server.shared().get<ChallengePlayers>(challenge.id).best) rows.push_back(row);
    for (auto& round : fieldOf(challenge))
        if (round.doneAt <= server.now()) rows.push_back(round.row);
    // Players were put in before the residents, and a stable sort keeps that order among equals,
    // so a player stands above a resident with the same score and tiebreaker.
    std::ranges::stable_sort(rows, isBetterRound);
    // Ranks are places in the list, from 1 on, and are not shared: two equal rows at the third
    // place get 3 and 4.
    for (std::size_t i = 0; i < rows.size(); ++i) rows[i].rank = int(i) + 1;
    return rows;
}

std::vector<ChallengeLeaderboardEntry> ChallengeBoard::best(const Challenge& challenge, std::size_t mostRows) {
    auto rows = all(challenge);
    // The smaller of the two sizes is taken because resize would otherwise fill a short table up
    // with empty rows. The ranks were given before the cut and stay right.
    rows.resize(std::min(rows.size(), mostRows));
    return rows;
}
ChallengeLeaderboardEntry ChallengeBoard::rowOf(const Challenge& challenge, const std::string& userId) {
    const auto rows = all(challenge);
    const auto row = std::ranges::find(rows, userId, &ChallengeLeaderboardEntry::userId);
    // Someone without a round gets a row with nothing but their id, so the caller has to tell it
    // from a real one.
    return row == rows.end() ? ChallengeLeaderboardEntry{.userId = userId} : *row;
}

// Residents have no missions, so only players count among those who have completed them all.
ChallengeStats ChallengeBoard::stats(const Challenge& challenge) {
    const auto rows = all(challenge);
    ChallengeStats stats;
    stats.usersPlayedCount = std::ssize(rows);
    stats.allMissionsCompletedCount = std::ssize(server.shared().get<ChallengePlayers>(challenge.id).allDone);
    const auto& featured = challenge.challengeTournament.featuredUserResults;
    // With nobody featured there is no score to beat, and betterScoreCount keeps its initial
    // value.
    if (featured.empty()) return stats;
    const auto& [id, result] = *featured.begin();
    const int toBeat = rowOfRound(challenge, id, result.scorecard.scorecard).score;
    // Only a lower score counts as better; the tiebreaker is left out. Against -3, a round of -4
    // counts and one of -3 does not. If several players are featured, the first in the map sets
    // the mark.
    stats.betterScoreCount = std::ranges::count_if(rows, [toBeat](auto& row) { return row.score < toBeat; });
    return stats;
}

// Fills in only what the recording knows. Whose shot it is, its place in the round, the par and
// the times are added by featuredShots.
static std::shared_ptr<StrokePlayUserShotTakenAction> actionOf(const ReplayShotData& record) {
    auto shot = std::make_shared<StrokePlayUserShotTakenAction>();
    shot->shotSetupData = record.shotSetupData, shot->shotReplayData = record.shotReplayData;
    const auto& flight = record.shotReplayData->results;
    shot->ballInHole = flight.isBallInCup;
    shot->distToHole = flight.isBallInCup ? 0 : flight.distanceToHole;
    shot->shotDistance = flight.totalDistance;
    return shot;
}

Map<std::string, std::shared_ptr<StrokePlayUserShotTakenAction>> featuredShots(GameServer& server,
                                                                               const Challenge& challenge,
                                                                               const std::string& made, int holeIndex,
                                                                               int shotIndex) {
    Map<std::string, std::shared_ptr<StrokePlayUserShotTakenAction>> shots;
    const auto& division = challenge.challengeTournament.tournamentConfig->divisions.at(0);
    const auto& holes = division.stages.at(0).holeInfo;
    // Checked before the index becomes unsigned below, where a negative one would turn huge. A
    // hole or shot that cannot exist gives an empty map.
    if (holeIndex < 0 || holeIndex >= std::ssize(holes) || shotIndex < 0) return shots;
    const auto& hole = holes[std::size_t(holeIndex)];
    const RecordedGolf golf(made, (*gameDataOf(server).courseConfig.get(hole.course))->asset, hole.hole);
    for (auto& [userId, played] : challenge.challengeTournament.featuredUserResults) {
        const auto& scores = played.scorecard.scorecard.holeScores;
        // The featured player's card may end before this hole; then there is no shot to show.
        if (holeIndex >= std::ssize(scores)) continue;
        const int strokes = scores[std::size_t(holeIndex)].strokes;
        const Resident* golfer = findResident(server, userId);
        // The recording is chosen by the strokes on the card, so that the shots shown add up to
        // the score. A featured player who is no resident is looked up with skill 1.
        const auto* round = golf.findRound(int(division.teeType), strokes, golfer ? golfer->skill : 1);
        // A round played to another pin does not fit this hole. With 4 strokes the shots have the
        // indices 0 to 3, so index 4 means that this player has already finished.
        if (!round || round->pin != int(hole.pinType) || shotIndex >= strokes) continue;
        auto shot = actionOf(golf.shotsOf(*round).at(std::size_t(shotIndex)));
        shot->userId = userId;
        shot->stageIndex = holeIndex, shot->shotIndex = shotIndex;
        shot->par = hole.par;
        // The shot is stamped with the present time, not with that of the featured player's own
        // round.
        shot->createdTime = shot->processedTime = server.now();
        shots[userId] = std::move(shot);
    }
    return shots;
}

}
