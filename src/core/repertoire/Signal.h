#pragma once
#include "engine/world/Node.h"

namespace Tarnwick {

using namespace engine;

// Calls methods by name on the components of other nodes. Targets that are added or removed during a call count from
// the next call on.
class Signal {
public:
    void AddTarget(Node& sceneNode, std::string method) { targets.push_back({&sceneNode, std::move(method)}); }
    void RemoveTarget(const Node& sceneNode) {
        std::erase_if(targets, [&](auto& each) { return each.sceneNode == &sceneNode; });
    }
    void RemoveTarget(const Node& sceneNode, std::string_view method) {
        std::erase_if(targets, [&](auto& each) { return each.sceneNode == &sceneNode && each.method == method; });
    }
    void RemoveAllTargets() { targets.clear(); }

    void Invoke(const auto&... value) const {  // takes one value at most
        for (auto& [sceneNode, method] : std::vector(targets))
            if (sceneNode) sceneNode->send(method, value...);
    }

private:
    struct SignalTarget {
        Ref<Node> sceneNode;
        std::string method;
    };
    std::vector<SignalTarget> targets;
};

}
