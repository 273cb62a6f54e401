#pragma once
#include <string>

#include "engine/describe/Json.h"
#include "engine/files/Folder.h"

namespace Game {

// Puts the static game data together from the .json files that designers write, one for each topic (content/gamedata).
// Each file holds members of the document, and two files may add to the same member. Two things make writing easier:
// - {"columns": ["level", "cost"], "rows": X} is a table. In X a list of plain values is an object with these
//   members; an object in front of such lists has what all of them share.
// - settings may be any JSON; the document carries them as texts.
// The hash names the version: it changes with the content and with nothing else. Throws std::runtime_error that names
// the file.
engine::Json assembleGameData(const engine::Folder& folder);
engine::Json withTablesWrittenOut(const engine::Json& json);  // for other content that is written in the same way

}
