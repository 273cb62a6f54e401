#pragma once
#include "Survey.h"

namespace Game::coursemaker {

using Polygon = std::vector<Vec2>;

// The outlines around all places where the value is below 0, as polygons with as few corners as keep within a foot.
// `value` is asked at the points of the survey.
std::vector<Polygon> outlines(const Survey& survey, const std::function<float(int x, int y)>& value);

struct Borders {
    Polygon outer, camera;
    std::vector<Polygon> hazards;

    explicit Borders(const Survey& survey);
};

}
