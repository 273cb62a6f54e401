/*
 * Draws the active canvases of a world whenever `interfaceDrawing` is raised, lower `order` first
 * so that higher ones cover them.
 */
#include "engine/interface/Canvases.h"

#include "engine/interface/Canvas.h"
#include "engine/picture/GraphicsDevice.h"
#include "engine/world/World.h"

namespace engine {

Canvases::Canvases(World& world) : world(world) {
    world.interfaceDrawing.subscribe(&owner, [this] { drawAll(); });
}

std::vector<Canvas*> Canvases::inOrder() const {
    std::vector<Canvas*> found;
    std::ranges::copy_if(all, std::back_inserter(found), &Canvas::isActive);
    // The sort is stable, so canvases of equal `order` keep their sequence from `all`.
    std::ranges::stable_sort(found, {}, &Canvas::order);
    return found;
}

void Canvases::drawAll() {
    Graphics& graphics = world.part<Graphics>();
    if (graphics.hasDevice()) graphics.device().drawTo(nullptr);  // whatever was drawn to last, and may be gone
    for (Canvas* canvas : inOrder()) {
        // Without a device the layout is still brought up to date, so sizes and places hold there
        // too.
        if (graphics.hasDevice())
            canvas->draw(graphics.device(), {graphics.device().width(), graphics.device().height()});
        else
            canvas->layOutNow();
    }
}

}
