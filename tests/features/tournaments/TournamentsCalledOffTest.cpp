/*
 * Plays paid and free tournaments against a real server and then changes the host's files under
 * way: a start is called off, a series is renamed, a course goes missing or a mistake is mended.
 * After each change the tests let time pass, so that the server takes up the files, and then
 * compare coins, entries and messages with what they were. Players who are away are played by
 * ending the scope of their client, or by resetting their phone, while the server or its state
 * folder lives on.
 */
#include "../../PassTime.h"
#include "../../server/OwnEvents.h"
#include "RoundClient.h"
#include "round/RoundByTouches.h"

using namespace Game;

namespace {

// What a player has before the first fee; a complete refund has to lead back to exactly this
// number.
constexpr std::int64_t purse = 5000;

struct PayingGolfer : RoundClient {
    PayingGolfer(const std::string& name, GameServer& server, LocalGame* with = nullptr)
        : RoundClient(name, {.server = &server, .frameTime = 0.1f, .with = with}) {}
    // Set through player(), while the tests also read user(). The two are checked apart, so a
    // refund has to show in both.
    void getsPurse() { player().change<User>().globalProgress->virtualCoins = purse; }
    std::int64_t coins() { return player().get<User>().globalProgress->virtualCoins; }
};

// One that may leave the game.
const char* const coursesFile = "gamedata/courses.json";
// Adds a course in front of "heron", whose asset it borrows, so no files of its own are needed.
// The search depends on the exact spelling in the courses file: if it isn't found, insert throws.
std::string coursesWithDunes() {
    std::string courses = *Folder("content").read(coursesFile);
    return courses.insert(
        courses.find("\"heron\": {"),
        R"("dunes": {"id": "dunes", "asset": "heron", "abbr": "DU", "dateAdded": "2025-03-01T00:00:00Z",
                       "metadata": {"name": "Dunes"}, "holeInfo": [{"hole": 1, "par": 4}]}, )");
}
// One hole, one day from 1 May, and a fee of 100 virtual coins. The text is the value of a series
// only; the caller puts the name in front.
std::string oneDayOn(const std::string& course, const std::string& division = "Amateur") {
    return R"({"first": "2026-05-01T00:00:00Z", "length": "P1D", "entries": [{
        "name": {"en": "Cup"}, "holes": [[{"course": ")" +
           course + R"(", "hole": 1}]], "config": {"divisions": [{"divisionType": ")" + division +
           R"(", "cost": {"price": 100, "currency": "Virtual"}}]}}]})";
}

}

// By the host, in the file, while one player is in a round and another one is away.
TEST(TournamentsCalledOff, GiveBackWhatTheirRoundsHadCost) {
    const std::string file = "events/tournaments.json";
    std::string text = *Folder("content").read(file);
    OwnEvents own("tournaments.json", text);
    GameServer& server = *own;
    PayingGolfer ada("Ada", server);
    const std::string id = ada.running("vale-four")->id, other = ada.running("heron-nine")->id;
    {
        // Bob leaves at the end of this scope, but his paid entry stays on the server. The refund
        // has to reach him without his client.
        PayingGolfer bob("Bob", server, &ada);
        bob.getsPurse();
        ASSERT_EQ(bob.play(id), "");
        // The fee comes from the game's own file, so the test asks only that something was paid,
        // not how much.
        ASSERT_LT(bob.coins(), purse);
    }
    ada.getsPurse();
    // This entry has to outlive the other one. The purse is later expected in full although it
    // stays, so it must be one that costs nothing.
    ASSERT_EQ(ada.play(other), "");
    ASSERT_EQ(ada.play(id), "");
    const std::int64_t afterEntry = ada.coins();
    ASSERT_TRUE(ada.playUntil([&] { return ada.end().has_value(); }, 600));
    ASSERT_EQ(ada.play(id), "");  // once more, for the price of a replay
    ASSERT_LT(ada.coins(), afterEntry);

    // Searching from the name onwards finds the "first" of this series and not that of an earlier
    // one.
    const auto series = text.find("\"first\"", text.find("\"vale-four\""));
    const Instant start = ada.running("vale-four")->config->getStartTime();
    // A start is called off by its own time, so the other starts of the series are left as they
    // are.
    text.insert(series, "\"calledOff\": [\"" + toText(start) + "\"], ");
    Folder(server.settings().content).write(file, text);
    // By the end of this wait the server must have read the changed file; the checks below rest on
    // it.
    ada.run(65);
    // Entry and replay were paid one after the other, and both must have come back.
    EXPECT_EQ(ada.coins(), purse);
    EXPECT_EQ(ada.user().globalProgress->virtualCoins, purse);
    // The replay was still under way, so for the player it ends as if time had run out.
    EXPECT_EQ(ada.end(), FinalMatchStatus::TIME_EXPIRED);
    EXPECT_FALSE(ada.entry(id));
    EXPECT_TRUE(ada.entry(other));
    EXPECT_TRUE(std::ranges::none_of(*ada.schedule, [&](auto& shown) { return shown->id == id; }));
    // An empty answer means that the round began; any other text is a refusal.
    EXPECT_NE(ada.play(id), "");
    // A second wait shows that the refund isn't paid again when the server next looks at its
    // tournaments.
    ada.run(65);
    EXPECT_EQ(ada.coins(), purse) << "once";
    EXPECT_EQ(ada.failure(), "");

    // No time passes for Bob before the checks: the coins have to be there as soon as he is back.
    PayingGolfer bob("Bob", server, &ada);
    EXPECT_EQ(bob.coins(), purse);
    EXPECT_EQ(bob.user().globalProgress->virtualCoins, purse);
    EXPECT_FALSE(bob.entry(id));
    EXPECT_EQ(bob.failure(), "");
}

