/*
 * Checks which release of the holes a player gets while the host keeps making new ones. A test
 * typically notes released(), changes hole files with make(), lets game time pass until the number
 * rises, and then compares loaded() with the number before or after. A round or kept shot brings
 * back the release it began on, new rounds take the newest one, and events/release.json holds
 * players where they are. The waits let the server notice and pack a change, so assertions about a
 * new release have to come after them.
 */
#include "KeptGround.h"

#include "../features/tutorial/Newcomer.h"
#include "engine/log/Log.h"
#include "features/replay/play/ReplayShotGameModeController.h"
#include "net/services/BuildSettings.h"
#include "physics/course/HolePlaces.h"

using namespace Game;

// The way to a server, on which the first answer about a file is broken.
struct BrokenOnce final : NetworkLink {
    BrokenOnce(std::shared_ptr<NetworkLink> way, std::string file) : way(std::move(way)), file(std::move(file)) {}
    Promise<HttpResponse> send(HttpRequest request) override {
        // The count rises just for requests whose address ends with the file, as the comparison
        // comes first. So the first of these gets a 502 without reaching the real link, and the
        // second goes through.
        const bool breaks = request.url.ends_with(file) && ++timesAsked == 1;
        return breaks ? Promise<HttpResponse>::resolved(HttpResponse{.status = 502}) : way->send(std::move(request));
    }
    std::unique_ptr<Socket> open(SocketRequest request, SocketEvents events) override {
        return way->open(std::move(request), std::move(events));
    }
    void deliver() override { way->deliver(); }

    const std::shared_ptr<NetworkLink> way;
    const std::string file;
    int timesAsked = 0;
};

// Both holes of the cup change in the middle of a round. The round goes on over the old ones, even
// after a restart, and so does the replay of a shot kept before the change. A round of another
// series gets the new ones.
TEST_F(KeptGround, ARoundIsPlayedToItsEndOnTheHolesOnWhichItBegan) {
    const int before = released();
    ASSERT_TRUE(round->enter());
    ASSERT_TRUE(round->waitForTurn()) << phone->whatIsThere();
    EXPECT_EQ(loaded(), before);
    const Vec3 cup = cupInPlay();
    round->hit();
    ASSERT_TRUE(phone->runUntil(isFlying, 10));
    phone->tap("keepButton");
    ASSERT_TRUE(round->waitForTurn());

    make("heron", 1, 5), make("whisper", 3, 4);
    phone->rest(190);
    const int after = released();
    ASSERT_GT(after, before);
    // The first pass goes on in the running game. The second begins with a restart, which loads
    // the newest release, so entering the round has to bring the older one back.
    for (const bool isAfterNewStart : {false, true}) {
        if (isAfterNewStart) {
            start();
            EXPECT_EQ(loaded(), after);
            ASSERT_TRUE(round->enter());
        }
        ASSERT_TRUE(round->waitForTurn()) << phone->whatIsThere();
        // Compared exactly, as the same release must put the cup at the very same place.
        EXPECT_EQ(cupInPlay(), cup);
        EXPECT_EQ(loaded(), before);
        const int had = strokes();
        round->hit();
        ASSERT_TRUE(round->waitForTurn()) << phone->whatIsThere();
        EXPECT_EQ(strokes(), had + 1);
    }
    std::set<int> holes;
    // Ends when no further turn comes, which is how the round's end shows here.
    while (round->waitForTurn()) {
        holes.insert(round->mode()->getCurrentHoleIndex());
        const int had = strokes();
        round->hit();
        phone->rest(9);
        // After the last stroke the server has no round and strokes() would be 0, so the count is
        // compared just while there is one.
        if (round->onServer()) EXPECT_EQ(strokes(), had + 1) << "a ball was returned, or not taken from the cup";
    }
    EXPECT_TRUE(holes.contains(1));
    EXPECT_FALSE(round->onServer());

    // The shot that was kept is seen on its ground, and what begins now is played on the new one.
    Keeper::goHome(*phone, *round);
    // No restart is needed here: once the round is over, going home is enough to load the newer
    // release.
    EXPECT_TRUE(phone->runUntil([&] { return loaded() == after; }, 10));
    const auto kept = keptShots(*phone);
    ASSERT_EQ(kept.size(), 1u);
    EXPECT_TRUE(kept[0]->isCompatible);
    const auto shot = keptShot(*phone, kept[0]->replayId);
    phone->tap("replaysButton");
    phone->tap(kept[0]->replayShotName);
    using State = ReplayShotGameModeController::ReplayModeState;
    // Asked anew each time, since the current mode changes as screens do. It is null for any other
    // mode, which is why the first wait tests it before use.
    const auto mode = [] { return dynamic_cast<ReplayShotGameModeController*>(GameModeManager::getCurrentGameMode()); };
    ASSERT_TRUE(phone->runUntil([&] { return mode() && mode()->modeState() == State::INTRO; }, 30))
        << phone->whatIsThere();
    EXPECT_EQ(loaded(), before);
    phone->tap("watchButton");
    ASSERT_TRUE(phone->runUntil([&] { return mode()->modeState() == State::PLAYING_SHOT; }, 60));
    ASSERT_TRUE(phone->runUntil([] { return !isFlying(); }, 40));
    // The ball has to come to rest where the recording ends, within 0.1.
    EXPECT_LT(glm::distance(mode()->getGolfer()->ball->position(), shot->shotReplayData->lastSnapshot().position),
              0.1f);

    start();
    // start() has entered the player for "Cup", whose round is over, so another series is needed
    // for a new round.
    enterAs("Later");
    ASSERT_TRUE(round->enter());
    ASSERT_TRUE(round->waitForTurn()) << phone->whatIsThere();
    EXPECT_EQ(loaded(), after);
    // Shows that the ground did change, without which the equal cups above would prove nothing.
    EXPECT_GT(glm::distance(cupInPlay(), cup), 3);
}

