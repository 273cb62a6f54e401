#pragma once

namespace engine {

// How a change is spread over its time. "in" begins slowly, "out" ends slowly. `custom` follows a curve of its own.
enum class Ease {
    linear,
    inSine,
    outSine,
    inOutSine,
    inQuad,
    outQuad,
    inOutQuad,
    inCubic,
    outCubic,
    inOutCubic,
    inQuart,
    outQuart,
    inOutQuart,
    inQuint,
    outQuint,
    inOutQuint,
    inExpo,
    outExpo,
    inOutExpo,
    inCirc,
    outCirc,
    inOutCirc,
    inElastic,
    outElastic,
    inOutElastic,
    inBack,
    outBack,
    inOutBack,
    inBounce,
    outBounce,
    inOutBounce,
    inFlash,
    outFlash,
    inOutFlash,  // there and back again, ending where it began to go
    custom,
};

// 0 at time 0, 1 at time 1; back and elastic go beyond in between.
float eased(Ease ease, float time);

}
