#pragma once
#include "engine/picture/Scenery.h"
#include "presentation/course/HoleScene.h"

namespace Game {

// What lies on the ground of a hole for a while: shades of balls, the cup, the aim, and what helps to read a putt.
// Sizes in units hold on the screen, on a canvas 1080 wide. The classes that run play set the members; the hole's
// picture draws them.
struct GroundMarks {
    struct Ball {
        Vec3 place;  // its middle
        float radius = 0.07f;
        float contact = 1;  // how dark it is where it touches the ground
    };
    struct Aim {
        Vec3 target;
        float radius = 16;  // feet; never below 46 units
        float opacity = 1;
    };
    // A row of dots through the air, as even as the screen needs it.
    struct Way {
        std::vector<Vec3> line;     // from the ball on
        bool isObstructed = false;  // something stands in it
        float opacity = 1;
    };
    // What a finger moves the aim by: four arrows around it.
    struct Grip {
        Vec3 place;
        float radius = 0;  // feet, from where they stand out; never below 46 units
        float spread = 0;  // units from there
        float turn = 0;    // degrees; 0 has one of them point away from the eye
    };
    // Part of the circle around the ball beyond which no club reaches.
    struct Limit {
        Vec3 ball, place;      // on the circle, where the part has its middle
        float halfLength = 0;  // feet
    };
    struct Putt {
        Vec3 ball, cup;
        float opacity = 1;  // fades in over the whole green
    };
    std::vector<Ball> balls;
    std::optional<Vec3> cup;
    std::optional<Aim> aim;
    std::optional<Way> way;
    std::optional<Grip> grip;
    std::optional<Limit> limit;
    std::optional<Putt> putt;

    std::optional<Vec3> watchedBall;  // that the camera films: what stands before it is drawn thinly

    static constexpr float leastBallRadius = 9;  // units
};

// What one ball throws and leaves on the ground. It is seen as long as this object exists. The class that watches the
// ball keeps the object, and may change it at any time.
class BallTraces {
public:
    struct Dent {
        Vec3 place;
        float strength = 1;
    };
    struct Line {
        enum class Kind { dew, sand } kind = Kind::dew;
        std::vector<Vec3> points;
        float opacity = 1;
    };
    std::vector<GroundMarks::Ball> balls;
    std::vector<Dent> dents;
    std::vector<Line> lines;

    explicit BallTraces(engine::World& world);
    ~BallTraces();
    BallTraces& operator=(BallTraces&&) = delete;

    static const std::vector<const BallTraces*>& all(engine::World& world);

private:
    engine::World& world;
};

class GroundRenderer;

class MarkRenderer {
public:
    MarkRenderer(GroundRenderer& ground, const GroundHeights& heights) : ground(ground), heights(heights) {}
    void upload(engine::Scenery& scenery);
    void draw(const engine::View& view, const GroundMarks& marks, const std::vector<const BallTraces*>& traces,
              engine::DrawList& list);

private:
    struct Mark {
        engine::Properties values;
        Vec3 low, high;
    };
    void add(const engine::View& view, engine::ShaderProgram& program, int order, Mark mark, engine::DrawList& list);
    void addBall(const engine::View& view, const GroundMarks::Ball& ball, engine::DrawList& list);
    void addDent(const engine::View& view, const BallTraces::Dent& dent, engine::DrawList& list);
    void addLine(const engine::View& view, const BallTraces::Line& line, engine::DrawList& list);
    void addAim(const engine::View& view, const GroundMarks& marks, engine::DrawList& list);
    void addDots(const engine::View& view, const GroundMarks::Way& way, engine::DrawList& list);

    GroundRenderer& ground;
    const GroundHeights& heights;
    engine::ProgramPointer ballShade, cup, rings, grip, limit, putt, dewLine, sandLine, dent, dots;
    engine::BufferPointer dotPlaces;
    engine::GeometryPointer dotGeometry;
    std::deque<engine::Properties> kept;  // of one drawing
};

}
