#pragma once
#include "engine/random/Random.h"
#include "features/replay/record/ReplayGameData.h"

// Makes what a watcher sees of a resident's shot. The shot was recorded ahead of time, and is shown as if it were
// played now: ring, ball and needle go where a finger would bring them for that aim, club and power.
namespace Game {

struct TimedPacket {
    float time = 0;  // seconds
    std::shared_ptr<SpectatorStreamPacket> packet;
};

// What comes before a shot. A hole begins with its film. The balls of a battle follow each other fast: the first one
// comes after the countdown.
enum class BeforeShot { Message, Film, Countdown, NextBall };

// How long the shot takes from its beginning until the next one may begin, without the time for thinking.
float quickestShot(const ReplayShotData& shot, BeforeShot before);
float untilLetGo(const ReplayShotData& shot, BeforeShot before);  // and until the ball is hit
// The packets from the beginning of the shot on. `shot` has everything but its actions.
std::vector<TimedPacket> residentShot(const ReplayShotData& shot, BeforeShot before, float thinks, Random chance);

}
