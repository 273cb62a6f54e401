/*
 * Plays matches through the screens with touches on simulated phones, and checks what players see
 * from the choice of a tour to the results. Evening takes one phone up to the search for a match,
 * and its play() goes on to the results; TwoTouchingPlayers lets two phones meet on one server.
 * match() reads the game mode of the current world, so with two phones it has to be asked through
 * the player who is meant. Tests that need a certain outcome bring it about on the server with
 * endHole and then watch the phone follow.
 */
#include "../../HolesOnly.h"
#include "../../Phone.h"
#include "../../play/Finger.h"
#include "../../server/OwnContent.h"
#include "EndedHole.h"
#include "TouchingPlayer.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "engine/log/Log.h"
#include "features/h2h/MatchScreens.h"
#include "features/h2h/match/H2HSimultaneousGameModeController.h"
#include "features/h2h/results/MatchResults.h"
#include "features/social/server/Friends.h"
#include "features/social/server/ResidentFriends.h"
#include "features/social/server/Residents.h"
#include "features/social/server/SocialPage.h"
#include "models/User.h"
#include "net/services/MaintenanceService.h"
#include "physics/course/CourseManager.h"
#include "play/modes/GameModeManager.h"
#include "presentation/audio/SoundManager.h"
#include "ui/views/FlowManager.h"
#include "ui/views/UIManager.h"

using namespace Game;

namespace {

// Null while there is no mode or the mode is another one, so conditions that start before the
// match is there have to test it first.
H2HSimultaneousGameModeController* match() {
    return dynamic_cast<H2HSimultaneousGameModeController*>(GameModeManager::getCurrentGameMode());
}

// A player who has just found an opponent.
struct Evening {
    // Stops at the tap on playFlag and does not wait for the match itself, so each test sets its
    // own limit for that.
    explicit Evening(Phone& phone) : phone(phone) {
        phone.reachMenu();
        phone.play("headToHeadButton");
        EXPECT_TRUE(phone.shows(tourSelectionScreen));
        phone.tap("playFlag", 0);
    }
    // Plays on until the match is over; false when it does not go on.
    bool play(double atMost = 600) {
        using State = H2HSimultaneousGameModeController::ModeState;
        // The limit counts game time, and time before the match exists counts too. The frame is
        // the loop's step, so a round cut short by continue still moves the world on. The results
        // are looked for before the finger plays, so it does not touch their screen.
        for (double end = phone.world.time.game + atMost; phone.world.time.game < end; phone.frame()) {
            if (!match()) continue;
            if (match()->modeState() == State::MATCH_RESULTS) return true;
            finger.play();
        }
        return false;
    }
    Phone& phone;
    // The callback holds this, so an Evening has to stay where it was made. It needs phone, which
    // is therefore declared before it.
    Finger finger{phone.world, [this] { phone.frame(); }};
};

}

// Even alone on a fresh server, a player finds an opponent, and stands on the tee within seconds.
TEST(MatchByTouches, FromATourToTheFirstAim) {
    Phone phone;
    Evening evening(phone);
    // The two waits below allow 44 seconds together. Measuring from here is what holds the whole
    // way, search and loading included, to less than 20.
    const double tapped = phone.world.time.game;
    const auto& matches = getService<H2HServiceApi>();
    EXPECT_TRUE(phone.runUntil([&] { return matches.getCurrentMatchSession() != nullptr; }, 4)) << "nobody is there";
    ASSERT_TRUE(phone.runUntil([] { return match() && match()->isInAimState(); }, 40)) << phone.whatIsThere();
    EXPECT_LT(phone.world.time.game - tapped, 20);
}

