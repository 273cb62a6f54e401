#pragma once
#include <set>

#include "engine/world/Node.h"

namespace Game::AssetUtils {

using namespace engine;

// Copies all described members, except the named ones, from another component of the same class. False if the classes
// differ.
bool copyMembers(Component& comp, const Component& other, const std::set<std::string>& ignoreList = {});

template <class T>
T* GetCopyOf(T& comp, const Component& other, const std::set<std::string>& ignoreList = {}) {
    return copyMembers(comp, other, ignoreList) ? &comp : nullptr;
}
template <class T>
T* AddComponent(Node& node, const T& toAdd) {
    return GetCopyOf(node.add<T>(), toAdd);
}

}
