/*
 * Finds a shot to show for each featured player of a challenge, given a hole and a shot number.
 * The ground and the hole choose the recordings, and the strokes on the player's card choose a
 * round among them. The recorded shot then passes through actionOf, and featuredShots adds whose
 * it is, its place in the round and the time.
 */
#include "features/tournaments/server/FeaturedShots.h"

#include "features/social/server/Residents.h"
#include "server/GameDataPage.h"
#include "server/RecordedGolf.h"

namespace Game {

static std::shared_ptr<StrokePlayUserShotTakenAction> actionOf(const ReplayShotData& record) {
    auto shot = std::make_shared<StrokePlayUserShotTakenAction>();
    shot->shotSetupData = record.shotSetupData, shot->shotReplayData = record.shotReplayData;
    const auto& flight = record.shotReplayData->results;
    shot->ballInHole = flight.isBallInCup;
    // A holed ball is at distance 0, whatever the recording says.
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
    if (holeIndex < 0 || holeIndex >= std::ssize(holes) || shotIndex < 0) return shots;
    const auto& hole = holes[std::size_t(holeIndex)];
    const RecordedGolf golf(made, (*gameDataOf(server).courseConfig.get(hole.course))->asset, hole.hole);
    for (auto& [userId, played] : challenge.challengeTournament.featuredUserResults) {
        const auto& scores = played.scorecard.scorecard.holeScores;
        // A card that ends before this hole has no stroke count to look for.
        if (holeIndex >= std::ssize(scores)) continue;
        const int strokes = scores[std::size_t(holeIndex)].strokes;
        const Resident* golfer = findResident(server, userId);
        // Featured players who are not residents count as having skill 1.
        const auto* round = golf.findRound(int(division.teeType), strokes, golfer ? golfer->skill : 1);
        // The recorded pin must be the one in play here. Shots count from 0, so a player with 4
        // strokes has shots 0 to 3.
        if (!round || round->pin != int(hole.pinType) || shotIndex >= strokes) continue;
        auto shot = actionOf(golf.shotsOf(*round).at(std::size_t(shotIndex)));
        shot->userId = userId;
        shot->stageIndex = holeIndex, shot->shotIndex = shotIndex;
        shot->par = hole.par;
        shot->createdTime = shot->processedTime = server.now();
        shots[userId] = std::move(shot);
    }
    return shots;
}

}
