#pragma once
#include "engine/describe/Json.h"
#include "models/PhysicsTuningData.h"
#include "server/GameDataDocument.h"

namespace Game {

// The sample game's tuning, with one club of each type: those that everybody begins with.
inline std::shared_ptr<PhysicsTuningData> sampleTuning() {
    Json tuning = assembleGameData(Folder("content/gamedata"))["physicsTuningsData"];
    auto data = std::make_shared<PhysicsTuningData>(fromJson<PhysicsTuningData>(tuning));
    std::erase_if(data->clubTunings, [](const ClubInfo& club) { return club.setLevel != 1; });
    return data;
}

}
