/*
 * Plays tournament rounds by touches against the server and holds what the phone shows against
 * what the server keeps, also after leaving, silence, damaged files and a killed process. Each
 * test builds a Phone and a RoundByTouches on it, which enters the round, waits for the turn and
 * strikes. Its tally and the resting place it notes for the last ball are the measure for the
 * other records. Where the process is killed in mid-round, listen() has to follow before the next
 * enter(), so that finger and tally belong to the game now running.
 */
#include "RoundByTouches.h"
#include "core/text/Translation.h"
#include "engine/blueprint/Blueprint.h"
#include "engine/describe/Json.h"
#include "engine/files/Content.h"
#include "engine/log/Log.h"
#include "engine/text/PlainText.h"
#include "features/equipment/mastery/PinNotices.h"
#include "features/tournaments/TournamentWindows.h"
#include "play/modes/RemoteShotManager.h"

using namespace Game;

// After every stroke the test's own tally, the card here, the server's card and the row in the standings say the same.
TEST(TournamentByTouches, NineHolesAreTheSameEverywhere) {
    Phone phone;
    RoundByTouches round(phone);
    ASSERT_TRUE(round.enter()) << phone.whatIsThere();
    std::vector<int> pars;
    for (auto& hole : round.running()->config->divisions[0].stages[0].holeInfo) pars.push_back(hole.par);
    ASSERT_EQ(pars.size(), 9u);
    // A card of {4, 3, 0} is cut to {4, 3} when the tally is {4, 3}. A card that lacks a hole is
    // filled up with 0 and fails, because the last number of a tally is at least 1 after a stroke.
    auto agree = [&](std::vector<int> card) {
        card.resize(round.tally.size());  // the next hole has begun there
        return card == round.tally;
    };
    while (round.waitForTurn()) {
        const auto before = round.tally;
        round.hit();
        // The tally changes as soon as the flight is computed, so this waits for the stroke to
        // count, not for the ball to lie still.
        ASSERT_TRUE(phone.runUntil([&] { return round.tally != before; }, 10)) << round.mode()->getDebuggingInfo();
        phone.rest(0.5);
        const auto server = round.onServer();
        const auto rows = round.rows();
        ASSERT_EQ(rows.size(), 1u);
        EXPECT_TRUE(agree(round.cardHere())) << ::testing::PrintToString(round.cardHere());
        // After the last stroke onServer() may find no open round. The phone's card and the
        // standings are then still compared.
        if (server) EXPECT_TRUE(agree(RoundByTouches::strokesOn(*server)));
        // The server's list has the finished holes only; strokesOn() adds the present one to it.
        // Without an open round all nine are taken as finished.
        const int thru = server ? int(server->holes.size()) : 9;
        EXPECT_EQ(rows[0].thruHole, thru);
        int score = 0;
        // Strokes against par over finished holes: 5 and 3 strokes on pars of 4 and 3 make 1.
        // Strokes on the hole still in play are left out, as in the row.
        for (int hole = 0; hole < thru; ++hole) score += round.tally[std::size_t(hole)] - pars[std::size_t(hole)];
        EXPECT_EQ(rows[0].parScore, score);
        ASSERT_FALSE(testing::Test::HasFailure()) << ::testing::PrintToString(round.tally);
    }
    // The loop also ends when no turn comes in time, so only the nine holes in the tally show that
    // the round was played out.
    EXPECT_EQ(round.tally.size(), 9u) << (round.mode() ? round.mode()->getDebuggingInfo() : phone.whatIsThere());
    EXPECT_TRUE(round.rows().at(0).roundFinal);
    EXPECT_TRUE(phone.shows(tournamentInfoScreen)) << phone.whatIsThere();
}

