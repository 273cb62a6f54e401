#pragma once
#include "engine/describe/Enumeration.h"
#include "engine/describe/Fields.h"

namespace engine {

template <class Base, class T>
struct RegisteredByUse {
    static inline const SubtypeOf<Base, T> entry{std::string(typeName<T>())};
};

// Registers T under its class name with the family of Base, before main begins, wherever a call of this is compiled: no
// list has to name it.
//     registerByUse<ApplicationMessage, StageMessage>();
template <class Base, class T>
void registerByUse() {
    (void)&RegisteredByUse<Base, T>::entry;
}

// Registers subtypes under their class names, which stored records hold from then on, in the .cpp file of their owner:
//     static const SubtypesOf<RewardGrant, CoinsGrant, BagGrant> grants;
template <class Base, class... T>
struct SubtypesOf {
    SubtypesOf() { (SubtypeOf<Base, T>(std::string(typeName<T>())), ...); }
};

}
