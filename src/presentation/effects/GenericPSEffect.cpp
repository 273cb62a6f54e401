/*
 * Plays a particle system together with its clips, words, dimmer and camera, and undoes all of
 * that through one shared ending. The text form and the tinted form of activate both start by way
 * of the plain one, which ends an earlier play, starts the parts and sets a timer. The timer,
 * deActivate, a new play and destruction all lead to onStoppingPS, which calls back whoever waits.
 * The view is shared between effects through EffectView in the world, so each effect remembers in
 * hasView whether it still has to give it back.
 */
#include "presentation/effects/GenericPSEffect.h"

#include "engine/animation/ClipPlayer.h"
#include "engine/interface/Label.h"
#include "engine/picture/Camera.h"
#include "engine/picture/VirtualCamera.h"
#include "physics/course/CourseParts.h"
#include "presentation/rendering/GlobalRenderEffectsManager.h"

namespace Game {

// While effects with a camera of their own play, the picture is theirs: the first one takes it from the game's camera,
// the last one gives back what was taken. A part of the world.
class EffectView : public Object {
public:
    void show(VirtualCamera& camera);
    void end(VirtualCamera* camera);  // none when it has been destroyed

private:
    static constexpr int shown = 30, resting = 5;  // priorities
    static constexpr float blendTime = 0.5f;       // seconds

