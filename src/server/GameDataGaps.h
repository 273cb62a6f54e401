#pragma once
#include "engine/describe/Written.h"
#include "engine/files/Folder.h"

// What the game data can't do without, whatever a mistake in their files has taken away: single figures, a par for each
// hole, a first tour that is open to all, and the ground below the ball.
namespace Game {

// Before engine::Written mends the document from itself. `courses` has a folder for each course.
void fillGaps(engine::Written& gameData, const engine::Folder& courses, engine::WrittenMistakes& mistakes);
// Afterwards, for what must also hold for what stands in for something else.
void fillLastGaps(engine::Written& gameData, engine::WrittenMistakes& mistakes);

}
