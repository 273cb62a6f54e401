#pragma once
#include <functional>
#include <map>
#include <typeindex>

#include "features/replay/ReplayShotData.h"
#include "features/replay/play/ReplayStates.h"
#include "play/input/SwingEvents.h"
#include "play/ui/PreShotMessage.h"

namespace Game {

// What is done for each kind of recorded action:
//     actions.on<BattleTimerEmptyEvent>([this](auto&) { battleTimer->setTimerEmpty(); });
template <class Family>
class ActionTable {
public:
    template <class Action>
    void on(std::function<void(const Action&)> perform) {
        kinds[typeid(Action)] = [perform = std::move(perform)](const Family& action) {
            perform(static_cast<const Action&>(action));
        };
    }
    bool perform(const Family& action) const {  // false when there is nothing to do for it
        const auto found = kinds.find(typeid(action));
        if (found == kinds.end()) return false;
        found->second(action);
        return true;
    }

private:
    std::map<std::type_index, std::function<void(const Family&)>> kinds;
};

class AimSwingStateUI;
class BallPullUI;
class FullSwingUI;
class PuttingUI;

// Implemented by the mode that shows the steps: what some of them lead to there.
class PlaybackMode {
public:
    virtual ~PlaybackMode() = default;
    virtual void showMessage(const PreShotMessage& message) = 0;
    virtual void goToAim() = 0;
    virtual void goToSwing() = 0;
    virtual void goToPutting() = 0;
    virtual void takeShot() = 0;
    virtual void selectBall(const std::string& ballId) = 0;
    virtual void selectPins(const std::vector<std::string>& pinIds) = 0;
    virtual void performOwn(const ReplayUserAction&) {}  // what only some modes show, such as the film over the hole
};

// Does again what a player did in a shot, each step at its time: it moves ring, ball and needle, turns the view and
// opens the windows that the player opened. It knows no mode, so every mode that shows recorded shots owns one.
//
// Pauses are no longer than two seconds. A shot that is still being played is followed some seconds behind.
//
// In each frame, it plays at most one step, even if more are due. What went on in every frame was recorded ten times a
// second; between two such steps, the playback glides.
class ActionPlayback final : public Object {
public:
    // `interface`: the mode's node, below which the interfaces of its states stand.
    ActionPlayback(PlaybackMode& mode, Node& interface);

    struct Step {
        std::shared_ptr<ReplayUserAction> action;  // in its present form
        float time = 0;
    };
    using Steps = std::vector<Step>;
    // Gives the steps from the first beginning of the shot on. A mode that shows no film over the hole uses `cutFlyBys`
    // to remove the time that the film took.
    static Steps stepsOf(const ReplayShotData& shot);
    static void cutFlyBys(Steps& steps);

    void start(std::shared_ptr<const ReplayShotData> shot, Steps steps);  // and its clock
    // Plays a record that still grows, from its last beginning on. The playback stays `behind` seconds behind the
    // newest step; what is older than that is due at once.
    void follow(std::shared_ptr<const ReplayShotData> shot);
    static constexpr float behind = 2.5f;
    void catchUp();   // after a wait that the player did not have: the next step is due now
    void aimAgain();  // call this when the aim is entered: moves it to where it was last
    // Plays one frame. Returns false when nothing is left; for a shot that is followed, when it is complete.
    bool play();
    void stop() { steps.clear(), isFollowing = false; }
    float secondsLate() const;  // of the next step; below 0 while there is time

    std::vector<std::string> log;  // of the steps that were played, by their kinds

private:
    float clock() const;
    void takeNew();
    void listKinds();
    void glide(float now);
    void glideView(ReplayAimState& state, float now);
    template <class Action>
    struct Coming {
        const Action* step = nullptr;
        float share = 0;  // of the way to it that the player had gone
    };
    template <class Action>
    Coming<Action> coming(float now) const;
    void setTarget(const TargetPositionUpdate& target);
    void dragBegins(const Vec3& place);
    void drag(const BallDragUpdateEvent& to);
    void dragEnds();
    Vec2 onThisScreen(const Vec3& pixels) const;

    ReplayAimSwingState* aimSwing() const;  // while it is entered
    ReplayAimState* aim() const;
    BallPullUI* meter() const;  // that of the swing or putt that is being played
    AimSwingStateUI& window() const;

    PlaybackMode& mode;
    Node& interface;
    ActionTable<ReplayUserAction> kinds;
    std::shared_ptr<const ReplayShotData> shot;
    Steps steps;
    std::size_t next = 0;
    double startedAt = 0;  // real time of the world at which the clock was 0
    bool isFollowing = false;
    std::size_t taken = 0;  // actions of the record, while it is followed

    bool isNeedleActive = true;
    std::optional<TargetPositionUpdate> target;
    std::optional<Vec3> pulledTo;
    // The last times of the kinds that glide.
    std::map<std::type_index, float> lastTimes;
    float shownZoom = 0, shownRotation = 0;  // of the coming step
    float shownPan = 0;                      // its share, 0 to 1
};

}
