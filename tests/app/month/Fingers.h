#pragma once
#include <cmath>
#include <numbers>

#include "features/social/server/Residents.h"
#include "play/states/SwingState.h"
#include "play/ui/FullSwingUI.h"

namespace Game {

// How somebody plays, without a ball: his fingers let go beside the needle's middle, that is so many degrees aside with
// his clubs and this needle, and a resident's skill goes with the same degrees (`fullSwings` of the shot maker). From
// there on he takes as many strokes as residents of that skill.
struct Fingers {
    const char* name;
    float lateBy;  // seconds, the standard deviation

    static constexpr float weakestAside = 5.5f, bestAside = 0.5f;  // degrees, of the skills 0 and 1
    // What the wind still adds when he makes up for half of it: degrees for each mph.
    static constexpr float asideByWind = 0.25f;

    // `accuracy` of his clubs, in percent; seconds that the needle takes there and back; mph
    float skill(float accuracy, float roundTrip, float wind) const {
        // The needle is fastest in the middle, where it passes 2π / roundTrip of half its arc in a second.
        const float off = lateBy * 2 * std::numbers::pi_v<float> / roundTrip;
        const float aside = off * SwingState::pushPullAtTargetZone(accuracy / 100) / FullSwingUI::MAX_ACCURACY_DEAD_ZONE;
        return std::clamp((weakestAside - std::hypot(aside, wind * asideByWind)) / (weakestAside - bestAside), 0.0f, 1.0f);
    }
};
inline constexpr Fingers allFingers[] = {{"good", 0.025f}, {"average", 0.045f}, {"poor", 0.08f}};

}
