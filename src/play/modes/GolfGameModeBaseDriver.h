#pragma once
#include "engine/describe/Json.h"
#include "play/input/Golfer.h"
#include "play/input/SwingEvents.h"
#include "play/modes/GameModeBaseDriver.h"
#include "play/modes/GearInPlay.h"
#include "play/modes/ShotResults.h"
#include "ui/theme/SoundClipTypes.h"

namespace Game {

class AimSwingState;
class BallFlightState;
class CourseManager;
class GolfCameraManager;
class PreAimState;
class PuttingState;
class ReplayServiceApi;
struct ReplayGameModeData;

// The base of every mode that plays golf. It makes the states that each hole needs, enters the next one when the mode
// says so, and answers what all modes ask about a shot. It never plays on by itself: a state reports that it is done,
// and the mode decides.
//
// Modes derive from HoleGameMode, which adds golfers and a hole.
class GolfGameModeBaseDriver : public GameModeBaseDriver, public IContainsGolfer {
public:
    // An entry of the mode's debugging text.
    struct EventItem {
        explicit EventItem(std::string eventData);
        EventItem(std::string eventData, Instant timeStamp) : timeStamp(timeStamp), eventData(std::move(eventData)) {}
        std::string text() const;
        Instant timeStamp;
        std::string eventData;
    };
    void addDebugDumpItem(EventItem item);  // only while the mode is loaded
    const std::vector<EventItem>& getEventItems() const { return eventItems; }
    void saveServerPromiseFailureToEventLog(const std::string& promiseString, bool isLocal);

    static GolfGameModeBaseDriver* running();  // none outside a round

    Golfer* getGolfer() const override { return golfer.get(); }
    virtual std::string getFriendlyName() const;  // for analytics
    std::string getPin(int pinPos) const;         // the id of the equipped one, or nothing
    AimSwingSubState getCurrentAimSwingSubState() const { return currentAimSwingSubState; }
    static bool isInAimState();
    template <class T>
    bool isGameStateComplete() const {
        auto* state = dynamic_cast<T*>(gameStateMgr ? gameStateMgr->getCurrentState() : nullptr);
        return state && state->isComplete();
    }

    // --- from one state to the next
    virtual void gotoPreAimState();
    virtual void gotoAimSwingOrPuttingState();
    virtual void gotoAimSwingState(AimSwingSubState defaultState);
    virtual void gotoPuttingState();
    virtual void gotoBallFlightState();
    virtual void placeGolferAtPosition(const Vec3& position);  // and plays on from there
    virtual void forceIntoAimState();                          // from a swing that has begun

    // --- ball and pins
    GearInPlay& gear() { return gearInPlay; }
    const GearInPlay& gear() const { return gearInPlay; }
    const Inventory* inventory() const;                             // what the player owns, or none
    virtual const Inventory* clubs() const { return inventory(); }  // the player's own, unless the mode lends some
    virtual bool mayChangeClubs() const { return false; }           // between two shots, in the bag
    // True in practice, where nothing is used up. Otherwise the first shot of a hole settles ball and pins.
    virtual bool isGearFreeBeforeEachShot() const { return false; }
    virtual void previewBall(const std::string& ballId) { (void)ballId; }

    // --- a practice attempt within a round, which costs a practice pin
    virtual bool canStartPractice() const { return false; }
    virtual bool isPractice() const { return false; }
    virtual Promise<> switchPractice(bool isOn);  // resolves once it is switched; rejected by modes without practice

    // --- about a shot
    static HoleResult determineHoleResult(int strokes);  // on the present hole
    static StatShotType determineStatShotType(const ShotSetupDataModel& setup, const BallSimulation& simulation);
    static StatShotType determineStatShotType(const Golfer& golfer);
    static bool canUseHoleOutMessage(const Golfer& golfer);  // the cup is more or less within reach
    // Writes the usual message before a shot that is not the first: what the ball would score if it dropped, or how far
    // it is from the hole. `strokes`: taken so far. The pre-aim state shows it when it is entered next.
    virtual void determinePreAimStateMessage(int strokes);
    struct NextShot {
        Vec3 position;
        bool hadToRelocateBall = false;  // the ball is played again from where it was
    };
    static NextShot getBallPositionForNextShot(const Ball& ball, const ShotResultsDataModel& results);
    // Tells the interface and the cameras. The mode calls it once the ball has stopped.
    void raiseShotResultsComplete(Ball& ball, HoleResult result, const ShotResultEvents::Data& data, int shotNumber);
    // The flag is taken out for a putt of 15 feet or less. Without a golfer it stands, and watches no ball.
    virtual void setFlagVisibility(Golfer* golferToUse);
    void sendAnalyticsEndOfShotData(const std::string& matchId, const Json::Object& additionalParams,
                                    bool isLuckyShot = false);

    void created() override;
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void beginHide() override;
    void beginUnload(const ViewPromise& unloadPromise) override;
    void applicationPaused(bool isPaused) override;
    void destroyed() override;

protected:
    virtual std::shared_ptr<const ReplayGameModeData> getReplayGameModeData() const { return nullptr; }
    virtual void createGameStates();
    virtual void handleAimSwingSubStateChange(AimSwingSubState subState) { currentAimSwingSubState = subState; }
    virtual void handleSwingSubStateChange(SwingSubState) {}

    SoundClipTypes musicClipType = SoundClipTypes::GP_MusicLoop;
    SoundClipTypes ambientClipType = SoundClipTypes::music_forestLoop;
    AimSwingSubState currentAimSwingSubState{};
    std::optional<Promise<>> holeLoadingPromise;  // the mode's load, while it waits for the hole
    Ref<Golfer> golfer;                           // made by the mode
    Ref<CourseManager> courseMgr;
    Ref<GolfCameraManager> cameraMgr;
    Ref<PuttingState> puttingState;
    Ref<BallFlightState> ballFlightState;
    Ref<AimSwingState> aimSwingState;
    Ref<PreAimState> preAimState;

private:
    enum class Ending { unloaded, destroyed };
    void cleanup(Ending ending);
    void followSubStates();
    void startSounds();
    Json::Object shotParameters(const std::string& matchId, bool isLuckyShot);
    void addLaunchedShot(Json::Object& parameters);

    std::vector<EventItem> eventItems;
    bool isLogging = false;
    bool initialized = false;  // from the creation to the first clean-up
    GearInPlay gearInPlay{*this};
    ReplayServiceApi* replayService = nullptr;
    std::string lastBallId;  // of the last shot that was reported
    Tween soundsBegin;
};

}
