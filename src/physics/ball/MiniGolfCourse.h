#pragma once
#include <map>
#include <optional>
#include <string>

#include "engine/physics/PhysicsScene.h"
#include "engine/world/Component.h"
#include "engine/world/Node.h"

// What stands on mini-golf holes.
namespace Game {

using namespace engine;

// A pad that pushes the ball.
class MiniGolfBoost : public Component {
public:
    enum class BoostType { SpecificDirection, KeepVelocityDirection };  // where the pad points, or where the ball goes

    float boostPower = 3000;
    float cooldown = 1;  // seconds; below 0 it works once a shot
    BoostType boostType = BoostType::SpecificDirection;
    bool canBoost = true;

    static constexpr std::string_view material = "MGBoost";  // of its collider
    static MiniGolfBoost* of(const Collider& touched);       // none when that is something else

    std::optional<Vec3> doBoost(const Vec3& ballVelocityNormalized) const;  // the force, or none while it cools down
    void onBoosted();
    void reset();

    static void describe(auto& f) {
        f("boostPower", &MiniGolfBoost::boostPower);
        f("cooldown", &MiniGolfBoost::cooldown);
        f("boostType", &MiniGolfBoost::boostType);
        f("canBoost", &MiniGolfBoost::canBoost);
    }

private:
    Routine coolDown();
    RoutineId cooling = 0;
};

class MiniGolfCheckpoint : public Component {
public:
    std::string checkpointId, nextCheckpointId;
    Ref<Node> stationaryCamera;  // may be missing
    bool instantCut = true;

    struct CameraSetting {
        Node& camera;
        bool instantCut;
    };
    std::optional<CameraSetting> getCameraSetting() const;

    static void describe(Fields<MiniGolfCheckpoint>& f);
};

// The holes of a mini-golf scene and what belongs to them. One in each scene.
class MiniGameHoleManager : public Component {
public:
    struct Hole {
        std::vector<Ref<MiniGolfCheckpoint>> checkpoints;
        std::vector<Ref<Node>> cupLids, pins, tees;  // by pin and tee number
        Ref<Component> flyByAnimator;
        float rotateDistance = 11;
        std::map<std::string, Ref<MiniGolfCheckpoint>> checkpointsMap;  // of two with one id, the first

        void updateCheckpointsDictionary();
        static void describe(auto& f) {
            f.optional("checkpoints", &Hole::checkpoints);
            f.optional("cupLids", &Hole::cupLids);
            f.optional("pins", &Hole::pins);
            f.optional("tees", &Hole::tees);
            f.optional("flyByAnimator", &Hole::flyByAnimator);
            f("rotateDistance", &Hole::rotateDistance);
        }
    };
    std::vector<Hole> holes;  // by hole number, from 1
    std::string transparentShaderObject,
        transparentShaderTerrain;  // what makes things between camera and ball see-through

    static void describe(Fields<MiniGameHoleManager>& f);

private:
    void created() override;
    void started() override;
};

// A part of the world: the mini-golf mode looks here for the hole manager of the loaded scene.
struct CurrentMiniGame {
    Ref<MiniGameHoleManager> holeManager;
};

}