// A mistake was told when the tournament began, so it goes on by the mended file. That has other divisions.
TEST(TournamentsMended, KeepTheDivisionInWhichSomebodyPlays) {
    // Two holes, so that the round is still open when the file changes. The divisions are pasted
    // in as text.
    const auto fileWith = [](const std::string& divisions) {
        return R"({"Cup": {"first": "2026-05-01T00:00:00Z", "length": "P1D", "entries": [{
            "name": {"en": "Cup"}, "holes": [[{"course": "heron", "hole": 1}, {"course": "heron", "hole": 2}]],
            "config": {"divisions": [)" +
               divisions + "]}}]}}";
    };
    const std::string rookie = R"({"divisionType": "Rookie", "cost": {"price": 0, "currency": "Virtual"}})";
    // The misspelt "prise" is the mistake. It stands in the Amateur division, which the mended
    // file no longer has.
    OwnEvents own("tournaments.json", fileWith(R"({"divisionType": "Amateur", "prise": 1,
                                                   "cost": {"price": 0, "currency": "Virtual"}}, )" +
                                               rookie));
    PayingGolfer ada("Ada", *own);
    const std::string id = ada.running("Cup")->id;
    ASSERT_EQ(ada.play(id), "");
    own.content.write("events/tournaments.json", fileWith(rookie));
    ada.run(65);
    ASSERT_TRUE(ada.playUntil([&] { return ada.end().has_value(); }, 600)) << ada.report();
    // COMPLETE shows that the round was finished by play and not broken off by the change.
    EXPECT_EQ(ada.end(), FinalMatchStatus::COMPLETE);
    EXPECT_EQ(ada.failure(), "");
}

// The course has left the game while a round was under way. The host may still bring it back, up to the tournament's end.
TEST(TournamentsCalledOff, GiveTheFeeBackWhenTheirCourseIsGone) {
    const std::string tournaments = "{\"Dunes\": " + oneDayOn("dunes") + "}";
    // The state lies outside both servers, so the second one finds the entry that was paid at the
    // first.
    World shelf;
    const Folder state = shelf.part<DataFolder>().inside("state");
    std::string id;
    {
        OwnServer own({{coursesFile, coursesWithDunes()}, {"events/tournaments.json", tournaments}}, state);
        PayingGolfer ada("Ada", *own);
        ada.getsPurse();
        ASSERT_TRUE(ada.running("Dunes"));
        id = ada.running("Dunes")->id;
        ASSERT_EQ(ada.play(id), "");
        // 5000 less the fee of 100 leaves 4900.
        ASSERT_EQ(ada.coins(), purse - 100);
    }
    // The same tournament and the same state, but now without the added course.
    OwnServer own({{"events/tournaments.json", tournaments}}, state);
    PayingGolfer ada("Ada", *own);
    ada.run(65);
    // The tournament still runs, so the fee is held back for now.
    EXPECT_EQ(ada.coins(), purse - 100);
    // It began on 1 May and lasts one day, so this is a minute after its end.
    passTimeUntil(*ada.clock, *readInstant("2026-05-02T00:01:00Z"));
    ada.run(65);
    EXPECT_EQ(ada.coins(), purse);
    EXPECT_FALSE(ada.entry(id));
    EXPECT_EQ(ada.user().userMessageData->messages.size(), 1u) << "a letter tells it";
    EXPECT_EQ(ada.failure(), "");
}

