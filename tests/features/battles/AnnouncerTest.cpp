/*
 * Puts an announcer's recordings into the content of a server and listens for them on phones that
 * play a battle there. The server tells the lines, and each phone plays them through audio sources
 * of its own world, so the tests look for a playing source whose clip lies under /announcer/. Both
 * volume and choice of take are judged by what is audible at that moment.
 */
#include "../../server/OwnContent.h"
#include "BattleByTouches.h"
#include "presentation/audio/GameSoundManager.h"
#include "presentation/audio/server/Announcer.h"

using namespace Game;

// Every line gets the same bytes of an existing sound, as the tests tell lines apart by the name
// of the clip alone.
static std::string recording() { return *Folder("content").read("sounds/interface/till.ogg"); }

// The host has recorded somebody: two lines of a battle.
TEST(Announcer, SpeaksInBattlesAndIsNamedThere) {
    World shelf;
    // This refers into the shelf's world, which therefore has to outlive its use.
    const Folder& disk = shelf.part<DataFolder>();
    GameServer server({.content = contentWith(
                           disk, {{"announcer/announcer.json", R"({"name": "Mina", "flavorText": "From the lake"})"},
                                  {"announcer/welcome-1.ogg", recording()},
                                  {"announcer/ten-seconds.ogg", recording()}}),
                       .bundles = disk.at("bundles").string()});
    Phone phone(server);
    const auto speaks = [&](const std::string& line) {
        return std::ranges::any_of(phone.world.findAll<AudioSource>(), [&](AudioSource* source) {
            return source->isPlaying() && source->clip()->name == "/announcer/" + line;
        });
    };
    BattleByTouches battle{phone};
    ASSERT_TRUE(battle.enter()) << phone.whatIsThere();
    EXPECT_TRUE(phone.runUntil([&] { return speaks("welcome-1.ogg"); }, 60));
    EXPECT_TRUE(phone.findsText("Mina") && phone.findsText("From the lake")) << phone.whatIsThere();
    const auto* sounds = GameSoundManager::instance();
    EXPECT_EQ(sounds->getSfxVolumeBasedOnState(), 0.3f);
    phone.rest(3);
    EXPECT_EQ(sounds->getSfxVolumeBasedOnState(), 1) << "only while the announcer speaks";
    EXPECT_TRUE(phone.runUntil([&] { return speaks("ten-seconds.ogg"); }, 70));
}

// A line was recorded twice. Two players in one battle are told it one after the other.
TEST(Announcer, EachPlayerHearsEachTake) {
    World shelf;
    const Folder& disk = shelf.part<DataFolder>();
    GameServer server({.content = contentWith(disk, {{"announcer/announcer.json", R"({"name": "Mina"})"},
                                                     {"announcer/holed.ogg", recording()},
                                                     {"announcer/holed-2.ogg", recording()}}),
                       .bundles = disk.at("bundles").string()});
    Phone ada(server), bob({.with = &ada});
    BattleByTouches adas(ada), bobs(bob);
    ASSERT_TRUE(adas.join() && bobs.join() && adas.play() && bobs.play()) << ada.whatIsThere();
    ada.rest(3);
    std::set<std::string> heard;  // by Bob, who is told second
    for (int time = 0; time < 2; ++time) {
        // Ada is told first each time. Were the takes dealt out by one count for all, she would
        // get the first, Bob the second, she the first again and Bob the second again, and he
        // would hear one take twice.
        for (Phone* phone : {&ada, &bob})
            phone->asServer([](ServerCall& call) {
                call.server.tell(call, Announcement{Announcement::holed, call.server.now()});
            });
        ada.runUntil(
            [&] {
                for (const AudioSource* source : bob.world.findAll<AudioSource>())
                    if (source->isPlaying() && source->clip()->name.starts_with("/announcer/"))
                        heard.insert(source->clip()->name);
                // The first time one name is enough, the second time it takes two. A repeated take
                // leaves the set at one, and the wait runs to its limit.
                return heard.size() > std::size_t(time);
            },
            60);
        ada.rest(3);  // until it was said
    }
    EXPECT_EQ(heard.size(), 2u);
}
