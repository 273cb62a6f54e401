/*
 * Keeps the rows of bag lessons and a working copy of the marks that say which are done, and opens
 * their views. The copy is taken from the player's settings at login; marks go into the copy, and
 * finishing the last lesson of a row makes the next update() write it back and send it. created()
 * has to fill the rows first, since every lookup goes through them. Lookups hand out pointers into
 * these rows, so the rows must not be changed afterwards.
 */
#include "features/progression/GolfFTUEManager.h"

#include "account/UserServiceApi.h"
#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "features/progression/FtueServiceApi.h"
#include "features/store/MysteryBoxUserData.h"
#include "models/UserEvents.h"

namespace Game {

namespace {

const ComponentClass<GolfFTUEManager> golfFtueManagerClass("GolfFTUEManager");

constexpr Seconds markDelay = 0.05s;
const std::string lessonsFolder = "Blueprints/Screens/FTUE/";

// The other fields keep their defaults, so these lessons have no conditions of their own and lie
// in the FTUE layer.
FTUEStep lesson(const char* id, const char* view) { return {.id = id, .blueprintPath = lessonsFolder + view}; }

}

void GolfFTUEManager::created() {
    SceneBehaviourSingleton::created();
    // The order matters: the first open lesson is searched for row by row, and the last one in
    // each row triggers saving.
    ftueStepsSequences = {
        {lesson(TAP_LOCKED_MYSTERY_BOX, "TapMysteryBagFTUE"), lesson(UNLOCK_MYSTERY_BOX, "MysteryBagModalFTUE")},
        {lesson(TAP_UNLOCKED_MYSTERY_BOX, "TapMysteryBagFTUE"), lesson(SPEEDUP_MYSTERY_BOX, "MysteryBagModalFTUE")},
        {lesson(OPEN_MYSERY_BOX, "TapMysteryBagFTUE")}};
    hear<UserLoginEvent>(this, [this](const UserLoginEvent& event) { setUserData(event.user); });
    hear<GlobalGameDataEvent>(this, [this](const GlobalGameDataEvent& event) {
        if (!event.globalGameData) return;
        globalGameData = event.globalGameData;
        checkFtueReady();
    });
}

// Without a user, an empty set of marks is started so that waiting callers can go on, but marks
// that exist are kept. A user replaces them all.
void GolfFTUEManager::setUserData(const std::shared_ptr<User>& user) {
    if (user)
        completedSteps = user->clientSettings->tutorialStepData;
    else if (!completedSteps)
        completedSteps.emplace();
    checkFtueReady();
}

Promise<> GolfFTUEManager::getFTUEReady() {
    if (!ftueManagerReadyPromise) ftueManagerReadyPromise.emplace("lessons");
    // Copied first, because checkFtueReady() may resolve and empty the member at once.
    Promise<> ready = *ftueManagerReadyPromise;
    checkFtueReady();
    return ready;
}
void GolfFTUEManager::checkFtueReady() {
    // Called whenever one of the three may have arrived; the last to come lets it pass.
    if (!ftueManagerReadyPromise || !completedSteps || !globalGameData) return;
    // The member is emptied before resolving, so a callback that asks again gets a new promise.
    std::exchange(ftueManagerReadyPromise, std::nullopt)->resolve();
}

// --- what is over

bool GolfFTUEManager::isTutorialStepComplete(const std::string& stepId) const {
    const FTUEStep* step = getTutorialStepById(stepId);
    return step && isTutorialStepComplete(*step);
}

// A lesson counts as over if the settings contain it, even with the value false. Marking it also looks at the value.
bool GolfFTUEManager::isTutorialStepComplete(const FTUEStep& step) const {
    // requiredIncompleteStepId is not looked at here; it has an effect only once
    // updateFtueStates() has turned it into a mark.
    const bool isOver = (completedSteps && completedSteps->contains(step.id)) ||
                        (!step.requiredIncompleteStage.empty() &&
                         getService<FtueServiceApi>().hasStage(step.requiredIncompleteStage)) ||
                        (step.returnCompleteIfTrue && step.returnCompleteIfTrue());
    return isOver && !(step.returnIncompleteIfTrue && step.returnIncompleteIfTrue());
}

// An empty row counts as complete.
bool GolfFTUEManager::isStepSequenceComplete(const Steps& steps) const {
    return getNextIncompletTutorialStepInSequence(steps) == nullptr;
}
bool GolfFTUEManager::areAllStepsComplete() const { return getFirstIncompleteTutorialStep() == nullptr; }

bool GolfFTUEManager::knowsAll() {
    if (!instance() || instance()->areAllStepsComplete()) return true;
    // Reads the user's present bags, so the answer turns to false again as soon as a bag arrives
    // while lessons are open.
    const auto user = getService<UserServiceApi>().getUser();
    return user && user->ftueStages.contains(FtueServiceApi::H2H_STAGE_COMPLETE) &&
           user->mysteryBoxUserData->entries.empty();
}

void GolfFTUEManager::markTutorialStepComplete(const std::string& stepId, Notify notify) {
    const FTUEStep* step = getTutorialStepById(stepId);
    if (!step) return;
    if (!completedSteps) completedSteps.emplace();
    // A missing key is created as false, so the first call goes on and a second one stops here,
    // without another save or event. A stored false is also raised to true.
    if (std::exchange((*completedSteps)[stepId], true)) return;
    // Marking TAP_LOCKED_MYSTERY_BOX alone saves nothing; UNLOCK_MYSTERY_BOX then saves both, as
    // the whole map is written. getStepSequence() finds a row here because the step was taken from
    // one.
    if (getStepSequence(*step)->back().id == stepId) isGlobalSettingsDirty = true;
    if (notify == Notify::Yes) onTutorialStepComplete(*step);
}

void GolfFTUEManager::markTutorialStepCompleteDelayed(const std::string& stepId, Notify notify) {
    // The id is captured by copy, since the caller's string may be gone when this runs.
    callLater(this, markDelay, [this, stepId, notify] { markTutorialStepComplete(stepId, notify); }).onRealTime();
}

// The first row is not touched here; BagLessons::look() marks it once OPEN_MYSERY_BOX is over.
void GolfFTUEManager::bagWasOpened() {
    for (const char* each : {TAP_UNLOCKED_MYSTERY_BOX, SPEEDUP_MYSTERY_BOX, OPEN_MYSERY_BOX}) complete(each);
}

// Makes a single pass, and marks count at once. A chain of dependent lessons is therefore followed
// to its end only if each stands after the one it depends on.
void GolfFTUEManager::updateFtueStates() {
    if (!getService<UserServiceApi>().getUser()) return;
    for (auto& steps : ftueStepsSequences)
        for (auto& step : steps)
            if (isTutorialStepComplete(step.requiredIncompleteStepId)) markTutorialStepComplete(step.id, Notify::No);
}

void GolfFTUEManager::update() {
    // Gathers the marks made since the last update into one request: bagWasOpened() finishes two
    // rows but sends once. The flag is set only after completedSteps exists, so it can be read
    // below.
    if (!std::exchange(isGlobalSettingsDirty, false)) return;
    const User& user = player();
    user.clientSettings->tutorialStepData = *completedSteps;
    getService<UserServiceApi>().updateClientSettings(user.clientSettings);
}

// Writes straight into the settings and sends them itself, so neither the dirty flag nor
// onTutorialStepComplete is involved.
Promise<bool> GolfFTUEManager::debugMarkAllStepsComplete() {
    const User& user = player();
    for (auto& steps : ftueStepsSequences)
        for (auto& step : steps) user.clientSettings->tutorialStepData[step.id] = true;
    completedSteps = user.clientSettings->tutorialStepData;
    return getService<UserServiceApi>().updateClientSettings(user.clientSettings);
}

// --- finding lessons

const FTUEStep* GolfFTUEManager::getTutorialStepById(const std::string& id) const {
    for (auto& steps : ftueStepsSequences)
        for (auto& step : steps)
            if (step.id == id) return &step;
    return nullptr;
}

// Compares addresses, not ids: a copy of a step belongs to no row.
const GolfFTUEManager::Steps* GolfFTUEManager::getStepSequence(const FTUEStep& step) const {
    for (auto& steps : ftueStepsSequences)
        for (auto& each : steps)
            if (&each == &step) return &steps;
    return nullptr;
}

const FTUEStep* GolfFTUEManager::getNextIncompletTutorialStepInSequence(const Steps& steps) const {
    for (auto& step : steps)
        if (!isTutorialStepComplete(step)) return &step;
    return nullptr;
}

const FTUEStep* GolfFTUEManager::getFirstIncompleteTutorialStep() const {
    for (auto& steps : ftueStepsSequences)
        if (const FTUEStep* next = getNextIncompletTutorialStepInSequence(steps)) return next;
    return nullptr;
}

// --- showing them

void GolfFTUEManager::openFtueStep(const std::string& stepId, const ViewData& viewData) {
    // Does not ask whether the lesson is over; callers decide that.
    const FTUEStep* step = getTutorialStepById(stepId);
    auto* interface = UIManager::instance();
    if (!step || !interface) return;
    const std::string path = step->blueprintPath.empty() ? lessonsFolder + step->id : step->blueprintPath;
    interface->loadViewIntoLayer(path, step->layer, viewData)
        .then(this,
              [](const Ref<UIView>& view) {
                  // A view with autoShowHide appears by itself; others have to be shown here.
                  if (view && !view->autoShowHide) view->show(false);
              })
        .ifPossible();
    // Loaded independently of the lesson's own view, without waiting for it.
    if (!step->backgroundPath.empty())
        interface->loadViewIntoLayer(step->backgroundPath, LayerType::Background).ifPossible();
}

void GolfFTUEManager::openNextFtueStep() {
    // Passes no view data, so the lesson's view gets no slot or bag from here.
    if (const FTUEStep* next = getFirstIncompleteTutorialStep()) openFtueStep(next->id);
}

}
