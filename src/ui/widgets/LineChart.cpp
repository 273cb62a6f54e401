#include "ui/widgets/LineChart.h"

namespace Game {

static const ComponentClass<LineChart> lineChartClass("LineChart");

void LineChart::describe(Fields<LineChart>& f) {
    f.property("color", &Graphic::color, &Graphic::setColor);
    f.optional("catchesTouches", &Graphic::catchesTouches), f.optional("lineWidth", &LineChart::lineWidth);
}

void LineChart::show(std::vector<Line> newLines, Vec2 newViewSize) {
    shown = std::move(newLines), view = newViewSize;
    changed();
}
Vec2 LineChart::shareOf(Vec2 value) const {
    auto share = [](float part, float whole) { return whole > 0 ? std::clamp(part / whole, 0.f, 1.f) : 0; };
    return {share(value.x, view.x), share(value.y, view.y)};
}

// Draws dots so close to each other that they look like a line.
void LineChart::build(QuadList& out) {
    const Rect box = element().rect();
    const float step = lineWidth / 3;
    auto placeOf = [&](Vec2 value) { return box.min + shareOf(value) * (box.max - box.min); };
    auto dot = [&](Vec2 place, const Color& color) {
        out.addBox(Quad::Box, {place - Vec2(lineWidth / 2), place + Vec2(lineWidth / 2)}, lineWidth / 2, color);
    };
    for (auto& line : shown)
        for (std::size_t i = 0; i < line.points.size(); ++i) {
            const Vec2 to = placeOf(line.points[i]), from = i == 0 ? to : placeOf(line.points[i - 1]);
            const int count = int(length(to - from) / step);
            for (int n = 1; n <= count; ++n) dot(mix(from, to, float(n) / float(count + 1)), line.color);
            dot(to, line.color);
        }
}

}
