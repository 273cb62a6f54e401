/*
 * Holds independent components that act on their own node. Some act in each frame, turning the
 * node or keeping a graphic's grey state in step with a flag; others act when the node is created,
 * placing it, removing it or joining its toggle to a group.
 */
#include "ui/repertoire/SetupComponents.h"

#include "engine/world/World.h"

namespace Game {

const ComponentClass<AlignToCamera> alignToCameraClass("AlignToCamera");
const ComponentClass<AlignToTarget> alignToTargetClass("AlignToTarget");
const ComponentClass<AnchorOnAwake> anchorOnAwakeClass("AnchorOnAwake");
const ComponentClass<GrayscaleEffect> grayscaleEffectClass("GrayscaleEffect");
const ComponentClass<DestroyIfGameScene> destroyIfGameSceneClass("DestroyIfGameScene");
const ComponentClass<FindParentToggleGroup> findParentToggleGroupClass("FindParentToggleGroup");

void AlignToCamera::lateUpdate() {
    if (!cameraTransform) return;
    // The first case copies the viewing direction, so the node's place doesn't matter; the second
    // depends on where both stand.
    node().setRotation(
        lookRotation(AlignToCam ? cameraTransform->forward() : cameraTransform->position() - node().position()));
}
void AlignToTarget::lateUpdate() {
    if (targetTransform) node().setRotation(lookRotation(targetTransform->position() - node().position()));
}

void AnchorOnAwake::describe(Fields<AnchorOnAwake>& f) {
    f("min", &AnchorOnAwake::min);
    f("max", &AnchorOnAwake::max);
    f("left", &AnchorOnAwake::left);
    f("right", &AnchorOnAwake::right);
    f("top", &AnchorOnAwake::top);
    f("bottom", &AnchorOnAwake::bottom);
}
void AnchorOnAwake::created() {
    Element& element = Element::on(node());
    element.setAnchors(min, max);
    // Left and bottom shift the lower left corner, right and top the upper right one. With the
    // default anchors, left=10 and right=-10 leave a margin of 10 on both sides.
    element.setOffsets({left, bottom}, {right, top});
}

void GrayscaleEffect::describe(Fields<GrayscaleEffect>& f) {
    f("EnableEffect", &GrayscaleEffect::EnableEffect);
    f.optional("tint", &GrayscaleEffect::tint);
    f.optional("optionalTarget", &GrayscaleEffect::optionalTarget);
    f.method("GrayscaleOn", &GrayscaleEffect::GrayscaleOn);
    f.method("GrayscaleOff", &GrayscaleEffect::GrayscaleOff);
}
void GrayscaleEffect::created() {
    if (!optionalTarget) optionalTarget = node().get<Graphic>();
}
void GrayscaleEffect::update() {
    // Compares with the state of the graphic itself, so the colour is touched only when the flag
    // and that state differ.
    if (!optionalTarget || optionalTarget->isGreyed() == EnableEffect) return;
    // Must be read before the tint is written, since this is the colour that returns when the
    // effect ends. A red of 0.5 with a tint of 0.5 shows as 0.25 meanwhile.
    if (EnableEffect) ownColor = optionalTarget->color();
    optionalTarget->setGreyed(EnableEffect);
    const Color tinted{ownColor.r * tint.r, ownColor.g * tint.g, ownColor.b * tint.b, ownColor.a * tint.a};
    optionalTarget->setColor(EnableEffect ? tinted : ownColor);
}

void DestroyIfGameScene::DestroyMe() {
    // The name of the topmost node is what counts as the scene, and it must match exactly.
    const Node* top = &node();
    while (top->parent()) top = top->parent();
    if (top->name() == destroyInScene) node().destroy();
}

void FindParentToggleGroup::HookItUp() {
    auto* toggle = node().get<Toggle>();
    // A toggle that has a group keeps it, so the calls from created, enabled and started can each
    // try again until a group is found above.
    if (!toggle || toggle->group) return;
    if (auto* group = node().findAbove<ToggleGroup>()) group->add(*toggle);
}

}
