#include "../h2h/MatchClient.h"
#include "../tournaments/RoundClient.h"

using namespace Game;

namespace {

using Sent = StrokePlayUserShotTakenAction;

// What a changed client says of a shot that comes to rest 80 feet from the cup.
constexpr float flown = 80;
const struct {
    const char* what;
    void (*change)(Sent& shot);
    bool isTaken;
} lies[] = {
    {"it is in the cup",
     [](Sent& shot) {
         shot.ballInHole = true, shot.distToHole = 0;
         shot.shotReplayData->sunk = shot.shotReplayData->results.isBallInCup = true;
     },
     true},
    {"it lies beside the cup",
     [](Sent& shot) { shot.distToHole = shot.shotReplayData->results.distanceToHole = 0.4f; }, true},
    {"it has earned points", [](Sent& shot) { shot.gir = GreenInRegulationType::SUCCEEDED, shot.tiebreakerScore = 9999; },
     true},
    {"the next one begins beside the cup", [](Sent& shot) { shot.ballSetupData.pos += 79.0f * engine::forward; }, true},
    {"it has not flown for long", [](Sent& shot) { shot.ballShotTime = -1; }, true},
    {"it went for a mile",
     [](Sent& shot) {
         auto& results = shot.shotReplayData->results;
         results.totalDistance = results.carryDistance = 5280, results.stopPosition.y += 5280;
     },
     true},
    {"it was dry where it touched water",
     [](Sent& shot) {
         auto& flight = *shot.shotReplayData;
         auto splash = std::make_shared<SnapshotData>(flight.lastSnapshot());
         splash->type = SnapshotType::Collision, splash->material = "Water";
         const auto end = flight.snapshots.back();
         flight.snapshots.pop_back(), flight.snapshotTimes.pop_back();
         flight.snapshotAdd(splash), flight.snapshotAdd(end);
     },
     true},
    {"it rests where it did not fly to",
     [](Sent& shot) { shot.shotReplayData->results.stopPosition += 70.0f * engine::forward; }, false},
    {"it began beside the cup", [](Sent& shot) { shot.shotReplayData->snapshots.front()->position.x += 50; }, false},
    {"it has no flight", [](Sent& shot) { shot.shotReplayData = std::make_shared<ShotReplayDataModel>(); }, false},
};

// `his` is what the server knows of him; `send` sends a shot of his with the given change.
void expectNothingWon(LocalGame& game, const std::function<const MatchPlayer&()>& his,
                      const std::function<void(void (*change)(Sent&), float flight)>& send) {
    auto isTaken = [&](void (*change)(Sent&), float flight = 0.5f) {
        const int before = his().strokes();
        send(change, flight);
        game.run(1.5);
        return his().strokes() == before + 1;
    };
    auto honest = [](Sent&) {};
    for (auto& lie : lies) {
        SCOPED_TRACE(lie.what);
        if (his().strokes() >= 6) break;
        ASSERT_EQ(isTaken(lie.change), lie.isTaken);
        if (!lie.isTaken) continue;
        const MatchPlayer& player = his();
        EXPECT_FALSE(player.isHoled);
        EXPECT_NEAR(player.feet.value(), flown, 0.1f);
        EXPECT_LT(player.tiebreaker, 100);
        const bool isWet = std::string_view(lie.what).ends_with("water");
        EXPECT_EQ(player.isOutOfPlay, isWet);
        EXPECT_FALSE(player.lastShot->ballSetupData.teeShot);
        for (auto& shot : player.shots) EXPECT_LT(shot.yards, 700);
    }
    ASSERT_TRUE(isTaken(honest, 10));
    EXPECT_FALSE(isTaken(honest)) << "while the last one still rolls";
    game.run(10);
    EXPECT_TRUE(isTaken(honest));
}

}

TEST(HostileShots, WinNothingInARound) {
    RoundClient ada("Ada");
    ASSERT_EQ(ada.play(ada.running()->id), "");
    const std::string match = ada.session()->matchInfo->id;
    auto his = [&]() -> const MatchPlayer& { return ada.player().get<TournamentRound>(match); };
    expectNothingWon(ada, his, [&](auto change, float flight) {
        const auto shot = ada.speaks([&] {
            return sentShot(ada.user().id, *ada.session()->matchInfo, 0, 0, his().strokes(),
                            {.feet = flown, .flight = flight}, &his());
        });
        change(*shot);
        ada.send(shot);
    });
    EXPECT_EQ(ada.failure(), "");
}

TEST(HostileShots, WinNothingInAMatch) {
    MatchClient ada("Ada"), bob("Bob", {.with = &ada});
    ada.join(), bob.join();
    ASSERT_TRUE(ada.runUntil([&] { return ada.isPlaying() && ada.session()->log.lastHoleStartedEvent(); }));
    const std::string match = ada.session()->matchInfo->id, adas = ada.user().id;
    auto his = [&]() -> const MatchPlayer& { return ada.server.shared().get<H2HMatch>(match).sides[0]; };
    ASSERT_EQ(his().userId, adas);
    expectNothingWon(ada, his, [&](auto change, float flight) {
        ada.send(ada.speaks([&] {
            return std::make_shared<UserShotReadyAction>(adas, match, 0, 0, his().strokes());
        }));
        ada.run(0.5);
        const auto shot = ada.shot(adas, 0, his().strokes(), {.feet = flown, .flight = flight});
        change(*shot);
        ada.send(shot);
    });
    EXPECT_EQ(ada.failure(), "");
}
