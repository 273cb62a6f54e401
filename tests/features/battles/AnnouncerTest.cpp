#include "../../server/OwnContent.h"
#include "BattleByTouches.h"
#include "presentation/audio/GameSoundManager.h"

using namespace Game;

// The host has recorded somebody: two lines of a battle.
TEST(Announcer, SpeaksInBattlesAndIsNamedThere) {
    World shelf;
    const Folder& disk = shelf.part<DataFolder>();
    const std::string recording = *Folder("content").read("sounds/interface/till.ogg");
    GameServer server({.content = contentWith(disk, {{"announcer/announcer.json", R"({"name": "Mina"})"},
                                                     {"announcer/welcome-1.ogg", recording},
                                                     {"announcer/ten-seconds.ogg", recording}}),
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
    EXPECT_TRUE(phone.findsText("Mina")) << phone.whatIsThere();
    const auto* sounds = GameSoundManager::instance();
    EXPECT_EQ(sounds->getSfxVolumeBasedOnState(), 0.3f);
    phone.rest(3);
    EXPECT_EQ(sounds->getSfxVolumeBasedOnState(), 1) << "only while the announcer speaks";
    EXPECT_TRUE(phone.runUntil([&] { return speaks("ten-seconds.ogg"); }, 70));
}
