/*
 * Adds a testers' command that completes a challenge with a chosen score, by sending a debug
 * command over the connection.
 */
#include "app/FeatureStart.h"
#include "core/services/ServiceLocator.h"
#include "debug/DebugButtons.h"
#include "features/tournaments/challenge/ChallengeCommands.h"
#include "models/GameDataServiceApi.h"
#include "models/GlobalGameData.h"
#include "net/services/ConnectionServiceApi.h"

namespace Game {

static Promise<std::string> completeChallenge(const std::string& text) {
    TesterWords words(text);
    const std::string id = words.word();
    const auto gameData = getService<GameDataServiceApi>().getCachedGlobalGameData();
    // The id is checked before anything is sent. An unknown one throws with the known ids joined
    // by commas, such as "a, b"; when no game data is cached, that list is empty.
    if (!gameData || !gameData->challenges.contains(id)) {
        std::string all;
        if (gameData)
            for (auto& [known, challenge] : gameData->challenges) all += (all.empty() ? "" : ", ") + known;
        throw std::invalid_argument("Write one of: " + all);
    }
    // The text is returned after the command has succeeded.
    return getService<ConnectionServiceApi>()
        .runCommand<CompleteChallengeDebugCommand>({id, words.number(-1)})
        .then([] { return std::string("Done"); });
}

const Feature tournamentsForTesters("tournaments for testers", [](FeatureStart& game) {
    game.testers.add("Tournaments",
                     {"Complete a challenge: id and score against par, such as ID -2", completeChallenge});
});

}
