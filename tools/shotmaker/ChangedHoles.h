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
std::vector<ChangedHole> changedHoles(const Wanted& wanted, const GlobalGameData& data, const Folder& made);

std::string readFile(const Folder& folder, const std::string& name);  // throws std::runtime_error if there is none

}
