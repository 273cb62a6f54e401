/*
 * Plays golf on a simulated phone by touches, keeps shots as replays and checks what the player
 * can then do with them: list, rename, sort, delete, watch, share, and be told that one is
 * damaged. A shot has to be hit and kept before the list has a row for it. keptShots and keptShot
 * then fetch the summaries and the recorded data, and what the screen shows is compared with
 * these. While a replay runs, the tests wait for its mode to reach a given state and use the
 * return to INTRO as the sign that it is over.
 */
#include "../../Switches.h"
#include "../../WaitFor.h"
#include "../../engine/film/SeenFilm.h"
#include "FilmFolder.h"
#include "Keeper.h"
#include "core/text/Translation.h"
#include "engine/device/Device.h"
#include "engine/picture/GraphicsDevice.h"
#include "features/replay/KeepShotButton.h"
#include "features/replay/ReplayShotData.h"
#include "features/replay/list/PlayedReplay.h"
#include "features/replay/list/ReplayRename.h"
#include "features/replay/list/ReplayRow.h"
#include "features/replay/list/ReplayScreenController.h"
#include "features/replay/server/KeptReplays.h"
#include "ui/widgets/BadgeController.h"

using namespace Game;
using enum RecordedShotMode::ReplayModeState;

TEST(ReplaysByTouches, AKeptShotIsFoundNamedMarkedAndDeleted) {
    Keeper ada;
    Phone& phone = ada.phone;
    // Uses up a whole turn at each call: it waits for the turn, hits, waits until the keep button
    // can be tapped, and then reports whether the message panel beneath that button has an alpha
    // above zero. The first call expects the panel, the second, after a shot has been kept,
    // expects none.
    const auto readsWhatTheButtonDoes = [&] {
        EXPECT_TRUE(ada.round.waitForTurn()) << phone.whatIsThere();
        ada.round.hit();
        EXPECT_TRUE(phone.runUntil([&] { return phone.canTap("keepButton"); }, 10)) << phone.whatIsThere();
        return Finger::findBelow(phone.world.find<KeepShotButton>()->node(), "messagePanel")
                   ->get<CanvasGroup>()
                   ->alpha() > 0;
    };
    EXPECT_TRUE(readsWhatTheButtonDoes());
    ada.keepNextShot();
    EXPECT_FALSE(readsWhatTheButtonDoes()) << "who knows it sees the ball";
    const auto kept = keptShots(phone);
    // A fatal check, because the lines below index kept[0].
    ASSERT_EQ(kept.size(), 1u);
    EXPECT_TRUE(kept[0]->isCompatible);
    // The new replay counts as unseen. AKeptShotIsSeenAgain checks that this list is empty once
    // the replay has been opened.
    EXPECT_EQ(phone.user()->clientSettings->unseenReplays, std::vector{kept[0]->replayId});
    const auto shot = keptShot(phone, kept[0]->replayId);
    ASSERT_TRUE(shot && shot->isDataValid());
    // Bounds the size of the record: the actions of one shot stay below 200.
    EXPECT_LT(shot->userActions.size(), 200u);
    // Starts at 1 because each action is compared with the one before it. Equal times are allowed,
    // but going back is not.
    for (std::size_t i = 1; i < shot->userActions.size(); ++i)
        EXPECT_LE(shot->userActions[i - 1]->time, shot->userActions[i]->time) << i;

    ada.openList();
    EXPECT_TRUE(phone.findsText(kept[0]->replayShotName)) << phone.whatIsThere();
    EXPECT_EQ(phone.textOf("replayQuantityLabel"), "1/30");
    phone.tap("editButton");
    ASSERT_TRUE(phone.shows(replayRenameModal));
    phone.type("The long one");  // in place of the old name
    phone.press(Key::Enter);
    EXPECT_TRUE(phone.findsText("The long one")) << phone.whatIsThere();
    phone.tap("favoriteButton");
    // Fetched anew, since kept was read before the name and the mark changed.
    const auto now = keptShots(phone);
    ASSERT_EQ(now.size(), 1u);
    EXPECT_EQ(now[0]->replayShotName, "The long one");
    EXPECT_TRUE(now[0]->isFavorite);

    // The mark and the new name do not protect a replay: selecting everything and deleting takes
    // it too, and the server's list has to be empty as well as the screen.
    phone.tap("selectAll");
    phone.tap("deleteButton");
    phone.tapText("replay", "delete");
    EXPECT_TRUE(phone.findsText("replay.none") || phone.shows("replay", "none")) << phone.whatIsThere();
    EXPECT_TRUE(keptShots(phone).empty());
}

