#pragma once
#include "engine/describe/TypeOf.h"

namespace engine {

// The name under which an object of a family is written, such as "HoleStartedEvent". Empty if its class is not registered.
template <class Base>
std::string subtypeName(const Base& object) {
    const Subtype* subtype = detail::familyOf<Base>()->of(typeid(object));
    return subtype ? subtype->name : "";
}

}
