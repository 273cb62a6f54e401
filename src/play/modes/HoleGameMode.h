#pragma once
#include "play/modes/GolfGameModeBaseDriver.h"

namespace Game {

class IntroFlybyState;
class WindIndicator;
struct GenericModalData;

// The base of every mode that is played on a hole, by one player or by several at once. It makes the golfers, loads the
// hole that GolfGameSettings names, and sets up ball, wind and aim for a shot. The mode decides what comes next.
//
// What a mode overrides, in the order in which it is called, and what it may rely on:
//
//     beginLoad            `user` is there. The mode chooses the hole here, and its gear with playWithCopy(). Then it
//                          calls this class, which calls the next two.
//     makeGolfers          Only for golfers other than the player with the selected bag.
//     createGameStates     For states of its own. The golfers are there, the hole is not.
//     afterLoad            The hole is there and can be seen. Ends with reset() and raiseReadyToShow().
//     reset                A hole begins, also after each further loadHole(): sets `wind`, settles the gear, places the
//                          flag and the balls, enters the first state.
//     handleGameStateDone  A state is done: enters the next one. This class goes from the message to the aim, and on to
//                          the flight.
//     handleNewBall, handleNewPins, handleOnBallStopped   Whenever that happens.
//     leave                Once, at the very end.
//
// An override also calls the function of this class, unless its comment says otherwise.
class HoleGameMode : public GolfGameModeBaseDriver {
public:
    int getShotNumber() const { return shotNumber; }

    virtual void onBack() {}            // the player wants to leave, by the button or by the key
    Promise<> onBackButton() override;  // does nothing while a window lies over the mode
    // Goes to the main menu, unless the mode leads elsewhere. Also called when a further hole cannot be loaded.
    virtual void exitMode();
    void askToLeave(const std::string& question);  // leaves if the player says yes
    // Opens the question over everything that covers the hole. Resolves without an answer if it cannot be opened.
    Promise<std::optional<std::string>> ask(const std::shared_ptr<GenericModalData>& question);
    bool isAsking() const;  // a window lies over the hole, or over the picture that is shown before it
    // Shows the shot's wind as this ball would feel it; without an id, as the present ball does. A ball that the player
    // does not own changes nothing.
    void previewBall(const std::string& ballId) override;

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void beginUnload(const ViewPromise& unloadPromise) override;
    void destroyed() override;
    static void describe(Fields<HoleGameMode>& f);

protected:
    // --- who plays
    // From here on the mode plays with a copy of the player's clubs, balls and pins, and `user` is a copy as well. What
    // the mode changes there ends with it; what the player is granted meanwhile goes to the real inventory.
    Inventory& playWithCopy();
    // Makes all golfers on the hole, and sets `golfer` to the local one. This class makes only that one.
    virtual void makeGolfers();
    // Makes a golfer with ball, pins, clubs and tee from `bag`, which is one of `inventory` or put together for this
    // call. The golfer gets the next free `playerIndex`, and is removed when the mode is left. If records or the
    // computer play for this golfer, set `ingamePlayerType` before the next frame. giveBall() and givePins() change the
    // gear, Ball::launchFromReplayData shows recorded shots.
    Golfer& makeGolfer(const Inventory& inventory, const InventoryBag& bag, int totalMaxTrophies);
    const std::vector<Ref<Golfer>>& getGolfers() const { return golfers; }  // in the order of their `playerIndex`
    // The ball of one of the golfers has stopped. This class reports the result of the local golfer's shot; the mode
    // counts those of others.
    virtual void handleOnBallStopped(Golfer& player);
    // The local golfer has got this ball (these pins), and the wind is set for it. Called when a hole begins, when the
    // player has chosen another one, and when a shot locks it in. These two do nothing here.
    virtual void handleNewBall(const SelectedGamePlayBallEvent&) {}
    virtual void handleNewPins(const SelectedGamePlayPinEvent&) {}
    // Called once, when the mode is left or has failed to load (then nobody asks it to unload). Golfers, hole, cameras
    // and states go with it.
    virtual void leave();

    // --- the hole
    // The load of the mode waits for the first hole, and is rejected if that hole cannot be loaded. After a further
    // hole comes reset(), or exitMode() if it fails. A new call replaces one that is still loading.
    void loadHole();
    virtual void onHoleLoadedComplete(bool success);  // the hole is there with its picture, or cannot be loaded
    // Places the flag, and the point that all balls aim for, at GolfGameSettings::startingPin. If the hole has no such
    // pin or tee, the nearest number is used.
    void placeFlag();
    Vec3 startingTee() const;
    float lengthOfHole() const;  // feet from the tee to the pin, the way it is played
    // Sets the length of the film before play. A hole without a film of its own gets one.
    void prepareFilm(Seconds length);
    // For modes that have made the film's state. That state is done when the film is over or the player taps.
    void showFilm(const std::string& imageUrl, const std::string& title, const std::string& subtitle);
    void showFilmOfHole(const std::string& imageUrl, const std::string& course);  // with number, par and length

    // --- before a shot of the local golfer. `checked`: a ball that ended where play cannot go on goes back to where
    // it was played from.
    enum class Lie { given, checked };
    void placeBall(const Vec3& place);              // of the local golfer; where there is tee, it lies on a peg
    void setupShot(Lie lie);                        // with its wind and aim
    Wind windFrom(float angle, float speed) const;  // degrees from the hole's north; a tester's choice replaces both
    void applyWind();                               // for golfer, flag, scene and indicator
    void aimAtSetup();
    void goBackToAim();     // leaves the swing; the shot stays as it was set up
    virtual void strike();  // the player let the ball go: counts the stroke, and the ball flies
    void handleGameStateDone(GameState& state) override;

    Ref<WindIndicator> windIndicator;  // or none
    std::optional<Wind> wind;          // of the present shot, before the ball's own effect on it
    int shotNumber = 0;
    Ref<IntroFlybyState> flybyState;  // of modes with a film

private:
    Routine bringHole(int load);
    Routine showHole(int load);
    void followGear();

    std::vector<Ref<Golfer>> golfers;
    int holeLoad = 0;  // the number of the newest load; the results of earlier ones are ignored
    bool hasLeft = false;
};

}