TEST(ReplaysByTouches, TheListIsNewUntilItWasOpened) {
    Phone phone;
    phone.reachMenu();
    // Goes by the presence of a badge on a node named replayCount. The number on the badge is not
    // looked at.
    const auto isNew = [&] {
        return std::ranges::any_of(phone.world.findAll<BadgeController>(),
                                   [](auto* badge) { return badge->node().name() == "replayCount"; });
    };
    EXPECT_TRUE(isNew());
    phone.tap("replaysButton");
    ASSERT_TRUE(phone.shows(replayScreen)) << phone.whatIsThere();
    phone.press(Key::Back);
    EXPECT_FALSE(isNew());
    // Having opened the list must be remembered beyond a restart, so the badge is looked for again
    // after the phone starts anew.
    phone.startAnew();
    phone.reachMenu();
    EXPECT_FALSE(isNew());
}

// The list in full: sorted in each way, and deleted with a failure in the middle.
TEST(ReplaysByTouches, ThirtyShotsAreSortedAndDeleted) {
    Keeper ada;
    Phone& phone = ada.phone;
    ada.keepNextShot();
    const auto first = keptShots(phone);
    ASSERT_EQ(first.size(), 1u);
    const auto shot = keptShot(phone, first[0]->replayId);
    // One shot has been kept already, so 29 more make the 30 that the label calls full.
    for (int i = 1; i < 30; ++i) {
        // Names come in mixed order without repeats: 7 and 30 share no factor, so i = 1, 2, 5 give
        // 107, 114, 105. Three digits throughout make the order of the text that of the numbers.
        shot->defaultShotName = "Shot " + std::to_string(100 + i * 7 % 30);
        // Gives four course names that recur, 3, 2, 1, 0 for i = 1 to 4, so sorting by course has
        // to cope with equal keys.
        shot->courseConfig->courseDisplayName = "Course " + std::to_string(i * 11 % 4);
        if (i % 3 == 0) shot->gameModeData = std::make_shared<H2HReplayGameModeData>();
        const auto saved = getService<ReplayServiceApi>().saveShotReplay(shot);
        // The same shot object is changed and saved again in the next pass, so the save has to be
        // finished first. Its value is the id by which the replay is marked on the next line.
        ASSERT_TRUE(phone.runUntil([&] { return saved.isResolved(); }, 10)) << i;
        // Marks five of them, i = 5, 10, 15, 20 and 25, so that sorting by favorite has two groups
        // to part.
        if (i % 5 == 0) getService<ReplayServiceApi>().setFavoriteShotReplay(saved.value(), true).ifPossible();
        phone.rest(1);
    }
    ada.openList();
    EXPECT_EQ(phone.textOf("replayQuantityLabel"), "30/30");

    // The keys are in the order in which taps on the sort button go through the sorts: sorts[i] is
    // compared after i taps. All keys are text, so the dates compare rightly as long as their
    // counts have the same number of digits.
    const std::vector<std::function<std::string(const ReplayShotSummary&)>> sorts{
        [](auto& kept) { return std::to_string(kept.createdDate->time_since_epoch().count()); },
        [](auto& kept) { return std::string(enumText(kept.gameModeType)); },
        [](auto& kept) { return inCapitals(kept.replayShotName); },
        [](auto& kept) { return inCapitals(kept.courseDisplayName); },
        [](auto& kept) { return std::to_string(kept.isFavorite); }};
    for (std::size_t i = 0; i < sorts.size(); ++i) {
        for (const char* turned : {"", "order"}) {
            if (*turned) phone.tap(turned);
            // The map orders the rows by the height of their centers, so the order in which
            // findAll returns them does not matter. Inactive rows are left out, as they are not on
            // the screen.
            std::map<float, std::string> seen;  // from the bottom up
            for (ReplayRow* row : phone.world.findAll<ReplayRow>())
                if (row->node().isActiveInTree())
                    seen[Element::of(row->node())->worldRect().center().y] = sorts[i](*row->value().summary);
            // Too few rows would pass as sorted whatever their order, so at least five different
            // heights are required.
            ASSERT_GT(seen.size(), 4u);
            std::vector<std::string> column;
            for (auto& [place, key] : seen) column.push_back(key);
            // Either direction will do, because the one in force carries over from sort to sort. A
            // column of equal keys counts as both.
            const bool isUp = std::ranges::is_sorted(column), isDown = std::ranges::is_sorted(column, std::greater<>());
            EXPECT_TRUE(isUp || isDown) << i << turned;
        }
        phone.tap("sort");
    }

    int deletions = 0;
    // Sees the messages the phone sends and counts the deletions among them; the count rises only
    // for a deletion, as the first half of the condition is tested first. At the fourth it sets up
    // the refusal. Later deletions count on past four, so the second attempt does not bring the
    // refusal back.
    phone.way.isAsked = [&](const std::string& message) {
        if (message.find("DeleteReplayShotCommand") == message.npos || ++deletions != 4) return;
        phone.server.faults.refusedCommands["DeleteReplayShotCommand"] = {"no", "NOT_NOW", ""};
    };
    phone.tap("selectAll");
    phone.tap("deleteButton");
    phone.tapText("replay", "delete");
    phone.tap(inCapitals(translate("common", "ok")));  // the fourth did not work; the others are still selected
    // The refusal stays in force until it is removed, and would also stop the second attempt.
    phone.server.faults.refusedCommands.clear();
    // Three deletions went through before the fourth was refused, and none after it: 30 - 3 = 27.
    EXPECT_EQ(phone.textOf("replayQuantityLabel"), "27/30");
    // There is no tap on selectAll here: the 27 that remain have to be still selected for this to
    // empty the list.
    phone.tap("deleteButton");
    phone.tapText("replay", "delete");
    EXPECT_TRUE(phone.runUntil([&] { return phone.shows("replay", "none"); }, 20)) << phone.whatIsThere();
}

