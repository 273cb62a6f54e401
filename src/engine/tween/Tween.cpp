/*
 * Moves values and calls functions over time, frame by frame. startTween() makes a State bound to
 * an owner and lists it in the world's Tweens, whose step() advances it: after the delay it calls
 * `begin` once, then `apply` with the eased progress, and at the end `completed`. Handles, the
 * list and running calls share one State, so a copy of a Tween steers the same change. A Sequence
 * has no step of its own; it adds to the delays of its tweens, which then run separately.
 */
#include "engine/tween/Tween.h"

#include "engine/math/Functions.h"
#include "engine/world/World.h"

namespace engine {

static float bounce(float t) {  // the way out: four hops, each lower
    // The height is the length squared, so each hop meets the next at exactly 1: the first ends at
    // 7.5625 / 2.75² = 1, the second dips to 0.75 and climbs back by 0.25.
    constexpr float height = 7.5625f, length = 2.75f;
    if (t < 1 / length) return height * t * t;
    if (t < 2 / length) return t -= 1.5f / length, height * t * t + 0.75f;
    if (t < 2.5f / length) return t -= 2.25f / length, height * t * t + 0.9375f;
    return t -= 2.625f / length, height * t * t + 0.984375f;
}

// The slow beginning of each family; the other two forms are its mirror.
static float easedIn(Ease family, float t) {
    switch (family) {
        case Ease::inSine: return 1 - cosine(t * pi / 2);
        case Ease::inQuad: return t * t;
        case Ease::inCubic: return t * t * t;
        case Ease::inQuart: return t * t * t * t;
        case Ease::inQuint: return t * t * t * t * t;
        case Ease::inExpo: return t <= 0 ? 0 : power(2, 10 * (t - 1));
        case Ease::inCirc: return 1 - std::sqrt(std::max(0.0f, 1 - t * t));
        case Ease::inElastic:
            return t <= 0 || t >= 1 ? t : -power(2, 10 * (t - 1)) * sine((t - 1.075f) * 2 * pi / 0.3f);
        case Ease::inBack: return t * t * (2.70158f * t - 1.70158f);
        case Ease::inBounce: return 1 - bounce(1 - t);
        case Ease::inFlash: return t >= 1 ? 1 : t * (1 - std::abs(2 * t - 1));
        default: return t;
    }
}

float eased(Ease ease, float t) {
    t = std::min(std::max(t, 0.0f), 1.0f);
    if (ease == Ease::linear || ease == Ease::custom) return t;
    int place = int(ease) - int(Ease::inSine);
    Ease family = Ease(int(Ease::inSine) + place / 3 * 3);
    switch (place % 3) {
        case 0: return easedIn(family, t);
        case 1: return 1 - easedIn(family, 1 - t);
        // Each half runs the family at double speed and half height: inOutQuad at 0.75 is 1 - 0.5²
        // / 2 = 0.875.
        default: return t < 0.5f ? easedIn(family, 2 * t) / 2 : 1 - easedIn(family, 2 - 2 * t) / 2;
    }
}

struct Tween::State : Bond {
    using Bond::Bond;
    void ownerEnded() override {
        // Ends without calling `killed`. If a callback is running, the functions stay until the
        // last Calls goes.
        isEnded = true;
        if (!calls) drop();
    }
    void drop() { begin = nullptr, apply = nullptr, started = nullptr, completed = nullptr, killed = nullptr; }

    // While it lives, callbacks may run: they may end the owner, which must not take away the one that is running.
    struct Calls {
        explicit Calls(std::shared_ptr<State> called) : state(std::move(called)) { ++state->calls; }
        ~Calls() {
            // Only the outermost of nested Calls gets to 0. A tween that has ended but is still
            // bound keeps its functions, because restart() can run it again.
            if (--state->calls == 0 && !state->isBound()) state->drop();
        }
        std::shared_ptr<State> state;
    };

    std::function<void()> begin, started, completed, killed;
    std::function<void(float)> apply;
    double length = 0, delay = 0, passed = 0;  // seconds; passed counts the delay too
    std::int64_t firstFrame = 0;               // counts only from the frame after this one
    int rounds = 1;
    LoopType loopType = LoopType::restart;
    Ease ease = Ease::outQuad;
    Curve curve;
    bool isReal = false, isPaused = false, hasBegun = false, isEnded = false, isListed = false;
    bool isCue = false;  // without a call when it is finished early
    int calls = 0;