TEST(MatchByTouches, AStarsGuestPaysNothingAndFindsAPrizeInTheNews) {
    Phone phone;
    phone.reachMenu();
    // Taken before the challenge arrives and compared when the player is already aiming, by which
    // time an entry fee would have been paid.
    const auto coins = phone.user()->globalProgress->virtualCoins;
    phone.asServer(
        [](ServerCall& call) {
            const auto& all = allResidents(call.server);
            // Relies on at least one resident being a star, because the iterator is used without a
            // look at the end.
            const auto star =
                std::ranges::find_if(all, [&](const Resident& each) { return isStar(call.server, each); });
            makeFriends(call, star->id, Friend::Source::ingame, call.server.now());
            call.server.tell(call, ResidentChallenges{star->id});
        },
        3);
    phone.tap("acceptButton");
    ASSERT_TRUE(phone.runUntil([] { return match() && match()->isInAimState(); }, 40)) << phone.whatIsThere();
    EXPECT_EQ(phone.user()->globalProgress->virtualCoins, coins);
    // The last argument settles the outcome: -1 makes the player win, as the news about a won
    // match shows below, and 0 makes a tie in other tests.
    endHole(phone.server, phone.user()->id, -1);
    ASSERT_TRUE(phone.shows(matchResultsScreen)) << phone.whatIsThere();
    EXPECT_EQ(phone.textOf("feeLabel"), "");
    phone.tap("quietButton", 3);
    FlowManager::instance()->loadHyperlink("news");
    phone.tapText("rewards", "vip.match-header");
    EXPECT_TRUE(phone.shows("rewards", "vip.match-won-body")) << phone.whatIsThere();
}

// Nobody hears its first bars again before each stroke.
TEST(MatchByTouches, TheMusicGoesOnFromStrokeToStroke) {
    Phone phone;
    Evening evening(phone);
    ASSERT_TRUE(phone.runUntil([] { return match() && match()->isInAimState(); }, 40)) << phone.whatIsThere();
    phone.rest(2);
    // Switched-off sources are included, so the music is found even if its node is inactive at
    // this moment.
    const auto sources = SoundManager::instance()->node().findAllBelow<AudioSource>(Inactive::Include);
    const auto music = std::ranges::find_if(
        sources, [](AudioSource* each) { return each->clip() && each->clip()->name == "music/fairway"; });
    ASSERT_NE(music, sources.end());
    // Counted after the first aim has begun, so the start of the music itself is left out. If it
    // began again before each stroke, a hole of four strokes would add three plays and go past the
    // two that are allowed.
    const int plays = (*music)->plays();
    EXPECT_TRUE(evening.play());
    EXPECT_LE((*music)->plays(), plays + 2) << "only results have music of their own: a tie's, and the match's";
}

// A tap skips faces, film and countdown, so the player aims sooner. From there on the match goes on as usual.
TEST(MatchByTouches, WhoTapsAimsSooner) {
    Phone phone;
    Evening evening(phone);
    const double tapped = phone.world.time.game;
    const Vec2 middle = phone.world.part<Scenery>().screenSize() / 2.0f;
    ASSERT_TRUE(phone.runUntil(
        [&] {
            // One tap in every 30 frames, held for five: down at frame 60, up at 65, down again at
            // 90. It goes on until the player can aim, so that whatever can be skipped on the way
            // gets a tap.
            const bool isDown = phone.world.time.frame % 30 == 0, isUp = phone.world.time.frame % 30 == 5;
            if (isDown || isUp) evening.finger.touch(isDown ? InputKind::PointerDown : InputKind::PointerUp, middle);
            return match() && match()->isInAimState();
        },
        40))
        << phone.whatIsThere();
    // Half of the 20 seconds that the way may take without taps in the first test.
    EXPECT_LT(phone.world.time.game - tapped, 10);
    EXPECT_TRUE(evening.play()) << match()->getDebuggingInfo();
}

// The player has let the first clock run out, and then closed the game.
TEST(MatchByTouches, WhoComesBackHearsNothingOfAShotThatNobodyPlayed) {
    Phone phone;
    const Evening evening(phone);
    // Shot numbers count from 0, so 1 is the second stroke. Nobody touches the screen here, so it
    // is reached only because the clock of the first one ran out.
    const auto isAiming = [](int strokes) {
        return match() && match()->isInAimState() && match()->getShotNumber() == strokes;
    };
    ASSERT_TRUE(phone.runUntil([&] { return isAiming(1); }, 120)) << phone.whatIsThere();
    phone.killAndStart();
    const std::string tooLate = translate("game", "message.shot-rejected");
    bool isTold = false;
    // The text is looked for on every frame and isTold keeps a hit, so a message that is gone
    // before the aim still counts. The comma leaves the end of the wait to isAiming alone.
    ASSERT_TRUE(phone.runUntil([&] { return (isTold |= phone.findsText(tooLate)), isAiming(1); }, 60))
        << phone.whatIsThere();
    EXPECT_FALSE(isTold);
}

