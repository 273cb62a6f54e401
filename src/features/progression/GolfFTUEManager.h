#pragma once
#include "core/services/SceneBehaviourSingleton.h"
#include "engine/async/Promise.h"
#include "engine/interface/Element.h"
#include "models/GameDataServiceApi.h"
#include "models/User.h"
#include "ui/views/UIManager.h"

namespace Game {

// A lesson: a small view over the menus that points at one thing to tap.
struct FTUEStep {
    std::string id;             // under which the player's settings keep that he has had it
    bool silent = false;        // carried along
    std::string blueprintPath;  // of its view; empty for one that is called like the lesson
    LayerType layer = LayerType::FTUE;
    std::string backgroundPath;                      // of a view that is loaded below it, if any
    std::string requiredIncompleteStepId;            // once that lesson is over, so is this one
    std::string requiredIncompleteStage;             // see FtueServiceApi; once the player has it, this is over
    std::function<bool()> returnCompleteIfTrue;      // over in any case
    std::function<bool()> returnIncompleteIfTrue{};  // not over, whatever else says so
};

// What the view of a lesson opens with that points at one element.
struct FTUETarget {
    Ref<Element> target;
};

// Teaches a new player how bags are opened. It knows the lessons, which of them he has had, and whether he has had them
// all: until then the menus keep quiet. When one is shown is up to BagLessons and the bag's window.
//
// A row of lessons is saved when its last one is over. Who leaves in between begins that row again.
class GolfFTUEManager : public SceneBehaviourSingleton<GolfFTUEManager> {
public:
    static constexpr const char *TAP_LOCKED_MYSTERY_BOX = "tapLockedMysteryBox",
                                *UNLOCK_MYSTERY_BOX = "unlockMysteryBox",
                                *TAP_UNLOCKED_MYSTERY_BOX = "tapUnLockedMysteryBox",
                                *SPEEDUP_MYSTERY_BOX = "speedupMysteryBox", *OPEN_MYSERY_BOX = "openMysteryBox";
    using Steps = std::vector<FTUEStep>;
    enum class Notify { No, Yes };

    Event<const FTUEStep&> onTutorialStepComplete;

    // For those who live without lessons too, as in previews and tests: then all are over.
    static bool knowsAll() { return !instance() || instance()->areAllStepsComplete(); }
    static void complete(const std::string& stepId) {
        if (instance()) instance()->markTutorialStepComplete(stepId, Notify::Yes);
    }
    static void bagWasOpened();  // which ends all lessons that lead there

    void setUserData(const std::shared_ptr<User>& user);
    Promise<> getFTUEReady();  // the player and the game data are there

    // A lesson that nobody knows is not over, cannot be marked and opens nothing.
    bool isTutorialStepComplete(const std::string& stepId) const;
    bool isTutorialStepComplete(const FTUEStep& step) const;
    bool isStepSequenceComplete(const Steps& steps) const;
    bool areAllStepsComplete() const;
    void markTutorialStepComplete(const std::string& stepId, Notify notify);
    void markTutorialStepCompleteDelayed(const std::string& stepId, Notify notify);  // a moment later
    void updateFtueStates();  // marks those that end with another one

    const FTUEStep* getTutorialStepById(const std::string& id) const;  // or none, as the next three
    const Steps* getStepSequence(const FTUEStep& step) const;
    const FTUEStep* getNextIncompletTutorialStepInSequence(const Steps& steps) const;
    const FTUEStep* getFirstIncompleteTutorialStep() const;

    void openFtueStep(const std::string& stepId, const ViewData& viewData = {});
    void openNextFtueStep();

    Promise<bool> debugMarkAllStepsComplete();

    void created() override;
    void update() override;

private:
    void checkFtueReady();
    std::vector<Steps> ftueStepsSequences;
    std::optional<Map<std::string, bool>> completedSteps;  // none before the login
    std::optional<Promise<>> ftueManagerReadyPromise;
    GameData globalGameData;
    bool isGlobalSettingsDirty = false;
};

}
