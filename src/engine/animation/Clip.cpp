/*
 * Finds a track's value at a time from the two keys around it, turning rotations by slerp and
 * mixing positions and scales evenly.
 */
#include "engine/animation/Clip.h"

#include <algorithm>

namespace engine {

Vec4 Clip::Track::at(float time) const {
    const auto next = std::size_t(std::ranges::upper_bound(times, time) - times.begin());
    if (next == 0) return values.front();
    if (next == times.size()) return values.back();
    const Vec4 &a = values[next - 1], &b = values[next];
    if (jumps) return a;
    // Between keys at 1 and 3, time 1.5 gives 0.25.
    const float between = (time - times[next - 1]) / (times[next] - times[next - 1]);
    if (what != What::rotation) return glm::mix(a, b, between);
    const Quat turned = glm::slerp(Quat(a.w, a.x, a.y, a.z), Quat(b.w, b.x, b.y, b.z), between);
    return {turned.x, turned.y, turned.z, turned.w};
}

}
