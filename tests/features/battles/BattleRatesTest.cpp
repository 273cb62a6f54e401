#include <gtest/gtest.h>

#include <cmath>
#include <iostream>

#include "../../Switches.h"
#include "../../app/month/BattleTable.h"
#include "../../play/PlayedHole.h"
#include "engine/log/Log.h"
#include "engine/text/PlainText.h"
#include "features/battles/server/BattleForm.h"
#include "features/battles/server/BattleReferee.h"
#include "features/battles/service/BattleRules.h"
#include "features/h2h/server/ResidentOpponents.h"
#include "features/matches/MatchInfo.h"
#include "features/matches/server/ShotLanding.h"
#include "physics/ground/Cup.h"

// How far players with each kind of fingers come in the battles of each league, from their first ones on: with the real
// referee, against the real field. The shots are flown ahead on the real holes, some from each place, and drawn from
// then on. BATTLE_RATES="all 300" ./test BattleRates prints the figures of 300 players in each league, and how hard each
// hole is for them. What players of the whole game get, BattleTable tells.
using namespace Game;

namespace {

constexpr int battlesOfAWeek = 7;

// Shots of one player from the places of battles, with the clubs, wind and needle of one league.
class Shots {
public:
    Shots(const Fingers& fingers, int league, int each)
        : golf(PlayedHole::data(), std::uint64_t(league) + 1),
          chance(std::uint64_t(league) + 10),
          each(each),
          golfer{
              .fingers = fingers,
              .clubs = std::make_shared<Inventory>(shotmaker::clubsFor((float(league) + 0.5f) / 6, PlayedHole::data())),
              .windMadeUpFor = 0.5f} {}

