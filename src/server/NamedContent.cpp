/*
 * Looks up what content refers to: a picture in the content folder, players by id, a key in the
 * English texts. The functions return or throw a sentence that names the missing thing.
 */
#include "server/NamedContent.h"

#include "engine/files/ZipFile.h"
#include "server/WrittenContent.h"

namespace Game {

std::string missingPicture(const GameServer& server, const std::string& path) {
    if (!path.starts_with("/images/")) return "";  // on another server
    const std::string file = path.substr(1);
    const bool isThere = isPathInside(file) && Folder(server.settings().content).exists(file);
    return isThere ? "" : "there is no picture " + path;
}

void expectPlayers(GameServer& server, const std::vector<std::string>& ids) {
    for (auto& id : ids)
        if (!server.findPlayer(id)) throw SmallMistake("there is no player " + id);
}

std::string missingText(const GameServer& server, const std::string& key) {
    const auto texts = Folder(server.settings().content).read("Data/Localization/en.lang");
    // The key is searched with its quotes and colon, so "guilds.season" is not found inside
    // "guilds.season.dawn-title". Without a readable file no key counts as missing.
    return !texts || texts->find("\"" + key + "\":") != texts->npos ? "" : "there is no text " + key;
}

}
