/*
 * Finds the holes whose records no longer match what they were made from. One hash covers what all
 * swings share; each hole adds its own files and wishes to a copy of it, and the result is
 * compared with the state kept in its record. A hole that fails is told of, and the others go on.
 */
#include "ChangedHoles.h"

#include "engine/math/ContentHash.h"
#include "engine/text/PlainText.h"
#include "server/RecordedGolf.h"

namespace Game::shotmaker {

// A record is played back, not simulated: it stays right when the physics change. Of these only the tuning and
// the clubs count, which designers turn until balls fly otherwise. Where records show what no ball does any more, count
// `flights` up: then all holes are played again.
static ContentHash hashOfSwings(const GlobalGameData& data) {
    constexpr std::uint32_t flights = 2;
    ContentHash all;
    all.add(flights);
    const Folder maker("tools/shotmaker");
    // The tool's own files count too, so an edit to any of them has all holes played again.
    for (auto& name : maker.files()) all.add(maker.read(name).value_or(""));
    for (auto& [id, levels] : data.clubProgressionConfig)
        for (auto& club : levels)
            all.add(formatted("%s %g %d %d", id.c_str(), double(club->initialSpeed), int(club->carryDistance),
                              int(club->minCarry)));
    return all.add(Folder("content/gamedata").read("physics.json").value_or(""));
}

// `state` comes by value: each hole starts from the same hash of swings and leaves it as it was.
static std::string stateOf(const WantedHole& hole, const Wanted& wanted, const GlobalGameData& data, ContentHash state,
                           const Folder& made) {
    const std::string number = formatted("%02d", hole.hole);
    // Hole 7 needs hole-07.json, both meshes and Hole07.blueprint. One that can't be read stops
    // this hole.
    for (const std::string& file : {"courses/" + hole.course + "/hole-" + number + ".json",
                                    "meshes/courses/" + hole.course + "/hole-" + number + ".glb",
                                    "meshes/courses/" + hole.course + "/hole-" + number + "-solid.glb",
                                    "blueprints/Blueprints/Courses/" + hole.course + "/Hole" + number + ".blueprint"})
        if (const auto content = made.read(file))
            state.add(*content);
        else
            throw std::runtime_error("there is no such hole, or a mistake in its text");
    state.add(writeJson(matchPlacesOn(hole, data)));
    return state.add(writeJson(hole))
        .add(writeJson(wanted.skills))
        .add(writeJson(wanted.feet))
        .add(writeJson(wanted.fields))
        .text();
}

std::vector<ChangedHole> changedHoles(const Wanted& wanted, const GlobalGameData& data, const Folder& made,
                                      const TellMistake& tell) {
    const ContentHash swings = hashOfSwings(data);
    std::vector<ChangedHole> changed;
    for (const WantedHole& hole : wanted.holes) {
        try {
            const std::string state = stateOf(hole, wanted, data, swings, made),
                              before = RecordedGolf(made.at("").string(), hole.course, hole.hole).state();
            // An empty state means that no earlier one is known. The pointer leads into
            // `wanted.holes`, so `wanted` must outlive the result.
            if (before != state) changed.push_back({&hole, state, !before.empty()});
        } catch (const std::exception& error) {
            tell(hole, error.what());
        }
    }
    return changed;
}

}
