#pragma once
#include "engine/math/Curve.h"
#include "engine/math/Vector.h"
#include "engine/object/Object.h"
#include "engine/time/Time.h"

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

// A value that changes over time, once a frame, for as long as its owner lives:
//     fade = tween(this, alpha, 1.0f, 0.25s, [this](float value) { setAlpha(value); }).ease(Ease::outCubic);
enum class LoopType {
    restart,      // each round starts again from the beginning
    yoyo,         // every other round runs backwards
    incremental,  // each round goes on from where the last one ended
};

inline float mix(float a, float b, float t) { return a + (b - a) * t; }  // not held between a and b
inline Vec2 mix(const Vec2& a, const Vec2& b, float t) { return a + (b - a) * t; }
inline Vec3 mix(const Vec3& a, const Vec3& b, float t) { return a + (b - a) * t; }
inline Vec4 mix(const Vec4& a, const Vec4& b, float t) { return a + (b - a) * t; }
inline Quat mix(const Quat& a, const Quat& b, float t) { return glm::slerp(a, b, t); }
inline Color mix(const Color& a, const Color& b, float t) {
    return {mix(a.r, b.r, t), mix(a.g, b.g, t), mix(a.b, b.b, t), mix(a.a, b.a, t)};
}

// A handle; the change goes on without it. All calls do nothing once it has ended.
class Tween {
public:
    Tween() = default;

    Tween& delay(Seconds delay);
    Tween& ease(Ease ease);
    Tween& ease(Curve curve);
    // 0 counts as 1; -1: without end.
    Tween& loops(int rounds, LoopType type = LoopType::restart);
    Tween& onRealTime();                             // also while game time is held
    Tween& onStart(std::function<void()> callback);  // after the delay
    // A tween that was killed never completes.
    Tween& onComplete(std::function<void()> callback);
    Tween& onKill(std::function<void()> callback);  // not when it ends with its owner

    bool isActive() const;  // also during its delay and while paused
    void kill();            // stays where it is
    void finish();          // jumps to its end and completes
    void pause();
    void play();     // goes on after a pause
    void restart();  // from the beginning, with its delay; an ended one runs again
    void rewind();   // to the beginning, and waits there

private:
    friend class Tweens;
    friend class Sequence;
    struct State;
    friend Tween startTween(Object*, Seconds, std::function<void()>, std::function<void(float)>);
    std::shared_ptr<State> state;
};

// `begin` is called after the delay, `apply` each frame with the eased progress.
Tween startTween(Object* owner, Seconds duration, std::function<void()> begin, std::function<void(float)> apply);

template <class T, class Set>
Tween tween(Object* owner, T from, T to, Seconds duration, Set set) {
    return startTween(owner, duration, nullptr,
                      [from, to, set = std::move(set)](float t) mutable { set(mix(from, to, t)); });
}

// From what `get` gives when the delay is over.
template <class T, class Get, class Set>
requires std::is_invocable_r_v<T, Get> Tween tween(Object* owner, Get get, T to, Seconds duration, Set set) {
    auto from = std::make_shared<T>();
    return startTween(
        owner, duration, [from, get = std::move(get)] { *from = get(); },
        [from, to, set = std::move(set)](float t) mutable { set(mix(*from, to, t)); });
}

// Calls once, unless the owner ends before.
Tween callLater(Object* owner, Seconds delay, std::function<void()> callback);

// Tweens one after the other, or beside each other; built within one frame.
//     Sequence().then(fadeIn()).at(0.1s, moveUp()).cue(this, 0.1s, ring).wait(3s).onComplete(this, [this] { leave(); });
class Sequence {
public:
    Sequence& then(Tween next);  // after all so far
    Sequence& then(Sequence next);
    Sequence& with(Tween beside);            // begins with the last one
    Sequence& at(Seconds time, Tween step);  // counted from the beginning of the whole
    // What is only heard or seen in passing, such as a sound: left out when the sequence is ended early.
    Sequence& cue(Object* owner, Seconds time, std::function<void()> callback);
    Sequence& wait(Seconds pause);
    Sequence& onRealTime();  // all of it
    // To be set last. Called also when the sequence is ended early, never when it was killed. An empty sequence ends
    // with the next frame.
    Sequence& onComplete(Object* owner, std::function<void()> callback);
    Seconds length() const { return Seconds(end); }
    void kill();
    void finish();  // what is still to come jumps to its end, in the order of time
    bool isActive() const;

private:
    Sequence& add(double time, Tween step);
    std::vector<Tween> tweens;
    double lastBegin = 0, end = 0;
    bool isReal = false;
};

class World;

// All running tweens of a world.
class Tweens {
public:
    void step(World& world);
    void killAll();

private:
    friend class Tween;
    friend Tween startTween(Object*, Seconds, std::function<void()>, std::function<void(float)>);
    std::vector<std::shared_ptr<Tween::State>> running;
};

}
