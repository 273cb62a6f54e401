#pragma once
#include <algorithm>
#include <string>
#include <vector>

#include "engine/object/Event.h"

namespace Game {

// The list of those who want no touches to reach the screens now (`world.part<InputLocks>()`). Each key is taken once,
// and given back by whoever took it. The lock screen follows this list.
class InputLocks {
public:
    struct Held {
        std::string key;
        bool showVisual;
    };

    void add(std::string key, bool showVisual = true) {
        if (has(key)) return;
        locks.push_back({std::move(key), showVisual});
        changed();
    }
    void remove(const std::string& key) {
        if (std::erase_if(locks, [&](auto& held) { return held.key == key; })) changed();
    }
    void removeAll() {
        if (!std::exchange(locks, {}).empty()) changed();
    }
    bool has(const std::string& key) const {
        return std::ranges::any_of(locks, [&](auto& held) { return held.key == key; });
    }
    bool isLocked() const { return !locks.empty(); }
    const std::vector<Held>& held() const { return locks; }  // in the order taken
    engine::Event<> changed;

private:
    std::vector<Held> locks;
};

}