// Twice the same, and once more after the player has left in the middle: each time the ball rests where it did. Nobody
// waits as long as the player has thought.
TEST(ReplaysByTouches, AKeptShotIsSeenAgain) {
    Keeper ada;
    Phone& phone = ada.phone;
    ASSERT_TRUE(ada.round.waitForTurn()) << phone.whatIsThere();
    // A long pause before the shot becomes part of what is kept. Below, the replay has to reach
    // PLAYING_SHOT within 20, so it cannot be repeating these 30 in full.
    phone.rest(30);
    ada.keepNextShot();
    const auto kept = keptShots(phone);
    ASSERT_EQ(kept.size(), 1u);
    const auto shot = keptShot(phone, kept[0]->replayId);
    ada.openList();
    phone.tap(kept[0]->replayShotName);
    ASSERT_TRUE(phone.runUntil([&] { return isShownShotIn(INTRO); }, 30)) << phone.whatIsThere();
    // Opening the replay is enough to take it off the unseen list; it has not been watched yet.
    EXPECT_TRUE(phone.user()->clientSettings->unseenReplays.empty());

    std::vector<std::string> log;
    for (int time = 0; time < 2; ++time) {
        phone.tap("watchButton");
        ASSERT_TRUE(phone.runUntil([&] { return isShownShotIn(PLAYING_SHOT); }, 20)) << phone.whatIsThere();
        ASSERT_TRUE(phone.runUntil([] { return !isFlying(); }, 40));
        // Read as soon as the ball stops and before the wait for INTRO, while the replayed shot is
        // still what is shown.
        const Vec3 rest = shownShot()->getGolfer()->ball->position();
        EXPECT_LT(glm::distance(rest, shot->shotReplayData->lastSnapshot().position), 0.1f);
        ASSERT_TRUE(phone.runUntil([&] { return isShownShotIn(INTRO); }, 30));
        // The first pass has nothing to compare with; the second has to carry out the same actions
        // in the same order.
        if (time > 0) EXPECT_EQ(shownShot()->playedActions(), log);
        log = shownShot()->playedActions();
        phone.rest(1);
    }
    EXPECT_EQ(log.back(), "TakeShot");
    // Lets the replay run on a little before it is left. The first Back leads to INTRO, and
    // another one to the list.
    phone.tap("watchButton", 6);
    phone.press(Key::Back);
    ASSERT_TRUE(phone.runUntil([&] { return isShownShotIn(INTRO); }, 5));
    phone.press(Key::Back);
    EXPECT_TRUE(phone.shows(replayScreen)) << phone.whatIsThere();
    EXPECT_FALSE(shownShot());
}

