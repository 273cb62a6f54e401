#pragma once
#include "engine/object/Event.h"

namespace Game {

// Events with one value, for components that are connected in a blueprint.
using DynamicBoolEvent = engine::Event<bool>;
using DynamicFloatEvent = engine::Event<float>;
using DynamicIntEvent = engine::Event<int>;

}