// The host has written another course and another division meanwhile. All others play on.
TEST(TournamentsCalledOff, ACourseThatIsGoneTakesOnlyItsRoundsAlong) {
    // In the later file the Dunes series still exists, but with another course and division than
    // those of the round already paid for.
    const std::string file = "events/tournaments.json", heron = "\"Heron\": " + oneDayOn("heron"),
                      other = "{\"Dunes\": " + oneDayOn("heron", "Rookie") + ", " + heron + "}";
    // Once with a clean beginning and once with misspelt keys in the file, which must not change
    // the outcome.
    for (const std::string slip : {"", "\"rulse\": 1, \"sauce\": 1, "}) {
        SCOPED_TRACE(slip);
        std::string begun = "{\"Dunes\": " + oneDayOn("dunes") + ", " + heron + "}";
        // Dunes comes first in the text, so the slip lands in its entry and not in that of Heron.
        begun.insert(begun.find("\"holes\""), slip);
        World shelf;
        const Folder state = shelf.part<DataFolder>().inside("state");
        std::string id;
        {
            OwnServer own({{coursesFile, coursesWithDunes()}, {file, begun}}, state);
            PayingGolfer ada("Ada", *own);
            ada.getsPurse();
            id = ada.running("Dunes")->id;
            ASSERT_EQ(ada.play(id), "");
        }
        {
            OwnServer own({{file, other}}, state);
            PayingGolfer ada("Ada", *own);
            // The player gives up the round whose course is gone. This alone must not bring the
            // fee back yet, as the count below shows.
            ada.speaks([&] { ada.tournaments().forfeitTournamentMatch(id); });
            ada.run(65);
            ASSERT_TRUE(ada.running("Heron"));
            EXPECT_EQ(ada.play(ada.running("Heron")->id), "");
            // Dunes and Heron cost 100 each: 5000 - 200 = 4800.
            EXPECT_EQ(ada.coins(), purse - 200);
        }
        const Instant end = *readInstant("2026-05-02T00:00:00Z");
        // Two servers follow one another on the same state, the first without the course and the
        // second with it.
        for (const bool isCourseBack : {false, true}) {  // she comes home when it is there again
            OwnServer own(isCourseBack ? OwnServer::Files{{coursesFile, coursesWithDunes()}, {file, other}}
                                       : OwnServer::Files{{file, other}},
                          state);
            // The first server sees minutes 0, 1 and 2 after the end, the second 3, 4 and 5, so
            // time goes on without a repeat.
            for (int minute = 0; minute < 3; ++minute) own->step(end + std::chrono::minutes(minute + 3 * isCourseBack));
            if (!isCourseBack) continue;
            PayingGolfer ada("Ada", *own);
            // 4800 plus the 100 for Dunes. The fee for Heron stays paid, and the course coming
            // back must not cause a second refund.
            EXPECT_EQ(ada.coins(), purse - 100);
            EXPECT_FALSE(ada.entry(id));
            EXPECT_EQ(ada.failure(), "");
        }
    }
}

// A mistake that hides the series is none of the host's wishes.
TEST(TournamentsTakenOut, GiveTheFeeBackAndAMistakeDoesNot) {
    const std::string file = "events/tournaments.json", series = "\"vale-four\"";
    const std::string text = *Folder("content").read(file);
    OwnEvents own("tournaments.json", text);
    PayingGolfer ada("Ada", *own);
    const std::string id = ada.running("vale-four")->id;
    ada.getsPurse();
    ASSERT_EQ(ada.play(id), "");
    const std::int64_t afterEntry = ada.coins();
    ASSERT_LT(afterEntry, purse);
    // Starts from the unchanged text each time, so that the second change doesn't contain the
    // first.
    const auto write = [&](const std::string& name) {
        std::string changed = text;
        Folder((*own).settings().content).write(file, changed.replace(changed.find(series), series.size(), name));
        ada.run(65);
    };
    // The closing quote is missing, so the file can't be read as JSON. Entry and coins must stay
    // as they were.
    write("\"vale-four");
    EXPECT_TRUE(ada.entry(id));
    EXPECT_EQ(ada.coins(), afterEntry);
    // A readable file without the series: now it counts as taken out, and the fee comes back.
    write("\"vale-five\"");
    EXPECT_FALSE(ada.entry(id));
    EXPECT_EQ(ada.coins(), purse);
    EXPECT_EQ(ada.user().userMessageData->messages.size(), 1u) << "a letter tells it";
    // A new start must not pay or write a second time.
    ada.startAnew();
    EXPECT_EQ(ada.coins(), purse);
    EXPECT_EQ(ada.user().userMessageData->messages.size(), 1u) << "once";
    EXPECT_EQ(ada.failure(), "");
}