// On a hole whose green is out of reach. How far it is to the cup has not changed, and says nothing of what has happened.
TEST(MatchByTouches, WhoLetsTheTimePassReadsWhichStrokeComes) {
    World shelf;
    const Folder& disk = shelf.part<DataFolder>();
    std::string tours = *Folder("content").read("gamedata/tours.json");
    // Rewrites the start of each matching entry, as from ["whisper", 3, to ["whisper", 1, and
    // leaves the rest of it alone. The search goes on from the place just changed, and since the
    // new text matches neither pattern, the loop comes to an end.
    for (const std::string_view near : {"[\"whisper\", 3,", "[\"whisper\", 4,"})
        for (std::size_t at = 0; (at = tours.find(near, at)) != tours.npos;)
            tours.replace(at, near.size(), "[\"whisper\", 1,");
    GameServer server({.content = contentWith(disk, {{"gamedata/tours.json", tours}}),
                       .made = holesOnly(disk),
                       .bundles = disk.at("bundles").string()});
    Phone phone(server);
    const Evening evening(phone);
    std::string read;
    const auto isAimingAgain = [&] {
        // Keeps the last text that was not empty, because the message may have gone by the time
        // the player can aim.
        if (const std::string text = phone.textOf("preAimMessage"); !text.empty()) read = text;
        return match() && match()->isInAimState() && match()->getShotNumber() == 1;
    };
    ASSERT_TRUE(phone.runUntil(isAimingAgain, 120)) << phone.whatIsThere();
    // Shot number 1 is the second stroke, hence the 2 in the text.
    EXPECT_EQ(read, translate("game", "message.stroke-again", {{"number", "2"}}));
}

// The player has seen the ball fly, but the line hung, and the server heard of no shot.
TEST(MatchByTouches, WhoseShotWasLostReadsItAfterTheWayBack) {
    Phone phone;
    Evening evening(phone);
    ASSERT_TRUE(phone.runUntil([] { return match() && match()->isInAimState(); }, 40)) << phone.whatIsThere();
    phone.link->weather().isHanging = true;
    const std::string id = phone.user()->id, told = translate("game", "message.shot-missed", {{"number", "2"}});
    // Waits for the phone's own count. Where the finger cannot play yet, it lets some time pass
    // and tries again.
    ASSERT_TRUE(evening.finger.until([] { return match()->getShotNumber() == 1; }, 30,
                                     [&] { evening.finger.play() ? void() : evening.finger.wait(1); }));
    // The server has to count a stroke of its own before the line comes back. Only then does the
    // player return to a hole that has moved on without the shot they saw.
    ASSERT_TRUE(phone.runUntil([&] { return runningMatchOf(phone.server, id).sideOf(id)->strokes() == 1; }, 90));
    phone.link->weather() = {};
    phone.killAndStart();
    EXPECT_TRUE(phone.runUntil([&] { return phone.textOf("preAimMessage") == told; }, 30)) << phone.whatIsThere();
    // The text has to last these three seconds too, and the aim may follow only afterwards.
    phone.rest(3);
    EXPECT_EQ(phone.textOf("preAimMessage"), told) << "there is time to read it";
    EXPECT_TRUE(phone.runUntil([] { return match()->isInAimState(); }, 5)) << phone.whatIsThere();
}

// The second time in a row loses the match.
TEST(MatchByTouches, WhoLetsTheTimePassIsWarnedOnce) {
    Phone phone;
    const Evening evening(phone);
    std::vector<std::string> read;
    ASSERT_TRUE(phone.runUntil(
        [&] {
            using State = H2HSimultaneousGameModeController::ModeState;
            // Outside TIMES_UP this only asks whether the results have come. During it the text is
            // collected, and the wait goes on.
            if (!match() || match()->modeState() != State::TIMES_UP)
                return match() && match()->modeState() == State::MATCH_RESULTS;
            // A text that stays for many frames is taken once, as only a change from the last one
            // is added.
            if (const std::string text = phone.textOf("preAimMessage"); read.empty() || read.back() != text)
                read.push_back(text);
            return false;
        },
        200))
        << phone.whatIsThere();
    // Empty texts go only now, because they keep repeats apart while collecting. A warning shown
    // twice with a gap is read as warning, empty, warning, and so still counts as two and fails
    // the comparison.
    std::erase(read, "");
    EXPECT_EQ(read, (std::vector{translate("game", "message.times-up"), translate("common", "label-times-up")}));
}

