/*
 * Plays tournaments of two four-hour rounds on a phone against its server and checks what is shown
 * when a round ends, a cut is missed or the whole cup is over. The Cup lets its players into the
 * second round and allows replays, while the Trophy has a cut and none. The tests move the clock
 * to either side of 04:00 and 08:00, where the rounds end, and compare the windows with the tables
 * that the service gives.
 */
#include <regex>

#include "HeardSounds.h"
#include "OwnTournaments.h"
#include "core/text/Translation.h"
#include "features/tournaments/standings/Scorecard.h"
#include "features/tournaments/standings/TournamentStandingsRow.h"

// A tournament of two rounds, from the menu to its final table: what players are told on the way.
using namespace Game;

namespace {

// Each round has one hole. Only the first of the trophy goes on.
std::string cups() {
    // Cut line and replays are pasted into the JSON as they are, so they come as text and not as
    // numbers.
    const auto cup = [](const std::string& name, const char* cutLine, const char* replays) {
        return "\"" + name + R"(": {"first": "2026-05-01T00:00:00Z", "stages": ["PT4H", "PT4H"], "entries": [{
            "name": {"en": ")" +
               name + R"("},
            "holes": [[{"course": "heron", "hole": 1}], [{"course": "heron", "hole": 2}]],
            "config": {"closeDuration": "PT9H", "imageUrl": "/images/tournaments/cup.png", "divisions": [
                {"divisionType": "Amateur", "cost": {"price": 0, "currency": "Virtual"}, "maxReplays": )" +
               replays + R"(,
                 "replayCost": {"price": 0, "currency": "Virtual"}, "stages": [{"cutLine": )" +
               cutLine + "}, {}]}]}}]}";
    };
    return "{" + cup("Cup", "0", "3") + "," + cup("Trophy", "1", "0") + "}";
}

struct TwoRounds : OwnTournaments {
    TwoRounds() : OwnTournaments(cups()) {}

    // The answer comes from the server, so the phone must run until it is there, for 20 seconds at
    // most.
    std::shared_ptr<const TournamentLeaderboard> tableOf(const std::string& id, int stage) {
        const auto asked = service().getTournamentLeaderboard(id, stage);
        phone.runUntil([&] { return !asked.isPending(); }, 20);
        return asked.value();
    }
    // Rows of unfinished rounds are left out; a missing id means that there is no final result,
    // not zero strokes.
    std::map<std::string, int> strokesIn(const std::string& id, int stage) {
        std::map<std::string, int> strokes;
        for (auto& row : tableOf(id, stage)->entries)
            if (row.roundFinal) strokes.emplace(row.userId, row.scorecard.getTotalStrokes());
        return strokes;
    }
    // Gives 0 when the player has no row in sight.
    int ownPlace() {  // in the table that is seen
        for (auto* row : phone.world.findAll<TournamentStandingsRow>())
            if (const auto data = std::dynamic_pointer_cast<TournamentStandingsItemData>(row->boundRecord());
                data && data->isUserRow)
                return data->rank;
        return 0;
    }
};

}

TEST_F(TwoRounds, AreBothOnEverybodysCard) {
    // With strokes instead of the distance from par, the numbers on the card can be compared with
    // the table. The new start brings the setting to the phone.
    phone.onServer().change<User>().clientSettings->scorecardParRelative = false;
    phone.startAnew();
    round.listen();
    open("Cup");
    playOn();
    // Another try, under which time runs out: the tournament goes on.
    phone.tap("backButton");
    phone.tap("restartButton"), phone.tap("freeButton");
    ASSERT_TRUE(isOnTheHole()) << phone.whatIsThere();
    // Two seconds before the first round ends, so time runs out during the new try.
    passTimeTo("03:59:58");
    ASSERT_TRUE(phone.shows(tournamentTimesUpModal)) << phone.whatIsThere();
    EXPECT_TRUE(phone.shows("tournaments", "ended-round"));
    EXPECT_FALSE(phone.shows("tournaments", "ended"));
    phone.tap("goOn", 3);
    goHome();
    open("Cup");
    playOn();
    goHome();
    // Ten seconds after the second round has ended at 08:00.
    passTimeTo("08:00:10");
    phone.tap("goOn");  // the notice that it is over
    ASSERT_TRUE(phone.shows(standingsScorecardModal)) << phone.whatIsThere();
    const auto first = strokesIn("Cup-0", 0), second = strokesIn("Cup-0", 1);
    int looked = 0;
    for (auto* row : phone.world.findAll<TournamentStandingsRow>()) {
        const auto data = std::dynamic_pointer_cast<TournamentStandingsItemData>(row->boundRecord());
        // Two players are enough. Those without a finished first round are passed over, because
        // there would be nothing to compare.
        if (!data || !data->entry || looked == 2 || !first.contains(data->entry->userId)) continue;
        const std::string id = data->entry->userId;
        row->onStandingsRowClicked();
        phone.rest(2);
        std::string shown;
        for (Scorecard* card : phone.world.findAll<Scorecard>())
            for (Label* label : card->node().findAllBelow<Label>()) shown += label->text() + "|";
        std::smatch card;  // a round, the other one, both
        // Labels are joined with bars, so three numbers in a row read as "|4|5|9|", where 9 has to
        // be the sum.
        ASSERT_TRUE(std::regex_search(shown, card, std::regex(R"(\|(\d+)\|(\d+)\|(\d+)\|)"))) << shown;
        const int one = std::stoi(card[1]), two = std::stoi(card[2]), both = std::stoi(card[3]);
        EXPECT_EQ(one, first.at(id)) << id << ": " << shown;
        // Somebody may be in the first table and not in the second, and then the sum below is the
        // only check.
        if (second.contains(id)) EXPECT_EQ(two, second.at(id)) << id << ": " << shown;
        EXPECT_GT(two, 0);
        EXPECT_EQ(both, one + two);
        EXPECT_NE(phone.textOf("divisionField"), "") << "the league of " << id;
        phone.press(Key::Back);
        ++looked;
    }
    EXPECT_EQ(looked, 2);

    using Sounds = std::vector<std::string>;
    // Made only now, so that the sounds of the rounds before don't count.
    HeardSounds heard(phone.world);
    phone.tap("filterDropdown");
    EXPECT_EQ(heard.take("Sort"), Sounds{"sfx_UI_Collection_SortBy"});
    phone.tap(translate("tournaments", "round-label", {{"index", "1"}}));
    EXPECT_EQ(heard.take("Sort"), Sounds{"sfx_UI_Collection_SortSelect"});
}

// Also one that has come late.
TEST_F(TwoRounds, AnOpenTableTurnsIntoTheFinalOne) {
    open("Cup");
    playOn(3);
    phone.tap("backButton");
    // Holds the answer back, so that the standings open without a table and get it late.
    auto& held = phone.server.faults.heldCommands;
    held.insert("GetTournamentLeaderboardCommand");
    phone.tap("standingsButton", 5);
    held.clear(), phone.server.releaseCommands();
    phone.rest();
    const int before = ownPlace();
    // The end of the first round, with the table still open on the screen.
    passTimeTo("04:00:00");
    const int shown = ownPlace();
    // Comes after the place on the screen was read. Without it the service might answer from its
    // cache, and the window would be compared with an old table.
    service().invalidateLeaderboardCaches(service().getUserTournamentEntry("Cup-0")->tournamentInstanceId, 0);
    const auto final = tableOf("Cup-0", 0)->entries;
    const auto own = std::ranges::find(final, phone.user()->id, &TournamentLeaderboard::Entry::userId);
    ASSERT_NE(own, final.end());
    EXPECT_EQ(shown, own->rank);
    // Without a change of place the test couldn't tell a new table from the one shown before.
    EXPECT_NE(shown, before) << "others have come in meanwhile";
    phone.tap("filterDropdown");
    const std::string next = translate("tournaments", "round-label", {{"index", "2"}});
    EXPECT_TRUE(phone.canTap(next)) << phone.whatIsThere();
    phone.press(Key::Back);
    EXPECT_EQ(phone.textOf("stageLabel"), next) << "what the button leads to";
}

// The last putt falls in time, and the next round has begun when its page comes.
TEST_F(TwoRounds, WhatIsCompleteIsTheRoundThatWasPlayed) {
    open("Cup");
    begin();
    // There may be no mode, golfer or recorded shot yet, and that counts as not holed.
    const auto isHoled = [&] {
        const auto* golfer = round.mode() ? round.mode()->getGolfer() : nullptr;
        const auto* flight = golfer ? golfer->ball->shotRecorder->replay.get() : nullptr;
        return flight && flight->results.isBallInCup;
    };
    // Hits on the player's turn and goes on, since the comma gives false; it stops once the
    // recorded shot ends in the cup.
    ASSERT_TRUE(phone.runUntil([&] { return round.isTurn() ? (round.hit(), false) : isHoled(); }, 200));
    // The page has not come yet, so the next round really begins before it.
    EXPECT_FALSE(phone.canTap("continueButton"));
    passTimeUntil(phone.world, *readInstant("2026-05-01T04:00:01Z"));
    phone.tap("continueButton");
    // The title has to name round 1, which was played, although round 2 is running.
    EXPECT_TRUE(phone.findsText(translate("tournaments", "roundComplete.title-multi", {{"stage", "1"}})))
        << phone.whatIsThere();
}

// Whoever comes back between the rounds reads that they have missed the cut; after the last one, how all has ended.
TEST_F(TwoRounds, AMissedCutIsToldWheneverThePlayerComesBack) {
    open("Trophy");
    playOn(3);
    goHome();
    // Nine hours lead past the end of both rounds at 08:00, so it is the final table that greets
    // the player.
    phone.killAndStart(9h);
    EXPECT_TRUE(phone.shows(standingsScorecardModal)) << phone.whatIsThere();
    phone.tap("closeButton", 5);
    EXPECT_TRUE(phone.canTap("playButton")) << "it is told once: " << phone.whatIsThere();
}

// A player who has missed a cut may hide it.
TEST_F(TwoRounds, WhatIsHiddenInTheHubIsHiddenAtHome) {
    open("Trophy");
    playOn(3);
    // The Trophy allows no replays, so the notice about them comes right after the round.
    EXPECT_TRUE(phone.shows("tournaments", "exceeded-replay-alert-body")) << phone.whatIsThere();
    goHome();
    passTimeTo("04:00:10");
    // Several notices may lie over the home screen. Each is confirmed or closed, up to eight.
    for (int i = 0; i < 8 && !phone.canTap("playButton"); ++i)
        phone.canTap("goOn") ? phone.tap("goOn") : phone.press(Key::Back);
    // Waits for the name to turn up, so the last check has to go through the full 60 seconds
    // before it can say that it is gone.
    const auto isAtHome = [&] { return phone.runUntil([&] { return phone.findsText("Trophy"); }, 60); };
    // It must be seen at home first; otherwise its absence later would prove nothing.
    EXPECT_TRUE(isAtHome()) << phone.whatIsThere();
    phone.play("TournamentWidget");
    phone.tap("closeButton");
    phone.tap("hideButton");
    goHome();
    EXPECT_FALSE(isAtHome());
}
