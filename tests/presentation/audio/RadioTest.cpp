/*
 * Runs the radio in a local game with a voice channel that writes down what it is told. SetUp()
 * signs a player in, name() pushes a configuration that names a channel, and the radio then opens
 * a ScriptedVoice and joins with a token. The tests speak for the service by calling the channel's
 * callbacks, and told() returns what was logged since it was last asked.
 */
#include "../../net/LocalGame.h"
#include "account/UserServiceApi.h"
#include "net/services/DivoService.h"
#include "presentation/audio/GameSoundManager.h"
#include "presentation/audio/RadioManager.h"

namespace Game {

namespace {

// A voice service that a test speaks for.
struct ScriptedVoice : VoiceChannel {
    // All channels write to the same log, their beginning and end included, so a change of channel
    // shows up as "closed; open; " in that order.
    explicit ScriptedVoice(std::vector<std::string>& log) : log(log) { log.push_back("open"); }
    ~ScriptedVoice() override { log.push_back("closed"); }
    void join(const std::string& token, const std::string& channel) override { log.push_back(channel + " " + token); }
    // The answer comes at once, within the call, so the radio never has to wait for a channel to
    // be left.
    void leave() override {
        log.push_back("leave");
        onLeft();
    }
    void setAudioEnabled(bool isOn) override { log.push_back(isOn ? "heard" : "silent"); }
    void useSpeaker() override { log.push_back("speaker"); }
    void setVolume(Volume, int value) override { log.push_back("volume " + std::to_string(value)); }
    std::vector<std::string>& log;
};

struct RadioTest : testing::Test {
    // Declared before the game and so destroyed after it: a channel that is still open writes
    // "closed" while the game goes down.
    std::vector<std::string> log;  // the game's last words too
    LocalGame game;
    // Points to the channel opened last, which is owned by whoever called `open`. It must not be
    // used after that channel was closed.
    ScriptedVoice* voice = nullptr;
    GameSoundManager* sounds = nullptr;
    RadioManager* radio = nullptr;

    void SetUp() override {
        // The hook is in place before the radio is made and the login begins.
        game.world.part<VoiceService>().open = [this] {
            auto made = std::make_unique<ScriptedVoice>(log);
            voice = made.get();
            return made;
        };
        sounds = Blueprint::load(game.world, "Common/Sounds")->instantiate().get<GameSoundManager>();
        radio = &Node::create("Radio").add<RadioManager>();
        game.signInAs("ada");
        game.run(1);
        getService<UserServiceApi>().loginUser({});
        game.run(0.5);
        getService<UserServiceApi>().finalizeLogin();
        ASSERT_TRUE(game.runUntil([] { return bool(getService<UserServiceApi>().getUser()); })) << game.report();
        game.run(0.5);
    }
    // An empty name leaves the radio's entry out of the message, and only the announcer is sent.
    // The wait lets the push arrive and the token be fetched.
    void name(const std::string& channel) {
        DivoConfigUpdatedMessage push;
        if (!channel.empty())
            push.divoConfigs["radioConfiguration"].stringVal =
                R"({"radioChannel": ")" + channel + R"(", "duckSfx": 0.3, "duckLoopSfx": 0.1})";
        push.divoConfigs["announcer"].stringVal = R"({"name": "Mina", "imageUrl": "", "flavorText": ""})";
        game.player().push<DivoTopic>(push);
        game.run(0.3);
    }
    std::string told() {
        std::string all;
        for (const auto& line : std::exchange(log, {})) all += line + "; ";
        return all;
    }
};

}

TEST_F(RadioTest, PlaysTheChannelThatTheServerNamesWhileItIsWanted) {
    radio->startRadio();
    EXPECT_FALSE(radio->isMicHot());
    name("green");
    EXPECT_TRUE(radio->isMicHot());
    // The log shows the channel first and then its token: "green" is joined with "green/0".
    EXPECT_EQ(told(), "open; green green/0; ");
    EXPECT_EQ(sounds->sfxOnVolumeLevelWhenDucked, 0.3f);
    voice->onJoined();
    voice->onEarpiece();
    EXPECT_EQ(told(), "volume 100; speaker; ");
    EXPECT_EQ(radio->player().PlaybackState(), StreamingPlaybackState::Playing);
    voice->onQuality(VoiceChannel::Quality::VeryBad);
    EXPECT_EQ(radio->player().GetStreamingStatus(), StreamingStatus::Red);

    name("tee");
    EXPECT_EQ(told(), "closed; open; tee tee/0; ");
    radio->setAnnouncerState(false);
    EXPECT_EQ(told(), "closed; ");
    radio->setAnnouncerState(true);
    // The radio stops before a frame has run, so the new channel is opened and closed without a
    // join between.
    radio->stopRadio();
    game.run(0.5);
    EXPECT_EQ(told(), "open; closed; ") << "a token that comes after the end joins nothing";
}

TEST_F(RadioTest, AfterTroubleItWaitsEverLongerBeforeItJoinsAgain) {
    name("green");
    radio->startRadio();
    game.run(0.3);
    // Empties the log of the first join, so that the loop sees only what follows each trouble.
    told();
    // The wait doubles from 1 to 16 seconds and then stays at 30. Each round looks 0.2 seconds
    // before the wait is over, when only the leave may be logged, and again 0.4 seconds after it.
    for (double wait : {1, 2, 4, 8, 16, 30, 30}) {
        voice->onTrouble();
        game.run(wait - 0.2);
        EXPECT_EQ(told(), "leave; ") << wait;
        game.run(0.6);
        EXPECT_EQ(told(), "green green/0; ") << wait;
    }
}

TEST_F(RadioTest, WithoutAVoiceServiceTheMusicPlaysOn) {
    game.world.part<VoiceService>().open = nullptr;
    sounds->playMusic(GameSoundManager::getMusicClip(SoundClipTypes::GP_MusicLoop));
    radio->startRadio();
    name("green");
    EXPECT_FALSE(radio->isMicHot());
    EXPECT_FALSE(radio->hasStation());
    EXPECT_GT(sounds->getMusicSource()->volume(), 0);
}

}
