/*
 * Reads the clubs' rows from the game data and writes one picture for each, named by its id, with
 * shape and metal chosen from the club's type and rarity. Missing or unreadable data ends it with
 * an exception.
 */
#include "Clubs.h"

#include "ClubModel.h"
#include "engine/describe/Json.h"
#include "engine/files/Folder.h"

using namespace engine;

int renderClubs(const std::string& content) {
    const auto text = Folder(content).read("gamedata/clubs.json");
    if (!text) throw std::runtime_error("no " + content + "/gamedata/clubs.json");
    const auto target = std::filesystem::path(content) / "pictures/Images/clubs";
    std::filesystem::create_directories(target);
    const Json gameData = readJson(*text);
    const auto* clubs = gameData["clubProgressionConfig"]["rows"].as<Json::Object>();
    if (!clubs) throw std::runtime_error("clubs.json has no clubs");
    for (auto& [id, levels] : *clubs) {
        const Json& club = levels[0];  // what all its levels share
        const auto type = enumValue<Game::ClubType>(club["clubType"].asText());
        const auto rarity = enumValue<Game::CardType>(club["cardType"].asText());
        // The throw comes in the middle of the work: pictures of the clubs before this one are
        // already written and stay.
        if (!type || !rarity) throw std::runtime_error("clubs.json: " + id + " has no type");
        writePng(target / (id + ".png"), ClubModel::paint(*type, *rarity));
    }
    return 0;
}
