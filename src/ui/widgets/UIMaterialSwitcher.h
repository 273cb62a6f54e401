#pragma once
#include "engine/interface/Graphic.h"
#include "engine/picture/Renderer.h"

namespace Game {

using namespace engine;

// Makes things look unusable: texts take another colour, everything else loses its colour.
class UIMaterialSwitcher : public Component {
public:
    bool switched = false;
    Color normalTextColor{1, 1, 1, 1}, switchedTextColor{125 / 255.0f, 125 / 255.0f, 125 / 255.0f, 191 / 255.0f};
    std::vector<Ref<Graphic>> imagesAndText;

    void SwitchMaterial(bool switchState);  // only changes parts whose node is active
    void enabled() override { SwitchMaterial(switched); }
    static void describe(Fields<UIMaterialSwitcher>& f);
};

// The same for objects in the world, with two materials.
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