// The restart loads the newest release, so the unfinished round must fetch the manifest of the
// older one, and that request is the one broken.
TEST_F(KeptGround, ABrokenAnswerIsAskedForAgainOnTheWayToTheHole) {
    const int before = released();
    ASSERT_TRUE(round->enter() && round->waitForTurn()) << phone->whatIsThere();
    make("heron", 1, 5);
    ASSERT_TRUE(phone->runUntil([&] { return released() > before; }, 200));
    start();
    const auto way = std::make_shared<BrokenOnce>(phone->link, ContentPacker::manifestName(before));
    // Has to follow start(), which makes a new phone with a link of its own.
    phone->world.part<Network>().use(way);
    EXPECT_TRUE(round->enter() && round->waitForTurn()) << phone->whatIsThere();
    EXPECT_EQ(loaded(), before);
    // One broken answer and one good one; a higher number would mean needless requests.
    EXPECT_EQ(way->timesAsked, 2);
}

// The game has asked for a hole when it hears that there is another release.
TEST_F(KeptGround, ADownloadBeginsAnewWhenTheNextReleaseComes) {
    phone->play("headToHeadButton");
    // News of the release needs a second to arrive, while the wait below ends as soon as it is on
    // the disk. So the tap comes before the phone can have heard of it.
    phone->link->weather().delay = 1s;  // each way
    const int before = released();
    make("whisper", 1, 2);
    ASSERT_TRUE(phone->runUntil([&] { return released() > before; }, 200));
    phone->tap("playFlag", 0);
    ASSERT_TRUE(phone->runUntil([&] { return loaded() > before; }, 20));
    EXPECT_TRUE(phone->runUntil([] { return GameModeManager::getCurrentGameMode() != nullptr; }, 60))
        << phone->whatIsThere();
    EXPECT_FALSE(phone->shows("system", "download-error"));
}

TEST_F(KeptGround, TheHostHoldsPlayersOnAReleaseWhileTestersSeeTheNextOne) {
    const Folder own(content);
    const int before = released();
    // Written before the hole changes, so that players are held on the release which is current
    // now.
    own.write("events/release.json", R"({"isHeld": true})");
    // Longer than the minute within which the server takes up changed content.
    phone->rest(70);
    make("heron", 1, 5);
    ASSERT_TRUE(phone->runUntil([&] { return released() > before; }, 200));
    const int after = released();
    phone->rest(5);
    EXPECT_EQ(loaded(), before);
    start();
    EXPECT_EQ(loaded(), before) << "the next start asks for the newest one";
    ASSERT_TRUE(round->enter());
    ASSERT_TRUE(round->waitForTurn()) << phone->whatIsThere();
    EXPECT_EQ(loaded(), before);
    Keeper::goHome(*phone, *round);

    // Same phone and same server; the package alone decides which release a start loads.
    phone->world.part<BuildSettings>().packageId = testersPackage;
    phone->startAnew();
    EXPECT_EQ(loaded(), after);
    phone->world.part<BuildSettings>().packageId = BuildSettings().packageId;
    phone->startAnew();
    EXPECT_EQ(loaded(), before);

    // With the file gone the hold ends, and the running game moves on without a restart.
    own.remove("events/release.json");
    phone->rest(70);
    phone->play("headToHeadButton");
    EXPECT_TRUE(phone->runUntil([&] { return loaded() == after; }, 20));
}

