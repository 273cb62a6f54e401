/*
 * Shows effects at the pin of the current hole: a beam and a glow that fade by a renderer value,
 * and a particle effect with timed callbacks. Each moves its node to the pin when it is switched
 * on, and does not follow the pin afterwards unless setPosition is called. A new fade first ends
 * the running one and starts from the value reached so far, so switching on and off in quick
 * succession makes no jump. BirdieEffect instead keeps one pending stop callback, which it hands
 * back when the effect ends, is replaced or is destroyed.
 */
#include "engine/async/Promise.h"
#include "engine/picture/Material.h"
#include "engine/picture/ParticleSystem.h"
#include "engine/tween/Tween.h"
#include "physics/course/CourseManager.h"

namespace Game {

// What lights up the cup of the present pin. Blueprints and clips drive them.
// A beam that stands in the cup.
class PuttBeam : public Component {
public:
    std::string propertyName = "_Opacity", colorPropertyName = "_Color0";

    void onCompletingPuttSim(bool isSunk, const Color& color);
    void enableBeam(const Color& color);
    void disableBeam(float duration);
    void setPosition();

    void created() override;
    static void describe(Fields<PuttBeam>& f);

private:
    void fadeTo(float opacity, Seconds duration);
    Ref<Renderer> beam;
    // Apart, because fading out moves the opacity alone; fadeTo ends both.
    Tween tweener, colorTweener;
};

// Meshes around the cup that glow.
class PuttSankGlowController : public Component {
public:
    std::vector<Ref<Renderer>> renderers;
    std::string propertyName = "_Opacity";

    void activate(bool enable);  // a glow that was never shown is left alone
    void glow();
    void removeGlow();
    void setPosition();

    void created() override;
    static void describe(Fields<PuttSankGlowController>& f);

private:
    void fadeTo(float opacity);
    Tween sequence;
    // Stays true until the fade-out completes, so activate(false) during that fade starts it anew
    // from the present opacity.
    bool isShown = false;
};

class BirdieEffect : public Component {
public:
    using Callback = std::function<void()>;
    Ref<ParticleSystem> birdieLightBeam, beam;  // the second one begins after its own delay

    // onEnablingBeam is called after the delay of beam. onStop is also kept when enable is false,
    // and if nothing is playing then, it waits for the next activate or for destruction.
    void activate(bool enable, Callback onEnablingBeam, Callback onStop);
    void setPosition();

