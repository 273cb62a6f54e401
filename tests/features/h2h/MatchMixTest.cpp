/*
 * Plays a match, renders its sound into memory as the world's clock moves on, and then measures it
 * stroke by stroke. Ball events note how long the mix was when a stroke of one's own began and
 * when one's ball dropped, so the recording can be cut up afterwards. The first half second of
 * each stroke must be louder than what follows it. These positions are indices into interleaved
 * samples, two for each moment.
 */
#include <cstdlib>
#include <fstream>

#include "../../ShortSounds.h"
#include "../../Switches.h"
#include "TouchedMatch.h"
#include "engine/sound/Loudness.h"
#include "engine/sound/SoundDevice.h"

// What a player hears of a match. MATCH_MIX=mix.raw keeps it: 48 kHz, two channels of 32-bit floats.
using namespace Game;

namespace {

struct HeardMatch {
    RealSounds real;
    TouchedMatch match;
    std::vector<float> mix;            // of both ears
    std::vector<std::size_t> strikes;  // where one's own begin
    std::size_t dropped = 0;           // where one's ball fell into the cup

    // Comes before the match starts, so that no stroke is missed. The callbacks hold this, so the
    // object must stay in place.
    void listen() {
        auto& device = match.ada.world.part<SoundDevice>();
        ASSERT_TRUE(device.open(SoundDevice::Output::Memory));
        match.afterFrame = [this, &device] {
            // Counted from the start, not from the last frame: the fraction cut off below is made
            // up for later, so sound and clock don't drift apart.
            const double missing =
                match.ada.world.time.real * SoundDevice::rate - double(started) - double(mix.size() / 2);
            if (missing < 1) return;
            std::vector<float> part(2 * std::size_t(missing));
            device.render(part);
            mix.insert(mix.end(), part.begin(), part.end());
        };
        started = std::size_t(match.ada.world.time.real * SoundDevice::rate);
        BallEvents& events = Ball::events();
        events.onBallLaunch.subscribe(&match.ada.world.part<Listener>(), [this](Ball& ball) {
            if (isOwn(ball)) strikes.push_back(mix.size());
        });
        events.onBallStopped.subscribe(&match.ada.world.part<Listener>(), [this](Ball& ball) {
            if (isOwn(ball) && ball.shotResultsData->isBallInCup) dropped = mix.size();
        });
    }
    float loudness(std::size_t from, std::size_t to) const {
        std::vector<float> middle;
        // One channel out of two: a pair of 0.5 and 0.5 becomes 0.71.
        for (std::size_t i = from; i + 1 < std::min(to, mix.size()); i += 2)
            middle.push_back((mix[i] + mix[i + 1]) / std::sqrt(2.0f));
        return loudnessOf(middle);
    }

private:
    struct Listener : Object {};
    bool isOwn(const Ball& ball) const { return match.mode() && match.mode()->getGolfer()->ball == &ball; }
    std::size_t started = 0;
};

}

TEST(MatchMix, StrikesAreLouderThanAllThatFollowsAndNothingIsClipped) {
    constexpr std::size_t second = 2 * SoundDevice::rate;
    HeardMatch heard;
    auto& match = heard.match;
    heard.listen();
    match.meet();
    match.until([&] { return heard.dropped > 0 || match.seesResults(); });
    match.rest(3);
    if (const char* file = switches::matchMix.text())
        std::ofstream(file, std::ios::binary)
            .write(reinterpret_cast<const char*>(heard.mix.data()), std::streamsize(heard.mix.size() * sizeof(float)));

    ASSERT_GE(heard.strikes.size(), 2u) << match.report();
    // The projection finds the largest magnitude but returns the sample itself, which may be
    // negative, hence the outer abs.
    EXPECT_LT(std::abs(std::ranges::max(heard.mix, {}, [](float sample) { return std::abs(sample); })), 1) << "clipped";
    for (std::size_t i = 0; i < heard.strikes.size(); ++i) {
        const std::size_t strike = heard.strikes[i], after = strike + second / 2;
        const std::size_t next = i + 1 < heard.strikes.size() ? heard.strikes[i + 1] : heard.mix.size();
        // The sound of the cup is no part of the comparison. Without a drop, dropped is 0 and the
        // stretch runs to the next stroke.
        const std::size_t end = heard.dropped > strike ? std::min(next, heard.dropped) : next;
        const float hit = heard.loudness(strike, after), rest = heard.loudness(after, end);
        EXPECT_GT(hit, rest) << "stroke " << i + 1 << " at " << double(strike) / second << " s";
        std::printf("stroke %zu at %.1f s: %.1f LUFS, then at most %.1f\n", i + 1, double(strike) / second, hit, rest);
    }
}