// The results are part of a match, though the player's document has forgotten it by then.
TEST(MatchByTouches, MaintenanceWaitsUntilThePlayerHasLeftTheResults) {
    Phone phone;
    Evening evening(phone);
    ASSERT_TRUE(phone.runUntil([] { return match() && match()->isInAimState(); }, 40)) << phone.whatIsThere();
    endHole(phone.server, phone.user()->id, 1);
    ASSERT_TRUE(phone.shows(matchResultsScreen)) << phone.whatIsThere();
    MaintenanceStatusUpdatedMessage soon;
    soon.maintenanceStatus = MaintenanceStatus{MaintenanceState::LIMITED};
    // Pushed once, while the results are open. Nothing is sent again when the player leaves them,
    // so the title seen at the end belongs to this same notice.
    phone.server.player(phone.user()->id).push<MaintenanceTopic>(soon);
    phone.rest(5);
    EXPECT_FALSE(phone.shows("system", "maintenance-title"));
    phone.tap("quietButton", 5);
    EXPECT_TRUE(phone.shows("system", "maintenance-title")) << phone.whatIsThere();
}

// Nobody is kept behind the loading picture: the player can give up, the game asks again, and at last it leads home.
TEST(MatchByTouches, AMatchOfWhichNothingIsHeardHasAWayOut) {
    for (const bool isHeardLate : {true, false}) {
        SCOPED_TRACE(isHeardLate);
        Phone phone;
        // What is sent under the first name arrives under the second, so the events of the match
        // do not get through to the game. Clearing said lets them pass again.
        phone.way.said = "MatchEventsMessage", phone.way.heard = "MatchMurmursMessage";
        Evening evening(phone);
        ASSERT_TRUE(phone.runUntil([] { return match() != nullptr; }, 20)) << phone.whatIsThere();
        phone.rest(10);
        phone.press(Key::Back);
        // The player chooses to stay, so what follows is up to the game: it either gets its events
        // after all or gives up by itself.
        phone.tapText("tournaments", "keep-playing");
        if (isHeardLate) phone.way.said.clear();
        const auto isPlaying = [] { return match() && match()->isInAimState(); };
        const bool hasCome = phone.runUntil(isPlaying, 50);
        EXPECT_EQ(hasCome, isHeardLate);
        // Only the round in which nothing is ever heard goes on to the message, the way home and
        // another match.
        if (isHeardLate) continue;
        EXPECT_TRUE(phone.shows("game", "alert.match-broken")) << phone.whatIsThere();
        phone.tap(inCapitals(translate("common", "ok")));
        EXPECT_TRUE(phone.shows(mainMenuScreen)) << phone.whatIsThere();
        phone.way.said.clear();
        // The same phone has to find and reach a new match, which shows that the broken one does
        // not hold the player back.
        Evening next(phone);
        EXPECT_TRUE(phone.runUntil(isPlaying, 50)) << "they can play no more: " << phone.whatIsThere();
    }
}

// The other one may give up while the hole is still loading: then there is nothing to aim at.
TEST(MatchByTouches, OneThatEndsBeforeItsHoleIsThereShowsItsResults) {
    // Made before the phone, so that it also takes in what is logged while the phone starts.
    LogCapture log;
    Phone phone;
    Evening evening(phone);
    // Asks the server and not the phone: the match must exist there to be ended, and the phone
    // should not have its hole yet.
    ASSERT_TRUE(phone.runUntil([&] { return matchPlayedBy(phone.server, phone.user()->id) != nullptr; }, 10));
    endHole(phone.server, phone.user()->id, 1);
    phone.runUntil([] { return match() != nullptr; }, 40);
    // Ten seconds instead of the usual 600, because the results have to come without a hole being
    // played first.
    EXPECT_TRUE(evening.play(10)) << match()->getDebuggingInfo();
    EXPECT_TRUE(phone.shows(matchResultsScreen)) << phone.whatIsThere();
    // Levels rise with their weight, so a line at Error or above fails the test.
    for (auto& [level, line] : log.lines) EXPECT_LT(level, LogLevel::Error) << line;
}

