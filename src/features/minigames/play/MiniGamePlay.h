#pragma once
#include <string>

#include "engine/object/Object.h"
#include "models/GameDataRecords.h"
#include "ui/views/Window.h"

namespace Game {

// What the screen between two shots of a small game asks of the game state that opened it.
class IMiniGamePlay {
public:
    virtual ~IMiniGamePlay() = default;
    virtual void exit() = 0;                 // leaves the game
    virtual void play() = 0;                 // on to the next shot
    virtual void purchaseHasOccurred() = 0;  // the player has bought shots in this visit
    virtual bool didAPurchaseOccur() const = 0;
    virtual int getRingClearedLastShot() const = 0;  // -1 for none
};

class ILuckyShotPlay : public IMiniGamePlay {};

class IMiniGolfPlay : public IMiniGamePlay {
public:
    virtual MiniGameShotType getShotType() const = 0;  // the type of the next shot, even if none is left
    virtual int getCurrentMiniGolfHole() const = 0;    // from 0
};

// The logo of a free or a paid shot, among the game's own pictures.
constexpr const char* luckyShotLogo(MiniGameShotType type) {
    return type == MiniGameShotType::free ? "Images/lucky-shot/Lucky_Shot_BigShot"
                                          : "Images/lucky-shot/Lucky_Shot_CrestalShot";
}
constexpr const char* miniGolfLogo(MiniGameShotType type) {
    return type == MiniGameShotType::free ? "Images/MiniPutt/ui_global_miniPutt_logo_free"
                                          : "Images/MiniPutt/ui_global_miniPutt_logo_premium";
}

struct MiniGamePlayData {  // what the screen opens with
    Ref<IMiniGamePlay> playState;
};
inline constexpr Window<MiniGamePlayData> miniGamePlayScreen{"Blueprints/Screens/Gameplay/MiniGamePlayScreen",
                                                             LayerType::Screen};

inline constexpr Window<> miniGolfGameMode{"Blueprints/Screens/Gameplay/MiniGolfGameMode", LayerType::Gameplay};
inline constexpr Window<> luckyShotGameMode{"Blueprints/Screens/Gameplay/LuckyShotGameMode", LayerType::Gameplay};

// A short text before the lucky shot's screen appears. The code that opens it also closes it.
struct PreLuckyShotPlayTextLoadData {
    std::string message;
};
inline constexpr Window<PreLuckyShotPlayTextLoadData> preLuckyShotPlayTextModal{
    "Blueprints/Modals/PreLuckyShotPlayText"};

}
