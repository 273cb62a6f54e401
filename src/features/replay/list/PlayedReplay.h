#pragma once
#include "features/replay/ReplayShotData.h"
#include "ui/views/Window.h"

namespace Game {

// The data for opening the mode that shows a kept shot.
struct PlayedReplay {
    std::shared_ptr<const ReplayShotData> shot;

    // Whether the record has all that is needed to show the shot.
    static bool canBeShown(const ReplayShotData& shot) {
        return shot.isDataValid() && shot.isWhole() && shot.gameModeData && shot.courseConfig && shot.inventory &&
               !shot.inventory->bags.empty() && shot.inventory->balls.contains(shot.startingBallId);
    }
};
inline constexpr Window<PlayedReplay> replayShotGameMode{"Blueprints/Screens/Gameplay/ReplayShotGameMode",
                                                         LayerType::Gameplay};

}