    void destroyed() override { onStoppingPS(); }
    static void describe(Fields<BirdieEffect>& f);

private:
    void onStoppingPS();
    // Held from activate until the effect ends; empty when nobody is to be told.
    Callback onStopCallback;
    Tween enabling, ending;
};

static const ComponentClass<PuttBeam> puttBeam("PuttBeam");
static const ComponentClass<PuttSankGlowController> puttSankGlowController("PuttSankGlowController");
static const ComponentClass<BirdieEffect> birdieEffect("BirdieEffect");

static constexpr Seconds TWEEN_DURATION = 0.5s;

static void moveToPin(Node& node) {
    auto* courses = CourseManager::instance();
    // Looked up anew on each call, since the hole changes during play. Without a course, hole or
    // pin the node stays where it is.
    const Node* pin = courses && courses->CurrentHole ? courses->CurrentHole->CurrentPin() : nullptr;
    if (pin) node.setPosition(pin->position());
}

void PuttBeam::describe(Fields<PuttBeam>& f) {
    f.optional("propertyName", &PuttBeam::propertyName);
    f.optional("colorPropertyName", &PuttBeam::colorPropertyName);
    f.method("setPosition", &PuttBeam::setPosition);
}

void PuttBeam::created() {
    beam = node().get<Renderer>();
    // Begins invisible, and gives fadeTo a value to start from.
    if (beam) beam->values.set(propertyName, 0.0f);
}

void PuttBeam::setPosition() { moveToPin(node()); }

void PuttBeam::fadeTo(float opacity, Seconds duration) {
    tweener.kill();
    // A colour change under way stops here too, so a beam that fades out keeps the colour it has
    // reached.
    colorTweener.kill();
    if (!beam) return;
    tweener = tween(this, beam->values.get<float>(propertyName), opacity, duration,
                    [this](float value) { beam->values.set(propertyName, value); });
}

void PuttBeam::enableBeam(const Color& color) {
    setPosition();
    fadeTo(1, TWEEN_DURATION);
    if (!beam) return;
    // Must come after fadeTo, which would kill this tween. A beam that has no colour yet starts
    // from white.
    colorTweener = tween(this, beam->values.get(colorPropertyName, Vec4(1)), inLight(color), TWEEN_DURATION,
                         [this](const Vec4& value) { beam->values.set(colorPropertyName, value); });
}

void PuttBeam::disableBeam(float duration) { fadeTo(0, Seconds(duration)); }

void PuttBeam::onCompletingPuttSim(bool isSunk, const Color& color) {
    if (isSunk)
        enableBeam(color);
    else
        fadeTo(0, TWEEN_DURATION);
}

void PuttSankGlowController::describe(Fields<PuttSankGlowController>& f) {
    f("renderers", &PuttSankGlowController::renderers);
    f.optional("propertyName", &PuttSankGlowController::propertyName);
    f.method("glow", &PuttSankGlowController::glow);
    f.method("removeGlow", &PuttSankGlowController::removeGlow);
}

void PuttSankGlowController::created() {
    for (const auto& each : renderers)
        if (each) each->values.set(propertyName, 0.0f);
}

void PuttSankGlowController::setPosition() { moveToPin(node()); }

void PuttSankGlowController::fadeTo(float opacity) {
    sequence.kill();
    std::vector<float> before;
    // Missing renderers get a 0 as well, so that the indices of both lists agree. The list must
    // not grow while the tween runs.
    for (const auto& each : renderers) before.push_back(each ? each->values.get<float>(propertyName) : 0);
    // One tween drives all renderers by a share from 0 to 1, each from its own start: from 0.4 to
    // 1, half the way is 0.7.
    sequence = tween(this, 0.0f, 1.0f, TWEEN_DURATION, [this, before = std::move(before), opacity](float share) {
        for (std::size_t i = 0; i < renderers.size(); ++i)
            if (renderers[i]) renderers[i]->values.set(propertyName, glm::mix(before[i], opacity, share));
    });
}

void PuttSankGlowController::glow() {
    setPosition();
    fadeTo(1);
    isShown = true;
}

void PuttSankGlowController::removeGlow() {
    fadeTo(0);
    // Set after fadeTo, because that replaces sequence with the tween this has to wait for.
    sequence.onComplete([this] { isShown = false; });
}

void PuttSankGlowController::activate(bool enable) {
    if (enable)
        glow();
    else if (isShown)
        removeGlow();
}

void BirdieEffect::describe(Fields<BirdieEffect>& f) {
    f("birdieLightBeam", &BirdieEffect::birdieLightBeam);
    f("beam", &BirdieEffect::beam);
}

void BirdieEffect::setPosition() { moveToPin(node()); }

void BirdieEffect::activate(bool enable, Callback onEnablingBeam, Callback onStop) {
    // Ends the previous run first, so its caller hears of the stop before the new callback takes
    // its place.
    onStoppingPS();
    onStopCallback = std::move(onStop);
    if (enable) {
        setPosition();
        birdieLightBeam->play();
        if (onEnablingBeam) enabling = callLater(this, Seconds(beam->delay), std::move(onEnablingBeam));
        // Measured by the light beam's duration, counted from now; this reports the end but does
        // not itself stop the particles.
        ending = callLater(this, Seconds(birdieLightBeam->duration), [this] { onStoppingPS(); });
    } else if (birdieLightBeam->isPlaying()) {
        birdieLightBeam->stop();
        birdieLightBeam->clear();
        onStoppingPS();
    }
}

void BirdieEffect::onStoppingPS() {
    // A stop before the delay is over also cancels onEnablingBeam, so it cannot arrive after
    // onStop.
    enabling.kill();
    ending.kill();
    // The field is emptied before the call. So each callback runs at most once, even if it calls
    // activate again or the component is destroyed later.
    if (auto callback = std::exchange(onStopCallback, nullptr)) callback();
}

}
