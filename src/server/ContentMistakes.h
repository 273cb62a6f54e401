#pragma once
#include <set>

#include "server/GameServer.h"

// What is wrong in the content, each with its file and line. All servers of this process that use the same folder share it.
namespace Game {

std::set<std::string> mistakesIn(const GameServer& server);

// Logs those that are new.
void tellMistakes(const GameServer& server, const std::vector<std::string>& found);
// To be called with the text that is read: those of another one are told anew if they are found again. Once for each
// text, however many pages read the file, and whenever they do. `named` is the state of what the file may name: after a
// change there they are looked for again, and those that are still there aren't logged once more.
void forgetMistakes(const GameServer& server, const std::string& file, const std::string& text,
                    const std::string& named = {});

// As mistakes name a file: "content/events/offers.json".
std::string contentFileName(const GameServer& server, const std::string& file);

}
