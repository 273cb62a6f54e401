/*
 * Plays whole matches on a phone and a server that run in one test, and checks what the player
 * then reads on the results screen. A test prepares the player's data with asServer, enters a
 * match through headToHeadButton and playFlag, and decides the hole with endHole, whose last
 * argument is -1 for a win, 1 for a loss and 0 for a tie. Data changed on the server reach the
 * phone by startAnew or through the call's sideband, so a set-up uses one of them where the phone
 * must know the new numbers before it plays.
 */
#include "../../Phone.h"
#include "EndedHole.h"
#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "features/clubs/server/ClubMembers.h"
#include "features/h2h/H2HServiceApi.h"
#include "features/h2h/MatchScreens.h"
#include "features/leaderboards/LeaderboardServiceApi.h"
#include "features/social/server/Friends.h"
#include "features/social/server/Residents.h"
#include "features/store/MysteryBoxServiceApi.h"
#include "features/store/MysteryBoxUserData.h"
#include "features/store/boxes/PinsEarnedMysteryBox.h"
#include "features/store/server/Rewards.h"
#include "server/GameDataPage.h"
#include "ui/views/UIManager.h"

// What a match has brought, as its results show it.
using namespace Game;

// What a match brings is seen where it belongs, one thing after the other; or that there is no room for it.
TEST(MatchResults, PinAndBagArriveOneAfterTheOther) {
    Phone phone;
    // Counts the filled chest segments in the scene, so the test reads what the player sees and
    // not what the server has stored.
    auto filled = [&] {
        const auto all = phone.world.findAll<PinChestSegment>();
        return std::ranges::count_if(all, [](auto* segment) { return segment->isFilled(); });
    };
    // An ASSERT in a lambda leaves only the lambda, not the test. That is why HasFatalFailure is
    // asked after each call of win; otherwise the test would go on without a results screen.
    auto win = [&] {
        phone.tap("playFlag", 12);
        endHole(phone.server, phone.user()->id, -1);
        ASSERT_TRUE(phone.shows(matchResultsScreen)) << phone.whatIsThere();
    };
    phone.play("headToHeadButton");
    win();
    if (HasFatalFailure()) return;
    // The label comes first, while the segment is still empty: 0 filled now, 1 within 5 seconds,
    // and the label gone within 3 more. A pin that was filled together with the label would fail
    // the check for 0.
    EXPECT_TRUE(phone.shows("game", "label.pin-awarded"));
    EXPECT_EQ(filled(), 0);
    EXPECT_TRUE(phone.runUntil([&] { return filled() == 1; }, 5));
    EXPECT_TRUE(phone.runUntil([&] { return !phone.shows("game", "label.pin-awarded"); }, 3));
    phone.tap("quietButton");

    // Fills both stores before the second win. The pins given are as many as the chest requires,
    // and bags are won until winBag returns false, so the number of bag slots need not be known
    // here.
    phone.asServer([&](ServerCall& call) {
        Reward pins;
        pins.pinsEarned = gameDataOf(phone.server).pinsEarnedRequired();
        giveReward(call, pins);
        while (winBag(call, {BagType::gold, 1})) {
        }
    });
    win();
    if (HasFatalFailure()) return;
    EXPECT_TRUE(phone.shows("game", "label.pin-slots-full"));
    // The 60 is written out, so this line has to follow when the coins paid for a bag without a
    // slot change.
    EXPECT_EQ(phone.textOf("bagLabel"), "No room for another bag: 60 coins instead");
}

