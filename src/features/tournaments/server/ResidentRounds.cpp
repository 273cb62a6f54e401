#include "features/tournaments/server/ResidentRounds.h"

#include "features/tournaments/server/RoundReferee.h"
#include "server/GameDataPage.h"
#include "server/Ground.h"

namespace Game {

static constexpr std::size_t mostGolf = 200;  // holes whose records are open at the same time
static constexpr int mostRounds = 3;          // of which a resident's best one stands in the table

// Draws the strokes from rounds that were recorded ahead of time, from the same tee in the same wind. Where there are
// none, the resident plays as anywhere else.
Resident::Score ResidentRounds::scoreOf(const Resident& golfer, const TournamentGroup& group, int stage,
                                        std::size_t hole, const std::string& occasion, const std::string& made) {
    // Residents who enter play better than the rest of their division, and a few far better, so nobody is sure to win.
    // All have good and bad days.
    constexpr float betterThanOthers = 0.2f, farBetter = 0.5f, day = 0.06f;
    const auto& division = *group.tournament->division(group.division);
    const auto& weather = group.stage(stage);
    const auto& played = weather.holeInfo.at(hole);
    Resident::Score score = golfer.strokes({played.hole, played.par}, occasion);
    const auto* course = gameDataOf(server).courseConfig.get(played.course);
    if (!course) return score;
    if (golf.size() >= mostGolf) golf.clear();
    const auto known = golf.try_emplace(made + "/" + played.course + "/" + std::to_string(played.hole), made,
                                        (*course)->asset, played.hole);
    const float standsOut = golfer.chance(group.id() + " stands out").unit(), few = standsOut * standsOut;
    const float skill =
        golfer.skill + betterThanOthers + farBetter * few * few + golfer.chance(occasion + " form").between(-day, day);
    Random chance = golfer.chance(occasion + " hole " + std::to_string(hole));
    const float wind = chance.between(float(weather.windMin), float(weather.windMax));
    const auto strokes =
        known.first->second.drawStrokes(int(division.teeType), {}, std::clamp(skill, 0.0f, 1.0f), wind, chance);
    score.strokes = strokes.value_or(score.strokes);
    return score;
}

// Residents, too, play another round when one goes wrong. The best one counts.
std::vector<Resident::Score> ResidentRounds::bestRound(const Resident& golfer, const TournamentGroup& group,
                                                       int stage) {
    const std::string occasion = group.idOf(stage);
    const std::string made = groundOf(server, groundNameOf(group.tournament->id)).made;  // read from the disk
    const int rounds = golfer.chance(occasion + " rounds").between(1, mostRounds + 1);
    std::vector<Resident::Score> best;
    int fewest = 0;
    for (int round = 0; round < rounds; ++round) {
        const std::string name = occasion + (round ? " " + std::to_string(round) : "");
        std::vector<Resident::Score> scores;
        int strokes = 0;
        for (std::size_t hole = 0; hole < group.stage(stage).holeInfo.size(); ++hole)
            strokes += scores.emplace_back(scoreOf(golfer, group, stage, hole, name, made)).strokes;
        if (best.empty() || strokes < fewest) best = std::move(scores), fewest = strokes;
    }
    return best;
}

namespace {

// The points of a resident's hole, counted as game modes do: some for reaching the green in regulation, and more when
// the ball came to rest near the cup.
int tiebreakerOf(const TournamentConfigItem& config, const Resident::Score& score, int par) {
    constexpr float nearOfBirdies = 0.4f, inchesInFoot = 12;
    const auto& points = config.tiebreakerPoints;
    if (!points || score.strokes > par) return 0;
    if (score.strokes <= par - 2) return points->holeOutGir + (score.strokes == 1 ? points->holeInOne : 0);
    const float feet = score.feet * (score.strokes < par ? nearOfBirdies : 1);
    return std::max(points->minPoints, points->maxPoints - int(feet * inchesInFoot));
}

struct TimeOnCourse {
    Instant begin;
    Duration length;
};
TimeOnCourse timeOnCourse(const Resident& golfer, const TournamentGroup& group, int stage) {
    constexpr Duration quickestHole = 2min, slowestHole = 5min;
    constexpr Duration lastAreIn = 2min;  // before the end of the stage
    constexpr int mostTries = 8;          // until the begin lies within the golfer's hours
    const auto& times = group.tournament->config->stages.at(std::size_t(stage));
    Random chance = golfer.chance(group.idOf(stage) + " tee time");
    const Duration open = times.endTime - lastAreIn - times.startTime;
    const auto aHole = seconds(chance.between(float(toSeconds(quickestHole)), float(toSeconds(slowestHole))));
    const Duration length = std::min(aHole * std::int64_t(group.stage(stage).holeInfo.size()), open / 2);
    Instant begin{};
    for (int tries = 0; tries < mostTries && (tries == 0 || !golfer.isUp(begin)); ++tries)
        begin = times.startTime + seconds(chance.unit() * toSeconds(open - length));
    return {begin, length};
}

}

ResidentRound ResidentRounds::play(const Resident& golfer, const TournamentGroup& group, int stage) {
    const TimeOnCourse time = timeOnCourse(golfer, group, stage);
    ResidentRound round{&golfer, time.begin, {}, {}};
    const auto scores = bestRound(golfer, group, stage);
    // A hole takes as long as its shots, and the way to it as long as one more.
    std::int64_t all = 0, played = 0;
    for (auto& score : scores) all += score.strokes + 1;
    for (std::size_t hole = 0; hole < scores.size(); ++hole) {
        const Resident::Score& score = scores[hole];
        const int par = group.stage(stage).holeInfo[hole].par;
        const bool isGreenInRegulation = score.strokes <= par;
        round.holes.push_back(
            {.strokes = score.strokes,
             .tiebreaker = tiebreakerOf(*group.tournament->config, score, par),
             .holeCompleted = true,
             .gir = isGreenInRegulation ? GreenInRegulationType::SUCCEEDED : GreenInRegulationType::FAILED});
        played += score.strokes + 1;
        round.doneAt.push_back(time.begin + time.length * played / all);
    }
    return round;
}

}
