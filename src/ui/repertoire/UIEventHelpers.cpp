/*
 * Gives blueprints small building blocks for interfaces: endless movement, a timed instance, a
 * limit on how often an event passes, showing nodes by name, and the parts of an item. They work
 * independently, except that UIEventAnnouncer searches the world for each UIEventListener with its
 * own name. LoopTweenOnEnable and BlueprintInstantiator remember what they last added or built, so
 * that they can take back just that and leave the work of others alone.
 */
#include "ui/repertoire/UIEventHelpers.h"

#include "engine/tween/MotionSetting.h"
#include "engine/world/World.h"
#include "ui/widgets/messengers/DelayedActionDispatcher.h"

namespace Game {

const ComponentClass<LoopTweenOnEnable> loopTweenClass("LoopTweenOnEnable");
const ComponentClass<BlueprintInstantiator> blueprintInstantiatorClass("BlueprintInstantiator");
const ComponentClass<RateLimitedEventMessenger> rateLimitedMessengerClass("RateLimitedEventMessenger");
const ComponentClass<UIEventListener> uiEventListenerClass("UIEventListener");
const ComponentClass<UIEventAnnouncer> uiEventAnnouncerClass("UIEventAnnouncer");
const ComponentClass<InventoryItemBasic> inventoryItemBasicClass("InventoryItemBasic");

void LoopTweenOnEnable::describe(Fields<LoopTweenOnEnable>& f) {
    f.optional("tweenTarget", &LoopTweenOnEnable::tweenTarget);
    f("position", &LoopTweenOnEnable::position);
    f("rotation", &LoopTweenOnEnable::rotation);
    f("positionCurve", &LoopTweenOnEnable::positionCurve);
    f("positionDuration", &LoopTweenOnEnable::positionDuration);
    f("rotationDuration", &LoopTweenOnEnable::rotationDuration);
    f("tweenPosition", &LoopTweenOnEnable::tweenPosition);
    f("tweenRotation", &LoopTweenOnEnable::tweenRotation);
    f.method("pause", &LoopTweenOnEnable::pause);
    f.method("resume", &LoopTweenOnEnable::resume);
}
// Adds to the movements that others give the target, and starts again from where it first started.
void LoopTweenOnEnable::shift(const Vec3& to) {
    // Only the difference from the last shift is added. If the node is at 12 with a shift of 2 and
    // other code pushes it to 17, a new shift of 3 puts it at 18, and the push is kept.
    tweenTarget->setPosition(tweenTarget->position() + to - shifted);
    shifted = to;
}
void LoopTweenOnEnable::turn(const Quat& to) {
    // The order matters, as quaternion products do not commute: the inverse has to stand directly
    // behind the old turn to cancel it before the new one is applied. Turns that others put in
    // front stay as they are.
    tweenTarget->setLocalRotation(tweenTarget->localRotation() * glm::inverse(turned) * to);
    turned = to;
}
void LoopTweenOnEnable::enabled() {
    if (!tweenTarget || world().part<MotionSetting>().isReduced()) return;
    Node* target = tweenTarget.get();
    // Each run begins at zero while shifted still holds the value from the last disabling, so the
    // first steps take the leftover shift back.
    if (tweenPosition)
        posTween = tween(target, Vec3(0), position, Seconds(positionDuration), [this](Vec3 to) { shift(to); })
                       .ease(positionCurve)
                       .loops(-1, LoopType::yoyo);
    // Tweens a share of the angles and not a rotation, because a full turn begins and ends at the
    // same rotation and a blend between the two would stand still. A share of 0.5 gives half of
    // the turn, and a full turn repeats without a jump.
    if (tweenRotation)
        rotTween = tween(target, 0.0f, 1.0f, Seconds(rotationDuration),
                         [this](float part) { turn(eulerRotation(rotation * part)); })
                       .ease(Ease::linear)
                       .loops(-1);
}

void BlueprintInstantiator::describe(Fields<BlueprintInstantiator>& f) {
    f("blueprint", &BlueprintInstantiator::blueprint);
    f.optional("target", &BlueprintInstantiator::target);
    f("destroyAfterSeconds", &BlueprintInstantiator::destroyAfterSeconds);
    f("events", &BlueprintInstantiator::events);
    f.method("InstantiateBlueprint", &BlueprintInstantiator::InstantiateBlueprint);
    f.method("DestroyInstantiatedBlueprint", &BlueprintInstantiator::DestroyInstantiatedBlueprint);
}
// The earlier instance goes first, which keeps it to one at a time. As a result onDestroy fires
// before onInstantiate on each call.
void BlueprintInstantiator::InstantiateBlueprint() {
    DestroyInstantiatedBlueprint();
    if (blueprint) instantiatedBlueprint = &blueprint.instantiate(target ? target.get() : &node());
    events.onInstantiate();
    if (destroyAfterSeconds > 0)
        DelayedActionDispatcher::start(
            this, [this] { DestroyInstantiatedBlueprint(); }, destroyAfterSeconds);
}
void BlueprintInstantiator::DestroyInstantiatedBlueprint() {
    if (instantiatedBlueprint) instantiatedBlueprint->destroy();
    events.onDestroy();
}
// The delayed call holds this component, so it has to be cancelled before the component is gone.
// The instance may hang below another target, so it is destroyed here by hand, without firing
// onDestroy.
void BlueprintInstantiator::destroyed() {
    DelayedActionDispatcher::cancel(this);
    if (instantiatedBlueprint) instantiatedBlueprint->destroy();
}

void RateLimitedEventMessenger::describe(Fields<RateLimitedEventMessenger>& f) {
    f.event("eventMessage", &RateLimitedEventMessenger::eventMessage);
    f("rateLimitSeconds", &RateLimitedEventMessenger::rateLimitSeconds);
    f.method("SendMessages", &RateLimitedEventMessenger::SendMessages);
    f.method("InvokeEventMessage", &RateLimitedEventMessenger::InvokeEventMessage);
}
void RateLimitedEventMessenger::SendMessages() {
    const double now = world().time.game;
    if (now < busyUntil) return;
    // Set before the event goes out, so a listener that calls SendMessages again is held back too.
    // With 0.1 seconds, a call at 5.00 passes, one at 5.05 is dropped without making the wait
    // longer, and one at 5.12 passes.
    busyUntil = now + rateLimitSeconds;
    eventMessage();
}

void UIEventAnnouncer::describe(Fields<UIEventAnnouncer>& f) {
    f("eventName", &UIEventAnnouncer::eventName);
    f.method("ActivateUI", &UIEventAnnouncer::ActivateUI);
    f.method("DeactiveUI", &UIEventAnnouncer::DeactiveUI);
}
void UIEventAnnouncer::announce(bool isShown) {
    std::vector<Ref<UIEventListener>> listeners;
    // Inactive nodes are included, or a listener that was once hidden could not be found to be
    // shown again.
    for (const Node* root : world().roots())
        for (UIEventListener* listener : root->findAllBelow<UIEventListener>(Inactive::Include))
            if (listener->eventName == eventName) listeners.emplace_back(listener);
    // Switching waits until the search is over, because setActive can run code that changes the
    // tree. A listener that has gone by then is skipped.
    for (auto& listener : listeners)
        if (listener) listener->node().setActive(isShown);
}

void InventoryItemBasic::describe(Fields<InventoryItemBasic>& f) {
    f("notify", &InventoryItemBasic::notify);
    f("state", &InventoryItemBasic::state);
    f.optional("lockedObject", &InventoryItemBasic::lockedObject);
    f.optional("notificationIcon", &InventoryItemBasic::notificationIcon);
    f.optional("explanationText", &InventoryItemBasic::explanationText);
    f.optional("actionButton", &InventoryItemBasic::actionButton);
    f.optional("progressButton", &InventoryItemBasic::progressButton);
    f.optional("progressBar", &InventoryItemBasic::progressBar);
}
// Reads the fields on each update, so setting state or notify is enough. An item in progress shows
// the locked parts and the progress parts together, without the action button.
void InventoryItemBasic::update() {
    auto show = [](const Ref<Node>& part, bool isShown) {
        if (part && part->isActive() != isShown) part->setActive(isShown);
    };
    const bool isOwned = state == ItemStates::Unlocked, isOnItsWay = state == ItemStates::InProgress;
    show(lockedObject, !isOwned), show(explanationText, !isOwned), show(actionButton, isOwned);
    show(progressButton, isOnItsWay), show(progressBar, isOnItsWay);
    show(notificationIcon, notify);
}

}
