#pragma once
#include "core/services/ServiceLocator.h"

namespace Game {

// A service for code that also runs in previews, and while the game starts or closes: none then.
template <class T>
T* serviceIfAny() {
    const auto* services = ServiceLocator::instance();
    return services && services->hasService<T>() ? &services->getService<T>() : nullptr;
}

}
