#include "presentation/repertoire/PinLights.h"

#include "engine/picture/Material.h"
#include "physics/course/CourseManager.h"

namespace Game {

static const ComponentClass<PuttBeam> puttBeam("PuttBeam");
static const ComponentClass<PuttSankGlowController> puttSankGlowController("PuttSankGlowController");
static const ComponentClass<BirdieEffect> birdieEffect("BirdieEffect");

namespace {

constexpr Seconds TWEEN_DURATION = 0.5s;

void moveToPin(Node& node) {
    auto* courses = CourseManager::instance();
    const Node* pin = courses && courses->CurrentHole ? courses->CurrentHole->CurrentPin() : nullptr;
    if (pin) node.setPosition(pin->position());
}

}

void PuttBeam::describe(Fields<PuttBeam>& f) {
    f.optional("propertyName", &PuttBeam::propertyName);
    f.optional("colorPropertyName", &PuttBeam::colorPropertyName);
    f.method("setPosition", &PuttBeam::setPosition);
}

void PuttBeam::created() {
    beam = node().get<Renderer>();
    if (beam) beam->values.set(propertyName, 0.0f);
}

void PuttBeam::setPosition() { moveToPin(node()); }

void PuttBeam::fadeTo(float opacity, Seconds duration) {
    tweener.kill();
    colorTweener.kill();
    if (!beam) return;
    tweener = tween(this, beam->values.get<float>(propertyName), opacity, duration,
                    [this](float value) { beam->values.set(propertyName, value); });
}

void PuttBeam::enableBeam(const Color& color) {
    setPosition();
    fadeTo(1, TWEEN_DURATION);
    if (!beam) return;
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
    for (const auto& each : renderers) before.push_back(each ? each->values.get<float>(propertyName) : 0);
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
    onStoppingPS();
    onStopCallback = std::move(onStop);
    if (enable) {
        setPosition();
        birdieLightBeam->play();
        if (onEnablingBeam) enabling = callLater(this, Seconds(beam->delay), std::move(onEnablingBeam));
        ending = callLater(this, Seconds(birdieLightBeam->duration), [this] { onStoppingPS(); });
    } else if (birdieLightBeam->isPlaying()) {
        birdieLightBeam->stop();
        birdieLightBeam->clear();
        onStoppingPS();
    }
}

void BirdieEffect::onStoppingPS() {
    enabling.kill();
    ending.kill();
    if (auto callback = std::exchange(onStopCallback, nullptr)) callback();
}

}
