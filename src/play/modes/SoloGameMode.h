#pragma once
#include "play/modes/GolfGameModeBaseDriver.h"

namespace Game {

class WindIndicator;

// Under the modes in which somebody is alone on one hole: practice, the tutorial, the small games. Makes his golfer
// from the selected bag, brings the hole that GolfGameSettings names, and sets up ball, wind and aim for a shot. What
// follows on what, the mode says.
//
// What a mode needs first, such as another bag or hole, it prepares before it calls `beginLoad` of this class. States
// of its own it makes in `createGameStates`, when golfer and ball are there.
class SoloGameMode : public GolfGameModeBaseDriver {
public:
    int getShotNumber() const { return shotNumber; }

    void gotoMainMenu();

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void beginUnload(const ViewPromise& unloadPromise) override;
    void destroyed() override;
    static void describe(Fields<SoloGameMode>& f);

protected:
    // From here on the mode plays with a copy of the player's clubs, balls and pins, and `user` is a copy as well: what
    // it changes in there ends with it, and what the player is granted meanwhile is his.
    Inventory& playWithCopy();
    virtual void makeGolfer();
    // Once, when the mode is left or has failed to load: then nobody asks it to unload. Golfer, hole, cameras and
    // states go with it.
    virtual void leave();

    // The first hole holds up the load of the mode, and rejects it when it cannot be had. After a later one the mode
    // begins anew.
    void loadHole();
    virtual void onHoleLoadedComplete(bool success);
    virtual void handleOnBallStopped(Ball& ball);  // that of the golfer

    // --- before a shot. A checked ball that ended where nobody may play on goes back to where it was played from.
    enum class Lie { given, checked };
    void setupShot(Lie lie);  // with its wind and aim
    void applyWind();         // for golfer, flag, scene and indicator
    void aimAtSetup();
    void goBackToAim();  // out of the swing; the shot stays as it was set up

    Ref<WindIndicator> windIndicator;  // or none
    std::optional<Wind> wind;
    int shotNumber = 0;

private:
    Routine showHole();
    void followGear();
    bool hasLeft = false;
};

}