// Somebody in a club has come far, and plays on the first tour.
TEST(MatchResults, SayWhyTheClubGetsNothing) {
    Phone phone;
    // Takes the first club that has no refusal for this player and enters it on the server
    // directly, without going through the club screens.
    phone.asServer([](ServerCall& call) {
        Clubs clubs(call.server);
        ClubMembers members(call.server, clubs);
        const auto all = clubs.all();
        const auto open = std::ranges::find_if(
            all, [&](const StoredClub* club) { return !members.refusalOf(*club, call.player.id, call.server.now()); });
        members.enter((*open)->id, call.player.id, ClubMembers::Way::Joined, call.server.now());
    });
    phone.play("headToHeadButton");
    phone.tap("playFlag", 12);
    // The match has begun by now, so it stays one of the tour that was entered, while the player's
    // record on tour 5 rises to one above what unlocks it. h2hUserData is there by then; the
    // set-ups that run before a first match have to create it.
    phone.asServer([](ServerCall& call) {
        TourEntry& played = call.player.change<User>().h2hUserData->getTourEntry(5);
        played.maxTrophies = gameDataOf(call.server).h2hConfig.at(5)->trophiesRequiredToUnlock + 1;
    });
    endHole(phone.server, phone.user()->id, -1);
    ASSERT_TRUE(phone.shows(matchResultsScreen)) << phone.whatIsThere();
    EXPECT_TRUE(phone.shows("game", "match.tour-below-club")) << phone.whatIsThere();
}

// Who plays on and on comes by no other place that would say so.
TEST(MatchResults, LeadToANewTourAndStartABag) {
    Phone phone;
    phone.asServer([](ServerCall& call) {
        User& user = call.player.change<User>();
        if (!user.h2hUserData) user.h2hUserData = std::make_shared<H2HUserData>();
        TourEntry& first = user.h2hUserData->getTourEntry(1);
        const H2HConfigItem& second = *gameDataOf(call.server).h2hConfig.at(2);
        // One trophy short of the second tour, so that a single win crosses the line: if 60 were
        // required, both numbers would be 59. The record is set along with the present count so
        // that the two agree.
        first.trophies = first.maxTrophies = second.trophiesRequiredToUnlock - 1;
        // Dropping the old bag data gives a known start. Bags are then won until none is given,
        // which leaves no free slot and something to open on the results screen.
        user.mysteryBoxUserData = nullptr;
        while (winBag(call, {BagType::gold, 1})) {
        }
    });
    // Nothing was put into the sideband above, so the phone loads the changed user by starting
    // again.
    phone.startAnew();
    phone.play("headToHeadButton");
    phone.tap("playFlag", 12);
    endHole(phone.server, phone.user()->id, -1);
    ASSERT_TRUE(phone.shows(matchResultsScreen)) << phone.whatIsThere();
    EXPECT_EQ(phone.textOf("nextButton"), "New tour: Lakeside");
    ASSERT_TRUE(phone.runUntil([&] { return phone.shows("game", "label.open-a-bag"); }, 8)) << phone.whatIsThere();
    phone.tap("bagButton");
    ASSERT_TRUE(phone.shows(mysteryBoxUnlockModal)) << phone.whatIsThere();
    phone.tap("flagButton", 2);
    EXPECT_TRUE(phone.shows("game", "label.bag-opens")) << phone.whatIsThere();
    // Asks the server, not the screen. The projection yields each bag's locked flag and the count
    // is of those that are false, so 1 means that the tap has started one bag and left the others
    // as they were.
    EXPECT_EQ(std::ranges::count(phone.onServer().get<User>().mysteryBoxUserData->entries, false,
                                 [](auto& bag) { return bag->locked; }),
              1);
    phone.tap("nextButton", 4);
    ASSERT_TRUE(phone.shows(tourSelectionScreen)) << phone.whatIsThere();
    EXPECT_TRUE(phone.findsText(translate("menu", "tour.stakes", {{"won", "8"}, {"lost", "0"}})))
        << "there is nothing to lose yet: " << phone.textOf("stakesLabel");
}