// Ten times the same; left in each of its phases, it begins anew, and at the end nothing of it is left.
TEST(ReplaysByTouches, AKeptShotIsSeenTenTimesAndLeftAtAnyMoment) {
    Keeper ada;
    Phone& phone = ada.phone;
    ada.keepNextShot();
    ada.openList();
    phone.tap("ReplaysRow");
    // Waits for a state and tells whether it came in time. A phase that begins and ends between
    // two looks would be missed.
    auto reaches = [&](RecordedShotMode::ReplayModeState state, double atMost = 60) {
        return phone.runUntil([&] { return isShownShotIn(state); }, atMost);
    };
    ASSERT_TRUE(reaches(INTRO)) << phone.whatIsThere();
    std::vector<std::string> log;
    for (int time = 0; time < 10; ++time) {
        phone.tap("watchButton");
        // The order matters: INTRO is the state the replay starts from, so it proves the end only
        // once PLAYING_SHOT has been seen.
        ASSERT_TRUE(reaches(PLAYING_SHOT) && reaches(INTRO)) << time;
        if (time > 0) EXPECT_EQ(shownShot()->playedActions(), log) << time;
        log = shownShot()->playedActions();
    }
    // The phases stand in the order in which a replay goes through them, and each pass starts a
    // new replay to be left there. The tap is followed by no wait, or the early phases could be
    // over before the first look.
    for (const auto phase : {WATCH, PREAIM_WAIT, AIM_WAIT, SWING_WAIT, PLAYING_ACTIONS, PLAYING_SHOT}) {
        phone.tap("watchButton", 0);
        ASSERT_TRUE(reaches(phase)) << int(phase);
        phone.press(Key::Back);
        // The limit is 1 and not the usual 60, so that the replay must be broken off and cannot
        // simply run to its end.
        EXPECT_TRUE(reaches(INTRO, 1)) << int(phase);
        phone.rest(1);
    }
    phone.press(Key::Back);
    ASSERT_TRUE(phone.shows(replayScreen)) << phone.whatIsThere();
    // Gives the world time to remove what belonged to the replay before it is searched for
    // leftovers.
    phone.rest(2);
    EXPECT_TRUE(phone.world.findAll<Golfer>().empty());
    EXPECT_TRUE(phone.world.findAll<Ball>().empty());
    EXPECT_TRUE(phone.world.findAll<ReplayShotGameModeController>().empty());
    EXPECT_TRUE(GameStateManager::instance()->getGameStates().empty());
}

