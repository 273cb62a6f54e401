#include "../features/replay/Keeper.h"
#include "OwnContent.h"
#include "assets/AssetManager.h"
#include "features/replay/play/ReplayShotGameModeController.h"
#include "net/services/BuildSettings.h"
#include "net/services/TestersPackage.h"
#include "server/ContentPacker.h"
#include "server/GameServer.h"

using namespace Game;

namespace {

// A tournament of two holes. While somebody plays it, the host makes both anew.
struct KeptGround : testing::Test {
    World shelf;
    const Folder& disk = shelf.part<DataFolder>();
    const Folder made = disk.inside("made");
    const std::string content =
        contentWith(disk, {{"events/tournaments.json", "{" + cup("Cup") + "," + cup("Later") + "}"}});
    std::optional<GameServer> server;
    std::optional<Phone> phone;
    std::optional<RoundByTouches> round;

    static std::string cup(const std::string& name) {
        return "\"" + name + R"(": {"first": "2026-05-01T00:00:00Z", "stages": ["P5D"], "entries": [{
            "name": {"en": "Cup"}, "holes": [[{"course": "heron", "hole": 1}, {"course": "heron", "hole": 2}]],
            "config": {"closeDuration": "P1D", "divisions": [
                {"divisionType": "Amateur", "cost": {"price": 0, "currency": "Virtual"}, "maxReplays": 3,
                 "replayCost": {"price": 0, "currency": "Virtual"}, "stages": [{}]}]}}]})";
    }
    KeptGround() {
        for (int hole : {1, 2}) make("heron", hole, hole);
        for (int hole : {1, 3, 4}) make("whisper", hole, hole);  // where the first matches lead
        start();
    }
    void start() {
        round.reset(), phone.reset(), server.reset();
        server.emplace(GameServer::Settings{.folder = disk.inside("state"),
                                            .content = content,
                                            .made = made.at("").string(),
                                            .bundles = disk.at("bundles").string()});
        phone.emplace(Phone::Options{.server = &*server, .folder = disk.at("phone")});
        enterAs("Cup");
    }
    void enterAs(const std::string& series) { round.emplace(*phone, series); }