    BattleBall next(const BattleConfig::DivisionConfig& division, const BattleConfig::StageConfig& stage, int number) {
        const auto place = std::size_t(number) % stage.shotDefns.size();
        const int span = std::max(division.windMax - division.windMin, 1);
        const int weather =
            (int(roundWind(holeOf(stage), number)->speed) - division.windMin) * (allWeathers - 1) / span;
        auto& known = flown[{stage.holeInfo.course, stage.holeInfo.hole, int(place), weather}];
        if (int(known.size()) >= each) return known[std::size_t(chance.between(0, each))];
        golfer.needleSpeed = division.needleSpeed;
        MatchHoleInfo hole{.course = stage.holeInfo.course, .hole = stage.holeInfo.hole};
        hole.pin = stage.shotDefns[place].pinIndex;
        auto& wind = winds[weather];
        if (!wind) wind = {float(division.windMin + span * weather / (allWeathers - 1)), chance.between(0, 360)};
        hole.wind = {*wind};
        const auto rest = golf.playShot(hole, golfer, stage.shotDefns[place].ballPos, 0);
        const auto& course = (*PlayedHole::data().courseConfig.get(hole.course))->asset;
        const HoleInPlay ground("build/content", course, hole.hole, 0, hole.pin);
        const bool isOnGreen = !rest.isOutOfPlay && ground.greenAt(rest.place) != HoleInPlay::Green::Beside;
        const auto score =
            BattleScore::of(*division.tiebreakerPoints, 0, isOnGreen, rest.isSunk, rest.feet - Cup::innerLip);
        return known.emplace_back(BattleBall{.points = score.points, .feet = rest.feet, .isHoled = rest.isSunk});
    }

private:
    FingerGolf golf;
    Random chance;
    const int each;
    FingerGolf::Golfer golfer;
    static constexpr int allWeathers = 4;               // from the calmest to the strongest wind of the league
    std::map<int, std::optional<MatchWindInfo>> winds;  // by weather
    std::map<std::tuple<std::string, int, int, int>, std::vector<BattleBall>> flown;  // by hole, place and weather
};

// How many of the others were ahead of players after a round, by hole: no hole should be much harder than others.
struct Ahead {
    int ahead = 0, others = 0;
};
using AheadOnHoles = std::map<std::string, Ahead>;

struct Battles {
    GameServer server;
    BattlePlans plans{server};
    BattleField field{server};
    OneByOne apart;
    Instant when = Instant() + std::chrono::days(20'600);
    Random chance{1};
    AheadOnHoles& onHoles;
    explicit Battles(AheadOnHoles& onHoles) : onHoles(onHoles) {
        passTimeUntil(when);
        passTimeUntil(when + 1s);  // by now the page has looked for battles under way, and lets these alone
    }

    // Battles open after fifteen matches. The first ones are easy to win.
    void beginPlayer(const std::string& userId) {
        server.addPlayer(userId);
        for (int match = 0; match < 15; ++match)
            inCall([&] { learnForm(server.player(userId), match % 7 != 3, DecidedOn::Hole); });
    }

    // Plays the battle to its end, or until the player is out.
    void play(const std::string& userId, DivisionType type, Shots& shots, BattleRates& rates) {
        const auto battle = plans.nextAfter(when);
        const auto& division = *battle->division(type);
        const std::string id = battle->id + "-" + userId;  // never used before: the field knows who plays by it
        passTimeUntil(battle->config->startTime);
        inCall([&] {
            auto& match = server.shared().change<BattleMatch>(id);
            match.battleId = battle->id, match.division = type, match.players.resize(1), match.stageStart = when;
            match.players[0].userId = userId;
            chooseField(server, match,
                        BattleField::residentsOf(server, *battle, type, std::size_t(division.maxParticipants) - 1), "");
        });
        std::optional<int> place;
        for (int stage = 0; !place; ++stage) {
            const BattleClock clock = server.shared().get<BattleMatch>(id).clock(*battle->config);
            inCall(
                [&] { takeShots(server.shared().change<BattleMatch>(id).players[0], clock, division, stage, shots); });
            passTimeUntil(clock.latestResults);
            judge(*battle, id);
            place = server.shared().get<BattleMatch>(id).players[0].place;
            const auto& table = server.shared().get<BattleMatch>(id).complete.back();
            const auto& hole = division.stages.at(std::size_t(stage)).holeInfo;
            const int all = int(table.rows.size());
            Ahead& here = onHoles[hole.course + " " + std::to_string(hole.hole)];
            here.ahead += table.find(userId)->rank.value_or(all) - 1, here.others += all - 1;
            while (!place && server.shared().get<BattleMatch>(id).stage == stage)
                passTimeUntil(when + 1s), judge(*battle, id);
        }
        rates.add(*place);
        inCall([&] { server.shared().remove<BattleMatch>(id); });
    }

private:
    void takeShots(BattlePlayer& player, const BattleClock& clock, const BattleConfig::DivisionConfig& division,
                   int stage, Shots& shots) {
        constexpr Duration flight = 9s;  // as measured with a picture
        const auto aim = [this] { return seconds(chance.between(6.0f, 10.0f)); };
        for (Instant at = clock.windowOpens + aim(); at < clock.windowCloses; at += aim() + flight) {
            player.balls.push_back(
                shots.next(division, division.stages.at(std::size_t(stage)), int(player.balls.size())));
            player.balls.back().restsAt = at + flight;
        }
    }
    void judge(const Battle& battle, const std::string& id) {
        inCall([&] { BattleReferee(server, field, plans.find(battle.id), id).goOn(apart); });
    }
    void inCall(const std::function<void()>& call) {
        const auto failure = server.attempt("a battle", call);
        EXPECT_FALSE(failure) << failure.message();
    }
    void passTimeUntil(Instant then) { server.step(when = then); }
};

}

TEST(BattleRates, EveryHandComesFarInEveryLeague) {
    const char* wanted = switches::battleRates.text();
    char hand[20] = "average";
    int count = 12;
    if (wanted) std::sscanf(wanted, "%19s %d", hand, &count);
    engine::LogCapture quiet;
    AheadOnHoles onHoles;
    for (auto& fingers : allFingers) {
        if (std::string_view(hand) != "all" && std::string_view(hand) != fingers.name) continue;
        for (int league = 0; league < 6; ++league) {
            if (!wanted && league % 5) continue;
            Shots shots(fingers, league, wanted ? 8 : 3);
            Battles battles(onHoles);
            BattleRates first, later;
            float skill = 0;
            for (int i = 0; i < count; ++i) {
                const std::string id = "golfer-" + std::to_string(i);
                battles.beginPlayer(id);
                for (int battle = 0; battle < battlesOfAWeek; ++battle)
                    battles.play(id, DivisionType(league), shots, first);
                for (int battle = 0; battle < 2 * battlesOfAWeek; ++battle)
                    battles.play(id, DivisionType(league), shots, later);
                skill += battles.server.player(id).get<BattleForm>().skill / float(count);
            }
            const std::string name(enumText(DivisionType(league)));
            const std::string text = formatted("%-8s %-8s first week: ", fingers.name, name.c_str()) + first.text() +
                                     "; later: " + later.text() + formatted("  form %.2f", skill);
            if (wanted) std::cout << text << std::endl;
            EXPECT_TRUE(first.areLively() && later.areLively()) << text;
        }
    }
    if (!wanted) return;
    std::cout << "ahead of players, percent of the others:";
    for (auto& [hole, here] : onHoles) std::cout << "  " << hole << ": " << 100 * here.ahead / here.others;
    std::cout << std::endl;
}
