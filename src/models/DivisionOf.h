#pragma once
#include <algorithm>

#include "models/GameDataVocabulary.h"

namespace Game {

// Holds a division of a tournament or a battle, for code that keeps one, such as a screen or a match. It also keeps the
// whole tournament or battle alive, even when the schedule brings a newer version. The records themselves have no
// pointer back to it, so that they can be copied.
//     DivisionOf<BattleConfig> division(battle.config, DivisionType::Pro);
//     joinChat(division.config->chatChannelId);
//     show(division->cost);
template <class Config>
class DivisionOf {
public:
    DivisionOf() = default;
    // Empty if there is no division of this type.
    DivisionOf(std::shared_ptr<const Config> owner, DivisionType type)
        : config(std::move(owner)),
          index(std::ranges::find(config->divisions, type, &Config::DivisionConfig::divisionType) -
                config->divisions.begin()) {}

    explicit operator bool() const { return config && index < std::ssize(config->divisions); }
    const auto& operator*() const { return config->divisions.at(index); }
    const auto* operator->() const { return &**this; }

    std::shared_ptr<const Config> config;

private:
    std::ptrdiff_t index = 0;
};

}