// Each sees the other's ball fly on the hole that both play, and both see the same table.
TEST(TournamentByTouches, TwoOnOneHoleSeeEachOther) {
    Phone ada, bob({.with = &ada});
    std::optional<RoundByTouches> adas, bobs;
    auto as = [](Phone& phone, const std::function<void()>& action) {
        // Two worlds live in one process, and services and instances are looked up in the one in
        // hand. Each player's steps therefore run inside as(), seesFly() included.
        World::Scope inHand(phone.world);
        action();
    };
    as(ada, [&] { ASSERT_TRUE(adas.emplace(ada).enter() && adas->waitForTurn()); });
    as(bob, [&] { ASSERT_TRUE(bobs.emplace(bob).enter() && bobs->waitForTurn()); });
    auto seesFly = [&](Phone& phone, const std::string& other) {
        const auto* ghosts = RemoteShotManager::instance();
        return phone.runUntil(
            [&] {
                // Looked up again at each check, because the other player and their golfer may
                // appear only while this waits.
                const auto* ghost = ghosts ? ghosts->getRemotePlayer(other) : nullptr;
                return ghost && ghost->golfer && ghost->golfer->ball->isBallInMotion();
            },
            10);
    };
    const std::string adaId = ada.user()->id, bobId = bob.user()->id;
    as(ada, [&] { adas->hit(); });
    as(bob, [&] {
        EXPECT_TRUE(seesFly(bob, adaId));
        EXPECT_TRUE(bobs->isTurn()) << "another's ball ends nobody's shot";
        EXPECT_EQ(bobs->mode()->getStrokes(), 0);
        bobs->hit();
    });
    as(ada, [&] { EXPECT_TRUE(seesFly(ada, bobId)); });
    ada.rest(5);
    std::string tables[2];
    as(ada, [&] { tables[0] = writeJson(adas->table()); });
    as(bob, [&] { tables[1] = writeJson(bobs->table()); });
    EXPECT_EQ(tables[0], tables[1]);
    // table() gives an empty table when the request fails, and two empty ones would be equal.
    // Finding bob's id rules that out.
    EXPECT_NE(tables[0].find(bobId), std::string::npos);
}

// The pause menu leads out, and the round goes on where it was left.
TEST(TournamentByTouches, TheWayOutAndBack) {
    Phone phone;
    RoundByTouches round(phone);
    ASSERT_TRUE(round.enter() && round.waitForTurn());
    round.hit();
    ASSERT_TRUE(round.waitForTurn());
    phone.tap("pauseButton");
    ASSERT_TRUE(phone.shows(pauseModal)) << phone.whatIsThere();
    phone.tap("saveExitButton", 4);
    EXPECT_FALSE(round.mode()) << phone.whatIsThere();
    // The place was noted when the only stroke was computed, and stays until another stroke is. It
    // can therefore be compared after the return.
    const Vec3 place = round.next;
    ASSERT_TRUE(round.enter() && round.waitForTurn()) << phone.whatIsThere();
    EXPECT_EQ(round.mode()->getStrokes(), 1);
    EXPECT_LT(glm::distance(round.mode()->getGolfer()->ball->position(), place), 1);
}

// The picture before the hole would stay for good. The pause menu lies over it, and at last the game says so itself.
TEST(TournamentByTouches, ARoundOfWhichNothingIsHeardHasAWayOut) {
    Phone phone;
    RoundByTouches round(phone);
    // The first pass leaves by the pause menu, the second waits for the game's own alert. Both
    // must end on the tournament's screen.
    for (const bool isPatient : {false, true}) {
        SCOPED_TRACE(isPatient);
        phone.way.said = "MatchEventsMessage", phone.way.heard = "MatchMurmursMessage";
        ASSERT_TRUE(round.enter()) << phone.whatIsThere();
        phone.rest(8);
        if (isPatient) {
            EXPECT_TRUE(phone.runUntil([&] { return phone.shows("game", "alert.match-broken"); }, 60))
                << phone.whatIsThere();
            phone.tap(inCapitals(translate("common", "ok")), 4);
        } else {
            phone.press(Key::Back);
            ASSERT_TRUE(phone.shows(pauseModal)) << phone.whatIsThere();
            phone.tap("saveExitButton", 4);
        }
        EXPECT_FALSE(round.mode()) << phone.whatIsThere();
        EXPECT_TRUE(phone.shows(tournamentInfoScreen)) << phone.whatIsThere();
        // Ends the silence, which the next pass sets again before it enters. After the last pass
        // the same round must be playable.
        phone.way.said.clear();
    }
    ASSERT_TRUE(round.enter() && round.waitForTurn()) << phone.whatIsThere();
}