// Players would wait while all holes are packed. What the host writes meanwhile is no longer a whole course.
TEST_F(ChangedHoles, ArePackedOneByOneAndReleasedTogether) {
    const int before = released();
    const auto packed = [this] { return disk.inside("bundles").inside("courses").files().size(); };
    const std::size_t atFirst = packed();
    std::size_t last = atFirst, mostInAFrame = 0;
    // Runs at each check of the wait and notes the largest growth between two checks. Taking the
    // smaller of now and last keeps the unsigned difference from wrapping: with 5 files after 7 it
    // is 5 - 5 = 0. A release ends the wait too.
    const auto hasPacked = [&](std::size_t holes) {
        const std::size_t now = packed();
        mostInAFrame = std::max(mostInAFrame, now - std::min(now, last));
        last = now;
        return now >= atFirst + holes || released() > before;
    };
    changeAllHoles();
    ASSERT_TRUE(phone->runUntil([&] { return hasPacked(2); }, 200));
    ASSERT_EQ(released(), before);
    // Comes when two holes are packed and nothing is released. The release must then wait for more
    // than a minute after this write.
    make("heron", 7, 8);
    const Instant written = server->now();
    // Six holes were changed, so 100 is out of reach and the release is what ends this wait.
    ASSERT_TRUE(phone->runUntil([&] { return hasPacked(100); }, 200));
    EXPECT_GT(server->now(), written + 1min);
    EXPECT_EQ(mostInAFrame, 1u);
}

// The lesson comes from the game's own files, which may be newer.
TEST_F(KeptGround, ANewcomersFirstMatchIsPlayedOnTheHoleOnWhichPlayersAreHeld) {
    Folder(content).write("events/release.json", R"({"isHeld": true})");
    phone->rest(70);
    const int before = released();
    const std::string hole = "blueprints/Blueprints/Courses/whisper/Hole03.blueprint";
    // Moves the second pin in the made files alone. The dash after $1 also ends the group's
    // number, which a digit there would extend.
    made.write(hole, std::regex_replace(*made.read(hole), std::regex("(Pin2 .*position=)[^ \\n]*"), "$1-215,29,300"));
    ASSERT_TRUE(phone->runUntil([&] { return released() > before; }, 200));
    start();
    round.reset(), phone.reset();
    phone.emplace(Phone::Options{.server = &*server, .folder = disk.at("newcomer"), .player = Phone::Player::IsNew});
    Newcomer hands(phone->world);
    ASSERT_TRUE(hands.reaches(Newcomer::Moment::Match)) << phone->whatIsThere();
    EXPECT_EQ(loaded(), before);
    const auto* mode = dynamic_cast<const HoleGameMode*>(GameModeManager::getCurrentGameMode());
    // These files are untouched by the edit above, so they tell where the pin was in the held
    // release.
    const auto places = readJson<HolePlaces>(*Folder("build/content").read("courses/whisper/hole-03.json"));
    EXPECT_LT(glm::distance(mode->getGolfer()->ball->holePosition, places.pins.at(1)), 0.1f);
}

TEST_F(KeptGround, PlayersGetTheNewestHolesWhenThoseOnWhichTheyWereHeldAreGone) {
    Folder(content).write("events/release.json", R"({"isHeld": true})");
    phone->rest(70);
    const int before = released();
    // The server must be gone before its bundles are deleted, and start() then finds a hold on a
    // release that no longer exists.
    round.reset(), phone.reset(), server.reset();
    std::filesystem::remove_all(disk.at("bundles"));
    make("heron", 1, 5);
    LogCapture log;
    start();
    EXPECT_EQ(log.count("release.json: the holes on which players were held are gone"), 1);
    EXPECT_GT(released(), before);
    EXPECT_EQ(loaded(), released());
    ASSERT_TRUE(round->enter());
    EXPECT_TRUE(round->waitForTurn()) << phone->whatIsThere();
    // The hold has moved to this release: after one more change a further phone still gets it and
    // not the newest.
    const int held = released();
    make("heron", 1, 6);
    ASSERT_TRUE(phone->runUntil([&] { return released() > held; }, 200));
    Phone newcomer({.with = &*phone});
    EXPECT_EQ(loaded(), held);
}

TEST_F(KeptGround, HolesThatChangeWhileNobodyPlaysAreReleasedWithinTheHour) {
    const int before = released();
    round.reset(), phone.reset();
    Instant now = server->now();
    // Nobody's phone drives the clock here, so the server is stepped by hand, 20 seconds at a
    // time. As now is shared, the second call goes on where the first ended: 150 steps, then 180.
    const auto pass = [&](Duration time) {
        for (const Instant end = now + time; now < end;) server->step(now += 20s);
    };
    pass(50min);
    make("heron", 1, 5);
    pass(1h);
    EXPECT_GT(released(), before);
}
