/*
 * Gives layer names their numbers, in order of first use, from one table behind a mutex. A name's
 * place in the vector is its number, so names are added at the end and stay there.
 */
#include "engine/world/Layer.h"

namespace engine {

namespace {

struct LayerTable {
    std::mutex mutex;
    std::vector<std::string> names{"Default"};
};

LayerTable& layerTable() {
    static LayerTable table;
    return table;
}

}

int layerNamed(std::string_view name) {
    LayerTable& table = layerTable();
    std::lock_guard lock(table.mutex);
    auto found = std::ranges::find(table.names, name);
    if (found == table.names.end()) {
        if (table.names.size() == 32) throw std::length_error("more than 32 layers: " + std::string(name));
        // insert may move the vector's storage, so `found` must take the new iterator.
        found = table.names.insert(found, std::string(name));
    }
    return int(found - table.names.begin());
}

std::string layerName(int layer) {
    LayerTable& table = layerTable();
    std::lock_guard lock(table.mutex);
    // Returned as a copy, since the table may grow once the lock is released.
    return layer >= 0 && layer < int(table.names.size()) ? table.names[layer] : std::string();
}

LayerMask layerMask(std::initializer_list<std::string_view> names) {
    LayerMask mask = 0;
    for (auto name : names) mask |= maskOf(layerNamed(name));
    return mask;
}

}