// The same with a putt of a match.
TEST(ReplaysByTouches, APuttOfAMatchIsSeenAgain) {
    Phone phone;
    phone.reachMenu();
    phone.play("headToHeadButton");
    phone.tap("playFlag", 0);
    Finger finger(phone.world, [&] { phone.frame(); });
    // The third argument plays on until a putt is possible: play() acts if it can, and otherwise
    // one frame goes by. The comma with false only gives both sides of || a truth value.
    ASSERT_TRUE(finger.until([&] { return finger.canPutt(); }, 300, [&] { finger.play() || (phone.frame(), false); }));
    finger.putt();
    ASSERT_TRUE(phone.runUntil(isFlying, 10));
    phone.tap("keepButton");
    std::vector<std::shared_ptr<ReplayShotSummary>> kept;  // after what is shown of the end
    // Asks up to 20 times and stops at the first answer that holds a replay. If none comes, the
    // check below fails before kept[0] is used.
    for (int i = 0; i < 20 && kept.empty(); ++i) phone.rest(1), kept = keptShots(phone);
    ASSERT_EQ(kept.size(), 1u);
    EXPECT_EQ(kept[0]->gameModeType, GameModeType::H2H);
    const auto shot = keptShot(phone, kept[0]->replayId);
    ASSERT_TRUE(shot && shot->isDataValid());
    // Goes straight to the list from within the match, without finishing it or passing through the
    // menu.
    FlowManager::instance()->loadFrontEndScreen(replayScreen);
    ASSERT_TRUE(phone.shows(replayScreen)) << phone.whatIsThere();
    phone.tap(kept[0]->replayShotName);
    phone.tap("watchButton");
    ASSERT_TRUE(phone.runUntil(isFlying, 60)) << phone.whatIsThere();
    ASSERT_TRUE(phone.runUntil([] { return !isFlying(); }, 40));
    EXPECT_LT(glm::distance(GolfGameModeBaseDriver::running()->getGolfer()->ball->position(),
                            shot->shotReplayData->lastSnapshot().position),
              0.1f);
}

// The film that the player gets, from the banner to the ball in the cup, as another program sees it. With
// SHOT_FILM=shot.webm it is as large as players get it, and is kept there.
TEST(ReplaysByTouches, ASharedShotIsAFilmThatOthersOpen) {
    Keeper ada;
    Phone& phone = ada.phone;
    std::shared_ptr<ReplayShotData> holed;
    // The loop has no step of its own: putts rises in the check of the list's size. Other strokes
    // are played but not counted, so the limit of five applies to putts alone.
    for (std::size_t putts = 0; putts < 5 && !holed;) {
        ASSERT_TRUE(ada.round.waitForTurn()) << phone.whatIsThere();
        const bool isPutt = ada.round.finger->canPutt();
        ada.round.hit();
        if (!isPutt) continue;
        ASSERT_TRUE(phone.runUntil(isFlying, 10));
        phone.tap("keepButton");
        std::vector<std::shared_ptr<ReplayShotSummary>> kept;
        // Waits until there are more replays than putts counted so far. With one putt counted, a
        // list of one is still the old one, and the loop goes on until it holds two.
        for (int i = 0; i < 20 && kept.size() <= putts; ++i) phone.rest(1), kept = keptShots(phone);
        ASSERT_EQ(kept.size(), ++putts);
        // Looks through the whole list, so it does not matter where in it the newest replay
        // stands.
        for (auto& each : kept)
            if (const auto shot = keptShot(phone, each->replayId); shot->shotReplayData->results.isBallInCup)
                holed = shot;
    }
    ASSERT_TRUE(holed);

    const FilmFolder folder(phone.shelf.part<DataFolder>().at("home"));
    const char* const keptAs = switches::shotFilm.text();
    // Without the switch the picture has an eighth of the width and height: 1080 / 8 = 135 and
    // 1920 / 8 = 240.
    const int part = keptAs ? 1 : 8;
    // The new size is set before the phone starts anew and the replay is loaded, so that the whole
    // film is drawn in it.
    phone.world.part<Graphics>().use(
        std::make_shared<GraphicsDevice>(GraphicsDevice::Settings{.width = 1080 / part, .height = 1920 / part}));
    phone.startAnew();
    FlowManager::instance()->loadGameMode(replayShotGameMode, PlayedReplay{holed});
    phone.tap("shareButton");
    phone.tap("flagButton", 0);  // to go on
    ASSERT_TRUE(phone.runUntil([&] { return isShownShotIn(WATCH); }, 5)) << phone.whatIsThere();
    // The clock runs from WATCH to the return to INTRO, share screen included. The film has to be
    // as long as that, to within half a second.
    const double began = phone.world.time.real;
    ASSERT_TRUE(phone.runUntil([&] { return isShownShotIn(SHARE_SCREEN); }, 60)) << phone.whatIsThere();
    ASSERT_TRUE(phone.runUntil([&] { return isShownShotIn(INTRO); }, 10)) << phone.whatIsThere();
    const double length = phone.world.time.real - began;
    // The file may appear later than INTRO does, so frames go on until the folder holds something.
    // The count of films is checked only after a further rest.
    ASSERT_TRUE(waitFor([&] { return !Folder(folder.films).files().empty(); }, [&] { phone.frame(); }));
    phone.rest(1);
    const auto films = Folder(folder.films).files();
    ASSERT_EQ(films.size(), 1u);
    EXPECT_TRUE(phone.findsText(translate("replay", "film.title"))) << phone.whatIsThere();
    EXPECT_EQ(Device::current().clipboard(), (folder.films / films[0]).string());
    // copy_file throws if the target exists, so a film from an earlier run has to be moved away
    // first.
    if (keptAs) std::filesystem::copy_file(folder.films / films[0], keptAs);

    const SeenFilm film(folder.films / films[0]);
    EXPECT_TRUE(film.isWhole());
    // At full size the film has half the width and height of the screen. At the small size it
    // keeps the height of 240, and its width is 134, the even number below 135.
    EXPECT_EQ(film.size(), keptAs ? std::pair(540, 960) : std::pair(134, 240));
    EXPECT_NEAR(film.length, length, 0.5);
    // More than ten pictures for each second of film: one of 12 seconds needs over 120.
    EXPECT_GT(double(film.moments.size()), film.length * 10);
}

