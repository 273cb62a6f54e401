#include "camera/CameraTransitions.h"

#include "core/Failures.h"

namespace Game {

Promise<> CameraTransitions::lead(const CameraPose& from, const CameraPose& to, const Vec3& around, float aspect,
                                  float seconds, Show show) {
    kill();
    const Promise<> promise("camera transition");
    arrival = promise;
    auto step = [from, to, around, aspect, show](float t) { show(t < 1 ? between(from, to, around, aspect, t) : to); };
    // Whoever hears of the arrival may begin the next move.
    auto arrive = [this] {
        if (auto over = std::exchange(arrival, std::nullopt)) over->resolve();
    };
    move = tween(&owner, 0.0f, 1.0f, Seconds(seconds), std::move(step)).ease(Ease::inOutSine).onComplete(arrive);
    return promise;
}

void CameraTransitions::kill() {
    move.kill();
    if (auto over = std::exchange(arrival, std::nullopt))
        over->reject(NonFatalException("a camera move was called off"));
}

}
