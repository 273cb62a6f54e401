#pragma once
#include "engine/describe/Written.h"
#include "engine/files/Folder.h"
#include "models/GlobalGameData.h"

namespace Game {

// All .json files of a folder that designers write, as one document. Each file holds members of it, and two files may
// add to the same member. `name` says in mistakes where the folder is.
engine::Written assembleWritten(const engine::Folder& folder, const std::string& name,
                                engine::WrittenMistakes& mistakes);

// The static game data (content/gamedata) as clients get them: settings are texts, whatever was written, and the hash
// changes with the content and with nothing else. What is wrong in the files is told, and mended as engine::Written does.
// `notes` is the folder in which the course maker notes each hole that it has made.
engine::Json readGameData(const engine::Folder& folder, const std::string& name, engine::WrittenMistakes& mistakes,
                          const engine::Folder& notes = engine::Folder({}));
engine::Json assembleGameData(const engine::Folder& folder);  // throws std::runtime_error for the first mistake

// For all kinds of names in models/GameDataVocabulary.h that lead to something in the game data.
engine::WrittenReferences referencesTo(const GlobalGameData& data);

// What is wrong with a link into the game, such as "store/coins"; nothing if it leads somewhere. Web pages do.
std::string missingLink(const GlobalGameData& data, const std::string& link);

// What the game data can't do without, whatever a mistake in their files has taken away: single figures, a par for each
// hole, a first tour that is open to all, bags for each tour, and the ground below the ball.
// Before engine::Written mends the document from itself. `courses` has a folder for each course.
void fillGaps(engine::Written& gameData, const engine::Folder& courses, const engine::Folder& notes,
              engine::WrittenMistakes& mistakes);
// Afterwards, for what must also hold for what stands in for something else.
void fillLastGaps(engine::Written& gameData, engine::WrittenMistakes& mistakes);

}
