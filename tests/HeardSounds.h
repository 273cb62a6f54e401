#pragma once
#include <string>
#include <vector>

#include "ui/theme/UISounds.h"

namespace Game {

// The sounds that widgets play in a running game, by their clip types. They are still heard.
class HeardSounds {
public:
    explicit HeardSounds(World& world) : play(world.part<UISounds>().play), real(play) {
        play = [this](std::string_view clipType) {
            names.emplace_back(clipType);
            real(clipType);
        };
    }
    ~HeardSounds() { play = real; }
    HeardSounds& operator=(HeardSounds&&) = delete;

    // Those since the last call whose names contain the word.
    std::vector<std::string> take(const std::string& word = "") {
        std::vector<std::string> taken = std::exchange(names, {});
        std::erase_if(taken, [&](const std::string& name) { return name.find(word) == name.npos; });
        return taken;
    }

private:
    std::function<void(std::string_view)>& play;
    const std::function<void(std::string_view)> real;
    std::vector<std::string> names;
};

}