// Holds the shot that the server has for the opponent against the hole that the phone has loaded.
// Had the shot been worked out for another hole, its distance to this cup would not fit the feet
// on the server.
TEST(MatchByTouches, TheComputerPlaysATieBreakerOnItsOwnHole) {
    Phone phone;
    Evening evening(phone);
    ASSERT_TRUE(phone.runUntil([] { return match() && match()->isInAimState(); }, 40)) << phone.whatIsThere();
    const std::string player = phone.user()->id;
    const Failure failure = phone.server.attempt("a tie", [&] { endHole(phone.server, player, 0); });
    ASSERT_FALSE(failure) << failure.message();
    ASSERT_TRUE(phone.shows(holeResultsScreen)) << phone.whatIsThere();
    const MatchHoleInfo next =
        getService<H2HServiceApi>().getCurrentMatchSession()->matchInfo->matchCourseInfo.holes.at(1);
    EXPECT_NE(phone.textOf("holeLabel").find(translate("loading", "hole", {{"hole", std::to_string(next.hole)}})),
              std::string::npos)
        << phone.textOf("holeLabel");
    // Opened on the results on purpose, so that the choice of emojis is there when the next hole
    // comes and has to be gone by the aim.
    phone.tap("chatButton");
    EXPECT_TRUE(phone.canTap("emojiBlueprint"));
    const H2HSide* opponent = nullptr;
    ASSERT_TRUE(phone.runUntil(
        [&] {
            // The hole index is checked first, because lastShot might otherwise still be the one
            // from the first hole. The pointer leads into the server's own match and is read again
            // at the end, so that match has to last until then.
            H2HMatch* onServer = matchPlayedBy(phone.server, player);
            if (!onServer || onServer->holeIndex() != 1) return false;
            opponent = &onServer->other(*onServer->sideOf(player));
            return opponent->lastShot.has_value();
        },
        90));
    ASSERT_TRUE(phone.runUntil([] { return match()->isInAimState(); }, 40)) << phone.whatIsThere();
    EXPECT_FALSE(phone.canTap("emojiBlueprint")) << "what they could have said covers the next hole";
    const Vec3 cup = match()->getGolfer()->ball->holePosition;
    // With 20 feet on the server, the ball may lie from 17 to 23 away from the cup on the phone.
    EXPECT_NEAR(glm::distance(opponent->lastShot->ballSetupData.pos, cup), *opponent->feet, 3);
}

// Nobody sees the sky without a course.
TEST(MatchByTouches, AHoleGoesBehindTheLoadingScreen) {
    Phone phone;
    Evening evening(phone);
    ASSERT_TRUE(phone.runUntil([] { return match() && match()->isInAimState(); }, 40)) << phone.whatIsThere();
    const Ref<Hole> first = CourseManager::instance()->CurrentHole;
    endHole(phone.server, phone.user()->id, 0);
    // The reference turns false when the first hole is gone. At that very moment the covering view
    // must have finished showing, or the player would look at a world without a course.
    ASSERT_TRUE(phone.runUntil([&] { return !first; }, 60)) << match()->getDebuggingInfo();
    const UIView* screen = UIManager::viewOn(LayerType::Notification);
    EXPECT_TRUE(screen && screen->doneShowing) << phone.whatIsThere();
}