    // A hole of the course becomes what another one is.
    void make(const std::string& course, int hole, int like) {
        const auto nameOf = [](const char* word, int number) { return word + std::to_string(number); };
        const std::pair<std::string, std::string> names[] = {{nameOf("hole-0", like), nameOf("hole-0", hole)},
                                                             {nameOf("Hole0", like), nameOf("Hole0", hole)}};
        const auto renamed = [&](std::string text) {
            for (auto& [from, to] : names)
                for (auto at = text.find(from); at != text.npos; at = text.find(from, at + 1))
                    text.replace(at, from.size(), to);
            return text;
        };
        for (auto& file : std::filesystem::recursive_directory_iterator("build/content")) {
            const std::string path = std::filesystem::relative(file, "build/content").string();
            const bool isOfHole = path.find(names[0].first) != path.npos || path.find(names[1].first) != path.npos;
            if (!file.is_regular_file() || !isOfHole || path.find(course) == path.npos || path.starts_with("made"))
                continue;
            const std::string text = *Folder("build/content").read(path);
            made.write(renamed(path), path.ends_with(".blueprint") ? renamed(text) : text);
        }
    }
    int released() const { return ContentPacker::released(disk.inside("bundles")); }
    int loaded() const { return AssetManager::instance()->getManifestId(); }
    Vec3 cupInPlay() { return round->mode()->getGolfer()->ball->holePosition; }
    int strokes() {
        int all = 0;
        const auto there = round->onServer();
        for (int each : there ? RoundByTouches::strokesOn(*there) : std::vector<int>()) all += each;
        return all;
    }
};

}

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

    make("heron", 1, 5), make("heron", 2, 6);
    phone->rest(190);
    const int after = released();
    ASSERT_GT(after, before);
    for (const bool isAfterNewStart : {false, true}) {
        if (isAfterNewStart) {
            start();
            EXPECT_EQ(loaded(), after);
            ASSERT_TRUE(round->enter());
        }
        ASSERT_TRUE(round->waitForTurn()) << phone->whatIsThere();
        EXPECT_EQ(cupInPlay(), cup);
        EXPECT_EQ(loaded(), before);
        const int had = strokes();
        round->hit();
        ASSERT_TRUE(round->waitForTurn()) << phone->whatIsThere();
        EXPECT_EQ(strokes(), had + 1);
    }
    std::set<int> holes;
    while (round->waitForTurn()) {
        holes.insert(round->mode()->getCurrentHoleIndex());
        const int had = strokes();
        round->hit();
        phone->rest(9);
        if (round->onServer()) EXPECT_EQ(strokes(), had + 1) << "a ball was returned, or not taken from the cup";
    }
    EXPECT_TRUE(holes.contains(1));
    EXPECT_FALSE(round->onServer());

    // The shot that was kept is seen on its ground, and what begins now is played on the new one.
    Keeper::goHome(*phone, *round);
    EXPECT_TRUE(phone->runUntil([&] { return loaded() == after; }, 10));
    const auto kept = keptShots(*phone);
    ASSERT_EQ(kept.size(), 1u);
    EXPECT_TRUE(kept[0]->isCompatible);
    const auto shot = keptShot(*phone, kept[0]->replayId);
    phone->tap("replaysButton");
    phone->tap(kept[0]->replayShotName);
    using State = ReplayShotGameModeController::ReplayModeState;
    const auto mode = [] { return dynamic_cast<ReplayShotGameModeController*>(GameModeManager::getCurrentGameMode()); };
    ASSERT_TRUE(phone->runUntil([&] { return mode() && mode()->modeState() == State::INTRO; }, 30))
        << phone->whatIsThere();
    EXPECT_EQ(loaded(), before);
    phone->tap("watchButton");
    ASSERT_TRUE(phone->runUntil([&] { return mode()->modeState() == State::PLAYING_SHOT; }, 60));
    ASSERT_TRUE(phone->runUntil([] { return !isFlying(); }, 40));
    EXPECT_LT(glm::distance(mode()->getGolfer()->ball->position(), shot->shotReplayData->lastSnapshot().position),
              0.1f);

    start();
    enterAs("Later");
    ASSERT_TRUE(round->enter());
    ASSERT_TRUE(round->waitForTurn()) << phone->whatIsThere();
    EXPECT_EQ(loaded(), after);
    EXPECT_GT(glm::distance(cupInPlay(), cup), 3);
}

// The game has asked for a hole when it hears that there is another release.
TEST_F(KeptGround, ADownloadBeginsAnewWhenTheNextReleaseComes) {
    phone->play("headToHeadButton");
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
    own.write("events/release.json", R"({"isHeld": true})");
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

    phone->world.part<BuildSettings>().packageId = testersPackage;
    phone->startAnew();
    EXPECT_EQ(loaded(), after);
    phone->world.part<BuildSettings>().packageId = BuildSettings().packageId;
    phone->startAnew();
    EXPECT_EQ(loaded(), before);

    own.remove("events/release.json");
    phone->rest(70);
    phone->play("headToHeadButton");
    EXPECT_TRUE(phone->runUntil([&] { return loaded() == after; }, 20));
}

TEST_F(KeptGround, HolesThatChangeWhileNobodyPlaysAreReleasedWithinTheHour) {
    const int before = released();
    round.reset(), phone.reset();
    Instant now = server->now();
    const auto pass = [&](Duration time) {
        for (const Instant end = now + time; now < end;) server->step(now += 20s);
    };
    pass(50min);
    make("heron", 1, 5);
    pass(1h);
    EXPECT_GT(released(), before);
}
