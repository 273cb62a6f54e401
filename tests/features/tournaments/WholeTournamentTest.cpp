/*
 * Plays tournaments by touch from the hub to the payout, and compares the server's record of the
 * player's coins with what the prize list promised. A test opens the tournament, calls
 * `playToTheEnd`, lets time pass the end by a restart or by the clock, and then reads the results.
 * `playToTheEnd` gathers in `played` the tournaments that are active at that moment;
 * `entryOnScreen` and `promised` look there, so results can't be matched to their prizes before a
 * round was played. The test that leaves its round unfinished puts rewards on the server by hand
 * instead.
 */
#include "../h2h/EndedHole.h"
#include "../store/Tally.h"
#include "TournamentWays.h"
#include "core/time/TimeUtil.h"
#include "engine/interface/Canvas.h"
#include "features/h2h/MatchScreens.h"
#include "features/leaderboards/CrestalCupWindows.h"
#include "features/leaderboards/league/LeagueStandings.h"
#include "features/store/server/Rewards.h"
#include "features/tournaments/standings/TournamentStandingsRow.h"

using namespace Game;

namespace {

// A tournament from the menu to what its place has paid.
struct WholeTournament : TournamentWays {
    RoundByTouches round{phone};
    // In the order they were met, one per id. `playToTheEnd` takes the last for the one just
    // played, so a second call must follow the entry into a new tournament.
    std::vector<TournamentInfoPointer> played;

    static TournamentServiceApi& service() { return getService<TournamentServiceApi>(); }
    std::int64_t coins() { return phone.onServer().get<User>().globalProgress->virtualCoins; }
    Tally held() { return holdings(phone.onServer().get<User>()); }

    // The nine holes are played as well as the finger can, but for some strokes that go nowhere.
    void playToTheEnd(int wasted) {
        ASSERT_TRUE(standsOnTheCourse()) << phone.whatIsThere();
        for (const auto& info : service().getActiveTournaments())
            if (std::ranges::find(played, info->id, &TournamentInfo::id) == played.end()) played.push_back(info);
        ASSERT_FALSE(played.empty());
        // The tally must hold this round alone, since its size is compared with the number of
        // holes below; a test may play two rounds.
        round.tally.clear();
        while (round.waitForTurn()) {
            const auto before = round.tally;
            // A stroke is wasted when the finger can aim; otherwise it is a true hit and the count
            // stays for a later turn. With `wasted` at 2, aim, no aim, aim gives waste, hit,
            // waste.
            if (wasted > 0 && finger.canAim())
                --wasted, waste();
            else
                round.hit();
            // The stroke has to be counted, or the round has to be gone, before the next turn is
            // looked for.
            ASSERT_TRUE(phone.runUntil([&] { return round.tally != before || !round.mode(); }, 10));
        }
        const auto& info = *played.back();
        ASSERT_EQ(round.tally.size(), info.config->divisions[0].stages[0].holeInfo.size());
        EXPECT_TRUE(phone.shows(standingsScorecardModal)) << "their place: " << phone.whatIsThere();
    }
    void waste() {
        finger.shoot();
        for (int i = 0; i < 600 && !finger.canSwing(); ++i) phone.frame();
        finger.swing(200);
    }
    bool isTableThere() const {
        const UIView* popup = UIManager::instance()->getUILayer(LayerType::Popups)->getCurrentView();
        return popup && popup->path == standingsScorecardModal;
    }
    // The day's messages come behind all results.
    void readNews() {
        // The pause comes before each look, so a message that follows the last one has time to
        // appear. Back is pressed until `playButton` can be tapped and no `closeButton` is left. A
        // results table also stops it, since `seeResult` has to read that one first.
        for (phone.rest(2); !isTableThere() && (phone.canTap("closeButton") || !phone.canTap("playButton"));
             phone.rest(2))
            phone.press(Key::Back);
    }
    void seeTheResultsOf(int tournaments, Duration away) {
        // Taken before the phone is killed, as the prizes may be paid during the start. If 5000
        // coins are held and two tables promise 0 and 300, the holdings must end at 5300, with all
        // else unchanged.
        Tally expected = held();
        phone.killAndStart(away);
        for (int i = 0; i < tournaments; ++i) add(expected, "coins", seeResult());
        readNews();
        EXPECT_TRUE(phone.shows(mainMenuScreen)) << phone.whatIsThere();
        EXPECT_EQ(held(), expected);
        phone.killAndStart();
        readNews();
        EXPECT_TRUE(phone.canTap("playButton")) << "they are told once: " << phone.whatIsThere();
    }
    Duration untilEndOf(const TournamentInfo& info) { return info.config->getEndTime() - TimeUtil::now() + 30s; }

