#pragma once
#include "play/modes/GolfGameModeBaseDriver.h"

namespace Game {

class IntroFlybyState;
class WindIndicator;
struct GenericModalData;

// Under every mode that is played on a hole, alone or by several at once. Makes the golfers, brings the hole that
// GolfGameSettings names, and sets up ball, wind and aim for a shot. What follows on what, the mode says.
//
// What a mode overrides, in the order in which it is called, and what it may rely on:
//
//     beginLoad            `user` is there. Here the mode chooses the hole, and the gear with playWithCopy(); then it
//                          calls this class, which does the next two.
//     makeGolfers          only for others than the player with his selected bag
//     createGameStates     for states of its own. The golfers are there, the hole is not.
//     afterLoad            The hole stands and can be seen. Ends with reset() and raiseReadyToShow().
//     reset                A hole begins, also after each further loadHole(): sets `wind`, settles the gear, places the
//                          flag and the balls, enters the first state.
//     handleGameStateDone  A state is done: enters the next one. Here it leads from the message to the aim, and on to the
//                          flight.
//     handleNewBall, handleNewPins, handleOnBallStopped   whenever that happens
//     leave                once, at the end of it all
//
// Whoever overrides one of them calls the one of this class too, unless it is said otherwise.
class HoleGameMode : public GolfGameModeBaseDriver {
public:
    int getShotNumber() const { return shotNumber; }

    virtual void onBack() {}            // the player wants to leave: by the button for it, or by the key
    Promise<> onBackButton() override;  // not while a window lies over it
    // To the main menu, unless the mode leads elsewhere. Also the way out when a further hole cannot be had.
    virtual void exitMode();
    void askToLeave(const std::string& question);  // and leaves when the player wants to
    // Opens it over all that covers the hole. Settled without an answer when that fails.
    Promise<std::optional<std::string>> ask(const std::shared_ptr<GenericModalData>& question);
    bool isAsking() const;  // a window lies over the hole, or over the picture before it
    // The indicator shows the shot's wind as that ball would feel it, with no id as the present one does. A ball that
    // the player does not own changes nothing.
    void previewBall(const std::string& ballId) override;

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void beginUnload(const ViewPromise& unloadPromise) override;
    void destroyed() override;
    static void describe(Fields<HoleGameMode>& f);

protected:
    // --- who plays
    // From here on the mode plays with a copy of the player's clubs, balls and pins, and `user` is a copy as well: what
    // it changes in there ends with it, and what the player is granted meanwhile is his.
    Inventory& playWithCopy();
    // Makes everybody on the hole, and sets `golfer` to the local one. Here he is alone.
    virtual void makeGolfers();
    // Somebody with ball, pins, clubs and tee from `bag`, one of `inventory` or put together for this call. He has the
    // next free `playerIndex`, and goes when the mode is left. Whom records or a computer play also needs his
    // `ingamePlayerType`, before the next frame: giveBall() and givePins() change his gear, Ball::launchFromReplayData
    // shows his shots.
    Golfer& makeGolfer(const Inventory& inventory, const InventoryBag& bag, int totalMaxTrophies);
    const std::vector<Ref<Golfer>>& getGolfers() const { return golfers; }  // by their index
    // The ball of one of the golfers lies still. Here the shot's result is told, for the local one: those of others are
    // counted by the mode.
    virtual void handleOnBallStopped(Golfer& player);
    // The local golfer has the ball (the pins), the wind is set for it: when a hole begins, when the player has picked
    // another one, and when a shot locks it in. These two do nothing here.
    virtual void handleNewBall(const SelectedGamePlayBallEvent&) {}
    virtual void handleNewPins(const SelectedGamePlayPinEvent&) {}
    // Once, when the mode is left or has failed to load: then nobody asks it to unload. Golfers, hole, cameras and
    // states go with it.
    virtual void leave();

    // --- the hole
    // The first one holds up the load of the mode, and rejects it when it cannot be had. After a further one comes
    // reset(), or exitMode(). A call while another hole is still on its way takes its place.
    void loadHole();
    virtual void onHoleLoadedComplete(bool success);  // says so: the hole is there with its picture, or not to be had
    // The flag and the aim of all balls, at GolfGameSettings::startingPin. A pin or a tee that the hole does not have
    // becomes the nearest number.
    void placeFlag();
    Vec3 startingTee() const;
    float lengthOfHole() const;  // feet from the tee to the pin, the way it is played
    // The film before play lasts that long. A hole that has none of its own gets one.
    void prepareFilm(Seconds length);
    // For modes that have made its state. Done when it is over or was tapped away.
    void showFilm(const std::string& imageUrl, const std::string& title, const std::string& subtitle);
    void showFilmOfHole(const std::string& imageUrl, const std::string& course);  // with number, par and length

    // --- before a shot of the local golfer. A checked ball that ended where nobody may play on goes back to where it
    // was played from.
    enum class Lie { given, checked };
    void setupShot(Lie lie);                        // with its wind and aim
    Wind windFrom(float angle, float speed) const;  // degrees from the hole's north; or what a tester has chosen
    void applyWind();                               // for golfer, flag, scene and indicator
    void aimAtSetup();
    void goBackToAim();     // out of the swing; the shot stays as it was set up
    virtual void strike();  // the ball was let go: one stroke more, and it flies
    void handleGameStateDone(GameState& state) override;

    Ref<WindIndicator> windIndicator;  // or none
    std::optional<Wind> wind;          // of the present shot, whatever the ball makes of it
    int shotNumber = 0;
    Ref<IntroFlybyState> flybyState;  // of modes with a film

private:
    Routine bringHole(int load);
    Routine showHole(int load);
    void followGear();

    std::vector<Ref<Golfer>> golfers;
    int holeLoad = 0;  // the newest; what an earlier one brings counts no more
    bool hasLeft = false;
};

}
