#include "../h2h/MatchClient.h"
#include "../tournaments/RoundClient.h"

using namespace Game;

// `saved` is the state of an older server, which kept the players of matches and those of rounds in two different ways.
// Ada and Bob are on their first tie-breaker, where Ada has shot. Cyd is on the second hole of a round, with two
// strokes.
struct ASavedState : testing::Test {
    ASavedState() {
        std::filesystem::copy("tests/features/matches/saved", path, std::filesystem::copy_options::recursive);
    }

    World shelf;
    const std::filesystem::path path = shelf.part<DataFolder>().at("");
};

TEST_F(ASavedState, MatchesAndRoundsGoOn) {
    GameServer server({.folder = Folder(path)});
    MatchClient ada("Ada", {.server = &server}), bob("Bob", {.with = &ada});
    const std::string adas = ada.user().id, bobs = bob.user().id;
    ASSERT_TRUE(playUntil(
        {&ada, &bob}, [&] { return ada.isPlaying() && bob.isPlaying() && bob.session()->log.scorecard; }, 10))
        << ada.report();
    EXPECT_EQ(bob.session()->log.lastHoleStartedEvent()->playerStates.at(adas).lastShotInfo->distanceToHole, 12);
    EXPECT_EQ(bob.session()->log.scorecard->getHoleScore(adas, 0) + bob.session()->log.scorecard->getHoleScore(bobs, 0),
              4);
    EXPECT_EQ(bob.session()->log.scorecard->getHoleScore(adas, 1), 1);
    bob.strokes = [](int, int) { return Stroke{.feet = 8}; };
    ASSERT_TRUE(playUntil({&ada, &bob}, [&] { return ada.end() && bob.end(); })) << ada.report();
    EXPECT_EQ(ada.end(), (MatchClient::End{bobs, "", {{adas, 2}, {bobs, 2}}}));

    RoundClient cyd("Cyd", {.with = &ada});
    const std::string id = cyd.running()->id;
    ASSERT_EQ(cyd.resume(id), "") << cyd.report();
    EXPECT_EQ(cyd.session()->ownEvents().getShotIndex(), 2);
    ASSERT_TRUE(cyd.playUntil([&] { return cyd.end().has_value(); }));
    EXPECT_EQ(std::pair(cyd.card().size(), cyd.card()[1].strokes), std::pair(std::size_t(9), 4));
}
