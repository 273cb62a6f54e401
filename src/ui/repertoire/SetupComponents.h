#pragma once
#include "engine/interface/Button.h"
#include "engine/interface/Graphic.h"
#include "engine/world/Layer.h"

// Small components with which a blueprint sets something up once, or keeps it that way.
namespace Game {

using namespace engine;

struct LoomNameLayerCache {
    int nameToLayer(std::string_view layerName) const { return layerNamed(layerName); }
    void clear() {}  // the engine keeps the numbers
};

class AlignToCamera : public Component {
public:
    bool AlignToCam = true;  // turns the same way as the camera; false: looks at the camera
    Ref<Node> cameraTransform;
    void lateUpdate() override;
    static void describe(auto& f) {
        f("AlignToCam", &AlignToCamera::AlignToCam);
        f.optional("cameraTransform", &AlignToCamera::cameraTransform);
    }
};
class AlignToTarget : public Component {
public:
    Ref<Node> targetTransform;
    void lateUpdate() override;
    static void describe(auto& f) { f.optional("targetTransform", &AlignToTarget::targetTransform); }
};

// Spans its element between two points of the parent.
class AnchorOnAwake : public Component {
public:
    Vec2 min{0}, max{1};
    float left = 0, right = 0, top = 0, bottom = 0;  // how far to the right and up the corners are from there
    void created() override;
    static void describe(Fields<AnchorOnAwake>& f);
};

class GrayscaleEffect : public Component {
public:
    bool EnableEffect = false;
    Color tint;                   // the colour for grey parts
    Ref<Graphic> optionalTarget;  // the one on its own node when none is named
    void GrayscaleOn() { EnableEffect = true; }
    void GrayscaleOff() { EnableEffect = false; }
    void created() override;
    void update() override;
    static void describe(Fields<GrayscaleEffect>& f);

private:
    Color ownColor;
};

// Removes its node in a game scene, for things that must not come along there.
class DestroyIfGameScene : public Component {
public:
    std::string destroyInScene = "GameScene";
    void DestroyMe();
    void created() override { DestroyMe(); }
    static void describe(auto& f) {
        f("destroyInScene", &DestroyIfGameScene::destroyInScene);
        f.method("DestroyMe", &DestroyIfGameScene::DestroyMe);
    }
};

// Puts its toggle into the group above it, even if that group appears a little later.
class FindParentToggleGroup : public Component {
public:
    void HookItUp();
    void created() override { HookItUp(); }
    void enabled() override { HookItUp(); }
    void started() override { HookItUp(); }
    static void describe(auto& f) { f.method("HookItUp", &FindParentToggleGroup::HookItUp); }
};

}
