#pragma once
#include <functional>

#include "engine/files/Folder.h"

// Reads the state of earlier servers, which stored it in separate files: "players/Ada.json", "shared/Pocket/left.json".
namespace Game {

// Calls `tell` for each record. Unreadable files are left out and logged.
void readStateFiles(
    const engine::Folder& folder,
    const std::function<void(const std::string& owner, const std::string& key, const std::string& text)>& tell);
// Moves the files into a folder beside them, once they are no longer needed.
void putStateFilesAside(const engine::Folder& folder);

}