// The way back needs nothing from the server.
TEST(MatchResults, LeadBackWhileTheServerIsSilent) {
    Phone phone;
    phone.play("headToHeadButton");
    phone.tap("playFlag", 12);
    endHole(phone.server, phone.user()->id, -1);
    ASSERT_TRUE(phone.shows(matchResultsScreen)) << phone.whatIsThere();
    // The results get 4 seconds with a working link. Only then does the link hang, so that the way
    // back is the one thing tried without answers.
    phone.rest(4);
    phone.link->weather().isHanging = true;
    phone.tap("quietButton", 0);
    const double since = phone.world.time.real;
    // The wait may last 30 seconds although fewer than 8 are allowed. So a way back that is merely
    // slow fails at the second check, and one that does not come at all fails here.
    EXPECT_TRUE(phone.runUntil([&] { return phone.canTap("playFlag"); }, 30)) << phone.whatIsThere();
    EXPECT_LT(phone.world.time.real - since, 8);
}

// Somebody who loses sees new holes after some matches, too.
TEST(MatchResults, TheSixthMatchOpensTheSecondTour) {
    Phone phone;
    phone.asServer([](ServerCall& call) {
        User& user = call.player.change<User>();
        user.h2hUserData = std::make_shared<H2HUserData>();
        // With 4 losses stored, the two matches lost below are the fifth and the sixth. Replacing
        // h2hUserData as a whole makes sure that no other result counts, and the coins cover the
        // stakes of several matches.
        user.h2hUserData->getTourEntry(1).losses = 4;
        user.globalProgress->virtualCoins = 5000;
    });
    phone.startAnew();
    phone.play("headToHeadButton");
    phone.tap("playFlag", 12);
    // After the fifth match the button must not name the new tour, and a tap on it leads into the
    // next match, which takes longer to come up. After the sixth it names the tour and leads to
    // the tour selection, so the shorter wait will do.
    for (const bool isSixth : {false, true}) {
        endHole(phone.server, phone.user()->id, 1);
        ASSERT_TRUE(phone.runUntil([&] { return phone.canTap("nextButton"); }, 15)) << phone.whatIsThere();
        EXPECT_EQ(phone.textOf("nextButton") == "New tour: Lakeside", isSixth) << phone.textOf("nextButton");
        phone.tap("nextButton", isSixth ? 4 : 14);
    }
    ASSERT_TRUE(phone.shows(tourSelectionScreen)) << phone.whatIsThere();
    phone.tap("playFlag", 12);
    H2HMatch& seventh = runningMatchOf(phone.server, phone.user()->id);
    EXPECT_EQ(seventh.tour, 2);

    // Nobody is told so again after a tie, which counts as no match.
    endHole(phone.server, phone.user()->id, 0);
    // A tied hole is followed by tie-breakers, and each of them has to be tied as well. Both sides
    // get one stroke and the same 9 feet, then holeEndsAt is moved to now so that the server
    // closes the hole. The wait for holeIndex comes first, as the values would otherwise be
    // written into the hole before.
    for (int hole = 1; hole <= H2HMatch::tieBreakers; ++hole) {
        ASSERT_TRUE(phone.runUntil([&] { return seventh.holeIndex() == hole; }, 10));
        phone.rest(8);
        for (H2HSide& side : seventh.sides) side.feet = 9, side.awaited.shotIndex = 1;
        seventh.holeEndsAt = phone.server.now();
    }
    ASSERT_TRUE(phone.runUntil([&] { return phone.canTap("nextButton"); }, 15)) << phone.whatIsThere();
    EXPECT_TRUE(phone.shows("game", "match.tied"));
    EXPECT_TRUE(phone.canTap("quietButton")) << phone.textOf("nextButton");
}

