/*
 * Walks the tours in h2hConfig and gathers the tees, pins and winds they lead to on one hole, with
 * tie-breakers kept apart from regulation play.
 */
#include "Wanted.h"

#include <algorithm>

namespace Game::shotmaker {

std::vector<MatchPlace> matchPlacesOn(const WantedHole& hole, const GlobalGameData& data) {
    std::vector<MatchPlace> places;
    auto add = [&](const H2HConfigItem::MatchConfig::CourseDefn& played, bool decidesTies) {
        const auto* course = data.courseConfig.get(played.course);
        if (!course || (*course)->asset != hole.course || played.hole != hole.hole) return;
        for (int pin = 0; pin < int(PinType::random); ++pin) {
            // A random pin stands for each of the fixed ones, which come before it in PinType.
            if (played.pin != PinType::random && int(played.pin) != pin) continue;
            auto known = std::ranges::find_if(places, [&](auto& each) {
                return each.tee == int(played.tee) && each.pin == pin && each.decidesTies == decidesTies;
            });
            if (known == places.end()) known = places.insert(known, {int(played.tee), pin, decidesTies, {}});
            // A place met again only adds its winds: ranges of 0 to 5 and 5 to 10 leave 0, 5 and
            // 10.
            known->winds.insert({float(played.windMin), float(played.windMax)});
        }
    };
    for (auto& [number, tour] : data.h2hConfig) {
        for (auto& own : tour->matchConfig.regulationCourseInfo) add(own, false);
        for (auto& tieBreaker : tour->matchConfig.tieBreakerCourseInfo) add(tieBreaker, true);
    }
    return places;
}

}
