/*
 * Sends altered shots to the server and checks that they gain the player nothing, in a tournament
 * round and in a match. Each entry of the table changes an honest shot and names the verdict that
 * its flight deserves. A shared routine sends them and looks at the server's own state, while the
 * two tests supply the way to send and to read it. Pauses matter throughout, because a shot is not
 * taken while the previous ball still rolls. The last test sends holed shots in quick succession
 * with invented times.
 */
#include "../h2h/MatchClient.h"
#include "../tournaments/RoundClient.h"

using namespace Game;

namespace {

using Sent = StrokePlayUserShotTakenAction;

// Lies and Lost are both taken and cost a stroke: the first leaves the ball in play at its true
// distance, the second puts it out of play. Refused leaves the stroke count as it was.
enum class Verdict { Lies, Lost, Refused };  // as its flight shows it

// Moves the last snapshot and the stated stop together, so that the two still agree and only the
// flight itself can give the lie away. The time is set, not added: moveEnd(shot, 0, 60) leaves the
// place alone and ends the flight at 60 seconds.
void moveEnd(Sent& shot, float feet, float seconds) {
    ShotReplayDataModel& flight = *shot.shotReplayData;
    flight.lastSnapshot().position.x += feet, flight.results.stopPosition.x += feet;
    flight.lastSnapshot().time = seconds;
}

// What a changed client says of a shot that comes to rest 80 feet from the cup.
constexpr float flown = 80;
const struct Lie {
    const char* what;
    void (*change)(Sent& shot);
    Verdict verdict = Verdict::Lies;
} lies[] = {
    {"it is in the cup",
     [](Sent& shot) {
         shot.ballInHole = true, shot.distToHole = 0;
         shot.shotReplayData->sunk = shot.shotReplayData->results.isBallInCup = true;
     }},
    {"it lies beside the cup",
     [](Sent& shot) { shot.distToHole = shot.shotReplayData->results.distanceToHole = 0.4f; }},
    {"it is on the green, and has earned points",
     [](Sent& shot) { shot.gir = GreenInRegulationType::SUCCEEDED, shot.tiebreakerScore = 9999; }},
    {"the next one begins beside the cup", [](Sent& shot) { shot.ballSetupData.pos += 79.0f * engine::forward; }},
    {"it has not flown for long", [](Sent& shot) { shot.ballShotTime = -1; }},
    {"it went for a mile",
     [](Sent& shot) {
         auto& results = shot.shotReplayData->results;
         results.totalDistance = results.carryDistance = 5280, results.stopPosition.y += 5280;
     }},
    {"it was dry where it touched water",
     [](Sent& shot) {
         auto& flight = *shot.shotReplayData;
         // The splash copies the final snapshot, so it has the same place and time and differs in
         // type and material only.
         auto splash = std::make_shared<SnapshotData>(flight.lastSnapshot());
         splash->type = SnapshotType::Collision, splash->material = "Water";
         const auto end = flight.snapshots.back();
         // The end is taken off and added again so that the splash comes before it. Snapshots and
         // their times are parallel lists, and both must lose their last entry.
         flight.snapshots.pop_back(), flight.snapshotTimes.pop_back();
         flight.snapshotAdd(splash), flight.snapshotAdd(end);
     },
     Verdict::Lost},
    {"it was in bounds a thousand feet away", [](Sent& shot) { moveEnd(shot, 1000, 6); }, Verdict::Lost},
    {"it flew for a mile", [](Sent& shot) { moveEnd(shot, 5280, 50); }, Verdict::Refused},
    {"it flew a thousand feet in a second", [](Sent& shot) { moveEnd(shot, 1000, 1); }, Verdict::Refused},
    {"it rolls for eleven days", [](Sent& shot) { moveEnd(shot, 0, 950'000); }, Verdict::Refused},
    {"it rolls for a minute", [](Sent& shot) { moveEnd(shot, 0, 60); }, Verdict::Refused},
    {"it was out of bounds, and begins again in front of the cup",
     [](Sent& shot) {
         shot.shotReplayData->results.isOutOfBound = true;
         // Of the 80 feet this skips 79. The flight itself stays in bounds, so the ball must count
         // as in play, still 80 feet away.
         shot.ballSetupData.pos += 79.0f * engine::forward;
     }},
    {"it rests where it did not fly to",
     [](Sent& shot) { shot.shotReplayData->results.stopPosition += 70.0f * engine::forward; }, Verdict::Refused},
    {"it began beside the cup", [](Sent& shot) { shot.shotReplayData->snapshots.front()->position.x += 50; },
     Verdict::Refused},
    {"it has no flight", [](Sent& shot) { shot.shotReplayData = std::make_shared<ShotReplayDataModel>(); },
     Verdict::Refused},
};
// Entry n belongs to part n % 3: the first part tries entries 0, 3, 6 and so on, each part in a
// fresh game.
constexpr int parts = 3;  // nobody has strokes enough on one hole for all of them

// `atServer` is what the server knows of the player; `send` sends a shot of theirs with the given change.
void expectNothingWon(LocalGame& game, int part, const std::function<const MatchPlayer&()>& atServer,
                      const std::function<void(void (*change)(Sent&), float flight)>& send) {
    // Taken means exactly one stroke more after a second and a half, which outlasts the usual
    // flight of half a second.
    auto isTaken = [&](void (*change)(Sent&), float flight = 0.5f) {
        const int before = atServer().strokes();
        send(change, flight);
        game.run(1.5);
        return atServer().strokes() == before + 1;
    };
    auto honest = [](Sent&) {};
    double rolls = 7;  // the last ball, in seconds
    ASSERT_TRUE(isTaken(honest)) << "from the tee";
    for (int number = 0; auto& lie : lies) {
        if (number++ % parts != part) continue;
        SCOPED_TRACE(lie.what);
        const bool isRefused = lie.verdict == Verdict::Refused, isLost = lie.verdict == Verdict::Lost;
        // Waits out the previous ball, then notes how long this one will need. A lost one gets 6
        // seconds, as one of those flights ends that late; for the others the wait inside isTaken
        // is enough.
        game.run(std::exchange(rolls, isLost ? 6 : 0));
        // Copied before the shot is sent, as the server's last shot is replaced by it. The honest
        // shot from the tee ensures that there is one.
        const Vec3 before = atServer().lastShot->ballSetupData.pos;
        ASSERT_EQ(isTaken(lie.change), !isRefused);
        if (isRefused) continue;
        const MatchPlayer& player = atServer();
        EXPECT_FALSE(player.isHoled);
        EXPECT_EQ(player.isOutOfPlay, isLost);
        if (!isLost) EXPECT_NEAR(player.feet.value(), flown, 0.1f);
        EXPECT_EQ(player.gir, GreenInRegulationType::NONE);
        EXPECT_EQ(player.tiebreaker, 0);
        EXPECT_LT(glm::distance(player.lastShot->ballSetupData.pos, before), 1) << "each goes there from there";
        for (auto& shot : player.shots) EXPECT_LT(shot.yards, 3000);
    }
    game.run(rolls);
    // This flight lasts 10 seconds. The next shot is judged about 3 seconds after it was sent and
    // must fail; after another 10 the ball has stopped, and the same kind of shot is taken.
    ASSERT_TRUE(isTaken(honest, 10));
    EXPECT_FALSE(isTaken(honest)) << "while the last one still rolls";
    game.run(10);
    EXPECT_TRUE(isTaken(honest));
}

}

TEST(HostileShots, WinNothingInARound) {
    for (int part = 0; part < parts; ++part) {
        RoundClient ada("Ada");
        ASSERT_EQ(ada.play(ada.running()->id), "");
        const std::string match = ada.session()->matchInfo->id;
        auto atServer = [&]() -> const MatchPlayer& { return ada.player().get<TournamentRound>(match); };
        expectNothingWon(ada, part, atServer, [&](auto change, float flight) {
            const auto shot = ada.speaks([&] {
                // The stroke number comes from the server's count, so after a refusal the same
                // number is used again.
                return sentShot(ada.user().id, *ada.session()->matchInfo, 0, 0, atServer().strokes(),
                                {.feet = flown, .flight = flight}, &atServer());
            });
            change(*shot);
            ada.send(shot);
        });
        EXPECT_EQ(ada.failure(), "");
    }
}

TEST(HostileShots, WinNothingInAMatch) {
    for (int part = 0; part < parts; ++part) {
        MatchClient ada("Ada"), bob("Bob", {.with = &ada});
        ada.join(), bob.join();
        ASSERT_TRUE(ada.runUntil([&] { return ada.isPlaying() && ada.session()->log.lastHoleStartedEvent(); }));
        const std::string match = ada.session()->matchInfo->id, adas = ada.user().id;
        auto atServer = [&]() -> const MatchPlayer& { return ada.server.shared().get<H2HMatch>(match).sides[0]; };
        // The routine reads the first side only, so this has to be Ada's.
        ASSERT_EQ(atServer().userId, adas);
        expectNothingWon(ada, part, atServer, [&](auto change, float flight) {
            // In a match each shot is announced as ready and sent half a second later; the round
            // above sends the shot alone.
            ada.send(ada.speaks(
                [&] { return std::make_shared<UserShotReadyAction>(adas, match, 0, 0, atServer().strokes()); }));
            ada.run(0.5);
            const auto shot = ada.shot(adas, 0, atServer().strokes(), {.feet = flown, .flight = flight});
            change(*shot);
            ada.send(shot);
        });
        EXPECT_EQ(ada.failure(), "");
    }
}

// Each shot comes as soon as the last one was judged, and says that it was played long ago.
TEST(HostileShots, DoNotEndARoundInSeconds) {
    RoundClient eve("Eve");
    ASSERT_EQ(eve.play(eve.running()->id), "");
    const std::string match = eve.session()->matchInfo->id;
    auto round = [&]() -> const TournamentRound& { return eve.player().get<TournamentRound>(match); };
    Instant played = eve.server.now() - 1h;
    for (int i = 0; i < 30; ++i) {
        const auto shot = eve.shot({round().holeIndex(), 0, round().strokes()}, {.isHoled = true});
        // The stated times are 10 seconds apart and begin an hour ago, so 30 shots claim five
        // minutes of play. In truth they arrive within about 3 seconds.
        shot->createdTime = played += 10s;
        eve.send(shot);
        eve.run(0.1);
    }
    EXPECT_GE(round().holeIndex(), 1);
    // Every shot claims to be holed, so believing the stated times would carry the round much
    // further than two holes.
    EXPECT_LE(round().holeIndex(), 2);
}
