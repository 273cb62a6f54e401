#pragma once
#include "models/TournamentConfig.h"
#include "ui/widgets/DownloadBarController.h"

// What comes before any round, of a tournament or a challenge.
namespace Game {

// Downloads the holes of a stage. The bar shows the progress. The element around it, `whileDownloading`, is only
// visible during that. Rejected when the holes cannot be had; the player was told by then.
Promise<> bringHoles(const TournamentConfigItem::DivisionStageConfig& stage, DownloadBarController& bar,
                     Node& whileDownloading);

// Warns players who may have too little time left for a round. True if there is enough, or they play all the same.
Promise<bool> acceptsTimeLeft(Duration left);

}