// They do not wait for a hole that nobody plays.
TEST(MatchByTouches, WhoGivesUpWhileATieBreakerLoadsSeesTheResults) {
    Phone phone;
    Evening evening(phone);
    ASSERT_TRUE(phone.runUntil([] { return match() && match()->isInAimState(); }, 40)) << phone.whatIsThere();
    endHole(phone.server, phone.user()->id, 0);
    using State = H2HSimultaneousGameModeController::ModeState;
    ASSERT_TRUE(phone.runUntil([] { return match()->modeState() == State::LOAD_TIEBREAKER_HOLE; }, 40));
    // Tries Back again and again, as the button to give up may not be there at the first press.
    // The loop also ends when the hole has loaded, so it cannot hang.
    while (!phone.canTap("plainButton") && match()->modeState() == State::LOAD_TIEBREAKER_HOLE) {
        for (InputKind kind : {InputKind::KeyDown, InputKind::KeyUp}) {
            phone.world.part<Input>().push({.kind = kind, .key = Key::Back});
            phone.frame();
        }
        phone.rest(0.1);
    }
    phone.tap("plainButton", 0);
    // Had the hole been ready by now, the rest would prove nothing about giving up during loading,
    // so the test stops here.
    ASSERT_EQ(match()->modeState(), State::LOAD_TIEBREAKER_HOLE);
    EXPECT_TRUE(phone.runUntil([] { return match()->modeState() == State::MATCH_RESULTS; }, 1))
        << match()->getDebuggingInfo();
    EXPECT_TRUE(phone.shows(matchResultsScreen)) << phone.whatIsThere();
    phone.rest(3);
    phone.tap("quietButton");
    EXPECT_TRUE(phone.shows(tourSelectionScreen)) << phone.whatIsThere();
}

// The result says who has won, and the purse is there. The player takes a revenge, gives that one up, and is back among
// the tours.
TEST(MatchByTouches, OneAfterTheOtherUpToTheTours) {
    Phone phone;
    Evening evening(phone);
    // After a timeout there may be no match left, so the message checks before it asks for
    // details.
    ASSERT_TRUE(evening.play()) << (match() ? match()->getDebuggingInfo() : "no match");
    ASSERT_TRUE(phone.shows(matchResultsScreen)) << phone.whatIsThere();
    phone.rest(2);
    // The phone's own copy of the balance must have caught up with the server's by now.
    EXPECT_EQ(phone.user()->globalProgress->virtualCoins, phone.onServer().get<User>().globalProgress->virtualCoins);
    const std::string first = match()->getDebuggingInfo();
    phone.tap("nextButton", 0);  // without tickets there is only one way to pay
    // The finished match may still be the current mode for a while. The aim is what tells the
    // revenge from it.
    const bool isOn = phone.runUntil([&] { return match() && match()->isInAimState(); }, 60);
    ASSERT_TRUE(isOn) << phone.whatIsThere();
    phone.tap("settingsButton");
    phone.tap("plainButton");
    ASSERT_TRUE(phone.shows(matchResultsScreen)) << match()->getDebuggingInfo();
    phone.rest(2);
    phone.tap("quietButton");
    EXPECT_TRUE(phone.shows(tourSelectionScreen)) << phone.whatIsThere();
}

namespace {

// Two phones that share one run. Ada's frame drives both: bob is made with her, and the callbacks
// of both players call ada.frame(). She has to be declared first because bob takes her address,
// and the callbacks hold this, so the pair must not be moved.
struct TwoTouchingPlayers {
    Phone ada, bob{{.with = &ada}};
    std::array<TouchingPlayer, 2> players{TouchingPlayer(ada, [this] { ada.frame(); }),
                                          TouchingPlayer(bob, [this] { ada.frame(); })};

    // Both reach the tours before either taps, so that neither starts looking while the other is
    // still on the way.
    void meet() {
        for (auto& player : players) player.phone.play("headToHeadButton");
        for (auto& player : players) player.phone.tap("playFlag", 0);
    }
    H2HMatch* matchOnServer() { return matchPlayedBy(ada.server, ada.user()->id); }
    // The match on the server can be null, before it is made and after it is over. Whoever reads
    // its sides has to ask this first.
    bool areOnHole() { return players[0].isOnHole() && players[1].isOnHole() && matchOnServer(); }
    bool areAtResults() { return players[0].isAtResults() && players[1].isAtResults(); }
    // Each has seen as many and the same shots as the other has played, and both balls lie still
    // on both phones. Before that, a difference in position may only mean that one phone is a
    // little behind.
    bool haveSeenAllShots() {
        return players[0].seen == players[1].played && players[1].seen == players[0].played &&
               std::ranges::all_of(players, [this](auto& player) {
                   return !player.ballOf(ada.user()->id).isBallInMotion() &&
                          !player.ballOf(bob.user()->id).isBallInMotion();
               });
    }
    void expectSameStrokes() {
        for (const H2HSide& side : matchOnServer()->sides)
            for (auto& player : players)
                ASSERT_EQ(player.strokesOf(side.userId), player.wordsFor(side.strokes(), side.isHoled));
    }
    void expectSameBalls() {
        for (const H2HSide& side : matchOnServer()->sides)
            if (side.lastShot && !side.isHoled && !side.isOutOfPlay)  // a lost one lies there for a while
                EXPECT_LT(
                    glm::distance(players[0].ballOf(side.userId).position(), players[1].ballOf(side.userId).position()),
                    0.1f);
    }
    // Adds up what the server holds for both, so a phone that lags behind does not disturb the
    // sum.
    std::int64_t coins() {
        std::int64_t all = 0;
        for (auto& player : players) all += player.phone.onServer().get<User>().globalProgress->virtualCoins;
        return all;
    }
};

}