    // The player's place in the table that is seen, whose row stands in the middle, and what the list of prizes
    // promises for it.
    int placeInTheMiddle() {
        for (auto* row : phone.world.findAll<TournamentStandingsRow>()) {
            const auto data = std::dynamic_pointer_cast<TournamentStandingsItemData>(row->boundRecord());
            // Rows without a record, or with another player's, are passed over. If the player's
            // row isn't found the answer is 0, which `seeResult` rejects.
            if (!data || !data->isUserRow) continue;
            const Element& element = Element::on(row->node());
            const float height = element.canvas()->toPixels(element.worldRect().center()).y;
            const float all = phone.world.part<Scenery>().screenSize().y;
            // On a screen 1000 high the row's centre must lie between 300 and 750, or the list
            // wasn't scrolled to the player.
            EXPECT_TRUE(height > 0.3f * all && height < 0.75f * all) << height << " of " << all;
            return data->rank;
        }
        return 0;
    }
    std::int64_t promised(const TournamentEntry& entry, int place) {
        const auto info = std::ranges::find(played, entry.tournamentId, &TournamentInfo::id);
        EXPECT_NE(info, played.end());
        const DivisionOf<TournamentConfigItem> division((*info)->config, entry.division);
        // The first row that reaches down to the place pays it, which needs the rows in order of
        // `maxRank`. With rows up to 1, 3 and 10, place 2 takes the second row, and place 11 gets
        // 0.
        for (const auto& row : division->scaledRewardPreview->rewards)
            if (place <= row.maxRank) return row.coins;
        return 0;
    }
    // The player's part in the tournament whose name they read.
    std::optional<TournamentEntry> entryOnScreen() {
        // The table is matched to its tournament by the name on the screen, so results may come in
        // whatever order. The entry has to be among the completed ones by then.
        for (const auto& each : played)
            if (phone.findsText(localizedText(each->config->displayName)))
                return service().getCompletedUserTournamentEntry(each->id);
        return std::nullopt;
    }
    // From the table to home. What the place there had promised.
    std::int64_t seeResult() {
        EXPECT_TRUE(phone.shows(standingsScorecardModal)) << phone.whatIsThere();
        phone.rest(2);
        const int place = placeInTheMiddle();
        // Fails for 0, when no row was found, and for a win, which the wasted strokes are there to
        // prevent.
        EXPECT_GT(place, 1);
        const auto entry = entryOnScreen();
        EXPECT_TRUE(entry) << phone.whatIsThere();
        const std::int64_t coins = entry ? promised(*entry, place) : 0;
        EXPECT_NE(phone.textOf("prizes"), "") << "what the place has won";
        phone.tap("closeButton", 2);
        EXPECT_FALSE(phone.canTap("next")) << "the table has shown it all";
        seeTheClimb();
        return coins;
    }
    // In the cup or in the league, which stay silent when nothing has moved.
    void seeTheClimb() {
        for (const char* window : std::initializer_list<const char*>{standingsModal, crestalCupStandingsModal})
            if (phone.shows(window)) return phone.press(Key::Back);
    }
};

}