// The first hole of a visit or a later one: the player stands in the menus, and goes on once the hole is whole again.
TEST(TournamentByTouches, AHoleThatDoesNotLoadLeadsOut) {
    LogCapture log;
    Phone phone;
    RoundByTouches round(phone);
    const Folder damage = phone.shelf.part<DataFolder>().inside("damage");
    // A file written to this folder takes the place of the game's own, and removing it brings the
    // good one back.
    phone.world.part<Content>().add(std::make_shared<ContentFolder>(damage.at("")));
    const auto info = round.running();
    for (std::size_t hole : {0, 1}) {
        SCOPED_TRACE(hole);
        const auto& planned = info->config->divisions[0].stages[0].holeInfo.at(hole);
        // Hole 3 gives "Hole03.blueprint", with the number filled up to two digits.
        const std::string file = "blueprints/Blueprints/Courses/" + planned.configItem->asset + "/Hole" +
                                 formatted("%02d", planned.hole) + ".blueprint";
        damage.write(file, "nonsense");
        // Blueprints already read are kept, so they must be forgotten after the damage and again
        // after the repair, or the change on the disk would go unnoticed.
        phone.world.part<Blueprints>().forget();
        // The first hole fails on entering. For the second, the first has to be played out: on a
        // turn the condition strikes and asks to go on, otherwise waitForTurn(1) taps past the
        // card, until the mode is gone.
        if (hole == 0)
            round.enter();
        else
            phone.runUntil(
                [&] { return round.isTurn() ? (round.hit(), false) : (round.waitForTurn(1), !round.mode()); }, 200);
        phone.rest(3);
        EXPECT_FALSE(round.mode());
        damage.remove(file);
        phone.world.part<Blueprints>().forget();
        ASSERT_TRUE(round.enter() && round.waitForTurn()) << phone.whatIsThere();
        EXPECT_EQ(round.mode()->getCurrentHoleIndex(), int(hole));
        // enter() adds to earlier only when it begins a round, not when it resumes one. One entry
        // after both passes means that no second round was begun.
        EXPECT_EQ(round.earlier.size(), 1u) << "the same round";
    }
}

// In passing, while the player looks at the hole's card.
TEST(TournamentByTouches, APropPinSaysWhatTheHoleHasBrought) {
    Phone phone;
    Inventory& inventory = *phone.onServer().change<User>().inventory;
    inventory.pins["songbird_1"] = std::make_shared<InventoryPin>(InventoryPin{.pinId = "songbird_1", .quantity = 2});
    inventory.selectedBag().selectedPinIds = {"songbird_1"};
    // The pins were changed at the server, so the phone starts again to have them. The round is
    // built afterwards, as its finger and listener need the game that runs then.
    phone.startAnew();
    RoundByTouches round(phone);
    ASSERT_TRUE(round.enter()) << phone.whatIsThere();
    // waitForTurn() would tap the continue button and leave the card, so the strokes are made here
    // by hand.
    EXPECT_TRUE(phone.runUntil(
        [&] {
            if (round.isTurn()) round.hit();
            return phone.canTap("continueButton");
        },
        200));
    EXPECT_TRUE(phone.shows(pinPropConclusionNotificationModal)) << phone.whatIsThere();
    phone.rest(4);
    EXPECT_TRUE(phone.canTap("continueButton")) << "it leaves by itself";
    EXPECT_EQ(phone.user()->inventory->pins.at("songbird_1")->quantity, 1);
}

