#pragma once

namespace Game {

// The measures of every cup, in feet: the course maker digs it, balls drop into it and the picture shows it.
struct Cup {
    static constexpr float radius = 0.276f, depth = 0.587f;
    static constexpr float lidRadius = 0.29f;
    static constexpr float innerLip = radius, outerLip = 0.294f;  // from the middle: "how far to the hole" ends there
    static constexpr float passedRadius = 0.19f;                  // a ball that came closer was over the cup
};

}
