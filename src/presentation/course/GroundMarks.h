#pragma once
#include "engine/picture/Scenery.h"
#include "presentation/course/HoleScene.h"

namespace Game {

// What lies on the ground of a hole for a while: shades of balls and flag, the cup, the aim, and what helps to read a
// putt. Sizes in units hold on the screen, on a canvas 1080 wide. Whoever plays sets the members; the hole's picture
// draws them.
struct GroundMarks {
    struct Ball {
        Vec3 place;          // its middle
        float radius = 0.07f;
    };
    struct Aim {
        Vec3 target;
        float radius = 16;           // feet; never below 46 units
        std::vector<Vec3> way;       // dots on the way there
        float opacity = 1;
    };
    struct Putt {
        Vec3 ball, cup;
        float opacity = 1;           // fades in over the whole green
    };
    std::vector<Ball> balls;
    std::optional<Vec3> cup, flag;   // the flag's foot, while it stands in the cup or is held
    std::optional<Aim> aim;
    std::optional<Putt> putt;
    std::vector<Vec3> rollLine;      // the dark line in the dew that a ball has left, until the hole is over

    static constexpr float leastBallRadius = 9;  // units
};

class GroundRenderer;

class MarkRenderer {
public:
    MarkRenderer(GroundRenderer& ground, const GroundHeights& heights) : ground(ground), heights(heights) {}
    void upload(engine::Scenery& scenery);
    void draw(const engine::View& view, const GroundMarks& marks, engine::DrawList& list);

private:
    struct Mark { engine::Properties values; Vec3 low, high; };
    void add(const engine::View& view, engine::ShaderProgram& program, int order, Mark mark, engine::DrawList& list);
    void addBall(const engine::View& view, const GroundMarks::Ball& ball, engine::DrawList& list);
    void addDots(const engine::View& view, const GroundMarks::Aim& aim, engine::DrawList& list);

    GroundRenderer& ground;
    const GroundHeights& heights;
    engine::ProgramPointer ballShade, cup, flagShade, rings, putt, rollLine, dots;
    engine::BufferPointer dotPlaces;
    engine::GeometryPointer dotGeometry;
    std::deque<engine::Properties> kept;  // of one drawing
};

}
