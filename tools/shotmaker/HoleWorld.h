#pragma once
#include <map>

#include "engine/world/World.h"
#include "models/GlobalGameData.h"
#include "physics/ball/BallSimulationShotData.h"
#include "play/input/Golfer.h"

namespace Game {
class Hole;
}

namespace Game::shotmaker {

// One hole and a golfer on it, without a picture. Several may play at once, each on a thread of its own.
class HoleWorld {
public:
    HoleWorld(const std::string& course, int number, const GlobalGameData& data);  // Throws std::runtime_error

    World world;
    World::Scope scope{world};
    Ref<Golfer> golfer;

    Hole& hole() const;
    // The flag there, his ball on the tee or anywhere, and clubs that go with his skill, 0 to 1. Throws
    // std::runtime_error where the hole has no such tee or pin.
    void begin(int tee, int pin, float skill);
    void begin(const Vec3& place, int pin, float skill);
    // As the computer golfer does it for a mode; empty when he does not manage.
    std::vector<BallSimulationShotData> playToOrder(int par, int strokes);

private:
    const GlobalGameData& data;
};

}
