/*
 * Tests the sound manager mostly by listening: run() steps the game and returns the peak of the
 * mix, which is compared with the peak of a tone at full volume. Other tests count sources, wait
 * for callbacks or look at the clips that a type is given. One test matches the shipped sounds
 * with the source code and the blueprints; its paths are relative, so it must run in the folder
 * that holds src, content and build.
 */
#include <filesystem>
#include <fstream>

#include "SoundFixture.h"
#include "engine/files/Preferences.h"
#include "engine/random/Random.h"
#include "engine/sound/Loudness.h"
#include "presentation/audio/GameSoundManager.h"
#include "ui/theme/UISounds.h"

namespace Game {

namespace {

struct SoundManagerTest : SoundFixture {
    float full = 0;  // what a tone at full volume is in the mix
    // Plays one tone to learn the peak that counts as 1, then stops it and lets 0.1 seconds pass,
    // so that nothing of it is left in the mix of the test itself.
    SoundManagerTest() {
        AudioSource* source = sounds->playSfx(tone());
        full = run(0.2);
        sounds->stopSfx(source);
        run(0.1);
    }
    // Lets `after` seconds pass before it compares, so each call also moves fades and clips on.
    // The volume is a share of `full`.
    void expectHeard(float volume, double after = 0.1, const char* why = "") {
        EXPECT_NEAR(run(after) / full, volume, 0.02f) << why;
    }
};

}

TEST_F(SoundManagerTest, EffectsAreAsLoudAsTheirStateSays) {
    AudioSource* once = sounds->playSfx(tone());
    expectHeard(1);
    sounds->duckSfx();
    expectHeard(0.2f);
    sounds->muteSFX();
    expectHeard(0);
    // The effects were ducked before they were muted, yet they return at full volume and not at
    // 0.2.
    sounds->restoreMutedSFX();
    expectHeard(1);
    sounds->stopSfx(once);

    AudioSource* loop = sounds->loopSfx(tone(), 1, 0.5f);
    EXPECT_EQ(sounds->loopSfx(loop->clip()), nullptr) << "a clip loops once";
    // Half of a fade of one second towards 0.5 gives 0.25.
    expectHeard(0.25f, 0.5);
    sounds->duckSfx();
    // A loop is ducked to 0.05, lower than the 0.2 of a single effect. A fade still at work would
    // lift it above that.
    expectHeard(0.05f, 0.1, "the fade that came in went on");
    sounds->restoreDuckedSfx();
    // The loop comes back at 1, not at the 0.5 it was started with.
    expectHeard(1);
    sounds->setSfxState(false);
    expectHeard(0);
    sounds->stopLoopingSfx(loop);
    // A sound started while effects are off runs on in silence. Muting and restoring must not
    // override the switch; only turning it on makes the sound audible.
    sounds->playSfx(tone());
    sounds->muteSFX();
    sounds->restoreMutedSFX();
    expectHeard(0);
    sounds->setSfxState(true);
    expectHeard(1);
}

TEST_F(SoundManagerTest, TheLastRequestForMusicCounts) {
    const auto first = tone(480), second = tone(960);
    // Compares the pointers, so two clips with the same samples still count as different.
    auto plays = [&](const SoundManager::Clip& clip) { return sounds->getMusicSource()->clip() == clip; };
    sounds->playMusic(first, 0.5f);
    // Music at full volume is at 0.3 of the tone, so halfway through its fade it is at 0.15.
    expectHeard(0.15f, 0.25);
    sounds->muteMusic();
    expectHeard(0, 1);
    sounds->restoreMutedMusic();
    expectHeard(0.3f);

    sounds->playMusic(second, 0.5f);
    // The first piece is halfway out, at 0.15, and the second is not heard yet.
    expectHeard(0.15f, 0.25);
    sounds->playMusic(first, 0.5f);  // it was on its way out
    expectHeard(0.3f, 1);
    EXPECT_TRUE(plays(first));

    sounds->playMusic(second, 0.5f);
    // The stop comes after the request and wins, so the second piece must not start once the first
    // has faded.
    sounds->stopMusic(0.5f);
    expectHeard(0, 2);

    sounds->playMusic(first);
    expectHeard(0.3f);
    sounds->playMusic(second, 0.25f);
    expectHeard(0.3f, 1);
    EXPECT_TRUE(plays(second));
    sounds->setMusicState(false);
    // A request made while music is off still counts: this piece is the one heard when the switch
    // is turned on again.
    sounds->playMusic(first, 0.25f);
    expectHeard(0, 1);
    sounds->setMusicState(true);
    expectHeard(0.3f);
    EXPECT_TRUE(plays(first));
}

TEST_F(SoundManagerTest, EachPlayerHasTheirOwnSwitches) {
    sounds->playMusic(tone());
    sounds->setUserId("ada");
    sounds->setMusicState(false);
    sounds->setUserId("bob");
    expectHeard(0.3f);
    // The switch that ada turned off is kept apart from this common value, which is why bob still
    // hears music.
    EXPECT_EQ(world.part<Preferences>().number("common.musicSetting"), 1);
    sounds->setUserId("ada");
    expectHeard(0);
    sounds->resetUserSettings();
    EXPECT_TRUE(sounds->isMusicOn());
}

TEST_F(SoundManagerTest, OfAHundredSoundsInAFrameTenAreHeard) {
    int heard = 0;
    const auto clip = tone();
    // No frame runs between the calls, so no source becomes free again, and the calls beyond the
    // limit return null.
    for (int i = 0; i < 100; ++i) heard += sounds->playSfx(clip) != nullptr;
    EXPECT_EQ(heard, SoundManager::sfxSourceCount);
}

TEST_F(SoundManagerTest, ALoopMayFinishItsPass) {
    auto clip = std::make_shared<AudioClip>();
    // At 48,000 samples a second this lasts half a second. The stop at 0.7 falls into the second
    // pass, which ends at 1.0: not yet done at 0.9, but done at 1.1.
    clip->samples.resize(24'000);
    AudioSource* loop = sounds->loopSfx(clip);
    run(0.7);
    bool isDone = false;
    sounds->stopLoopingSfx(loop, 0, true, [&] { isDone = true; });
    run(0.2);
    EXPECT_FALSE(isDone);
    run(0.2);
    EXPECT_TRUE(isDone);
    EXPECT_FALSE(sounds->isPlaying(clip));
}

TEST_F(SoundManagerTest, AfterAnHourOfRandomCallsNothingIsLost) {
    // The fixed seed makes each run repeat the same calls, so a failure can be reproduced.
    Random random(7);
    std::vector<SoundManager::Clip> clips;
    for (int i = 0; i < 14; ++i) {
        auto clip = std::make_shared<AudioClip>();
        // The clips differ in length, from 4,800 to 67,200 samples, or 0.1 to 1.4 seconds at
        // 48,000 a second.
        clip->samples.resize(std::size_t(4800 * (1 + i)));
        clips.push_back(clip);
    }
    std::vector<Ref<AudioSource>> given;
    auto any = [&](auto& list) -> auto& { return list[std::size_t(random.between(0, int(list.size())))]; };
    // May give null, both before anything was played and when a refused call left an empty entry
    // in `given`, so the stops are tried with null too.
    auto source = [&] { return given.empty() ? nullptr : any(given).get(); };
    // Half of the times are 0, which tests the immediate path as often as a fade.
    auto seconds = [&] { return random.unit() < 0.5f ? 0 : random.between(0.05f, 1.0f); };
    // Rises with each stop that hands over a callback and falls when the callback comes. A lost
    // one leaves it above 0, one called twice pulls it below.
    int open = 0;
    auto callback = [&] { --open; };
    // 72,000 frames of 0.05 seconds make 3,600 seconds.
    for (int frame = 0; frame < 3600 * 20; ++frame) {
        world.frame(0.05f);
        // The upper bound is excluded, as the use for list indices above shows. The numbers 19 to
        // 23 have no case, so those frames pass without a call.
        switch (random.between(0, 24)) {
            case 0:
            case 1:
            case 2: given.push_back(sounds->playSfx(any(clips), 0, random.unit())); break;
            case 3:
            case 4: given.push_back(sounds->loopSfx(any(clips), seconds(), random.unit())); break;
            case 5: sounds->stopSfx(source(), seconds()); break;
            case 6:
            case 7:
                if (AudioSource* loop = source())
                    ++open, sounds->stopLoopingSfx(loop, seconds(), random.unit() < 0.5f, callback);
                break;
            case 8:
                if (random.unit() < 0.1f) sounds->stopAllLoopingSfx(seconds());
                break;
            case 9: sounds->duckSfx(); break;
            case 10: sounds->restoreDuckedSfx(); break;
            case 11: sounds->muteSFX(); break;
            case 12: sounds->restoreMutedSFX(); break;
            case 13: sounds->setSfxState(random.unit() < 0.7f); break;
            case 14: sounds->playMusic(any(clips), seconds()); break;
            case 15: sounds->stopMusic(seconds()); break;
            case 16: sounds->muteMusic(); break;
            case 17: sounds->restoreMutedMusic(); break;
            case 18: sounds->setUserId(random.unit() < 0.5f ? "ada" : "bob"); break;
        }
        // Keeps the last thirty handles, among them some whose sound ended long ago, so that late
        // stops are tried as well.
        if (given.size() > 30) given.erase(given.begin());
    }
    sounds->stopAllLoopingSfx();
    sounds->stopMusic();
    // Three seconds are more than the longest fade, 1 second, and the longest clip, 1.4 seconds.
    for (int i = 0; i < 60; ++i) world.frame(0.05f);
    EXPECT_EQ(open, 0) << "somebody still waits for an end";
    for (const auto& clip : clips) EXPECT_FALSE(sounds->isPlaying(clip));
    // Every source must be free again to take a loop. Each gets a different clip, because a clip
    // that already loops is refused.
    for (int i = 0; i < SoundManager::sfxSourceCount; ++i)
        EXPECT_NE(sounds->loopSfx(clips[std::size_t(i)]), nullptr) << "source " << i;
}

TEST_F(SoundManagerTest, EveryTypeHasASound) {
    using Type = SoundClipTypes;
    for (auto& [name, value] : enumTable<Type>()) {
        const bool isSilent = Type(value) == Type::none || Type(value) == Type::music || name.starts_with("Pool_");
        EXPECT_EQ(GameSoundManager::getClip(Type(value)) == nullptr, isSilent) << name;
    }
    const auto cheer = GameSoundManager::getClip(Type::cheer);
    EXPECT_NE(GameSoundManager::getClip(Type::cheer), cheer) << "they take turns";
    // The third request gets the first clip again, so this type alternates between two.
    EXPECT_EQ(GameSoundManager::getClip(Type::cheer), cheer);
    EXPECT_EQ(GameSoundManager::getClip(Type(270)), nullptr);
}

TEST_F(SoundManagerTest, NoTwoStrikesAreAlikeAndAPoorOneIsSofter) {
    using Stroke = SoundManagerAssets::Stroke;
    auto& assets = *SoundManagerAssets::current();
    std::set<std::tuple<std::string, float, float>> heard;
    std::string last;
    for (int i = 0; i < 9; ++i) {
        assets.play(*sounds, SoundClipTypes::sfx_swingDriver, 1);
        AudioSource* source = GameSoundManager::getSfxAudioSource(SoundClipTypes::sfx_swingDriver);
        ASSERT_TRUE(source && source->isPlaying());
        // The exchange stores this clip's name and returns the one before, so the check compares
        // neighbours: a take may return, but not twice in a row.
        EXPECT_NE(source->clip()->name, std::exchange(last, source->clip()->name));
        EXPECT_NEAR(source->pitch(), 1, 0.03f);
        heard.emplace(last, source->pitch(), source->volume());
        sounds->stopSfx(source);
    }
    // Name, pitch and volume together must differ among all nine strikes, though a single one of
    // them may repeat.
    EXPECT_EQ(heard.size(), 9u);
    EXPECT_EQ(sounds->playSfx(tone())->pitch(), 1) << "the next sound has its own pitch";

    // Measures the samples of the chosen clip, scaled from 16 bits to the range of -1 to 1, and
    // not the volume of its source. So the poor strokes must be softer as recordings.
    auto loudness = [&](Stroke stroke) {
        assets.play(*sounds, SoundClipTypes::sfx_swingDriver, 1, stroke);
        const auto& clip = *GameSoundManager::getSfxAudioSource(SoundClipTypes::sfx_swingDriver)->clip();
        std::vector<float> samples;
        for (std::int16_t sample : clip.samples) samples.push_back(float(sample) / 32768);
        sounds->stopSfx(GameSoundManager::getSfxAudioSource(SoundClipTypes::sfx_swingDriver));
        return loudnessOf(samples);
    };
    EXPECT_GT(loudness(Stroke::Clean), loudness(Stroke::Poor) + 3);
}

// Of each clip at least one type is asked for by code or a blueprint; what is shipped beside it is named by one.
TEST_F(SoundManagerTest, NoClipIsShippedThatNobodyPlays) {
    namespace fs = std::filesystem;
    const std::map<std::string, std::string> awaited{};  // clips that a coming feature needs, each with the feature
    std::set<std::string, std::less<>> words;
    auto readAll = [&](const fs::path& folder, std::initializer_list<std::string_view> endings) {
        for (auto& file : fs::recursive_directory_iterator(folder)) {
            const std::string name = file.path().filename().string();
            if (std::ranges::find(endings, file.path().extension().string()) == endings.end()) continue;
            // These two files define the sounds and their types. Read along with the rest, they
            // would make each name look as if somebody asked for it.
            if (name == "Sounds.blueprint" || name == "SoundClipTypes.h") continue;
            std::ifstream stream(file.path());
            const std::string text(std::istreambuf_iterator<char>(stream), {});
            // Slash and hyphen belong to a word, so that a path like "a/b-2" stays in one piece.
            // The cast is needed because isalnum is undefined for negative values.
            auto belongs = [](char c) {
                return std::isalnum(static_cast<unsigned char>(c)) || c == '_' || c == '/' || c == '-';
            };
            for (auto at = text.begin(); at != text.end();) {
                at = std::find_if(at, text.end(), belongs);
                const auto end = std::find_if_not(at, text.end(), belongs);
                words.emplace(at, end);
                at = end;
            }
        }
    };
    readAll("src", {".cpp", ".h"});
    readAll("content/blueprints", {".blueprint"});
    std::map<std::string, bool> played;  // by their names: whether somebody asks for it
    // A clip can stand in several entries, as a normal or as a poor take. The |= enters each name,
    // and one wanted type among its entries is enough to mark it.
    for (const auto& entry : world.find<SoundManagerAssets>()->clips)
        for (const auto* takes : {&entry.clip, &entry.poor})
            for (const SoundName& take : *takes)
                played[take.path] |= std::ranges::any_of(
                    entry.types, [&](SoundClipTypes type) { return words.contains(enumText(type)); });
    for (const auto& [name, isAskedFor] : played)
        EXPECT_TRUE(isAskedFor || awaited.contains(name)) << "nobody asks for " << name;
    // The iterator throws if a folder does not exist, so the sounds must have been built before
    // this test runs.
    for (const fs::path folder : {"content/sounds", "build/content/sounds"})
        for (auto& file : fs::recursive_directory_iterator(folder)) {
            if (file.path().extension() != ".ogg") continue;
            // Turns a file into the form used by the entries: "content/sounds/a/b.ogg" becomes
            // "a/b", with forward slashes on any platform.
            const std::string name = file.path().lexically_relative(folder).replace_extension().generic_string();
            EXPECT_TRUE(played.contains(name) || words.contains(name)) << "nobody plays " << name;
        }
}

TEST_F(SoundManagerTest, WidgetsAndLateSoundsAreHeard) {
    UISounds::playSfx("click");
    EXPECT_TRUE(sounds->isPlaying(GameSoundManager::getClip(SoundClipTypes::click)));
    // With the game's time standing still, the delayed sound must count real time: it is absent
    // after 0.9 seconds and present after 1.1.
    world.time.scale = 0;
    sounds->delayedPlaySfx(SoundClipTypes::GP_CrowdPositiveHigh, 0.5f, 1);
    run(0.9);
    AudioSource* crowd = GameSoundManager::getSfxAudioSource(SoundClipTypes::GP_CrowdPositiveHigh);
    EXPECT_EQ(crowd, nullptr);
    run(0.2);
    crowd = GameSoundManager::getSfxAudioSource(SoundClipTypes::GP_CrowdPositiveHigh);
    ASSERT_NE(crowd, nullptr);
    EXPECT_EQ(crowd->volume(), 0.5f);
}

}
