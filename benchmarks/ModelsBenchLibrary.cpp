/*
 * Measures how long a large game data document takes to read, as a bare RapidJSON tree and into
 * the game's models. The sample data is first multiplied to at least 5,000,000 characters, and
 * both readings use that same text.
 */
#include <rapidjson/document.h>

#include "Bench.h"
#include "engine/describe/Fields.h"
#include "engine/world/World.h"
#include "models/GlobalGameData.h"
#include "server/GameDataDocument.h"

using namespace Game;

namespace {

// The sample game with its clubs, balls and rewards again and again under other names, as large as a live one.
std::string largeDocument(std::size_t size) {
    Json document = assembleGameData(Folder("content/gamedata"));
    std::string text;
    for (int copy = 1; (text = writeJson(document)).size() < size; ++copy) {
        // A text of 1 MB with 5 MB wanted gives 5 copies of each entry. Only four tables grow, so
        // the text may still be too short, and another turn follows.
        int copies = int(size / text.size());
        for (std::string_view table :
             {"clubProgressionConfig", "ballProgressionConfig", "rewards", "pinProgressionConfig"}) {
            Json::Object& entries = *document[table].as<Json::Object>();
            // A copy, because the loop below adds to `entries` and must not walk through what it
            // is adding.
            Json::Object sample = entries;
            for (int i = 0; i < std::max(copies, 1); ++i)
                for (auto& [name, entry] : sample)
                    entries[name + "/" + std::to_string(copy) + "/" + std::to_string(i)] = entry;
        }
    }
    return text;
}

Bench gameData("models", [] {
    World world;
    World::Scope scope(world);
    std::string text = largeDocument(5'000'000);
    double tree = secondsPerCall([&] {
        rapidjson::Document document;
        document.Parse(text.data(), text.size());
    });
    double models = secondsPerCall([&] { readJson<GlobalGameData>(text); });
    report("models.game_data_size", double(text.size()) / 1e6, "MB");
    report("models.game_data_bare_tree", tree * 1000, "ms");
    report("models.game_data_into_models", models * 1000, "ms");
});

}
