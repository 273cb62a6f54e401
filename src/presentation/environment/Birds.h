#pragma once
#include "engine/random/Random.h"
#include "engine/world/World.h"
#include "physics/course/ArtData.h"

namespace Game {

// What a bird does when nothing else asks for it.
enum class BirdOrders { Wander, StraightLine, FollowFlock, Circle };
// What it does at the border of its hole.
enum class BoundaryBehaviour { WarpToRandom, WarpToOpposite, TurnToCenter, Disappear, Nothing };

struct BirdParams {
    float Speed = 13;  // feet a second
    float SecondsToAccelerate = 1, SecondsToTurn = 1;
    float FrequencyOfRandomness = 1;
    float RiseAndFallDist = 0.5f, RandomDisplacement = 1.85f;  // feet
    static void describe(auto& f) {
        f("Speed", &BirdParams::Speed);
        f("SecondsToAccelerate", &BirdParams::SecondsToAccelerate);
        f("SecondsToTurn", &BirdParams::SecondsToTurn);
        f("FrequencyOfRandomness", &BirdParams::FrequencyOfRandomness);
        f("RiseAndFallDist", &BirdParams::RiseAndFallDist);
        f("RandomDisplacement", &BirdParams::RandomDisplacement);
    }
};

struct BirdCircle {
    Ref<Node> Center;
    float Radius = 30, FluctuateRadius = 0.05f;
    bool FlyClockwise = true;
    static void describe(auto& f) {
        f.optional("Center", &BirdCircle::Center);
        f("Radius", &BirdCircle::Radius);
        f("FluctuateRadius", &BirdCircle::FluctuateRadius);
        f("FlyClockwise", &BirdCircle::FlyClockwise);
    }
};

// How a bird or a flock comes into the game. Zero places count as not given.
struct BirdSpawn {
    float SpawnRandomness = 0.1f;
    Vec3 OverrideStartPos;
    Ref<Node> OverrideStart, OverrideTarget;
    BirdOrders Orders = BirdOrders::StraightLine, OrdersAfterBoundary = BirdOrders::Wander;
    BoundaryBehaviour Behaviour = BoundaryBehaviour::WarpToRandom;
};

// Flight by itself: speed, turns, the borders of the hole. Checks that need not come in each frame are spread over the
// frames by a number of each bird's own.
class BirdFlightBase : public Component {
public:
    BirdParams Params;
    BirdOrders Orders = BirdOrders::Wander, OrdersAfterBoundary = BirdOrders::Wander;
    Game::BoundaryBehaviour BoundaryBehaviour = Game::BoundaryBehaviour::TurnToCenter;
    BirdCircle Circle;

    void getBoundaries();  // of the hole that it belongs to; none elsewhere
    void spawnIntoGame(const BirdSpawn& spawn, const BirdBoundaries& boundaries);
    virtual void resetLag() {}

    static Quat limitTilt(const Quat& rotation);  // at most 15 degrees up or down
    static float to180(float angle);              // degrees, above -180
    static bool isOutsideBoundaries(const BirdBoundaries& bounds, Game::BoundaryBehaviour behaviour,
                                    const Vec3& position);

    const Quat& targetRotation() const { return targRot; }
    float targetSpeed() const { return targSpeed; }
    static void describe(auto& f) {
        f.optional("Params", &BirdFlightBase::Params);
        f.optional("Orders", &BirdFlightBase::Orders);
        f.optional("OrdersAfterBoundary", &BirdFlightBase::OrdersAfterBoundary);
        f.optional("BoundaryBehaviour", &BirdFlightBase::BoundaryBehaviour);
        f.optional("Circle", &BirdFlightBase::Circle);
    }

protected:
    void beginFlight();
    void turnAtRandom(int outOf);  // now and then, as the orders say
    void moveAhead(float secondsToTurn);
    bool handleBoundaries();  // true when it is somewhere else now
    bool isTurn(int frames, int number) const { return (world().time.frame + number) % frames == 0; }
    Random& random() const { return world().part<Random>(); }

    std::optional<BirdBoundaries> boundaries;
    Vec3 position;
    Quat targRot{1, 0, 0, 0};
    float targSpeed = 0, speed = 0;
    float timeToNotThink = 0;  // seconds after a border
    int myRandomNumber = 0;
};

// A single bird. One that belongs to a flock is moved by that.
class BirdFlock;
class Bird : public BirdFlightBase {
public:
    void setPartOfFlock(BirdFlock& newFlock);
    void syncUpdate();  // one step

    void created() override { getBoundaries(); }
    void started() override;
    void update() override {
        if (!flock) syncUpdate();
    }
    static void describe(Fields<Bird>& f) { f.inherit<BirdFlightBase>(); }

private:
    void navigate();
    void handleCircularMotion();
    Ref<BirdFlock> flock;
    float circleAngle = 0;
    Vec2 displacement{0}, targDisplacement{0};
};

// Birds in formation: the children of its node. The formation bends as the flock turns.
class BirdFlock : public BirdFlightBase {
public:
    void resetLag() override;
    void created() override;
    void update() override;
    static void describe(Fields<BirdFlock>& f) { f.inherit<BirdFlightBase>(); }

private:
    static constexpr float cLAG_WIDTH = 45, cLAG_SPRING_K = 1.5f, cLAG_INTENSITY = 4;
    struct Individual {
        Ref<Node> bird;
        Vec3 Formation;
        float LagLR = 0;  // -1: left end of the formation, 1: right end
        Vec2 Displacement{0}, TargDisplacement{0};
    };
    void moveLag();
    void moveMembers();
    std::vector<Individual> birdInfo;
    Vec3 lagPos[3], lagOffset[3];  // left, middle, right
};

}