// Each sees all that the other does, and both the same end: on the hole, or on the second one after it.
TEST(MatchByTouches, TwoPlayersSeeTheSameMatch) {
    for (const int tieBreakers : {0, 2}) {
        SCOPED_TRACE(tieBreakers);
        TwoTouchingPlayers two;
        auto& [ada, bob] = two.players;
        if (tieBreakers == 0) bob.strength = 0.5f;  // needs more strokes
        // Taken before either has paid. If both pay 100, the sum is 200 lower during the match,
        // and the winner's purse of 200 brings it back to this number.
        const std::int64_t coins = two.coins();
        two.meet();
        for (const double end = two.ada.world.time.real + 900; two.ada.world.time.real < end && !two.areAtResults();) {
            two.ada.frame();
            if (!two.areOnHole()) continue;
            // Fetched anew on every frame, since the server may drop the match between two of
            // them.
            H2HMatch& match = *two.matchOnServer();
            // What the hole needs for a tie: the same number for both. The first hole after it is played by nobody.
            if (match.holeIndex() == 0 && tieBreakers > 0 && match.holeEndsAt)
                for (H2HSide& side : match.sides) side.isHoled = true, side.awaited.shotIndex = 3;
            // With two tie-breakers nobody acts on hole 1, so its clock runs out for both and hole
            // 2 has to decide.
            if (match.holeIndex() == 1 && tieBreakers > 1) continue;
            for (auto& player : two.players) player.act();
            // A player's act() can pass frames through its callback, so the match may have ended
            // since the check above.
            if (!two.matchOnServer() || !two.haveSeenAllShots()) continue;
            // With tie-breakers the sides on the server were changed by hand, so their strokes
            // need not fit what the phones have counted.
            if (tieBreakers == 0) two.expectSameStrokes();
            two.expectSameBalls();
            if (HasFatalFailure()) return;
        }
        ASSERT_TRUE(two.areAtResults()) << ada.speaks([] { return match()->getDebuggingInfo(); });
        EXPECT_EQ(ada.played, bob.seen);
        EXPECT_EQ(bob.played, ada.seen);
        // Each session is fetched in its own player's world, as the service found depends on which
        // world is current.
        const auto adas = ada.speaks([] { return getService<H2HServiceApi>().getCurrentMatchSession(); });
        const auto bobs = bob.speaks([] { return getService<H2HServiceApi>().getCurrentMatchSession(); });
        EXPECT_EQ(ada.match()->getGolfer()->ball->shotRecorder->replay->matchId, adas->matchInfo->id);
        EXPECT_EQ(adas->winningUserId(), bobs->winningUserId());
        EXPECT_FALSE(adas->winningUserId().empty());
        // Holes count from 0, so the number of tie-breakers is also the index of the last hole.
        EXPECT_EQ(adas->log.lastHoleCompleteEvent()->holeIndex, tieBreakers);
        const MatchHoleInfo& last = adas->matchInfo->matchCourseInfo.holes.at(std::size_t(tieBreakers));
        EXPECT_EQ(ada.speaks([] { return GolfGameSettings::instance()->startingPin; }), last.pin) << "what is judged";
        two.ada.rest(8);
        EXPECT_EQ(two.coins(), coins) << "the purse is what both have paid";
        // A failed round ends the test, so the second one does not bury its messages under more.
        if (HasFailure()) return;
    }
}
