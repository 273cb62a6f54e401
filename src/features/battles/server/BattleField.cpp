/*
 * Works out how the residents play a stage of a battle and ranks them together with the players.
 * `residentsOf` draws the golfers, `play` gives each of them timed shots picked from those of the
 * hole, and `table` turns the balls that rest by a given instant into sorted rows. Shots are kept
 * in `known` by match and stage, so whoever changes a stage's clock has to call `forgetShots`.
 * Divisions without players are played stage by stage in `amongResidents`, and `statsOfAll`
 * gathers the points of both kinds.
 */
#include "features/battles/server/BattleField.h"

#include <cmath>

#include "features/battles/server/BattleReferee.h"
#include "features/battles/service/BattleRules.h"
#include "features/matches/MatchInfo.h"
#include "features/social/server/SocialPage.h"
#include "server/GameDataPage.h"

namespace Game {

// --- residents

static std::vector<const Resident*> drawn(GameServer& server, const Battle& battle, DivisionType division,
                                          std::size_t howMany, const std::function<bool(const Resident&)>& fits) {
    const auto& leagues = gameDataOf(server).leagueDivisions;
    return residents(server, battle.id + std::string(enumText(division)), battle.config->startTime, int(howMany),
                     [&](const Resident& golfer, const Resident::Standing& then) {
                         return leagues.at(std::size_t(then.division - 1)).divisionType == division && fits(golfer);
                     });
}

const Resident* BattleField::starOf(GameServer& server, const Battle& battle, DivisionType division) {
    constexpr std::size_t candidates = 3;
    if (!battle.plan->isWithStars) return nullptr;
    const auto stars =
        drawn(server, battle, division, candidates, [&](auto& golfer) { return isStar(server, golfer); });
    return stars.empty() ? nullptr : *std::ranges::max_element(stars, {}, &Resident::skill);
}

std::vector<const Resident*> BattleField::residentsOf(GameServer& server, const Battle& battle, DivisionType division,
                                                      std::size_t howMany) {
    // Without the check, 0 wanted less the star would wrap around to a huge unsigned number. With
    // 10 wanted and a star, 9 others are drawn; the star is kept out of that draw so that it is
    // not in twice.
    const Resident* star = howMany > 0 ? starOf(server, battle, division) : nullptr;
    auto golfers =
        drawn(server, battle, division, howMany - (star != nullptr), [&](auto& golfer) { return &golfer != star; });
    if (star) golfers.insert(golfers.begin(), star);
    return golfers;
}

const BattleGround& BattleField::ground(const Battle& battle, const BattleMatch& match) const {
    const auto& hole = battle.stage(match.division, match.stage).holeInfo;
    return BattleGround::of(battle.ground.made, gameDataOf(server).courseConfig.at(hole.course)->asset, hole.hole);
}

ReplayShotData BattleField::recordOf(const Battle& battle, const BattleMatch& match, const ResidentBall& ball) const {
    const MatchHoleInfo hole = holeOf(battle.stage(match.division, match.stage));
    return ground(battle, match).recordOf(*ball.shot, roundWind(hole, ball.shotIndex));
}

// --- their shots

static float gaussian(Random& chance) {
    // Twelve even draws from 0 to 1 have a mean of 6 and a variance of 1, so the sum less 6 is
    // close to a standard normal value, and never further than 6 from 0.
    float sum = 0;
    for (int i = 0; i < 12; ++i) sum += chance.unit();
    return sum - 6;
}

// How near to the cup a golfer's shot ends. Half of them end nearer than is usual for the golfer's skill.
static float feetFromCup(float feetToPin, const std::optional<MatchWindInfo>& wind, float skill, float form,
                         Random& chance) {
    constexpr float worst = 0.17f, best = 0.028f;  // usually, of the way
    constexpr float spread = 0.75f;
    constexpr float drift = 0.002f;  // of the way, for each mph of the wind that golfers do not allow for
    // Over 100 feet a skill of 0 gives 17 + 2 = 19 feet, and a skill of 1 gives 2.8 + 2 = 4.8. A
    // skill outside 0 to 1 works too, as the power simply carries on.
    const float usual = feetToPin * worst * std::pow(best / worst, skill) + 2;
    // The exponential keeps the distance above zero. The drift is added as if at a right angle: 10
    // mph over 100 feet is 2 feet, which hardly shows beside a miss of 19.
    return std::hypot(usual * std::exp(form + spread * gaussian(chance)), wind ? drift * wind->speed * feetToPin : 0);
}

std::vector<BattleField::ResidentBall> BattleField::play(const Battle& battle, const BattleMatch& match,
                                                         const Resident& golfer, float skill) const {
    constexpr float ofTheDay = 0.25f;
    constexpr float quickestAim = 6, slowestAim = 10, looksOn = 2;  // seconds; players have as many shots
    const BattleClock clock = match.clock(*battle.config);
    const auto points = battle.division(match.division)->tiebreakerPoints.value_or(BattleConfig::TiebreakerPoints());
    const BattleGround& hole = ground(battle, match);
    const MatchHoleInfo windy = holeOf(battle.stage(match.division, match.stage));
    std::vector<ResidentBall> balls;
    if (hole.places().empty()) return balls;
    // Named by battle and stage, so that the golfer's shots come out the same when they are worked
    // out again. The order of the draws below matters for that: form, first aim, then for each
    // shot its miss and the next aim.
    Random chance = golfer.chance(battle.id + " stage " + std::to_string(match.stage));
    const float form = gaussian(chance) * ofTheDay;
    const float window = float(toSeconds(clock.windowCloses - clock.windowOpens));
    const float latestRest = float(toSeconds(clock.results - clock.windowOpens));
    float aims = chance.between(quickestAim, slowestAim), time = aims;  // when the ball is let go
    // `time` counts seconds from the opening of the window. A ball let go at 8 that takes 5
    // seconds rests at 13; with 2 seconds of looking on and an aim of 7, the next one goes at 22.
    for (int shot = 0; time < window; ++shot) {
        const auto& from = hole.from(std::size_t(shot) % hole.places().size());
        const float feet = feetFromCup(from.feetToPin, roundWind(windy, shot), skill, form, chance);
        // The distance drawn only picks the shot that comes nearest to it. Distance, duration,
        // holing and points thus belong to one flight, the one that `recordOf` shows later.
        const auto nearest =
            std::ranges::min_element(from.shots, {}, [&](auto& one) { return std::abs(one.recorded.feet - feet); });
        const float rests = time + nearest->seconds;
        if (rests > latestRest) break;
        ResidentBall ball;
        ball.points = BattleScore::of(points, battle.config->scoreMultiplier, nearest->isOnGreen, nearest->isHoled,
                                      nearest->feetToInnerLip)
                          .points;
        ball.feet = nearest->recorded.feet, ball.isHoled = nearest->isHoled;
        ball.restsAt = clock.windowOpens + seconds(rests), ball.letGoAt = clock.windowOpens + seconds(time);
        ball.aimSwingTime = aims;
        ball.shot = &*nearest, ball.shotIndex = shot;
        balls.push_back(ball);
        aims = chance.between(quickestAim, slowestAim);
        time = rests + looksOn + aims;
    }
    return balls;
}

const std::vector<BattleField::PlayingResident>& BattleField::playingResidents(const Battle& battle,
                                                                               const std::string& matchId,
                                                                               const BattleMatch& match) {
    const std::string name = matchId + "/" + std::to_string(match.stage);
    // An empty list is remembered as well. The reference holds until `known` is cleared for being
    // full or the match's shots are forgotten.
    if (const auto found = known.find(name); found != known.end()) return found->second;
    if (known.size() >= mostStages) known.clear();
    auto& all = known[name];
    for (std::size_t i = 0; i < match.residents.size(); ++i) {
        const std::string& id = match.residents[i];
        // From the second stage on, the table of the stage before decides who is still in, so it
        // has to be in `complete` by then.
        const bool isIn = match.stage == 0 || match.complete.at(std::size_t(match.stage - 1)).isAdvancing(id);
        const Resident* golfer = isIn ? findResident(server, id) : nullptr;
        if (!golfer) continue;
        // `skills` runs parallel to `residents`, hence the loop by index. Where it has no entry,
        // the golfer's own skill counts.
        const float skill = i < match.skills.size() ? match.skills[i] : golfer->skill;
        all.push_back({golfer, golfer->inventory().selectedBag().selectedBallId, play(battle, match, *golfer, skill)});
    }
    return all;
}

void BattleField::forgetShots(const std::string& matchId) {
    // The slash keeps match "m1" from taking the shots of "m10" with it.
    std::erase_if(known, [&](auto& each) { return each.first.starts_with(matchId + "/"); });
}

// --- the table

namespace {

template <class Balls>
BattleStageLeaderboard::Row rowOf(const std::string& userId, const Balls& balls, const BattleConfig& config,
                                  Instant when) {
    constexpr std::size_t distancesShown = 3;
    BattleStageLeaderboard::Row row;
    row.userId = userId;
    for (const BattleBall& ball : balls) {
        if (ball.restsAt > when) continue;
        ++row.shotCount;
        row.holeOutCount += ball.isHoled;
        row.totalDistances += ball.feet;
        row.aimSwingTimeTotal += ball.aimSwingTime;
        row.bestShotDistances.push_back(ball.feet);
        if (ball.points > 0) row.topScores.push_back(ball.points);
    }
    std::ranges::sort(row.bestShotDistances);
    row.bestShotDistances.resize(std::min(row.bestShotDistances.size(), distancesShown));
    std::ranges::sort(row.topScores);
    const auto counting = std::size_t(config.topScoreCount);
    // The scores are sorted upwards, so the lowest go: of 5, 10, 20 and 40 with three counting, 5
    // is dropped and 70 points remain. A count of 0 lets every score count.
    if (counting > 0 && row.topScores.size() > counting)
        row.topScores.erase(row.topScores.begin(), row.topScores.end() - std::ptrdiff_t(counting));
    for (int points : row.topScores) row.points += points;
    return row;
}

}

BattleStageLeaderboard BattleField::table(const Battle& battle, const std::string& matchId, const BattleMatch& match,
                                          Instant when) {
    BattleStageLeaderboard table;
    table.maxAdvancingRank = battle.stage(match.division, match.stage).cutLine;
    if (!match.star.empty()) table.additionalAdvancingUsers = {match.star};
    for (auto& player : match.players) {
        if (player.place) continue;
        table.rows.push_back(rowOf(player.userId, player.balls, *battle.config, when));
        table.rows.back().ballId = player.ballId;
    }
    for (auto& resident : playingResidents(battle, matchId, match)) {
        table.rows.push_back(rowOf(resident.golfer->id, resident.balls, *battle.config, when));
        table.rows.back().ballId = resident.ballId;
    }
    // The table before already includes the stages before it, so one step back is enough: 30
    // points there and 20 now give a base of 30 and a total of 50.
    if (battle.config->accumulateScores && match.stage > 0)
        for (auto& row : table.rows)
            if (const auto* before = match.complete.at(std::size_t(match.stage) - 1).find(row.userId))
                row.baseScore = before->points, row.points += before->points;
    using Row = BattleStageLeaderboard::Row;
    const auto hasNone = [](const Row& row) { return row.shotCount == 0 && row.points == 0; };
    // With equal points the smaller average distance wins, 8 feet before 12, and after that the
    // user id, so that the order does not change between calls. Rows with neither shots nor points
    // go last, which leaves no gaps in the ranks.
    std::ranges::sort(table.rows, {}, [&](const Row& row) {  // the best first; nobody shares a place
        const float average = row.totalDistances / float(std::max(row.shotCount, 1));
        return std::tuple(hasNone(row), -row.points, average, std::string_view(row.userId));
    });
    for (std::size_t i = 0; i < table.rows.size(); ++i)
        if (!hasNone(table.rows[i])) table.rows[i].rank = int(i) + 1;
    return table;
}

// --- where only residents play

BattleMatch BattleField::matchOfResidents(const Battle& battle, DivisionType division) const {
    BattleMatch match;
    match.battleId = battle.id, match.division = division, match.stageStart = battle.config->startTime;
    const auto places = std::size_t(battle.division(division)->maxParticipants);
    for (const Resident* golfer : residentsOf(server, battle, division, places)) match.residents.push_back(golfer->id);
    return match;
}

void BattleField::playStage(const Battle& battle, BattleMatch& match) {
    const std::string id = "residents of " + battle.id + std::string(enumText(match.division));
    // The table reads `stage` and the table of the stage before, so it has to be added before the
    // stage moves on. Each ball counts, however late it rests.
    match.complete.push_back(table(battle, id, match, Instant::max()));
    ++match.stage;
}

// --- all divisions

BattleStageStats statsOf(std::vector<int> points) {
    constexpr int steps = 5;
    std::ranges::sort(points);
    BattleStageStats stats;
    const int count = int(points.size());
    // The steps end at 95, so the index stays below the count: with 30 entries, 95 percent reads
    // index 28. Without points there are no percentiles.
    for (int percent = 0; percent < 100 && count > 0; percent += steps)
        stats.scorePercentiles[percent] = points[std::size_t(percent * count / 100)];
    return stats;
}

const BattleMatch* BattleField::playedIn(const Battle& battle, DivisionType division) const {
    const std::string id = BattleReferee::idOf(battle.id, division);
    return server.shared().has<BattleMatch>(id) ? &server.shared().get<BattleMatch>(id) : nullptr;
}

BattleMatch& BattleField::residentsIn(const Battle& battle, DivisionType division) {
    const std::string name = battle.id + std::string(enumText(division));
    const auto found = amongResidents.find(name);
    if (found != amongResidents.end()) return found->second;
    // This ends the references returned earlier, so callers finish with one division before they
    // ask for the next.
    if (amongResidents.size() >= mostStages) amongResidents.clear();
    return amongResidents[name] = matchOfResidents(battle, division);
}

void BattleField::prepareStats(const Battle& battle, int stage) {
    for (auto& division : battle.config->divisions) {
        if (playedIn(battle, division.divisionType)) continue;
        BattleMatch& match = residentsIn(battle, division.divisionType);
        // Returns after one stage of one division: a division that has not been started takes
        // three calls until stage 2 is done.
        if (match.stage <= stage) return playStage(battle, match);
    }
}

BattleStageStats BattleField::statsOfAll(const Battle& battle, int stage) {
    std::vector<int> points;
    const auto add = [&](const BattleStageLeaderboard& table) {
        for (auto& row : table.rows) points.push_back(row.points);
    };
    for (auto& division : battle.config->divisions) {
        if (const BattleMatch* match = playedIn(battle, division.divisionType)) {
            // A finished stage counts as it was written. The running one counts the players' balls
            // so far and the residents' balls to the end, and a stage that the match has not
            // reached adds nothing.
            if (std::size_t(stage) < match->complete.size())
                add(match->complete[std::size_t(stage)]);
            else if (match->stage == stage)
                add(table(battle, BattleReferee::idOf(battle.id, division.divisionType), *match, Instant::max()));
            continue;
        }
        BattleMatch& match = residentsIn(battle, division.divisionType);
        while (match.stage <= stage) playStage(battle, match);
        add(match.complete[std::size_t(stage)]);
    }
    return statsOf(std::move(points));
}

}
