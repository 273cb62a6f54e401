#include "menu/HolesToPlay.h"

#include "engine/files/Preferences.h"
#include "menu/HoleCaption.h"
#include "models/GameDataServiceApi.h"
#include "physics/course/LoadHoleManager.h"
#include "physics/shots/GolfGameSettings.h"

namespace Game {

static constexpr const char* lastPlayedPreference = "lastPlayedHole";  // "heron/4"

static std::string nameOf(const HoleToPlay& hole) { return hole.courseAsset + "/" + std::to_string(hole.hole); }

std::optional<HoleToPlay> HoleToPlay::next(engine::World& world, const GlobalGameData& gameData) {
    std::vector<HoleToPlay> all;
    for (auto& [id, course] : gameData.courseConfig)
        for (auto& hole : course->holeInfos) all.push_back({course->asset, course->getName(), hole.hole, hole.par});
    if (all.empty()) return std::nullopt;
    const auto last = std::ranges::find(all, world.part<engine::Preferences>().text(lastPlayedPreference), nameOf);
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
    engine::World::current().part<HoleAhead>().name = nameOf(*this);
}

void HoleToPlay::remember(engine::World& world) const {
    auto& preferences = world.part<engine::Preferences>();
    preferences.set(lastPlayedPreference, nameOf(*this));
    preferences.save();
}
}
