#pragma once
#include "models/TournamentConfig.h"
#include "ui/widgets/DownloadBarController.h"

// What comes before any round, of a tournament or a challenge.
namespace Game {

// Brings the holes of a stage to the device. The bar shows how far it is, within an element that is there only then.
// Rejected when they cannot be had; the player was told.
Promise<> bringHoles(const TournamentConfigItem::DivisionStageConfig& stage, DownloadBarController& bar,
                     Node& whileDownloading);

// Warns who may have too little time left for a round. True when he plays all the same, or has enough.
Promise<bool> acceptsTimeLeft(Duration left);

}
