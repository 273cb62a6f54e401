/*
 * Plays one hole in simulation and gathers whole rounds, single shots that end at wished
 * distances, and bare results for matches and fields. The parts run in turn on the same place,
 * which begin sets up anew for each golfer. Records grow together with their entries in
 * content.list, so an entry's number is the index of its record; tries keep strokes or feet and no
 * records.
 */
#include "Recorder.h"

#include "engine/text/PlainText.h"
#include "physics/course/Hole.h"

namespace Game::shotmaker {

// In a field a hundred golfers make up for each other; in a match there is one.
static constexpr int triesInMatches = 32, triesInFields = 16;
// On a par 4 this makes 8, which playHole gets and where the rounds played to order end.
static constexpr int mostOverPar = 4;

// A sunk ball counts as 0 feet, whatever distanceToHole holds.
static float feetOf(const BallSimulationShotData& shot) {
    return shot.ballSimulation->isSunk() ? 0 : shot.shotResultsData->distanceToHole;
}

Recorder::Recorder(const WantedHole& hole, const Wanted& wanted, const GlobalGameData& data)
    : hole(hole), wanted(wanted), data(data), place(hole.course, hole.hole, data) {
    // The list names a course by its asset, not by the key of courseConfig, so the rows have to be
    // searched.
    auto found = std::ranges::find_if(data.courseConfig, [&](auto& row) { return row.second->asset == hole.course; });
    const auto* info = found == data.courseConfig.end() ? nullptr : found->second->getHoleInfo(hole.hole);
    if (!info) throw std::runtime_error("the game data know no such hole");
    // A pattern for all records: recordOf copies it and puts in pin and tee.
    course = {hole.course, found->second->getName(), hole.hole, info->par, -1, -1, -1};
    GolfGameSettings::instance()->currentHolePar = info->par;
}

// Gives content away at the end, so a Recorder plays only once. The caller still has to set
// list.state.
RecordedGolf::Content Recorder::play() {
    for (auto& round : hole.rounds) playRounds(round);
    for (auto& from : hole.shots) playShots(from);
    for (auto& match : matchPlacesOn(hole, data)) playTries(match, triesInMatches);
    // Fields take their pins from the wanted rounds that start at the same tee.
    for (auto& round : hole.rounds)
        for (auto& field : wanted.fields)
            if (field.tee == round.tee) playTries({round.tee, round.pin, false, field.winds}, triesInFields);
    return std::move(content);
}

// From each golfer one round of each length that they happen to need. What nobody has needed, and residents may, the
// computer golfer plays to order.
void Recorder::playRounds(const WantedHole::Round& round) {
    constexpr int attempts = 12, mostUnderPar = 2;
    std::set<int> lengths;
    for (const float skill : wanted.skills) {
        place.begin(round.tee, round.pin, skill);
        std::set<int> own;
        for (int attempt = 1; attempt <= attempts; ++attempt) {
            const auto shots = ErringGolfer(place, skill, std::uint64_t(attempt)).playHole(course.par + mostOverPar);
            if (shots.empty() || !shots.back().ballSimulation->isSunk()) continue;
            // A golfer's second round of the same length is dropped, but another golfer may add
            // one: of 4, 5 and 4 strokes, this one keeps two rounds.
            if (own.insert(int(shots.size())).second) keep(round, skill, shots);
        }
        lengths.merge(own);
    }
    // Par 4 asks for 2 to 8 strokes, par 3 for 1 to 7; without the max, a par 2 would ask for 0.
    for (int strokes = std::max(course.par - mostUnderPar, 1); strokes <= course.par + mostOverPar; ++strokes) {
        if (lengths.contains(strokes)) continue;
        // The order of the skills matters: the last plays below par, the first everything else.
        const float skill = strokes < course.par ? wanted.skills.back() : wanted.skills.front();
        place.begin(round.tee, round.pin, skill);
        const auto shots = place.playToOrder(course.par, strokes);
        // An order that wasn't met is left out, so a length may stay without a round.
        if (int(shots.size()) == strokes) keep(round, skill, shots);
    }
}

void Recorder::keep(const WantedHole::Round& round, float skill, const ErringGolfer::Shots& shots) {
    const int number = int(content.rounds.size());
    content.list.rounds.push_back({number, round.tee, round.pin, int(shots.size()), skill});
    auto& records = content.rounds.emplace_back();
    for (auto& shot : shots) records.push_back(recordOf(shot, int(records.size()), round.pin, round.tee));
}

// Errors grow until all distances have a shot, or it is clear that some will not.
void Recorder::playShots(const WantedHole::Place& from) {
    constexpr int attempts = 60;
    constexpr float skill = 0.5f, mostError = 3;
    if (from.from)
        place.begin(*from.from, from.pin, skill);
    else
        place.begin(from.tee.value_or(0), from.pin, skill);
    const Vec3 start = place.golfer->ball->position();
    ErringGolfer golfer(place, skill, 1);
    std::map<float, std::pair<float, BallSimulationShotData>> nearest;  // by what is wished: how far off, the shot
    for (int attempt = 0; attempt < attempts; ++attempt) {
        // Squared, so that half of the attempts stay below an error of 0.75: the first has none,
        // attempt 30 has 0.75, and the last about 2.9.
        const float part = float(attempt) / attempts;
        const auto shot = golfer.tryShot(mostError * part * part);
        if (!shot || shot->shotResultsData->isNonPlayable()) continue;
        const float feet = feetOf(*shot);
        for (const float wish : wanted.feet) {
            // Any playable shot beats the 1e9. On a tie the earlier shot stays, which had the
            // smaller error. If none is playable, nearest stays empty and nothing is listed.
            auto& [off, best] = nearest.try_emplace(wish, 1e9f, BallSimulationShotData{}).first->second;
            if (const float now = std::abs(feet - wish); now < off) off = now, best = *shot;
        }
    }
    std::set<const BallSimulation*> taken;
    for (auto& [wish, found] : nearest) {
        const BallSimulationShotData& shot = found.second;
        // A ball that stops at 4 feet may be nearest to wishes of both 3 and 5. It is kept once,
        // and listed with its real 4 feet.
        if (!taken.insert(shot.ballSimulation.get()).second) continue;
        content.list.shots.push_back({int(content.shots.size()), from.pin, start, feetOf(shot)});
        content.shots.push_back(recordOf(shot, 0, from.pin, from.tee.value_or(-1)));
    }
}

// Makes one entry for each pair of skill and wind: five skills and two winds give ten. Attempt
// numbers and wind directions repeat from entry to entry, so that only skill and wind speed set
// them apart.
void Recorder::playTries(const MatchPlace& match, int attempts) {
    constexpr float skills[] = {0, 0.25f, 0.5f, 0.75f, 1};
    // Players trust the ring, which lies a little off the cup; the computer reads a single shot into it.
    constexpr float errorOfSingleShot = 1.25f;
    constexpr float circle = 360, lost = 150;  // degrees; feet, for a ball that nobody may play on from
    for (const float skill : skills)
        for (const float wind : match.winds) {
            RecordedGolf::Tries tries{.tee = match.tee, .pin = match.pin, .skill = skill, .wind = wind};
            for (int attempt = 0; attempt < attempts; ++attempt) {
                place.begin(match.tee, match.pin, skill);
                // Evenly round the circle: 11.25 degrees apart with 32 attempts, 22.5 with 16.
                place.setWind(wind, circle * float(attempt) / attempts);
                ErringGolfer golfer(place, skill, std::uint64_t(attempt) + 1);
                if (match.decidesTies) {
                    const auto shot = golfer.tryShot(errorOfSingleShot);
                    // Without a shot nothing is added, so feet may hold fewer values than there
                    // were attempts.
                    if (shot) tries.feet.push_back(shot->shotResultsData->isNonPlayable() ? lost : feetOf(*shot));
                } else if (const auto shots = golfer.playHole(course.par + mostOverPar); !shots.empty()) {
                    tries.strokes.push_back(int(shots.size()));
                }
            }
            content.list.tries.push_back(std::move(tries));
        }
}

// The ball's id is that of the golfer now in place, so records must be made before begin sets up
// the next one.
ReplayShotData Recorder::recordOf(const BallSimulationShotData& shot, int index, int pin, int tee) const {
    constexpr int serviceVersion = 10;  // as the client's recordings have it
    ReplayShotData record;
    record.serviceVersion = serviceVersion;
    record.shotIndex = index;
    record.courseConfig = course;
    record.courseConfig->pin = pin;
    record.courseConfig->tee = tee;
    record.shotSetupData = shot.shotSetupData;
    record.shotReplayData = shot.shotRecorder->replay;
    record.startingBallId = place.golfer->inventoryBall->ballId;
    return record;
}

}