// Whatever has happened to the shot, the player reads that it cannot be shown, and is back in the list.
TEST(ReplaysByTouches, ADamagedShotIsNotPlayed) {
    Keeper ada;
    Phone& phone = ada.phone;
    ada.keepNextShot();
    const auto kept = keptShots(phone);
    ASSERT_EQ(kept.size(), 1u);
    // The intact text is taken before anything is changed, and each kind of damage starts from it,
    // so that they do not add up.
    const std::string id = kept[0]->replayId, whole = phone.onServer().get<ReplayRecord>(id).shot.text;
    ada.openList();
    // Hides a field by changing the first letter of its name: "balls" becomes "?alls". The text
    // keeps its length and its structure as JSON, so only the missing field can be what is
    // noticed.
    const auto without = [&](const std::string& name) {
        auto text = whole;
        for (std::size_t at = 0; (at = text.find(name, at)) != text.npos; ++at) text[at + 1] = '?';
        return text;
    };
    for (const std::string& text :
         {without("\"balls\""), without("\"shotReplayData\""), without("\"userActions\""), std::string("{}")}) {
        // Changes the record on the server while the phone has its list open; the row is still
        // there to be tapped under its old name.
        phone.onServer().change<ReplayRecord>(id).shot.text = text;
        phone.tap(kept[0]->replayShotName);
        EXPECT_TRUE(phone.findsText(translate("replay", "error.corrupt"))) << phone.whatIsThere();
        phone.press(Key::Back);
        ASSERT_TRUE(phone.shows(replayScreen)) << phone.whatIsThere();
    }
    // This time the entry in the list is changed and not the shot. The row itself then has to say
    // so before anybody opens it.
    phone.onServer().change<KeptReplay>(id).ground = "another";
    keptShots(phone);  // the list is asked for anew
    phone.press(Key::Back);
    phone.tap("replaysButton");
    EXPECT_TRUE(phone.shows("replay", "item.corrupt"));
    phone.tapText("replay", "item.corrupt");
    EXPECT_TRUE(phone.findsText(translate("replay", "error.corrupt"))) << phone.whatIsThere();
}