// Nobody can get into the final of a cup that didn't take place. That of the next one is only for its best.
TEST(TournamentsCalledOff, TakeTheirFinalWithThem) {
    const std::string file = "events/tournaments.json";
    std::string text = *Folder("content").read(file);
    OwnEvents own("tournaments.json", text);
    PayingGolfer ada("Ada", *own);
    const auto week = std::chrono::days(7);
    const Instant start = ada.running("cup")->config->getStartTime();
    // Moves the clock to an hour after the cup's week and takes the final running then. One that
    // started earlier belongs to another cup and counts as none.
    const auto finalAfter = [&](Instant cup) {
        passTimeUntil(*ada.clock, cup + week + 1h);
        ada.run(3);
        const auto final = ada.running("final");
        return final && final->config->getStartTime() >= cup + week ? final : nullptr;
    };
    text.insert(text.find("\"first\"", text.find("\"cup\"")),
                "\"calledOff\": [\"2026-01-05T06:00:00Z\", \"" + toText(start) + "\"], ");  // the very first one, too
    Folder((*own).settings().content).write(file, text);
    ada.run(65);
    EXPECT_FALSE(ada.running("cup"));
    // The cup before it was called off, so there must be no final. The calls go forward in time,
    // because the clock is moved on in each.
    EXPECT_FALSE(finalAfter(start));
    const auto next = finalAfter(start + week);
    ASSERT_TRUE(next);
    // This final does take place, but Ada has no result in its cup and is turned away.
    EXPECT_NE(ada.play(next->id), "");
    EXPECT_FALSE(ada.entry(next->id));
}

// The first round has ended while the player was away, and nobody has told them of it yet.
TEST(TournamentsCalledOff, BetweenTheirRoundsAreNoFailure) {
    // The first round lasts one day and the second two, with a cut between them.
    std::string text = R"({"Cup": {"first": "2026-05-01T00:00:00Z", "stages": ["P1D", "P2D"], "entries": [{
        "name": {"en": "Cup"}, "holes": [[{"course": "heron", "hole": 1}], [{"course": "heron", "hole": 1}]],
        "config": {"closeDuration": "P1D", "divisions": [
            {"divisionType": "Amateur", "cost": {"price": 0, "currency": "Virtual"}, "stages": [{"cutLine": 90}, {}]}]}}]}})";
    World shelf;
    OwnEvents own("tournaments.json", text);
    GameServer& server = *own;
    // Optional, so that the app can be closed and made anew. The folder on the shelf stays, which
    // makes it the same player again.
    std::optional<Phone> ada;
    const auto comes = [&] {
        ada.emplace(Phone::Options{.server = &server, .folder = shelf.part<DataFolder>().at("ada")});
    };
    // Steps the server alone, 20 seconds at a time, while no phone is there.
    const auto pass = [&](Duration time) {
        Instant now = server.now();
        for (const Instant end = now + time; now < end;) server.step(now += 20s);
    };
    comes();
    const std::string id = ada->user()->id;
    {
        RoundByTouches round(*ada, "Cup");
        ASSERT_TRUE(round.enter());
        // At most 12 strokes, so a round that doesn't end can't hang the test.
        for (int strokes = 0; strokes < 12 && round.waitForTurn(); ++strokes) round.hit(), ada->rest(9);
        EXPECT_FALSE(round.onServer());
    }
    ada.reset();
    // An hour past the end of the first round.
    pass(25h);
    // Counts the rewards for a finished stage that the player hasn't claimed yet.
    const auto waiting = [&] {
        return std::ranges::count(server.player(id).get<User>().rewards->rewardsToClaim,
                                  GrantReason::tournamentStageComplete, [](auto& grant) { return grant->reason; });
    };
    // Makes sure that there is such a notice before the cup is called off; without it the checks
    // below would prove nothing.
    ASSERT_EQ(waiting(), 1);
    text.insert(text.find("\"first\""), R"("calledOff": ["2026-05-01T00:00:00Z"], )");
    Folder(server.settings().content).write("events/tournaments.json", text);
    pass(3min);
    comes();
    // Looked at on the return and again after a new start, since a leftover notice could bring up
    // the apology at either time.
    for (const bool isNextStart : {false, true}) {
        if (isNextStart) ada->startAnew();
        ada->rest(5);
        EXPECT_FALSE(ada->shows("common", "we-sorry")) << isNextStart;
        EXPECT_EQ(waiting(), 0);
    }
}
