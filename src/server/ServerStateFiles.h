#pragma once
#include <functional>

#include "engine/files/Folder.h"

// The state of earlier servers, which kept it in files of their own: "players/Ada.json", "shared/Pocket/left.json".
namespace Game {

// Tells each record. What cannot be read is left out, and the log says so.
void readStateFiles(
    const engine::Folder& folder,
    const std::function<void(const std::string& owner, const std::string& key, const std::string& text)>& tell);
// Into a folder beside them, once they are of no use any more.
void putStateFilesAside(const engine::Folder& folder);

}
