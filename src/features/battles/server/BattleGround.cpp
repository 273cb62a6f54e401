/*
 * Finds the places of a hole from which shots were recorded and works out how those shots end.
 * of() builds one ground for a given made, course and hole and hands out that same object from
 * then on. The constructor reads the list of shots and derives the places; from() lands the shots
 * of one place when first asked for it and keeps the outcome. recordOf() reads the recording
 * itself anew at each call.
 */
#include "features/battles/server/BattleGround.h"

#include <map>
#include <mutex>

#include "features/matches/server/BlownBall.h"
#include "features/matches/server/ShotLanding.h"
#include "physics/ground/Cup.h"

namespace Game {

const BattleGround& BattleGround::of(const std::string& made, const std::string& course, int hole) {
    static std::mutex mutex;
    static std::map<std::string, std::unique_ptr<BattleGround>> known;
    std::lock_guard lock(mutex);
    auto& ground = known[made + "/" + course + "/" + std::to_string(hole)];
    if (!ground) ground.reset(new BattleGround(made, course, hole));
    return *ground;
}

BattleGround::BattleGround(const std::string& made, const std::string& course, int hole)
    : made(made), course(course), hole(hole), recorded(RecordedGolf(made, course, hole).shots()) {
    for (auto& shot : recorded) {
        // Compares with the last start alone, so shots of one place must stand in a row: A, A, B
        // gives two places.
        const bool isKnown = !starts.empty() && starts.back().ballPos == shot.from;
        if (!isKnown) starts.push_back({shot.from, shot.pin});
    }
    known.resize(starts.size());
}

ReplayShotData BattleGround::recordOf(const Shot& shot, const std::optional<MatchWindInfo>& wind) const {
    ReplayShotData record = RecordedGolf(made, course, hole).recordOf(shot.recorded);
    if (wind) letWindBlow(record, *wind, HoleInPlay(made, course, hole, 0, shot.recorded.pin).north);
    return record;
}

const BattleGround::Recordings& BattleGround::from(std::size_t place) const {
    static std::mutex mutex;
    std::lock_guard lock(mutex);
    Recordings& found = known.at(place);
    // A place exists because some shot starts there, so an empty list means that it has not been
    // read yet. `known` keeps its size after the constructor, so returned references stay good.
    if (!found.shots.empty()) return found;
    const HoleInPlay played(made, course, hole, 0, starts[place].pinIndex);
    found.feetToPin = glm::distance(starts[place].ballPos, played.cup);
    const RecordedGolf golf(made, course, hole);
    for (auto& shot : recorded) {
        if (shot.from != starts[place].ballPos) continue;
        const ShotLanding landing(*golf.recordOf(shot).shotReplayData, played);
        found.shots.push_back(
            {.recorded = shot,
             .seconds = landing.seconds,
             .isOnGreen = !landing.isLost && played.greenAt(landing.rest) != HoleInPlay::Green::Beside,
             .isHoled = landing.isHoled,
             .feetToInnerLip = landing.feet - Cup::innerLip});
    }
    return found;
}

}
