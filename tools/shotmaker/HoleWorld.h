#pragma once
#include <map>

#include "engine/world/World.h"
#include "models/GlobalGameData.h"
#include "physics/finders/GolferBase.h"
#include "play/input/Golfer.h"

namespace Game {
class Hole;
}

namespace Game::shotmaker {

// Clubs that go with a skill, 0 to 1: of each type one that is found about as far on the way, and improved as much.
Inventory clubsFor(float skill, const GlobalGameData& data);

// One hole and a golfer on it, without a picture. Several may play at once, each on a thread of its own. Whoever uses
// one stands in its world: World::Scope scope(place.world).
class HoleWorld {
public:
    HoleWorld(const std::string& course, int number, const GlobalGameData& data);  // Throws std::runtime_error

    World world;
    Ref<Golfer> golfer;

    Hole& hole() const;
    // The flag there, the golfer's ball on the tee or anywhere, and clubs that go with their skill. Throws
    // std::runtime_error where the hole has no such tee or pin.
    void begin(int tee, int pin, float skill);
    void begin(const Vec3& place, int pin, float skill);
    void begin(int tee, int pin, const Inventory& clubs);
    void begin(const Vec3& start, int pin, const Inventory& clubs) { place(start, pin, clubs); }
    void setWind(float speed, float angle);  // for the shots from here on; mph, degrees from north
    // As the computer golfer does it for a mode; empty when the golfer does not manage.
    std::vector<BallSimulationShotData> playToOrder(int par, int strokes);

private:
    void place(const Vec3& start, int pin, const Inventory& clubs);

    const GlobalGameData& data;
};

}
