/*
 * Gives testers buttons for the round that is being played, and two that lead to other places. The
 * conditions given with the buttons decide whether a row is made when the menu opens, and the
 * actions build on them, for example by casting to the mode that the condition has found. Answers
 * are texts for the row, and wrong input is thrown as an exception with a message. To start a
 * hole, the course, tee and pin are stored first and the mode is loaded after that.
 */
#include "core/services/ServiceLocator.h"
#include "debug/DebugButtons.h"
#include "debug/TestSinglePlayerGameModeController.h"
#include "menu/HolesToPlay.h"
#include "menu/ModeSelectScreenController.h"
#include "models/GameDataServiceApi.h"
#include "physics/course/CourseManager.h"
#include "play/input/SwingEvents.h"
#include "play/ui/AimingStateUI.h"
#include "ui/views/FlowManager.h"

namespace Game {

namespace {

using Said = Promise<std::string>;

const char* const roundHeading = "Round";

// Null without a mode as well as with a mode of another kind, since a dynamic_cast of null gives
// null.
HoleGameMode* modeOnHole() { return dynamic_cast<HoleGameMode*>(GameModeManager::getCurrentGameMode()); }
bool isOnHole() { return modeOnHole() && CourseManager::instance() && CourseManager::instance()->CurrentHole; }

// Only counts from the next shot on, because the current one has already been set up.
Said setWind(const std::string& text) {
    auto& wind = GolfGameSettings::instance()->debugSettings.wind;
    TesterWords words(text);
    const std::string first = words.word();
    // An empty text and "0" differ: the first gives the wind back to the hole, the second sets a
    // wind of speed 0.
    if (first.empty()) {
        wind.reset();
        return Said::resolved("The hole's own, from the next shot on");
    }
    // Starts again at the beginning, because the check for an empty text has already taken the
    // first word.
    TesterWords again(text);
    const float angle = again.number(0.0f), speed = again.number(0.0f);
    constexpr float strongest = 100;
    if (speed < 0 || speed > strongest) throw std::invalid_argument("From 0 to 100; 20 is a full wind");
    if (!isOnHole()) throw std::runtime_error("There is no hole to blow over");
    // Made after the checks, so a refused text leaves the earlier wind as it was. "90 12" becomes
    // a speed of 12 at 90 degrees, measured from the hole's north.
    Wind& chosen = wind.emplace();
    chosen.setAngle(angle, CourseManager::instance()->CurrentHole->GetNorth());
    chosen.setSpeed(speed);
    return Said::resolved(numberText(speed) + ", " + numberText(angle) + " degrees from the way to the pin");
}

Said watch(const std::string&) {
    // The button's condition asks for the same interface, so the cast is made to a reference and
    // not tested here.
    const bool isWatching = dynamic_cast<IWatchOpponentGolfer&>(*modeOnHole()).toggleWatchMode();
    return Said::resolved(isWatching ? "Watching" : "Playing");
}

bool isAiming() { return World::current().find<AimingStateUI>() != nullptr; }

Said showAim(const std::string&) {
    return Said::resolved(World::current().find<AimingStateUI>()->toggleAimInfo() ? "They stand beside the ring"
                                                                                  : "They are gone");
}

Said findAce(const std::string&) {
    // The event returns nothing, so the answer can only promise a line and not say whether a shot
    // was found.
    eventBus().Publish(RequestFindShotToSinkBallEvent());
    return Said::resolved("If there is one, its line appears within eight seconds");
}

Said tellNotes(const std::string&) {
    const auto* mode = GameModeManager::getCurrentGameMode();
    const std::string notes = mode ? mode->getDebuggingInfo() : "";
    return Said::resolved(notes.empty() ? "It has noted nothing" : notes);
}

// --- holes

std::string allHoles(const GlobalGameData& gameData) {
    // Lists courses that have holes, with the number of them, such as "heron with 9, lake with
    // 18".
    std::string all;
    for (auto& [id, course] : gameData.courseConfig)
        if (!course->holeInfos.empty())
            all += (all.empty() ? "" : ", ") + course->asset + " with " + std::to_string(course->holeInfos.size());
    return all;
}

// Reads "heron 4 2 1" as course, hole, tee and pin. Tees and pins count from 1.
Said playHole(const std::string& text) {
    const auto gameData = getService<GameDataServiceApi>().getCachedGlobalGameData();
    if (!gameData || gameData->courseConfig.empty()) throw std::runtime_error("There are no courses");
    TesterWords words(text);
    // The first course of the game data stands in when no word is given, so an empty text plays
    // its hole 1 from tee 1 to pin 1.
    const std::string asset = words.word((*gameData->courseConfig.begin()).second->asset);
    const int hole = words.number(1), tee = words.number(1), pin = words.number(1);
    for (auto& [id, course] : gameData->courseConfig) {
        const auto* info = course->getHoleInfo(hole);
        // Goes on searching when the course fits but lacks the hole, so the message at the end
        // covers both cases.
        if (!isSameWord(course->asset, asset) || !info) continue;
        HoleToPlay{course->asset, course->getName(), hole, info->par}.choose();
        // Stored from 0, and before the mode is loaded, which reads it: "heron 4 2 1" gives tee 1
        // and pin 0. Figures below 1 count as 1, so neither index is negative.
        GolfGameSettings::instance()->startingTee = std::max(tee, 1) - 1;  // the mode takes the nearest tee that exists
        GolfGameSettings::instance()->startingPin = std::max(pin, 1) - 1;
        FlowManager::instance()->loadGameMode(testSinglePlayerGameMode);
        return Said::resolved("On the way");
    }
    throw std::invalid_argument("There is no such hole. There are " + allHoles(*gameData));
}

Said goHome(const std::string&) {
    // Answers when the screen has loaded, unlike playHole, which answers at once.
    return FlowManager::instance()->loadFrontEndScreen(mainMenuScreen).then([] { return std::string("There"); });
}

}

void addRoundButtons(DebugButtons& testers) {
    testers.add(roundHeading, {"Wind: degrees and speed, such as 90 12 (without: the hole's own)", setWind}, isOnHole);
    testers.add(roundHeading, {"Watch the opponent, or play on", watch},
                [] { return dynamic_cast<IWatchOpponentGolfer*>(modeOnHole()) != nullptr; });
    testers.add(roundHeading,
                {"Hide or show: f flag, w wind, c chat, v players, e exit",
                 [](const std::string& letters) {
                     // One known letter is enough, and the text goes on whole, other letters
                     // included.
                     if (letters.find_first_of("fwcve") == letters.npos)
                         throw std::invalid_argument("Write one or more of these letters above");
                     modeOnHole()->node().send("debugHideUI", letters);
                     // An empty answer, which the menu shows as Done.
                     return Said::resolved(std::string());
                 }},
                [] { return modeOnHole() && modeOnHole()->kind() == GameModeKind::HeadToHead; });
    testers.add(roundHeading, {"What this round has noted", tellNotes}, isOnHole);
    addPictureButtons(testers, roundHeading, isOnHole);
    testers.add(roundHeading, {"Figures of the aim", showAim}, isAiming);
    testers.add(roundHeading, {"A shot into the cup, without wind", findAce}, isAiming);
    testers.add(roundHeading,
                {"Five shots of others from here",
                 [](const std::string&) {
                     // The condition below looks for this same controller, so the row is there
                     // only in a test round.
                     dynamic_cast<TestSinglePlayerGameModeController&>(*modeOnHole()).debug_simulateRemoteShots();
                     return Said::resolved("They fly as soon as they are worked out");
                 }},
                [] { return dynamic_cast<TestSinglePlayerGameModeController*>(modeOnHole()) != nullptr; });
}

void addHoleButtons(DebugButtons& testers) {
    // Given without a condition, so these can be used outside a round too.
    testers.add("Places", {"Home", goHome});
    testers.add("Places", {"Play: course, hole, tee and pin, such as heron 4 2 1", playHole});
}

}