TEST_F(WholeTournament, FromTheMenuToItsReward) {
    openHub();                    // the flag, and a card
    openTournament();             // the third tap
    phone.tap("continueButton");  // and the fourth one leads to the tee
    playToTheEnd(9);
    seeTheResultsOf(1, untilEndOf(*played.front()));
}

// One for nothing, and one for coins; home tells of both after days.
TEST_F(WholeTournament, TwoHaveEndedMeanwhile) {
    phone.onServer().change<User>().globalProgress->virtualCoins = 5000;
    // The coins were set on the server, so the phone starts anew to learn of them, and `round` has
    // to listen again afterwards.
    phone.startAnew();
    round.listen();
    openHub();
    openTournament();
    phone.tap("continueButton");
    playToTheEnd(9);
    for (const char* step : {"backButton", "backButton"}) phone.tap(step);
    openTournament("Four at Whisper Vale");
    const std::int64_t before = coins();
    phone.tap("priceButton");
    playToTheEnd(1);
    const auto entry = service().getUserTournamentEntry(played.back()->id);
    ASSERT_TRUE(entry);
    const DivisionOf<TournamentConfigItem> division(played.back()->config, entry->division);
    EXPECT_EQ(coins(), before - std::int64_t(division->cost->price));
    seeTheResultsOf(2, 72h);
}

// Wherever players are when it ends: at home they are told, once, and have what their place pays.
TEST_F(WholeTournament, EndsWhereverThePlayerIs) {
    openHub();
    openTournament();
    phone.tap("continueButton");
    ASSERT_TRUE(standsOnTheCourse()) << phone.whatIsThere();  // and plays no further
    const auto info = service().getActiveTournaments().at(0);
    phone.press(Key::Back);
    phone.tap("saveExitButton", 4);
    goBackTo(phone);
    // The player is at home when the last two seconds run out, and the rest of 12 covers the end
    // and the notice.
    setClock(info->config->getEndTime() - 2s);
    phone.rest(12);
    EXPECT_TRUE(phone.shows("tournaments", "times-up-subtext-round")) << phone.whatIsThere();
    phone.tap("goOn");
    EXPECT_TRUE(phone.shows(standingsScorecardModal)) << "not finished: " << phone.whatIsThere();
    phone.tap("closeButton", 3);
    readNews();
    EXPECT_TRUE(phone.canTap("playButton")) << "there is nothing to collect: " << phone.whatIsThere();

    // Order matters here: the loop takes the first place for the hasty case, and expects the
    // notice in the first two. Each `comeHome` must undo its `go` and lead to where the table
    // appears.
    const struct {
        const char* where;
        std::function<void()> go, comeHome;
    } places[] = {
        {"home", [] {}, [] {}},
        {"a window", [&] { phone.tap("settings"); }, [&] { phone.press(Key::Back); }},
        {"another screen", [&] { phone.tap("bag"); }, [&] { phone.tap("home", 2); }},
        {"a round",
         [&] {
             openHub();
             openTournament();
             phone.tap("continueButton");
             EXPECT_TRUE(standsOnTheCourse()) << phone.whatIsThere();
         },
         [&] {
             phone.press(Key::Back);
             phone.tap("saveExitButton", 4);
             for (int i = 0; i < 4 && !phone.canTap("home") && !isTableThere(); ++i) phone.press(Key::Back);
         }},
        {"a match", [&] { phone.play("headToHeadButton"), phone.tap("playFlag", 12); },
         [&] {
             endHole(phone.server, phone.user()->id, 1);
             EXPECT_TRUE(phone.shows(matchResultsScreen)) << phone.whatIsThere();
             phone.rest(2);
             phone.tap("quietButton", 2);
             for (int i = 0; i < 4 && !phone.canTap("home") && !isTableThere(); ++i) phone.press(Key::Back);
         }},
    };
    int id = 4000;
    for (auto& place : places) {
        SCOPED_TRACE(place.where);
        place.go();
        const auto before = coins();  // the player may have paid
        auto& held = phone.server.faults.heldCommands;
        const bool isHasty = &place == &places[0];
        // With the claim held back, the table is up while the prize is still unpaid, and Back must
        // not close it.
        if (isHasty) held.insert("ClaimGlobalRewardGrantsCommand");
        phone.asServer([&](ServerCall& call) {
            auto& data = *call.player.change<User>().tournamentUserData;
            TournamentEntry entry = data.completedEntries.at(0);
            // A fresh id for each place, from 4001 on, joins this entry to the grant below, so
            // each pass has a reward of its own.
            entry.rewardDefnId = ++id;
            data.completedEntries.push_back(entry);
            call.sideband().tournamentUserData = call.player.change<User>().tournamentUserData;
            auto grant = std::make_shared<TournamentRewardGrant>();
            grant->reason = GrantReason::tournamentComplete;
            grant->tournamentRewardDefn.id = id, grant->tournamentRewardDefn.tournamentId = entry.tournamentId;
            grant->tournamentRewardDefn.place = 3;
            Reward prize;
            prize.things.virtualCoins = 700;
            addGrant(call, grant, prize);
        });
        place.comeHome();
        // To a player who was at home a notice says why the table comes.
        if (&place - places < 2) phone.tap("goOn", 0);
        if (isHasty) {
            ASSERT_TRUE(phone.runUntil([&] { return isTableThere(); }));
            phone.press(Key::Back);
            EXPECT_FALSE(phone.canTap("closeButton")) << "the table stays until it has told the prize";
            // The name is taken out as well as the command released, or the claims of later places
            // would be held too.
            held.clear(), phone.server.releaseCommands();
        }
        ASSERT_TRUE(phone.shows(standingsScorecardModal)) << phone.whatIsThere();
        phone.rest(2);
        EXPECT_NE(phone.textOf("prizes"), "");
        phone.tap("closeButton", 2);
        seeTheClimb();
        readNews();
        EXPECT_TRUE(phone.canTap("playButton")) << phone.whatIsThere();
        EXPECT_EQ(coins(), before + 700);
        EXPECT_EQ(phone.user()->globalProgress->virtualCoins, coins());
    }
    phone.tap("bag"), phone.tap("home", 4);
    EXPECT_TRUE(phone.canTap("playButton")) << "once: " << phone.whatIsThere();
}

