#pragma once
#include "Wanted.h"
#include "engine/files/Folder.h"

namespace Game::shotmaker {

// A hole whose ground, place in the list, or swings are others than when it was played last.
struct ChangedHole {
    const WantedHole* hole;
    std::string state;  // identifies everything that its records are made from
    bool wasPlayed;
};
// `tell` hears of a hole that was not made, which is left out.
using TellMistake = std::function<void(const WantedHole& hole, const std::string& why)>;
std::vector<ChangedHole> changedHoles(const Wanted& wanted, const GlobalGameData& data, const Folder& made,
                                      const TellMistake& tell);

}
