#pragma once
#include "engine/interface/Graphic.h"
#include "engine/picture/Renderer.h"

namespace Game {

using namespace engine;

// How something looks that cannot be used now: texts take another colour, everything else loses its own.
class UIMaterialSwitcher : public Component {
public:
    bool switched = false;
    Color normalTextColor{1, 1, 1, 1}, switchedTextColor{125 / 255.0f, 125 / 255.0f, 125 / 255.0f, 191 / 255.0f};
    std::vector<Ref<Graphic>> imagesAndText;

    void SwitchMaterial(bool switchState);  // of those whose node is active
    void enabled() override { SwitchMaterial(switched); }
    static void describe(Fields<UIMaterialSwitcher>& f);
};

// The same for what stands in the world, with two materials.
class MeshRendererMaterialSwitcher : public Component {
public:
    Ref<Renderer> meshRenderer;
    MaterialName defaultMaterial, alternateMaterial;
    void ToggleMaterial(bool swap);
    void ToggleMaterialOn() { ToggleMaterial(true); }
    void ToggleMaterialOff() { ToggleMaterial(false); }
    static void describe(Fields<MeshRendererMaterialSwitcher>& f);
};
}
