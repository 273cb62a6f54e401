#pragma once
#include "engine/world/World.h"
#include "physics/ball/Ball.h"

namespace Game {

// The tee peg: carries the ball until it is hit, then flies off and is gone two seconds later.
class GolfTee : public Component {
public:
    static constexpr auto TEE_FLY_TIME = 2s;
    static constexpr float HIT_FACTOR = 0.1f, SPIN_FACTOR = 0.5f;  // of what the ball gets

    // How the peg moves once it is free. Feet, seconds, radians.
    struct Body {
        float mass = 1;
        bool isKinematic = true, useGravity = false;
        Vec3 velocity, angularVelocity;
    };

    Ref<Object> playerLOD, opponentLOD;       // detail settings for one's own tee, and for an opponent's
    float amountToSinkTeeIntoGround = 0.02f;  // feet
    Ref<Node> top, bottom;                    // of the peg
    Ref<Node> projectedShadow;
    Body rigidbody;
    bool enableShadow = true;
    Ref<Ball> ball;
    float teeHeight = 0;

    // Tells of every tee that was placed. A part of the world.
    struct Events {
        Event<GolfTee&> OnTeePlaced;
    };
    static Event<GolfTee&>& OnTeePlaced() { return World::current().part<Events>().OnTeePlaced; }

    void setIsPlayer(bool isPlayer);
    void positionTeeAndBall(const Vec3& teePosition, Ball& ballToPlace);
    void setTeeShadowVisibility(bool enable);
    bool isSeenByCamera() const;

    static void describe(auto& f) {
        f.optional("playerLOD", &GolfTee::playerLOD);
        f.optional("opponentLOD", &GolfTee::opponentLOD);
        f.optional("amountToSinkTeeIntoGround", &GolfTee::amountToSinkTeeIntoGround);
        f("top", &GolfTee::top);
        f("bottom", &GolfTee::bottom);
        f.optional("projectedShadow", &GolfTee::projectedShadow);
    }

private:
    void created() override;
    void started() override { listen(); }
    void fixedUpdate() override;
    void listen();
    void handleBallLaunch(Ball& launched);
    Routine hideLater();
    void disableTee();

    bool isListening = false;
};

// Takes new detail settings and looks again which level fits.
struct DetailLevelsApi {
    virtual ~DetailLevelsApi() = default;
    virtual void applySettings(Object* settings) = 0;
};

}