// The resident's ball lies somewhere on the way when the player's first one goes in.
TEST(MatchResults, TellHowFarTheOpponentsBallIsFromTheCup) {
    Phone phone;
    phone.play("headToHeadButton");
    phone.tap("playFlag", 12);
    H2HMatch& match = runningMatchOf(phone.server, phone.user()->id);
    H2HSide& own = *match.sideOf(phone.user()->id);
    const H2HSide& other = match.other(own);
    // The opponent must have a ball on the course before the hole is ended, or there would be no
    // distance to tell. The distance is copied here, before the server goes on with the match.
    ASSERT_TRUE(phone.runUntil([&] { return other.lastShot.has_value(); }, 90)) << phone.whatIsThere();
    const float feet = *other.feet;
    // One stroke and the ball in the cup for the player; with holeEndsAt at now the server need
    // not wait for the opponent's next shot.
    own.isHoled = true, own.awaited.shotIndex = 1;
    match.holeEndsAt = phone.server.now();
    ASSERT_TRUE(phone.runUntil([&] { return phone.canTap("nextButton"); }, 15)) << phone.whatIsThere();
    // The log of the phone's session is read, so the distance has gone from the server to the
    // client. It need only agree to within 10 feet.
    const auto& results = getService<H2HServiceApi>().getCurrentMatchSession()->log.lastHoleCompleteEvent()->results;
    const auto entry = std::ranges::find(results, other.userId, &MatchHoleLeaderboardEntry::userId);
    EXPECT_NEAR(entry->distanceToHole.value_or(0), feet, 10) << phone.textOf("opponent");
}

// A tour has room for so many trophies. At 58 of 60, a win brings two in place of six, and nothing after that.
TEST(MatchResults, SayThatTheTourHasNoMoreTrophies) {
    Phone phone;
    phone.asServer([](ServerCall& call) {
        User& user = call.player.change<User>();
        if (!user.h2hUserData) user.h2hUserData = std::make_shared<H2HUserData>();
        TourEntry& first = user.h2hUserData->getTourEntry(1);
        // Two below the limit: with room for 60 that is 58, so a win fills the tour with 2 of its
        // trophies and the next one finds no room.
        first.trophies = first.maxTrophies = gameDataOf(call.server).h2hConfig.at(1)->maxTrophies - 2;
        user.globalProgress->virtualCoins = 250;  // enough for the flag to stand on the first tour
        // The sideband tells the phone of the new numbers without a new start. The vector holds a
        // copy of first, so the trophies must be set before this line.
        call.sideband().updatedTourEntries = std::vector{first};
        call.sideband().globalProgress = user.globalProgress;
    });
    phone.play("headToHeadButton");
    // isFull tells how the tour stands before the match. In the first round the flag offers 2 and
    // the win shows +2; in the second the text for a full tour stands there and no +2 may appear.
    // The label match.tour-full is due both times, since the first win already fills the tour.
    for (const std::string won : {"+2", "0"}) {
        SCOPED_TRACE(won);
        const bool isFull = won == "0";
        EXPECT_TRUE(phone.findsText(translate("menu", isFull ? "tour.stakes-full" : "tour.stakes",
                                              {{"won", isFull ? won : "2"}, {"lost", "0"}})))
            << phone.whatIsThere();
        phone.tap("playFlag", 12);
        endHole(phone.server, phone.user()->id, -1);
        ASSERT_TRUE(phone.shows(matchResultsScreen)) << phone.whatIsThere();
        phone.rest(2);
        EXPECT_TRUE(phone.shows("game", "match.tour-full")) << phone.whatIsThere();
        EXPECT_EQ(phone.findsText("+2"), !isFull);
        phone.tap("quietButton", 3);
    }
}

