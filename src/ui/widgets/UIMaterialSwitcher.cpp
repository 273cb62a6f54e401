/*
 * Switches parts between a normal and an unusable look. One component recolours labels and greys
 * other graphics, and applies its stored state again whenever it is enabled. The other swaps the
 * material name of a renderer and keeps no state.
 */
#include "ui/widgets/UIMaterialSwitcher.h"

#include "engine/interface/Label.h"

namespace Game {

const ComponentClass<UIMaterialSwitcher> uiMaterialSwitcherClass("UIMaterialSwitcher");
const ComponentClass<MeshRendererMaterialSwitcher> meshMaterialSwitcherClass("MeshRendererMaterialSwitcher");

void UIMaterialSwitcher::describe(Fields<UIMaterialSwitcher>& f) {
    f.optional("switched", &UIMaterialSwitcher::switched);
    f.optional("normalTextColor", &UIMaterialSwitcher::normalTextColor);
    f.optional("switchedTextColor", &UIMaterialSwitcher::switchedTextColor);
    f.optional("imagesAndText", &UIMaterialSwitcher::imagesAndText);
    f.method("SwitchMaterial", &UIMaterialSwitcher::SwitchMaterial);
}

void UIMaterialSwitcher::SwitchMaterial(bool switchState) {
    // Stored before the loop, because parts on inactive nodes are skipped there. They keep their
    // old look until a later call, such as the one from `enabled`, finds them active.
    switched = switchState;
    for (auto& graphic : imagesAndText) {
        if (!graphic || !graphic->node().isActiveInTree()) continue;
        // The cast gives null for a graphic that is not a Label, which sends it to the greying
        // below.
        if (auto* label = dynamic_cast<Label*>(graphic.get()))
            label->setColor(switched ? switchedTextColor : normalTextColor);
        else
            graphic->setGreyed(switched);
    }
}

void MeshRendererMaterialSwitcher::describe(Fields<MeshRendererMaterialSwitcher>& f) {
    f.optional("meshRenderer", &MeshRendererMaterialSwitcher::meshRenderer);
    f("defaultMaterial", &MeshRendererMaterialSwitcher::defaultMaterial);
    f("alternateMaterial", &MeshRendererMaterialSwitcher::alternateMaterial);
    f.method("ToggleMaterial", &MeshRendererMaterialSwitcher::ToggleMaterial);
    f.method("ToggleMaterialOn", &MeshRendererMaterialSwitcher::ToggleMaterialOn);
    f.method("ToggleMaterialOff", &MeshRendererMaterialSwitcher::ToggleMaterialOff);
}
void MeshRendererMaterialSwitcher::ToggleMaterial(bool swap) {
    // Without a renderer the call does nothing, and the wish is not remembered for later.
    if (meshRenderer) meshRenderer->setMaterialName(swap ? alternateMaterial : defaultMaterial);
}
}
