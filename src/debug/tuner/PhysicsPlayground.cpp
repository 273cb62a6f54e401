/*
 * Registers a screen controller that adds nothing to UIScreen, and an example entry that pairs the
 * screen's path with the popup layer and makes empty view data.
 */
#include "ui/views/ViewExample.h"

// Two empty screens for trying out physics.
namespace Game {

namespace {

struct PhysicsPlaygroundScreenController final : UIScreen {
    static void describe(Fields<PhysicsPlaygroundScreenController>& f) { f.inherit<UIScreen>(); }
};
const ComponentClass<PhysicsPlaygroundScreenController> playgroundClass("PhysicsPlaygroundScreenController");
const ViewExample playgroundExample("Screens/PhysicsPlayground/PhysicsPlaygroundScreen", LayerType::Popups,
                                    [] { return ViewData(); });

}

}
