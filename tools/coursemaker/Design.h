#pragma once
#include <array>
#include <string>

#include "Shape.h"
#include "Way.h"
#include "physics/course/ArtData.h"
#include "physics/course/HolePlaces.h"

namespace Game::coursemaker {

// A hole as its text file describes it, in feet on the ground. Water stands at height 0.
struct Design {
    // The fairway's width and middle at a place of the way.
    struct Width {
        float along, width, side;
    };
    struct Bunker {
        Outline outline;
        float depth;
    };
    // A hollow when the height is negative.
    struct Hill {
        Vec2 top;
        float radius, height;
    };
    struct Plant {
        std::string kind;
        Vec2 place;
        float scale;  // 0: as they grow
        float light;  // its brightness
    };
    struct Landmark {
        Game::Landmark::Kind kind;
        Vec2 place;
        float turn;  // degrees; at 0 it looks back at the tee
        float scale;
    };
    struct Board {
        Vec2 place;
        float turn;  // degrees; at 0 it looks back along the line of play at the tee
        float scale;
    };
    struct Clearing {
        Vec2 centre;
        float radius;
    };

    // What grass and sand throw back onto what lies there; none: as usual.
    struct ThrownBack {
        std::optional<Color> grass, sand;
    };

    int par = 4;
    unsigned seed = 1;
    float sun = 60;        // degrees to the right of the line of play, seen from the tee
    float sunHeight = 25;  // degrees
    Morning morning;
    HoleDay day;
    ThrownBack thrownBack;
    std::string woods = "lime";  // kinds that rule the stands, parted by commas
    Way way;
    std::array<Vec2, 3> tees;  // front, middle, back
    std::array<float, 3> teeHeights{};
    std::vector<std::vector<Width>> fairways;
    Outline green;
    float greenHeight = 25;  // at `greenMark`
    Vec2 greenMark;
    float tilt = 0;  // degrees from the line of play to where the green falls
    std::vector<Vec2> pins;
    std::vector<Bunker> bunkers;
    std::vector<Outline> water, islands;
    std::vector<Hill> hills;
    std::vector<Strip> paths;
    std::vector<Plant> plants;
    std::vector<Clearing> clearings;
    std::vector<Landmark> landmarks;
    std::vector<Board> boards;
    int goldenSide = 1;  // the golden tree's side of the fairway: 1 right, -1 left
};

struct DesignText {
    std::string file, text;
};
// What holds for the whole course comes first; the hole's own lines count over it. Throws std::runtime_error with file
// and line where a text can't be understood.
Design readDesign(const std::vector<DesignText>& texts);

}
