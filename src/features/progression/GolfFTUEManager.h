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
    std::string id;             // the key in the player's settings that marks it as done
    bool silent = false;        // kept as it is
    std::string blueprintPath;  // of its view; if empty, the lesson's id names it
    LayerType layer = LayerType::FTUE;
    std::string backgroundPath;                      // of a view that is loaded below it; may be empty
    std::string requiredIncompleteStepId;            // when that lesson is over, so is this one
    std::string requiredIncompleteStage;             // see FtueServiceApi; when the player has it, this is over
    std::function<bool()> returnCompleteIfTrue;      // then it is over
    std::function<bool()> returnIncompleteIfTrue{};  // then it is not over, whatever the others say
};

// What a lesson opens with if it points at one element.
struct FTUETarget {
    Ref<Element> target;
};

// Teaches a new player how to open bags. It knows all lessons and which of them the player has done. Until all are
// done, the menus leave out other hints. BagLessons and the bag's window decide when a lesson is shown.
//
// The lessons form rows. A row is saved when its last lesson is over; a player who leaves before that
// begins the row again.
class GolfFTUEManager : public SceneBehaviourSingleton<GolfFTUEManager> {
public:
    static constexpr const char *TAP_LOCKED_MYSTERY_BOX = "tapLockedMysteryBox",
                                *UNLOCK_MYSTERY_BOX = "unlockMysteryBox",
                                *TAP_UNLOCKED_MYSTERY_BOX = "tapUnLockedMysteryBox",
                                *SPEEDUP_MYSTERY_BOX = "speedupMysteryBox", *OPEN_MYSERY_BOX = "openMysteryBox";
    using Steps = std::vector<FTUEStep>;
    enum class Notify { No, Yes };

    Event<const FTUEStep&> onTutorialStepComplete;

    // Whether nothing is to be learned now: all lessons are over, or the player has lost the first match and has no bag
    // to learn with yet. Also true if there is no manager, as in previews and tests.
    static bool knowsAll();
    static void complete(const std::string& stepId) {
        if (instance()) instance()->markTutorialStepComplete(stepId, Notify::Yes);
    }
    static void bagWasOpened();  // ends all lessons that lead up to it

    void setUserData(const std::shared_ptr<User>& user);
    Promise<> getFTUEReady();  // resolves when the player and the game data are there

    // An unknown lesson is not over, cannot be marked and opens nothing.
    bool isTutorialStepComplete(const std::string& stepId) const;
    bool isTutorialStepComplete(const FTUEStep& step) const;
    bool isStepSequenceComplete(const Steps& steps) const;
    bool areAllStepsComplete() const;
    void markTutorialStepComplete(const std::string& stepId, Notify notify);
    void markTutorialStepCompleteDelayed(const std::string& stepId, Notify notify);  // a moment later
    void updateFtueStates();  // marks lessons that end with another one

    const FTUEStep* getTutorialStepById(const std::string& id) const;  // or none; so do the next three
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
