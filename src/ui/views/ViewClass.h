#pragma once
#include "engine/world/Component.h"
#include "ui/views/UIView.h"

namespace Game {

// What stands on a layer, for those who may not know its class: "SplashController"; empty for none.
inline std::string classOf(const UIView* view) {
    const ComponentInfo* known = view ? findComponentClass(typeid(*view)) : nullptr;
    return known ? known->name : "";
}

}
