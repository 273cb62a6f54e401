#pragma once
#include <vector>

#include "engine/world/Component.h"
#include "engine/world/Node.h"

namespace Game {

using namespace engine;

// A lane of mini golf: felt between rails, with an open cup at each of its pins. It lies in its node's plane and begins
// at its tees. Makes its own colliders; others ask it for its shape. Feet; a Vec2 is a place to the right and ahead.
class MiniGolfLane final : public Component {
public:
    // The rail beside the felt, and above it.
    static constexpr float railWidth = 0.34f, railHeight = 0.34f;
    static constexpr float overLawn = 0.2f;  // how high the felt lies

    enum class Side { Rail, Bank, Open };  // wood; wood with a springy edge; the ball may leave here
    struct Corner {
        float x = 0, z = 0;
        float bend = 0;          // radius of the curve that takes its place
        Side side = Side::Rail;  // from here to the next corner
        static void describe(auto& f) {
            f("x", &Corner::x);
            f("z", &Corner::z);
            f("bend", &Corner::bend);
            f("side", &Corner::side);
        }
    };
    struct Bumper {
        float x = 0, z = 0, radius = 0.3f;
        static void describe(auto& f) {
            f("x", &Bumper::x);
            f("z", &Bumper::z);
            f("radius", &Bumper::radius);
        }
    };
    struct Hump {
        float x = 0, z = 0, radius = 2, height = 0.2f;
        float heightAt(Vec2 place) const;
        static void describe(auto& f) {
            f("x", &Hump::x);
            f("z", &Hump::z);
            f("radius", &Hump::radius);
            f("height", &Hump::height);
        }
    };

    struct Pad {  // pushes the ball that rolls over it, once in each shot
        static constexpr float width = 1.1f, length = 1.3f;
        float x = 0, z = 0;
        float turn = 0;            // degrees to the right: where it pushes
        float power = 600;         // 150 for each foot a second that the ball gains
        bool isForAnyWay = false;  // pushes the ball on where it is going
        static void describe(auto& f) {
            f("x", &Pad::x);
            f("z", &Pad::z);
            f("turn", &Pad::turn);
            f("power", &Pad::power);
            f("isForAnyWay", &Pad::isForAnyWay);
        }
    };
    struct Pool {  // let into the felt; the ball that falls into it is lost
        // How deep the water lies below the felt.
        static constexpr float depth = 0.06f;
        float x = 0, z = 0, width = 1, length = 1;
        std::vector<Vec2> corners() const;  // clockwise, as seen from above
        static void describe(auto& f) {
            f("x", &Pool::x);
            f("z", &Pool::z);
            f("width", &Pool::width);
            f("length", &Pool::length);
        }
    };

    std::vector<Corner> outline;  // clockwise, as seen from above
    std::vector<Bumper> bumpers;
    std::vector<Hump> humps;
    std::vector<Pad> pads;
    std::vector<Pool> pools;
    std::vector<Ref<Node>> pins;

    // A straight piece of the border. `fromAside` and `toAside` lead one foot out of the lane, so that neighbours meet.
    struct Edge {
        Vec2 from;
        Side side;
        Vec2 to{0}, fromAside{0}, toAside{0};
    };
    std::vector<Edge> edges() const;

    static void describe(auto& f) {
        f.optional("outline", &MiniGolfLane::outline);
        f.optional("bumpers", &MiniGolfLane::bumpers);
        f.optional("humps", &MiniGolfLane::humps);
        f.optional("pads", &MiniGolfLane::pads);
        f.optional("pools", &MiniGolfLane::pools);
        f.optional("pins", &MiniGolfLane::pins);
    }

private:
    void created() override;
    void addFelt();
    void addCup(const Vec3& pin);
    void addBorder(Side side, const char* material);
    void addHump(const Hump& hump);
    void addBumper(const Bumper& bumper);
    void addPad(const Pad& pad);
    void addPool(const Pool& pool);
};

// The level grass around the lanes below its node. It is one piece with holes for the lanes, as cups reach deeper than
// the grass.
class MiniGolfGround final : public Component {
public:
    float radius = 40;
    static void describe(auto& f) { f("radius", &MiniGolfGround::radius); }

private:
    void created() override;
};

// Three corners a triangle, clockwise: all that lies inside the first loop and in none of the others.
std::vector<Vec2> trianglesInside(const std::vector<std::vector<Vec2>>& loops);

// A round net over a hump, from its middle to its foot.
struct HumpNet {
    std::vector<Vec3> points, normals;
    std::vector<std::uint32_t> corners;
    explicit HumpNet(const MiniGolfLane::Hump& hump);
};

}
