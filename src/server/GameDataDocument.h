#pragma once
#include "engine/describe/Written.h"
#include "engine/files/Folder.h"
#include "models/GlobalGameData.h"

namespace Game {

// The static game data (content/gamedata) as clients get them, from all files of that folder. Settings are texts, whatever
// was written, and the hash changes with the content and with nothing else. What is wrong in the files is told, and mended
// as engine::Written does. `name` says in mistakes where the folder is.
engine::Json readGameData(const engine::Folder& folder, const std::string& name, engine::WrittenMistakes& mistakes);
engine::Json assembleGameData(const engine::Folder& folder);  // mends nothing: throws the first mistake instead

// For all kinds of names in models/ContentNames.h that lead to something in the game data.
engine::WrittenReferences referencesTo(const GlobalGameData& data);

}
