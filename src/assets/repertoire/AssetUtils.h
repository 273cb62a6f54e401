#pragma once
#include <set>

#include "engine/world/Node.h"

namespace Game::AssetUtils {

using namespace engine;

// Gives the component all described members of another one of the same class, but those named. False for another class.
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
