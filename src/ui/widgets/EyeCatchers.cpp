/*
 * Draws the eye to buttons with lights that cross them and with scales that swell and shrink, and
 * starts none of it for players who want less motion. The two button effects are routines that
 * start tweens, wait while these run, then put everything back. The next pass relies on that,
 * since a light sets out from wherever it stands. The claim effect also listens to an IClaimable
 * on its node and ends after the current pass once there is nothing to claim.
 */
#include "ui/widgets/EyeCatchers.h"

#include "engine/random/Random.h"
#include "engine/tween/MotionSetting.h"
#include "engine/world/World.h"

namespace Game {

const ComponentClass<ButtonGlint> buttonGlintClass("ButtonGlint");
const ComponentClass<ClaimReadyAnimation> claimReadyClass("ClaimReadyAnimation");
const ComponentClass<Breathing> breathingClass("Breathing");

constexpr float longestStart = 0.5f;             // seconds, by chance, so that several buttons don't glint in step
constexpr float glintWay = 380, claimWay = 400;  // units that the light travels

// Moves a light across the button and fades it in and out on the way.
static void runAcross(const Ref<Graphic>& wanted, float way, float seconds) {
    if (!wanted) return;
    Graphic& glint = *wanted;
    const Vec2 from = glint.element().anchoredPosition();
    tween(&glint, 0.0f, 1.0f, Seconds(seconds), [&glint, from, way](float share) {
        glint.element().setAnchoredPosition(from + Vec2(way * share, 0));
        // Alpha is 0 at both ends and 1 halfway; at a quarter of the way it is 1 - |0.5 - 1| =
        // 0.5.
        glint.setAlpha(1 - std::abs(2 * share - 1));
    }).ease(Ease::linear);
}

void ButtonGlint::describe(Fields<ButtonGlint>& f) {
    f("glintTop", &ButtonGlint::glintTop);
    f("glintBottom", &ButtonGlint::glintBottom);
    f("doLoop", &ButtonGlint::doLoop);
    f("glintMoveSpeed", &ButtonGlint::glintMoveSpeed);
    f.method("Start", &ButtonGlint::Start);
    f.method("Stop", &ButtonGlint::Stop);
}

void ButtonGlint::Start() {
    if (!glintTop || !glintBottom || isRunning(glintSequence)) return;
    // The places are taken at the first start only, before a light has moved; a later start could
    // find one on its way.
    if (!std::exchange(hasPlaces, true))
        glintTopPos = glintTop->element().anchoredPosition(),
        glintBottomPos = glintBottom->element().anchoredPosition();
    const bool isSeen = !world().part<MotionSetting>().isReduced();
    for (auto& glint : {glintTop, glintBottom}) glint->node().setActive(isSeen), glint->setAlpha(0);
    if (isSeen && node().isActiveInTree()) glintSequence = startRoutine(sweep());
}

// `glintMoveSpeed` is a time in seconds and must stay within 1.3: the bottom light has that long
// before it is put back, the top one 1.5. The random wait is inside the loop, so the rhythm
// changes from pass to pass.
Routine ButtonGlint::sweep() {
    do {
        co_await wait(Seconds(world().part<Random>().between(0.0f, longestStart)));
        co_await wait(0.5s);
        runAcross(glintTop, glintWay, glintMoveSpeed);
        co_await wait(0.2s);
        runAcross(glintBottom, -glintWay, glintMoveSpeed);
        co_await wait(1.3s);
        putBack();
    } while (doLoop);
}

void ButtonGlint::putBack() {
    if (glintTop) glintTop->element().setAnchoredPosition(glintTopPos);
    if (glintBottom) glintBottom->element().setAnchoredPosition(glintBottomPos);
}

void ButtonGlint::Stop() {
    stopRoutine(std::exchange(glintSequence, 0));
    // Before the first start no places are known, and the lights would be sent to 0, 0.
    if (hasPlaces) putBack();
    for (auto& glint : {glintTop, glintBottom})
        if (glint) glint->node().setActive(false);
}

// --- something to claim

void ClaimReadyAnimation::describe(Fields<ClaimReadyAnimation>& f) {
    f("claimButton", &ClaimReadyAnimation::claimButton);
    f.optional("glints", &ClaimReadyAnimation::glints);
    f("doLoop", &ClaimReadyAnimation::doLoop), f("lifted", &ClaimReadyAnimation::lifted);
    f("glintMoveSpeed", &ClaimReadyAnimation::glintMoveSpeed);
}

void ClaimReadyAnimation::started() {
    // Where a blueprint names no lights, the list holds what this stands on. That must not run away.
    std::erase_if(glints, [this](const Ref<Graphic>& glint) { return glint && &glint->node() == &node(); });
    claimable = node().get<IClaimable>();
    for (auto& glint : glints)
        if (glint) glint->setAlpha(0);
    if (claimable) claimable->onClaimUpdate.subscribe(this, [this](bool) { refreshUI(); });
    refreshUI();
}

void ClaimReadyAnimation::refreshUI() {
    // Without an IClaimable on the node the button counts as claimable.
    isClaimable = !claimable || claimable->getIsClaimable();
    // A routine that is still running reads the new `isClaimable` at the end of its pass, so no
    // second one is started beside it.
    if (isClaimable && !isRunning(readySequence) && !world().part<MotionSetting>().isReduced())
        readySequence = startRoutine(invite());
}

// Always ends with a complete pass, when everything is back in its place.
Routine ClaimReadyAnimation::invite() {
    auto scaleTo = [this](float from, float to) {
        if (claimButton)
            tween(this, from, to, 0.5s, [this](float scale) {
                if (claimButton) claimButton->node().setLocalScale(Vec3(scale, scale, 1));
            }).ease(Ease::outCubic);
    };
    auto glint = [this](std::size_t index) {
        if (index < glints.size()) runAcross(glints[index], -claimWay, glintMoveSpeed);
    };
    // Empty lights get an entry too, so that the indices match when the lights are put back.
    std::vector<Vec2> places;
    for (auto& each : glints) places.push_back(each ? each->element().anchoredPosition() : Vec2(0));
    co_await wait(Seconds(world().part<Random>().between(0.0f, longestStart)));
    // A pass takes 2 seconds: the button grows from 0, the lights set out at 0.5 and 0.7, and it
    // shrinks from 1.0. This leaves the lights 1.5 and 1.3 seconds to cross.
    do {
        scaleTo(1, lifted);
        co_await wait(0.5s);
        glint(1);
        co_await wait(0.2s);
        glint(0);
        co_await wait(0.3s);
        scaleTo(lifted, 1);
        co_await wait(1s);
        for (std::size_t i = 0; i < glints.size(); ++i)
            if (glints[i]) glints[i]->element().setAnchoredPosition(places[i]);
        if (claimButton) claimButton->node().setLocalScale(Vec3(1));
    } while (isClaimable && doLoop);
}

// --- something on its way

void Breathing::started() {
    if (world().part<MotionSetting>().isReduced()) return;
    // Yoyo runs every second loop backwards, so the scale glides back to 1 and does not jump.
    tween(this, 1.0f, least, Seconds(seconds), [this](float scale) { node().setLocalScale(Vec3(scale)); })
        .loops(-1, LoopType::yoyo)
        .onRealTime();
}

}
