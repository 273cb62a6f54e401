/*
 * Chooses the next hole for free play and names the coming hole on the loading screen. next()
 * finds the hole after the one that remember() saved, and choose() puts it into GolfGameSettings
 * and into HoleAhead. HoleCaption compares the two to tell a hole chosen in advance from one left
 * over from the last match.
 */
#include "menu/HolesToPlay.h"

#include "core/text/Translation.h"
#include "engine/files/Preferences.h"
#include "models/GameDataServiceApi.h"
#include "physics/course/LoadHoleManager.h"
#include "physics/shots/GolfGameSettings.h"
#include "play/modes/GameModeBaseDriver.h"

namespace Game {

static const ComponentClass<HoleCaption> holeCaptionClass("HoleCaption");
static constexpr int tips = 6;                                         // texts loading.tip-1 and so on
static constexpr const char* lastPlayedPreference = "lastPlayedHole";  // "heron/4"

// This form is saved in the preferences and compared in HoleCaption::show(), so both have to build
// it alike.
static std::string nameOf(const HoleToPlay& hole) { return hole.courseAsset + "/" + std::to_string(hole.hole); }

std::optional<HoleToPlay> HoleToPlay::next(World& world, const GlobalGameData& gameData) {
    std::vector<HoleToPlay> all;
    for (auto& [id, course] : gameData.courseConfig)
        for (auto& hole : course->holeInfos) all.push_back({course->asset, course->getName(), hole.hole, hole.par});
    if (all.empty()) return std::nullopt;
    // Looks for the saved name among the names of the holes. Nothing is found on the first start,
    // or when the saved hole has left the game data.
    const auto last = std::ranges::find(all, world.part<Preferences>().text(lastPlayedPreference), nameOf);
    // With holes A, B and C, A is followed by B, while C or an unknown hole leads back to A.
    return last == all.end() || last + 1 == all.end() ? all.front() : last[1];
}

std::string HoleToPlay::nameOfCourse(const GlobalGameData& gameData, const std::string& courseAsset) {
    const auto course = courseOfAsset(gameData, courseAsset);
    return course ? course->getName() : "";
}

void HoleToPlay::choose() const {
    auto& settings = *GolfGameSettings::instance();
    chooseHole(courseAsset, hole);
    settings.currentHolePar = par;
    // Lets the caption show this hole before the mode has loaded.
    World::current().part<HoleAhead>().name = nameOf(*this);
}

void HoleToPlay::remember(World& world) const {
    auto& preferences = world.part<Preferences>();
    preferences.set(lastPlayedPreference, nameOf(*this));
    preferences.save();
}

void HoleCaption::describe(Fields<HoleCaption>& f) {
    f("courseLabel", &HoleCaption::courseLabel);
    f("holeLabel", &HoleCaption::holeLabel);
    f("parLabel", &HoleCaption::parLabel);
    f("tipLabel", &HoleCaption::tipLabel);
}

void HoleCaption::show() {
    const auto* settings = GolfGameSettings::instance();
    if (!settings || settings->currentHoleNumber == 0) return;
    const int number = settings->currentHoleNumber;
    const std::string hole = std::to_string(number);
    const std::string name = settings->currentCourseAssetName + "/" + hole;
    const auto* mode = GameModeManager::getCurrentGameMode();
    // The settings count as current once the mode has begun to load and as long as it isn't
    // leaving.
    const bool isSet = mode && mode->loadState != UIView::LoadState::NONE && !isLeaving(*mode);
    std::string& ahead = world().part<HoleAhead>().name;
    if (!isSet && ahead != name) return;
    // The mode has now set its hole. Without this, the old choice could match again while a later
    // mode loads.
    if (isSet) ahead.clear();
    if (std::exchange(shown, name) == name) return;
    const auto course = courseOfAsset(settings->currentCourseAssetName);
    const std::string courseName = course ? course->getName() : "";
    // An unknown course counts as a normal round, with an empty course name.
    const bool isOfRound = !course || course->getHoleInfo(number);  // other holes are lanes of mini golf
    courseLabel->setText(isOfRound ? courseName : "");
    // For a lane of mini golf the course name takes the place of the hole number, and the par
    // stays empty.
    holeLabel->setText(isOfRound ? translate("loading", "hole", {{"hole", hole}}) : courseName);
    parLabel->setText(isOfRound ? translate("loading", "par", {{"par", std::to_string(settings->currentHolePar)}})
                                : "");
    tipLabel->setText(isOfRound ? translate("loading", "tip-" + std::to_string(number % tips + 1))
                                : translate("game", "message.miniGolf-flyBy-subTitle"));
}

}
