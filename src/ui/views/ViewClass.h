#pragma once
#include "engine/world/Component.h"
#include "ui/views/UIView.h"

namespace Game {

// The class name of a view on a layer, such as "SplashController", for code that may not know the class. Empty for
// none.
inline std::string classOf(const UIView* view) {
    const ComponentInfo* known = view ? findComponentClass(typeid(*view)) : nullptr;
    return known ? known->name : "";
}

}
