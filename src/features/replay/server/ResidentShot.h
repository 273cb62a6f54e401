#pragma once
#include "engine/random/Random.h"
#include "features/replay/record/SpectatorPackets.h"

// What somebody shows of a shot that was recorded ahead of time, as if he played it now: ring, ball and needle go where a
// finger would bring them for that aim, club and power.
namespace Game {

struct TimedPacket {
    float time = 0;  // seconds
    std::shared_ptr<SpectatorStreamPacket> packet;
};

// A hole begins with its film. The balls of a battle follow each other fast: the first one behind the countdown.
enum class BeforeShot { Message, Film, Countdown, NextBall };

// How long it takes him from its beginning until the ball rests, without the time for which he thinks.
float quickestShot(const ReplayShotData& shot, BeforeShot before);
float untilLetGo(const ReplayShotData& shot, BeforeShot before);  // and until he hits it
// From the beginning of the shot on. The record has all that it needs but its actions.
std::vector<TimedPacket> residentShot(const ReplayShotData& shot, BeforeShot before, float thinks, Random chance);

}
