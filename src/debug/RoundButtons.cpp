#include "account/UserServiceApi.h"
#include "assets/BlueprintPaths.h"
#include "camera/GolfCameraManager.h"
#include "core/services/ServiceLocator.h"
#include "debug/TestSinglePlayerGameModeController.h"
#include "debug/TesterButtons.h"
#include "debug/TesterWords.h"
#include "menu/HolesToPlay.h"
#include "models/GameDataServiceApi.h"
#include "models/User.h"
#include "physics/course/CourseManager.h"
#include "play/input/GolferEvents.h"
#include "play/ui/AimingStateUI.h"
#include "play/ui/GameplayLayer.h"
#include "presentation/rendering/GolfRenderQualityManager.h"
#include "presentation/rendering/GolfShadowManager.h"
#include "ui/views/FlowManager.h"

namespace Game {

namespace {

using Said = Promise<std::string>;

const char* const roundHeading = "Round";

HoleGameMode* modeOnHole() { return dynamic_cast<HoleGameMode*>(GameModeManager::getCurrentGameMode()); }
bool isOnHole() { return modeOnHole() && CourseManager::instance() && CourseManager::instance()->CurrentHole; }

// Only counts from the next shot on, because the current one has already been set up.
Said setWind(const std::string& text) {
    auto& wind = GolfGameSettings::instance()->debugSettings.wind;
    TesterWords words(text);
    const std::string first = words.word();
    if (first.empty()) {
        wind.reset();
        return Said::resolved("The hole's own, from the next shot on");
    }
    TesterWords again(text);
    const float angle = again.number(0.0f), speed = again.number(0.0f);
    constexpr float strongest = 100;
    if (speed < 0 || speed > strongest) throw std::invalid_argument("From 0 to 100; 20 is a full wind");
    if (!isOnHole()) throw std::runtime_error("There is no hole to blow over");
    Wind& chosen = wind.emplace();
    chosen.setAngle(angle, CourseManager::instance()->CurrentHole->GetNorth());
    chosen.setSpeed(speed);
    return Said::resolved(numberText(speed) + ", " + numberText(angle) + " degrees from the way to the pin");
}

Said watch(const std::string&) {
    const bool isWatching = dynamic_cast<IWatchOpponentGolfer&>(*modeOnHole()).toggleWatchMode();
    return Said::resolved(isWatching ? "Watching" : "Playing");
}

struct HiddenParts {
    std::string letters;
};

bool isAiming() { return World::current().find<AimingStateUI>() != nullptr; }

Said showAim(const std::string&) {
    return Said::resolved(World::current().find<AimingStateUI>()->toggleAimInfo() ? "They stand beside the ring"
                                                                                  : "They are gone");
}

Said findAce(const std::string&) {
    eventBus().Publish(RequestFindShotToSinkBallEvent());
    return Said::resolved("If there is one, its line appears within eight seconds");
}

Said tellNotes(const std::string&) {
    const auto* mode = GameModeManager::getCurrentGameMode();
    const std::string notes = mode ? mode->getDebuggingInfo() : "";
    return Said::resolved(notes.empty() ? "It has noted nothing" : notes);
}

// --- what is drawn

// Shots are then filmed without the panels around them.
Said hidePanels(const std::string&) {
    const auto user = getService<UserServiceApi>().getUser();
    if (!user || !user->clientSettings) throw std::runtime_error("Nobody is signed in");
    bool& hides = user->clientSettings->toggleGameplayUI;
    if (hides) GameplayLayer::setVisible(true);
    hides = !hides;
    return Said::resolved(hides ? "Gone while a ball flies, in practice, tournaments and battles" : "They stay");
}

Said followTuning(const std::string&) {
    bool& follows = GolfCameraManager::instance()->allowCameraTuning;
    follows = !follows;
    return Said::resolved(follows ? "It takes its place anew in each picture" : "It stands where the swing began");
}

// Where the cameras of swing, putt and aim stand, or how wide they look.
Said placeCamera(const std::string& text) {
    auto& tuning = GolfCameraManager::tuning();
    GolfCameraManager::instance()->triggerCameraUpdate = true;
    TesterWords words(text);
    const std::string which = words.word();
    if (which.empty()) {
        tuning = {};
        return Said::resolved("All stand as usual");
    }
    const bool isSwing = which == "swing";
    if (!isSwing && which != "putt" && which != "aim")
        throw std::invalid_argument("There is no \"" + which + "\", only swing, putt, aim");
    Vec3 offset = isSwing ? tuning.SWING_CAMERA_OFFSET_VEC : tuning.PUTTING_CAMERA_OFFSET_VEC;
    int& field = isSwing           ? tuning.SWING_CAMERA_FOV
                 : which == "putt" ? tuning.PUTTING_CAMERA_FOV
                                   : tuning.AIMING_CAMERA_FOV;
    if (which != "aim") offset.y = words.number(offset.y), offset.z = words.number(offset.z);
    const int degrees = words.number(field);
    constexpr int narrowest = 5, widest = 150;
    constexpr float farthest = 500;
    if (degrees < narrowest || degrees > widest) throw std::invalid_argument("It sees from 5 to 150 degrees");
    if (std::max(std::abs(offset.y), std::abs(offset.z)) > farthest) throw std::invalid_argument("At most 500 feet");
    field = degrees;
    if (which != "aim") (isSwing ? tuning.SWING_CAMERA_OFFSET_VEC : tuning.PUTTING_CAMERA_OFFSET_VEC) = offset;
    return Said::resolved("Seen as soon as it films");
}

Said filmFromBeside(const std::string& text) {
    auto& camera = GolfCameraManager::instance()->uaCamera;
    camera.reset();
    if (TesterWords(text).word().empty()) return Said::resolved("Shots are filmed as usual");
    TesterWords words(text);
    const float x = words.number(0.0f), y = words.number(0.0f), z = words.number(0.0f);
    constexpr float nearest = 1, farthest = 500;
    const float distance = glm::length(Vec3(x, y, z));
    if (distance < nearest || distance > farthest) throw std::invalid_argument("From 1 to 500 feet away");
    camera.emplace().offset = {x, y, z};
    return Said::resolved("One camera films each shot, " + numberText(distance) + " feet from the ball");
}

// Shaders that know the keyword are made anew with it, or without.
Said switchKeyword(const std::string& text) {
    const std::string keyword = TesterWords(text).word();
    const auto isOfName = [](unsigned char letter) {
        return std::isupper(letter) || std::isdigit(letter) || letter == '_';
    };
    if (keyword.empty() || !std::isupper(static_cast<unsigned char>(keyword[0])) ||
        !std::ranges::all_of(keyword, isOfName))
        throw std::invalid_argument("Write a keyword in capital letters above");
    auto& quality = *GolfRenderQualityManager::instance();
    const auto number = [&](std::string_view family) {
        return keyword.starts_with(family) ? readNumber<int>(keyword.substr(family.size())).value_or(-1) : -1;
    };
    std::optional<bool> isOn = quality.toggleShaderFeatureAB(number("B"));
    if (!isOn) isOn = quality.toggleShaderStressTest(number("STRESS"));
    if (!isOn) isOn = quality.toggleShaderLITE(keyword);
    const std::string meaning = *isOn ? PictureTrial::meaningOf(keyword) : "";
    return Said::resolved(keyword + (*isOn ? " is on" : " is off") + (meaning.empty() ? "" : ": " + meaning));
}

Said mapTones(const std::string&) {
    auto& quality = *GolfRenderQualityManager::instance();
    quality.setEnableToneMapping(!quality.EnableToneMapping());
    return Said::resolved(quality.EnableToneMapping() ? "They do, within some seconds" : "All is as bright as it is");
}

// For comparing pictures: what is left out by one letter comes back with it.
Said changePicture(const std::string& letters) {
    auto& quality = *GolfRenderQualityManager::instance();
    auto& shadows = *GolfShadowManager::instance();
    static constexpr std::string_view known = "tmslr";
    if (letters.empty() || letters.find_first_not_of(known) != letters.npos)
        throw std::invalid_argument("Write one or more of these letters above");
    std::string& hidden = World::current().part<HiddenParts>().letters;
    for (char letter : letters) {
        const bool isHidden = hidden.find(letter) == hidden.npos;
        isHidden ? void(hidden += letter) : void(std::erase(hidden, letter));
        if (letter == 't') quality.setHideTrees(isHidden);
        if (letter == 'm') quality.setHideMirror(isHidden);
        if (letter == 's') shadows.setEnableRealtimeShadow(!isHidden);
        if (letter == 'l') quality.setEnableLiteShaders(isHidden);
    }
    if (letters.find('r') == letters.npos)
        return Said::resolved(hidden.empty() ? "All is as usual" : "Changed: " + hidden);
    hidden.clear();
    quality.turnOffDebugSettings();
    shadows.setEnableRealtimeShadow(true);
    quality.setEnableLiteShaders(false);
    return Said::resolved("All is as usual");
}

// --- holes

std::string allHoles(const GlobalGameData& gameData) {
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
    const std::string asset = words.word((*gameData->courseConfig.begin()).second->asset);
    const int hole = words.number(1), tee = words.number(1), pin = words.number(1);
    for (auto& [id, course] : gameData->courseConfig) {
        const auto* info = course->getHoleInfo(hole);
        if (!isSameWord(course->asset, asset) || !info) continue;
        HoleToPlay{course->asset, course->getName(), hole, info->par}.choose();
        GolfGameSettings::instance()->startingTee = std::max(tee, 1) - 1;  // the mode takes the nearest tee that exists
        GolfGameSettings::instance()->startingPin = std::max(pin, 1) - 1;
        FlowManager::instance()->loadGameMode(BlueprintPaths::TestSinglePlayerGameMode);
        return Said::resolved("On the way");
    }
    throw std::invalid_argument("There is no such hole. There are " + allHoles(*gameData));
}

Said goHome(const std::string&) {
    return FlowManager::instance()->loadFrontEndScreen(BlueprintPaths::MainMenuScreen).then([] {
        return std::string("There");
    });
}

}

void addRoundButtons(DebugButtons& testers) {
    testers.add(roundHeading, {"Wind: degrees and speed, such as 90 12 (without: the hole's own)", setWind}, isOnHole);
    testers.add(roundHeading, {"Watch the opponent, or play on", watch},
                [] { return dynamic_cast<IWatchOpponentGolfer*>(modeOnHole()) != nullptr; });
    testers.add(roundHeading,
                {"Hide or show: f flag, w wind, c chat, v players, e exit",
                 [](const std::string& letters) {
                     if (letters.find_first_of("fwcve") == letters.npos)
                         throw std::invalid_argument("Write one or more of these letters above");
                     modeOnHole()->node().send("debugHideUI", letters);
                     return Said::resolved(std::string());
                 }},
                [] { return modeOnHole() && modeOnHole()->kind() == GameModeKind::HeadToHead; });
    testers.add(roundHeading, {"What this round has noted", tellNotes}, isOnHole);
    testers.add(roundHeading, {"Panels while a ball flies, or none", hidePanels}, isOnHole);
    testers.add(roundHeading, {"The swing's camera follows its figures, or not", followTuning}, isOnHole);
    testers.add(roundHeading,
                {"Camera of swing, putt or aim, such as swing 4 20 44 (feet up and back, degrees)", placeCamera},
                isOnHole);
    testers.add(roundHeading,
                {"Film shots from beside the ball, such as 30 10 0 (feet; without: as usual)", filmFromBeside},
                isOnHole);
    testers.add(
        roundHeading,
        {"Keywords of shaders, such as B2 (B0 to B4: as others see it; STRESS0 to STRESS4: more work)", switchKeyword},
        isOnHole);
    testers.add(roundHeading, {"Eyes get used to the light, or not", mapTones}, isOnHole);
    testers.add(
        roundHeading,
        {"Picture without: t trees, m mirrors, s the flag's shade, l fine shaders (r: as usual)", changePicture},
        isOnHole);
    testers.add(roundHeading, {"Figures of the aim", showAim}, isAiming);
    testers.add(roundHeading, {"A shot into the cup, without wind", findAce}, isAiming);
    testers.add(roundHeading,
                {"Five shots of others from here",
                 [](const std::string&) {
                     dynamic_cast<TestSinglePlayerGameModeController&>(*modeOnHole()).debug_simulateRemoteShots();
                     return Said::resolved("They fly as soon as they are worked out");
                 }},
                [] { return dynamic_cast<TestSinglePlayerGameModeController*>(modeOnHole()) != nullptr; });
}

void addHoleButtons(DebugButtons& testers) {
    testers.add("Places", {"Home", goHome});
    testers.add("Places", {"Play: course, hole, tee and pin, such as heron 4 2 1", playHole});
}

}
