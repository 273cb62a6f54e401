#pragma once
#include "server/GameServer.h"

// For content that names other content. Each of these says what is missing, or nothing if the name leads to something.
namespace Game {

std::string missingPicture(const GameServer& server, const std::string& path);  // "/images/news/wind.png"
std::string missingText(const GameServer& server, const std::string& key);      // "guilds.season.dawn-title"
void expectPlayers(GameServer& server, const std::vector<std::string>& ids);    // throws a SmallMistake

// Throws it as a mistake in the content, if something is missing.
inline void expectNamed(const std::string& missing) {
    if (!missing.empty()) throw std::runtime_error(missing);
}

}