    void start();
    void show(double time);
    void step(double delta);
    void end(bool completes);
};

void Tween::State::start() {
    // Marked before the callbacks run, so one that calls finish() on this tween does not begin it
    // twice.
    if (std::exchange(hasBegun, true)) return;
    if (begin) begin();
    if (started) started();
}

// Time since the end of the delay.
void Tween::State::show(double time) {
    if (!apply) return;
    // Endless tweens get a total that is always ahead, so the min below picks the time itself.
    double total = rounds < 0 ? time + 1 : length * rounds;
    bool isOver = rounds >= 0 && time >= total;
    // With length 2 and 3 rounds, time 5 gives round 2 and t = 2.5 - 2 = 0.5.
    int round = length > 0 ? int(std::min(time, total) / length) : 0;
    float t = length > 0 ? float(time / length - round) : 1;
    // At time 6 the division would give round 3 and t = 0, the start of a round too many; the end
    // belongs to round 2 with t = 1.
    if (isOver) round = rounds - 1, t = 1;
    if (loopType == LoopType::yoyo && round % 2) t = 1 - t;
    float progress = ease == Ease::custom ? curve.at(t) : eased(ease, t);
    apply(loopType == LoopType::incremental ? progress + round : progress);
}

void Tween::State::end(bool completes) {
    // Set before the callback, so that a restart() from inside it clears the flag again and the
    // tween lives on.
    isEnded = true;
    if (auto& told = completes ? completed : killed) told();
}

void Tween::State::step(double delta) {
    passed += delta;
    double time = passed - delay;
    if (time < 0) return;
    start();
    show(time);
    // `apply` or an earlier callback may have ended the tween already; it must not be told twice.
    if (rounds >= 0 && time >= length * rounds && !isEnded) end(true);
}

Tween startTween(Object* owner, Seconds duration, std::function<void()> begin, std::function<void(float)> apply) {
    Tween tween;
    tween.state = std::make_shared<Tween::State>(owner);
    auto& state = *tween.state;
    state.begin = std::move(begin);
    state.apply = std::move(apply);
    state.length = duration.count();
    state.isEnded = !state.isBound();
    // This only lists the tween, so delay, ease and callbacks chained to the result are in place
    // before its first step.
    if (!state.isEnded) tween.restart();
    return tween;
}

Tween callLater(Object* owner, Seconds delay, std::function<void()> callback) {
    // Without length or `apply` it completes in the first step that reaches the delay.
    return startTween(owner, Seconds(0), nullptr, nullptr).delay(delay).onComplete(std::move(callback));
}

Tween& Tween::delay(Seconds delay) { return state->delay = delay.count(), *this; }
Tween& Tween::ease(Ease ease) { return state->ease = ease, *this; }
Tween& Tween::ease(Curve curve) { return state->ease = Ease::custom, state->curve = std::move(curve), *this; }
Tween& Tween::loops(int rounds, LoopType type) {
    // Zero counts as one round. A negative number repeats until the tween is killed, finished or
    // loses its owner.
    return state->rounds = rounds ? rounds : 1, state->loopType = type, *this;
}
Tween& Tween::onRealTime() { return state->isReal = true, *this; }
Tween& Tween::onStart(std::function<void()> callback) { return state->started = std::move(callback), *this; }
Tween& Tween::onComplete(std::function<void()> callback) { return state->completed = std::move(callback), *this; }

Tween& Tween::onKill(std::function<void()> callback) { return state->killed = std::move(callback), *this; }

bool Tween::isActive() const { return state && !state->isEnded; }

void Tween::kill() {
    if (!isActive()) return;
    State::Calls calls(state);  // this handle may end with the owner
    calls.state->end(false);
}

void Tween::finish() {
    if (!isActive()) return;
    State::Calls calls(state);
    // A cue that is skipped over ends as killed, so its own callback stays silent.
    if (calls.state->isCue) return calls.state->end(false);
    calls.state->start();
    // An endless tween has no last state to show and stays where it is.
    if (calls.state->rounds >= 0) calls.state->show(calls.state->length * calls.state->rounds);
    if (!calls.state->isEnded) calls.state->end(true);
}

void Tween::pause() {
    if (state) state->isPaused = true;
}
void Tween::play() {
    if (state) state->isPaused = false;
}

void Tween::restart() {
    if (!state) return;
    State::Calls calls(state);
    State& tween = *calls.state;
    if (tween.hasBegun && tween.isBound()) tween.show(0);
    // Asked again because the `apply` in show(0) may have ended the owner.
    if (!tween.isBound()) return;
    World& world = World::current();
    tween.passed = 0;
    tween.hasBegun = tween.isPaused = tween.isEnded = false;
    tween.firstFrame = world.time.frame;
    // A tween that ended stays listed until the next clean-up; a second entry would step it twice
    // in a frame.
    if (!std::exchange(tween.isListed, true)) world.part<Tweens>().running.push_back(calls.state);
}

void Tween::rewind() {
    restart();
    pause();
}

void Tweens::step(World& world) {
    // Callbacks may add tweens, which can move the vector's contents: hence an index, and a count
    // taken beforehand that leaves the new ones for the next step.
    for (std::size_t i = 0, count = running.size(); i < count; ++i) {
        Tween::State::Calls calls(running[i]);
        auto& state = calls.state;
        if (state->isEnded || state->isPaused) continue;
        double delta = state->isReal ? world.time.realDelta : world.time.delta;
        try {
            // This frame's time had passed before the tween was started, so it begins at 0.
            state->step(state->firstFrame == world.time.frame ? 0 : delta);
        } catch (...) {
            state->isEnded = true;
            world.report(Failure::current(), "a tween");
        }
    }
    // Removed only after the loop, so the indices hold and a tween restarted by its own callback
    // stays.
    std::erase_if(running, [](auto& state) {
        if (state->isEnded) state->isListed = false;
        return state->isEnded;
    });
}

void Tweens::killAll() {
    for (auto& state : running) state->isEnded = true;
}

Sequence& Sequence::add(double time, Tween step) {
    if (!step.isActive()) return *this;
    auto& state = *step.state;
    state.delay += time;
    state.isReal |= isReal;
    // An endless tween counts as one round, so what follows it still gets a time. At 2 s, a tween
    // with a delay of 0.5 and a length of 1 moves the end to 3.5.
    end = std::max(end, state.delay + state.length * std::max(state.rounds, 1));
    tweens.push_back(std::move(step));
    return *this;
}

Sequence& Sequence::then(Tween next) { return lastBegin = end, add(lastBegin, std::move(next)); }
Sequence& Sequence::with(Tween beside) { return add(lastBegin, std::move(beside)); }
Sequence& Sequence::at(Seconds time, Tween step) { return lastBegin = time.count(), add(lastBegin, std::move(step)); }

Sequence& Sequence::then(Sequence next) {
    const double begin = lastBegin = end;
    for (Tween& tween : next.tweens) add(begin, std::move(tween));
    // Steps alone would lose a wait() at the end of the other sequence.
    end = std::max(end, begin + next.end);
    return *this;
}

Sequence& Sequence::cue(Object* owner, Seconds time, std::function<void()> callback) {
    Tween cue = callLater(owner, Seconds(0), std::move(callback));
    cue.state->isCue = true;
    // Goes through add() and not at(), so a later with() still lines up with the step before the
    // cue.
    return add(time.count(), std::move(cue));
}

Sequence& Sequence::wait(Seconds pause) { return end += pause.count(), *this; }

Sequence& Sequence::onRealTime() {
    isReal = true;
    for (Tween& tween : tweens) tween.onRealTime();
    return *this;
}

Sequence& Sequence::onComplete(Object* owner, std::function<void()> callback) {
    constexpr double after = 1e-6;  // so that the last step has ended, however its times were rounded
    return add(end + after, callLater(owner, Seconds(0), std::move(callback)));
}

void Sequence::kill() {
    // Works on a copy, since a `killed` callback may change this sequence.
    for (Tween& tween : std::vector(tweens)) tween.kill();
}

void Sequence::finish() {
    auto steps = tweens;
    // Steps are finished in the order their first rounds end, and equal ones as they were added,
    // so the later step has the last word on a shared value.
    std::ranges::stable_sort(steps, {}, [](const Tween& step) { return step.state->delay + step.state->length; });
    for (Tween& step : steps) step.finish();
}

bool Sequence::isActive() const { return std::ranges::any_of(tweens, &Tween::isActive); }

}
