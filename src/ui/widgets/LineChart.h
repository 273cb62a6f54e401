#pragma once
#include "engine/interface/Graphic.h"

namespace Game {

using namespace engine;

// Draws lines through points, over the whole of its element. 0,0 is the lower left corner.
class LineChart : public Graphic {
public:
    struct Line {
        std::vector<Vec2> points;
        Color color;
    };
    float lineWidth = 9;

    void show(std::vector<Line> newLines, Vec2 newViewSize);  // `newViewSize` is the value at the upper right corner
    const std::vector<Line>& lines() const { return shown; }
    Vec2 viewSize() const { return view; }
    Vec2 shareOf(Vec2 value) const;  // how far across and up, from 0 to 1

    void build(QuadList& out) override;
    static void describe(Fields<LineChart>& f);

private:
    std::vector<Line> shown;
    Vec2 view{1};
};

}