    // Latest last. The picture is taken when this grows to one entry and given back when it is
    // empty again.
    std::vector<Ref<VirtualCamera>> playing;
    float blendTimeBefore = 0;
    Ref<Camera> cameraBefore;
};

void EffectView::show(VirtualCamera& camera) {
    camera.priority = shown;
    camera.setEnabled(true);
    // Taking the camera out first keeps it in the list only once. Destroyed cameras go too, or
    // they would count in the size check below.
    std::erase_if(playing, [&](const Ref<VirtualCamera>& each) { return !each || each == &camera; });
    playing.push_back(camera);
    auto& cameras = CourseParts::current().cameras;
    CameraBrain* brain = cameras ? cameras->brain() : nullptr;
    // With a second effect the picture is already taken. Saving again would store our own 0.5
    // seconds as the blend time to give back.
    if (playing.size() > 1 || !brain) return;
    blendTimeBefore = std::exchange(brain->blendTime, blendTime);
    const Node* current = cameras->currentCamera();
    cameraBefore = current ? current->get<Camera>() : nullptr;
    if (cameraBefore) cameraBefore->setEnabled(false);
    if (Camera* real = cameras->brainsCamera()) real->setEnabled(true);
}

void EffectView::end(VirtualCamera* camera) {
    if (camera) {
        camera->priority = resting;
        camera->setEnabled(false);
    }
    // For a null camera the emptied references match, so the entry of a destroyed one still goes.
    // When nothing is removed we stop here, and a repeated end cannot write the saved values back
    // twice.
    if (!std::erase_if(playing, [&](const Ref<VirtualCamera>& each) { return !each || each == camera; })) return;
    auto& cameras = CourseParts::current().cameras;
    CameraBrain* brain = cameras ? cameras->brain() : nullptr;
    if (!playing.empty() || !brain) return;
    brain->blendTime = blendTimeBefore;
    if (Camera* real = cameras->brainsCamera()) real->setEnabled(false);
    if (cameraBefore) cameraBefore->setEnabled(true);
    cameraBefore = nullptr;
}

static const ComponentClass<GenericPSEffect> genericPSEffect("GenericPSEffect");

void GenericPSEffect::describe(Fields<GenericPSEffect>& f) {
    f("main", &GenericPSEffect::main);
    f.optional("effectDuration", &GenericPSEffect::effectDuration);
    f.optional("psRenderer", &GenericPSEffect::psRenderer);
    f.optional("textCanvas", &GenericPSEffect::textCanvas);
    f.optional("fadePropertyName", &GenericPSEffect::fadePropertyName);
    f.event("onPlay", &GenericPSEffect::onPlay);
    f.method("deActivate", &GenericPSEffect::deActivate);
}

void GenericPSEffect::created() {
    if (psRenderer) {
        // Read from the shared material, since this is the colour that fades return to. Only its
        // alpha is set to 0 for the start; the rgb stays, so a fade changes nothing but the
        // opacity.
        defaultTintColor = psRenderer->sharedMaterial()->values.get(fadePropertyName, Vec4(1));
        setTint(Vec4(Vec3(defaultTintColor), 0));
    }
    if (textCanvas)
        for (Label* label : textCanvas->findAllBelow<Label>(Inactive::Include)) {
            // Both lists grow in step: text i belongs to label i when onStoppingPS puts the words
            // back.
            textMessageFields.push_back(label);
            originalTexts.push_back(label->text());
        }
    virtualCamera = node().findBelow<VirtualCamera>(Inactive::Include);
    if (virtualCamera) virtualCamera->setEnabled(false);
    // Clips inside the text canvas are left out, so playing and stopping the effect does not drive
    // them.
    for (ClipPlayer* player : node().findAllBelow<ClipPlayer>(Inactive::Include))
        if (!textCanvas || !player->node().isInside(*textCanvas)) allAnimators.push_back(player);
    screenDimmer = node().get<ScreenDimmer>();
    showText(false);
}

void GenericPSEffect::destroyed() {
    fadeTween.kill();
    onStoppingPS();
}

void GenericPSEffect::showText(bool isShown) {
    if (textCanvas) textCanvas->setActive(isShown);
}

void GenericPSEffect::takePlace(const std::optional<Vec3>& position, const std::optional<Vec3>& forward) {
    if (position) node().setPosition(*position);
    if (!forward) return;
    // Flattening (3, 4, 0) gives the heading (3, 0, 0), but flattening straight up would give (0,
    // 0, 0), which has no heading. That case therefore gets a rotation of its own.
    const bool isUp = glm::distance(*forward, engine::up) < 1e-5f;
    node().setRotation(isUp ? lookRotation(engine::up, engine::forward) : lookRotation({forward->x, 0, forward->z}));
    if (textCanvas) textCanvas->setRotation(Quat());  // words stand upright on the screen
}

void GenericPSEffect::endEarlierPlay() {
    // onStoppingPS sets the flag back to true, which would lose what the caller has just chosen
    // for the next play. So it is kept across the call.
    const bool isNextWithView = useVCamAndScreenDimmer;
    // A running timer or a callback not yet called marks a play that has not ended. With neither
    // this does nothing, so it may be called twice in a row.
    if (ending.isActive() || onStopCallback) onStoppingPS();
    useVCamAndScreenDimmer = isNextWithView;
}

void GenericPSEffect::activate(bool enable, const std::optional<Vec3>& position, const std::optional<Vec3>& forward,
                               Callback onStop, bool autoForceDeactivate) {
    endEarlierPlay();
    // Only after the earlier play has ended, or that ending would call the new callback. If enable
    // is false, deActivate calls it at once.
    onStopCallback = std::move(onStop);
    if (!enable) return deActivate();
    takePlace(position, forward);
    main->play();
    onPlay();
    if (screenDimmer && useVCamAndScreenDimmer) screenDimmer->play();
    showText(true);
    for (const auto& player : allAnimators)
        if (player) player->play();
    if (virtualCamera && useVCamAndScreenDimmer) {
        world().part<EffectView>().show(*virtualCamera);
        hasView = true;
    }
    const float duration = effectDuration > 0 ? effectDuration : main->duration;
    // Both ways reach onStoppingPS and so the callback; only deActivate also stops and clears the
    // particles.
    ending = callLater(this, Seconds(duration),
                       [this, autoForceDeactivate] { autoForceDeactivate ? deActivate() : onStoppingPS(); });
}

void GenericPSEffect::deActivate() {
    ending.kill();
    if (main) {
        main->stop();
        main->clear();
    }
    if (screenDimmer) screenDimmer->stop();
    onStoppingPS();
}

void GenericPSEffect::onStoppingPS() {
    // May run from within the timer itself or long before it is due. Emptying the member and
    // killing the timer keeps a stale one from ending a later play.
    std::exchange(ending, {}).kill();
    for (const auto& player : allAnimators)
        if (player) player->stop();
    if (std::exchange(hasView, false)) world().part<EffectView>().end(virtualCamera.get());
    showText(false);
    for (std::size_t i = 0; i < textMessageFields.size(); ++i)
        if (textMessageFields[i]) textMessageFields[i]->setText(originalTexts[i]);
    useVCamAndScreenDimmer = true;
    // Last, and taken out of the member first: the callback may start this effect again, and
    // nothing after it may undo that new play. It also cannot be called a second time.
    if (auto callback = std::exchange(onStopCallback, nullptr)) callback();
}

void GenericPSEffect::activateWithText(Words words, const std::optional<Vec3>& position,
                                       const std::optional<Vec3>& forward, Callback onStop,
                                       const std::string& displayText) {
    // Must come before the labels are written, as ending a play restores their original texts. The
    // same call inside activate then finds nothing left to end, and the new words stay.
    endEarlierPlay();
    for (const auto& label : textMessageFields)
        if (label && (words == Words::none || !displayText.empty()))
            label->setText(words == Words::none ? std::string() : displayText);
    activate(true, position, forward, std::move(onStop));
    if (words == Words::none) showText(false);  // no empty panel either
}

void GenericPSEffect::setTint(const Vec4& color) {
    tint = color;
    psRenderer->values.set(fadePropertyName, tint);
}

// Starts from the present tint, not from a fixed one, so a fade that is turned round midway does
// not jump. Without a renderer there is nothing to fade and `complete` runs at once.
void GenericPSEffect::fadeTo(Fade way, std::function<void()> complete) {
    fadeTween.kill();
    faded = way;
    if (!psRenderer) {
        if (complete) complete();
        return;
    }
    const Vec4 to(Vec3(defaultTintColor), way == Fade::in ? defaultTintColor.w : 0);
    fadeTween = tween(this, tint, to, FADE_TWEEN_DURATION, [this](const Vec4& color) { setTint(color); });
    if (complete) fadeTween.onComplete(std::move(complete));
}

void GenericPSEffect::activate(bool enable, const std::optional<Vec3>& position, const std::optional<Vec3>& forward,
                               const Color& startColor, bool fade, bool autoForceDeactivate) {
    main->startColor = startColor;
    if (!fade) {
        fadeTween.kill();
        faded = Fade::none;
        if (psRenderer) setTint(defaultTintColor);
    } else if (!enable) {
        // The effect plays on until it has faded, and is switched off only then. The place is
        // captured by value because the caller's arguments are gone by that time. Asking again
        // during the fade does not restart it.
        if (faded != Fade::out)
            fadeTo(Fade::out, [=, this] { activate(false, position, forward, nullptr, autoForceDeactivate); });
        return;
    } else {
        if (faded == Fade::in) return;
        fadeTo(Fade::in, nullptr);
    }
    activate(enable, position, forward, nullptr, autoForceDeactivate);
}

}
