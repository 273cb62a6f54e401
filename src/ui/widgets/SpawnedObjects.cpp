/*
 * Launches copies of a blueprint from one node to another and reports when they arrive.
 * spawnClones() schedules one delayed start for each copy; spawnClone() builds it, measures it and
 * gives it a tween; arrive() notifies the destination, destroys the copy and counts it off. When
 * the count of active copies falls to 0, the completion events follow after a delay. Disabling the
 * origin stops both the running tweens and the starts still waiting.
 */
#include "ui/widgets/SpawnedObjects.h"

#include "engine/interface/Group.h"
#include "engine/math/Functions.h"
#include "engine/random/Random.h"
#include "engine/tween/MotionSetting.h"
#include "engine/world/World.h"
#include "ui/widgets/messengers/DelayedActionDispatcher.h"

namespace Game {

const ComponentClass<UISpawnedObjectDestination> spawnedDestinationClass("UISpawnedObjectDestination");
const ComponentClass<UISpawnedObjectOrigin> spawnedOriginClass("UISpawnedObjectOrigin");

void UISpawnedObjectOrigin::describe(Fields<UISpawnedObjectOrigin>& f) {
    f("Clones", &UISpawnedObjectOrigin::Clones);
    f("cloneTemplate", &UISpawnedObjectOrigin::cloneTemplate);
    f.optional("cloneDestination", &UISpawnedObjectOrigin::cloneDestination);
    f("spawnInterval", &UISpawnedObjectOrigin::spawnInterval);
    f("spawnCompleteDelay", &UISpawnedObjectOrigin::spawnCompleteDelay);
    f("motionDuration", &UISpawnedObjectOrigin::motionDuration);
    f("tweenSize", &UISpawnedObjectOrigin::tweenSize);
    f("tweenAlpha", &UISpawnedObjectOrigin::tweenAlpha);
    f("wiggle", &UISpawnedObjectOrigin::wiggle);
    f("wiggleStrength", &UISpawnedObjectOrigin::wiggleStrength);
    f("wigglesPerSecond", &UISpawnedObjectOrigin::wigglesPerSecond);
    f("startPositionSpread", &UISpawnedObjectOrigin::startPositionSpread);
    f("endPositionSpread", &UISpawnedObjectOrigin::endPositionSpread);
    f("randomizeStartRotation", &UISpawnedObjectOrigin::randomizeStartRotation);
    f("motionCurve", &UISpawnedObjectOrigin::motionCurve);
    f("alphaCurve", &UISpawnedObjectOrigin::alphaCurve);
    f.event("spawnEvents", &UISpawnedObjectOrigin::spawnEvents);
    f.event("deathEvents", &UISpawnedObjectOrigin::deathEvents);
    f.event("spawnStartEvents", &UISpawnedObjectOrigin::spawnStartEvents);
    f.event("spawnCompleteEvents", &UISpawnedObjectOrigin::spawnCompleteEvents);
    f.method("OnSpawnClones", &UISpawnedObjectOrigin::OnSpawnClones);
}

void UISpawnedObjectOrigin::spawnClones(std::function<void(Element&)> postSpawnAction) {
    // With nothing to launch, completion is still reported after its delay, so code waiting for it
    // goes on. A missing template or destination, by contrast, ends the call without any event.
    if (Clones <= 0) return completeLater();
    if (!cloneTemplate || !cloneDestination) return;
    activeClones = 0;  // copies of an earlier call still arrive
    flights.clear();
    // Three copies at an interval of 0.1 start at 0, 0.1 and 0.2 seconds. The start events follow
    // the first copy, once it exists.
    for (int i = 0; i < Clones; ++i)
        DelayedActionDispatcher::start(
            this,
            [this, i, postSpawnAction] {
                spawnClone(postSpawnAction);
                if (i == 0) spawnStartEvents();
            },
            float(i) * spawnInterval);
}

void UISpawnedObjectOrigin::spawnClone(const std::function<void(Element&)>& postSpawnAction) {
    // Checked again because this runs after a delay, in which the destination may have gone.
    if (!cloneDestination) return;
    ++activeClones;
    Random& random = world().part<Random>();
    Node& clone = cloneTemplate.instantiate(node().parent());
    clone.setActive(true);
    Element& element = Element::on(clone);
    element.ignoresLayout = true;
    // The layout has to run before the extent is read, as that is the size the tween starts from.
    element.layOutNow();
    const Vec2 size = element.extent();
    const float angle = random.between(-1.0f, 1.0f) * randomizeStartRotation;
    clone.setPosition(node().position());
    clone.setLocalAngles({0, 0, angle});
    spawnEvents();

    const bool isReduced = world().part<MotionSetting>().isReduced();
    const Vec3 from = clone.position(), target = cloneDestination->node().position();
    // Each copy gets its own goal: with an endPositionSpread of 20 it lies up to 20 units from the
    // target on x and on y.
    const Vec3 to = target + Vec3(random.between(-1.0f, 1.0f), random.between(-1.0f, 1.0f), 0) * endPositionSpread;
    const Vec2 lastSize = Element::on(cloneDestination->node()).extent();
    // A random phase keeps the copies from swinging in step.
    const float turn = random.between(0.0f, 2 * pi);
    CanvasGroup* group = tweenAlpha ? &clone.getOrAdd<CanvasGroup>() : nullptr;
    Tween flight = startTween(&clone, Seconds(motionDuration), nullptr, [=, this, &clone, &element](float time) {
        if (group) group->setAlpha(1 - alphaCurve.at(time));
        if (isReduced) return;
        const float share = motionCurve.at(time), calm = 1 - time;
        const float swing = wiggle ? sine(turn + time * motionDuration * float(wigglesPerSecond) * 2 * pi) : 0;
        if (tweenSize) element.setSizeDelta(mix(size, lastSize, share));
        // The sideways swing shrinks to nothing by the end, so the copy lands exactly on its goal.
        // Halfway, a startPositionSpread of 50 allows at most 25 units.
        clone.setPosition(mix(from, to, share) + Vec3(swing, -swing, 0) * startPositionSpread * calm);
        clone.setLocalAngles({0, 0, angle + swing * wiggleStrength});
    });
    // The tween itself runs evenly, because motionCurve and alphaCurve already shape the time. The
    // references let the callback find out that the origin or the copy has gone.
    flight.ease(Ease::linear).onComplete([self = Ref(this), arrived = Ref<Node>(clone)] {
        if (self) self->arrive(arrived);
    });
    flights.push_back(flight);
    if (postSpawnAction) postSpawnAction(element);
}

void UISpawnedObjectOrigin::arrive(const Ref<Node>& clone) {
    if (cloneDestination) cloneDestination->TargetHit();
    deathEvents();
    if (clone) clone->destroy();
    if (--activeClones == 0) completeLater();
}

void UISpawnedObjectOrigin::completeLater() {
    callLater(this, Seconds(spawnCompleteDelay), [this] { spawnCompleteEvents(); });
}

void UISpawnedObjectOrigin::disabled() {
    // The list is emptied before the tweens are killed, so none of them is left in it for a later
    // call.
    for (Tween& each : std::exchange(flights, {})) each.kill();
    DelayedActionDispatcher::cancel(this);
}

}