// What a resident has won against the player is theirs wherever one looks.
TEST(MatchResults, TellOfTrophiesThatTheOpponentKeeps) {
    Phone phone;
    phone.play("headToHeadButton");
    phone.tap("playFlag", 12);
    const std::string opponent = getService<H2HServiceApi>().getCurrentMatchSession()->opponentUserId;
    // Asks for the current session at each call, so that after the rematch it reads the new
    // match's info and not that of the first match.
    auto trophiesAtStart = [&] {
        return getService<H2HServiceApi>().getCurrentMatchSession()->matchInfo->getPlayer(opponent)->getTotalTrophies();
    };
    const int before = trophiesAtStart();
    endHole(phone.server, phone.user()->id, 1);
    ASSERT_TRUE(phone.runUntil([&] { return phone.canTap("nextButton"); }, 15)) << phone.whatIsThere();
    // The board read below lists friends only, so the opponent has to become one before it is
    // asked for.
    phone.asServer([&](ServerCall& call) { makeFriends(call, opponent, Friend::Source::Invited, call.server.now()); },
                   3);
    // The player has lost on the first tour, so the opponent's total must have grown by what a win
    // earns there. The summary, the board and the rematch are all held against this one number.
    const int after = before + gameDataOf(phone.server).h2hConfig.at(1)->trophiesEarned;
    const auto summary = getService<UserServiceApi>().getUserSummary(opponent);
    const auto board = getService<LeaderboardServiceApi>().getFriendsLeaderboardEntries();
    phone.rest(2);
    ASSERT_TRUE(summary.isResolved() && board.isResolved());
    EXPECT_EQ(summary.value().totalTrophies(), after);
    const auto row = std::ranges::find(board.value(), opponent, &LeaderboardEntry::userId);
    ASSERT_NE(row, board.value().end());
    EXPECT_EQ(row->rowData.trophies, after);
    EXPECT_EQ(row->rowData.wins, summary.value().h2hGamesWon);
    phone.tap("nextButton", 12);
    EXPECT_EQ(trophiesAtStart(), after) << "in the rematch";
    // Now the player wins. With one match won by each, the friends page must read 1 – 1.
    endHole(phone.server, phone.user()->id, -1);
    ASSERT_TRUE(phone.runUntil([&] { return phone.canTap("quietButton"); }, 15)) << phone.whatIsThere();
    phone.tap("quietButton", 3);
    // Goes back page by page, at most five times, until the friends button can be reached.
    for (int i = 0; i < 5 && !phone.canTap("friends"); ++i) phone.press(Key::Back), phone.rest(2);
    phone.tap("friends", 2);
    EXPECT_TRUE(phone.findsText("1 – 1")) << phone.whatIsThere();
}

// Who overtakes a friend sees it on a page of its own. What else there is to say waits until the page has closed.
TEST(MatchResults, NoNoticeLiesOnThePlaceAmongFriends) {
    Phone phone;
    phone.asServer([](ServerCall& call) {
        const auto& all = allResidents(call.server);
        // With more than 10 trophies the friend leaves a positive number after the 3 are taken off
        // below.
        const auto overtaken = std::ranges::find_if(all, [&](const Resident& each) {
            const int trophies = each.trophies(call.server.now());
            return trophies > 10 && trophies < 40 && !each.isUp(call.server.now());
        });
        makeFriends(call, overtaken->id, Friend::Source::Invited, call.server.now());
        User& user = call.player.change<User>();
        if (!user.h2hUserData) user.h2hUserData = std::make_shared<H2HUserData>();
        TourEntry& first = user.h2hUserData->getTourEntry(1);
        // Three behind the friend, and a win on this tour brings six: a friend with 20 is met at
        // 17 and passed with 23.
        first.trophies = first.maxTrophies = overtaken->trophies(call.server.now()) - 3;
        call.sideband().updatedTourEntries = std::vector{first};
    });
    phone.play("headToHeadButton");
    phone.tap("playFlag", 12);
    endHole(phone.server, phone.user()->id, -1);
    ASSERT_TRUE(phone.runUntil([&] { return phone.canTap("quietButton") || phone.canTap("nextButton"); }, 15));
    phone.press(Key::Back);
    ASSERT_TRUE(phone.shows("FriendsModal")) << phone.whatIsThere();
    const auto isNoticeThere = [] { return UIManager::viewOn(LayerType::Notification) != nullptr; };
    // Eight seconds must go by without a notice. The check after the page has closed shows that
    // one was indeed waiting; without it, a match with nothing to tell would pass as well.
    EXPECT_FALSE(phone.runUntil(isNoticeThere, 8));
    phone.tap("PrimaryButton");
    EXPECT_TRUE(phone.runUntil(isNoticeThere, 20));
}
