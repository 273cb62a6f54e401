#pragma once
#include "engine/blueprint/Blueprint.h"
#include "physics/ball/MiniGolfLane.h"
#include "presentation/course/GroundMarks.h"
#include "presentation/course/HoleScene.h"

namespace Game {

// A round lawn between straw and woods. Feet; places are in the world, angles in degrees, clockwise from ahead (z).
struct LawnPlan {
    struct Grove {
        HoleScene::Plant::Kind kind{};
        int number = 1;
        float from = -180, to = 180, near = 60, far = 120;  // where: angles, and feet from the lawn's middle
        float tint = 0, scale = 1;
        bool isGolden = false;
        static void describe(auto& f) {
            f("kind", &Grove::kind);
            f("number", &Grove::number);
            f("from", &Grove::from);
            f("to", &Grove::to);
            f("near", &Grove::near);
            f("far", &Grove::far);
            f("tint", &Grove::tint);
            f("scale", &Grove::scale);
            f("isGolden", &Grove::isGolden);
        }
    };
    struct Place {
        float x = 0, z = 0;
        static void describe(auto& f) {
            f("x", &Place::x);
            f("z", &Place::z);
        }
    };
    float radius = 30;  // that is mown
    int seed = 1;       // of the woods
    std::vector<Grove> groves;
    std::vector<Place> path;  // of crushed shell
    std::vector<Landmark> landmarks;
    Morning morning;

    static void describe(auto& f) {
        f("radius", &LawnPlan::radius);
        f("seed", &LawnPlan::seed);
        f.optional("groves", &LawnPlan::groves);
        f.optional("path", &LawnPlan::path);
        f.optional("landmarks", &LawnPlan::landmarks);
        f("morning", &LawnPlan::morning);
    }
};

// The lanes of mini golf below its node lie on this lawn, and it shows both, through the HoleScenery beside it. So a
// hole that no course maker has made stands in its blueprint, whole.
class Lawn final : public Component, public LawnPlan {
public:
    BlueprintRef post;  // for each bumper
    static void describe(Fields<Lawn>& f);

private:
    void started() override;
    void showLane(const MiniGolfLane& lane);
    std::optional<BallTraces> bumperShades;
};

// What the picture of a lawn is made from, on any thread.
struct LawnScene {
    struct Lane {
        std::vector<Vec2> outline;  // in the world
        std::vector<Vec3> points, normals;
        std::vector<Vec2> ways;  // feet along the lane and beside its middle
        std::vector<std::uint32_t> corners;
    };
    LawnPlan plan;
    Vec3 middle, sun;
    std::vector<Lane> lanes;

    HoleScene make(int points) const;

private:
    float heightAt(Vec2 place) const;
    void addGround(Mesh& ground) const;
    void addPlants(HoleScene& scene) const;
    GroundPicture picture(int points) const;
};

}
