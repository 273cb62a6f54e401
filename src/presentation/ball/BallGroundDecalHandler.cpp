/*
 * Keeps the marks of one ball and hands them to BallTraces as dents. A launch arms the handler,
 * and a bounce far enough from the launch places the newest mark; the next launch moves that one
 * to the fading list, where update removes it by age. The dents are rebuilt from both places by
 * show, so whatever changes either has to call it afterwards.
 */
#include "physics/ball/Ball.h"
#include "presentation/ball/BallGroundRaytracer.h"
#include "presentation/course/GroundMarks.h"

namespace Game {

// The mark where a long shot comes down, the stronger the farther it came. The newest stays until the next shot; older
// ones wait, fade and go.
class BallGroundDecalHandler : public Component, public BallGroundMarkApi {
public:
    int maxDecals = 5;                             // that fade at the same time
    float timeBeforeStartFade = 10, fadeTime = 4;  // seconds
    float minTravelDistForDecal = 30;              // feet
    Ref<BallGroundRaytracer> ballGroundRaytracer;

    void onBallMoved(const Vec3& from, const Vec3& to) override;  // far: all marks go
    void destroyAllGroundDecals();

    void created() override;
    void update() override;
    static void describe(Fields<BallGroundDecalHandler>& f);

private:
    struct Mark {
        Vec3 place;
        float intensity = 1;
        double waitsSince = 0;  // game time
    };
    void onBallLaunch();
    void onBallBounce();
    void placeHitDecal(float strength);
    void addToFadeList();
    void show();

    Ref<Ball> ball;
    std::optional<BallTraces> traces;
    std::optional<Mark> mostRecentGroundDecal;
    std::vector<Mark> fadingDecals;  // the oldest first
    // Set by a launch or a stop, and cleared by the first bounce that is far enough. Shorter
    // bounces leave it set, so a later one can still make the mark.
    bool firstBounceDecalReady = false;
    Vec3 launchPos;
};

static const ComponentClass<BallGroundDecalHandler> ballGroundDecalHandler("BallGroundDecalHandler");

void BallGroundDecalHandler::describe(Fields<BallGroundDecalHandler>& f) {
    f("ballGroundRaytracer", &BallGroundDecalHandler::ballGroundRaytracer);
    f.optional("maxDecals", &BallGroundDecalHandler::maxDecals);
    f.optional("timeBeforeStartFade", &BallGroundDecalHandler::timeBeforeStartFade);
    f.optional("fadeTime", &BallGroundDecalHandler::fadeTime);
    f.optional("minTravelDistForDecal", &BallGroundDecalHandler::minTravelDistForDecal);
}

void BallGroundDecalHandler::created() {
    ball = node().findAbove<Ball>();
    traces.emplace(world());
    // These events tell of every ball, so each handler picks out its own.
    BallEvents& events = Ball::events();
    events.onBallLaunch.subscribe(this, [this](Ball& launched) {
        if (ball == &launched) onBallLaunch();
    });
    events.onBallBounce.subscribe(this, [this](Ball& bounced, const BounceData&) {
        if (ball == &bounced) onBallBounce();
    });
    events.onBallStopped.subscribe(this, [this](Ball& stopped) {
        if (ball == &stopped) firstBounceDecalReady = true;
    });
}

void BallGroundDecalHandler::onBallLaunch() {
    firstBounceDecalReady = true;
    launchPos = ball->position();
    addToFadeList();
}

void BallGroundDecalHandler::onBallBounce() {
    const float far = glm::distance(launchPos, ball->position());
    if (far <= minTravelDistForDecal || !firstBounceDecalReady) return;
    // With a minimum of 30 feet, 45 feet give 2025 / 3600 = 0.56, squared 0.32, and so an
    // intensity of about 0.45. From 60 feet on it is 1.
    const float share = glm::clamp(far * far / (4 * minTravelDistForDecal * minTravelDistForDecal), 0.0f, 1.0f);
    placeHitDecal(share * share);
}

void BallGroundDecalHandler::placeHitDecal(float strength) {
    constexpr float range = 1, weakest = 0.2f;
    // Cleared before the ground is looked for: a bounce that finds none uses up the mark of this
    // shot.
    firstBounceDecalReady = false;
    const auto& below = ballGroundRaytracer->getNewRaytrace(range);
    if (!below.hasGroundInfo) return;
    const Vec3 place = below.groundHitPoint;
    // A launch has already moved the last mark on, but a stop arms the handler without doing so.
    // Then the older mark has to fade here instead of being overwritten.
    addToFadeList();
    mostRecentGroundDecal = Mark{place, weakest + (1 - weakest) * strength, 0};
    show();
}

void BallGroundDecalHandler::addToFadeList() {
    if (!mostRecentGroundDecal) return;
    // In a full list the oldest makes room, even if it has not begun to fade. With maxDecals at 0
    // nothing is listed, and the mark vanishes at once.
    if (maxDecals > 0 && int(fadingDecals.size()) >= maxDecals) fadingDecals.erase(fadingDecals.begin());
    // The wait begins now, not at the bounce, so a mark's time as the newest does not count.
    mostRecentGroundDecal->waitsSince = world().time.game;
    if (maxDecals > 0) fadingDecals.push_back(*mostRecentGroundDecal);
    mostRecentGroundDecal.reset();
    show();
}

void BallGroundDecalHandler::update() {
    // The newest mark does not change by itself, so without fading ones the dents can stay as they
    // are.
    if (fadingDecals.empty()) return;
    std::erase_if(fadingDecals, [&](const Mark& mark) {
        return world().time.game - mark.waitsSince >= double(timeBeforeStartFade + fadeTime);
    });
    show();
}

void BallGroundDecalHandler::show() {
    traces->dents.clear();
    if (mostRecentGroundDecal)
        traces->dents.push_back({mostRecentGroundDecal->place, mostRecentGroundDecal->intensity});
    for (const Mark& mark : fadingDecals) {
        const float faded = float(world().time.game - mark.waitsSince) - timeBeforeStartFade;
        // With the default times a mark keeps its full intensity for 10 seconds, has half of it
        // after 12, and is removed by update at 14. The divisor of 1 avoids a division by zero
        // when there is no fade time.
        const float left = 1 - std::max(faded, 0.0f) / (fadeTime > 0 ? fadeTime : 1);
        traces->dents.push_back({mark.place, mark.intensity * left});
    }
}

void BallGroundDecalHandler::onBallMoved(const Vec3& from, const Vec3& to) {
    constexpr float another = 10;  // feet: another place
    // Smaller shifts keep the marks, as they are still near the ball.
    if (glm::distance(from, to) > another) destroyAllGroundDecals();
}

void BallGroundDecalHandler::destroyAllGroundDecals() {
    mostRecentGroundDecal.reset();
    fadingDecals.clear();
    // There are no traces until created has run, and so nothing to redraw.
    if (traces) show();
}

}