// A player who waits on the tournament's screen is told there, and opens the bag there.
TEST_F(WholeTournament, EndsBeforeThePlayersEyes) {
    phone.onServer().change<User>().leagueUserData->maxDivisionIdReached = 1;  // where the player wins
    phone.startAnew();
    round.listen();
    openHub();
    openTournament();
    phone.tap("continueButton");
    playToTheEnd(0);
    phone.tap("backButton");
    // Both are read while the tournament still runs: the coins as the base of the sum, the entry
    // for its division, which fixes the prize.
    const auto before = coins();
    const auto entry = service().getUserTournamentEntry(played.front()->id);
    setClock(played.front()->config->getEndTime() - 5s);
    phone.rest(20);
    EXPECT_TRUE(phone.shows(tournamentTimesUpModal)) << phone.whatIsThere();
    phone.tap("goOn");
    phone.tap("backButton");  // the final table
    phone.tap("continueButton", 2);
    while (phone.canTap("next")) phone.tap("next");
    seeTheClimb();
    EXPECT_TRUE(phone.shows(tournamentInfoScreen)) << phone.whatIsThere();
    EXPECT_TRUE(phone.shows("tournaments", "ended"));
    EXPECT_EQ(phone.textOf("timer"), "") << "nothing is left to count";
    // Place 1 is taken for granted, as no stroke was wasted, so `promised` returns the first row.
    EXPECT_EQ(coins(), before + promised(*entry, 1));
    goBackTo(phone);
    phone.rest(3);
    EXPECT_TRUE(phone.canTap("playButton")) << phone.whatIsThere();
}