// Killed in the middle of a practice, or at any moment after the player has left it: the hole that follows counts from
// its first stroke, and the pin is gone once.
TEST(TournamentByTouches, APracticeIsKilledWithTheLastPin) {
    // With -1 the process dies during the practice. From 0 on the practice is left first, and the
    // number says how many frames pass before the kill.
    for (const int framesUntilKilled : {-1, 0, 1, 4, 40}) {
        SCOPED_TRACE(framesUntilKilled);
        Phone phone;
        phone.onServer().change<User>().inventory->specialPins[SpecialPin::PRACTICE_PIN] = 1;
        phone.killAndStart();
        RoundByTouches round(phone);
        ASSERT_TRUE(round.enter() && round.waitForTurn()) << phone.whatIsThere();
        // The wind of the real hole, kept to show that practice hides it and that it is the same
        // after the restart.
        const float wind = round.mode()->getGolfer()->shotSetupData->wind->speed;
        round.mode()->switchPractice(true);
        phone.rest(1);
        ASSERT_TRUE(round.mode()->isPractice());
        EXPECT_NE(round.mode()->getGolfer()->shotSetupData->wind->speed, wind) << "nobody learns the real one";
        round.hit();
        ASSERT_TRUE(round.waitForTurn());
        if (framesUntilKilled >= 0) {
            round.mode()->switchPractice(false);
            for (int i = 0; i < framesUntilKilled; ++i) phone.frame();
        }
        phone.killAndStart();
        round.listen();
        ASSERT_TRUE(round.enter() && round.waitForTurn()) << phone.whatIsThere();
        // The kill may have come before the end of the practice was kept. Then its one stroke is
        // still there and the practice is left now; both ways meet in the checks below.
        if (round.mode()->isPractice()) {
            EXPECT_EQ(round.mode()->getStrokes(), 1);
            round.mode()->switchPractice(false);
            phone.rest(2);
            ASSERT_TRUE(round.waitForTurn()) << round.mode()->getDebuggingInfo();
        }
        EXPECT_FALSE(round.mode()->isPractice());
        EXPECT_EQ(round.mode()->getStrokes(), 0);
        EXPECT_EQ(round.mode()->getGolfer()->shotSetupData->wind->speed, wind);
        EXPECT_EQ(phone.onServer().get<User>().inventory->specialPins[SpecialPin::PRACTICE_PIN], 0);
        round.hit();
        phone.rest(3);
        // The listener skips strokes made in practice, so the tally has the one real stroke alone.
        EXPECT_EQ(round.tally, std::vector<int>{1});
        EXPECT_EQ(RoundByTouches::strokesOn(*round.onServer()), std::vector<int>{1});
    }
}

// The clubs are lent for the round alone, but what the player is given meanwhile is theirs.
TEST(TournamentByTouches, ALockedBagIsLent) {
    Phone phone;
    RoundByTouches round(phone);
    round.running()->config->clubBagId = "heritage";
    const auto own = phone.user()->inventory->selectedBag().selectedClubIds;
    // If the player owned this club already, the checks below could not tell a lent club from an
    // own one.
    ASSERT_FALSE(own.contains("driver_long_morning"));
    ASSERT_TRUE(round.enter() && round.waitForTurn()) << phone.whatIsThere();
    EXPECT_TRUE(round.mode()->clubs()->selectedBag().selectedClubIds.contains("driver_long_morning"));
    // Given to the player in the middle of the round. Putting back an inventory saved at the start
    // would lose it.
    phone.user()->inventory->clubs["wood_willow_bend"] =
        std::make_shared<InventoryClub>(InventoryClub{.clubId = "wood_willow_bend", .level = 1});
    round.hit();
    ASSERT_TRUE(round.waitForTurn());
    phone.press(Key::Back);
    phone.tap("saveExitButton", 4);
    ASSERT_FALSE(round.mode());
    const Inventory& after = *phone.user()->inventory;
    EXPECT_EQ(after.selectedBag().selectedClubIds, own);
    EXPECT_TRUE(after.clubs.contains("wood_willow_bend"));
    EXPECT_FALSE(after.clubs.contains("driver_long_morning"));
}
