#pragma once
#include "models/Equipment.h"
#include "models/Pins.h"

// Which figure of a club or ball stands behind each attribute that its card shows.
namespace Game {

float valueOf(const ClubProgressionItem& club, ClubAttributes attribute);
float valueOf(const BallProgressionItem& ball, BallAttributes attribute);
std::string textOf(ClubAttributes attribute, float value);  // as a card says it: "250y", "15"

// 0 to InventoryServiceApi::MAX_LEVEL. Only the size of the value counts, not its sign: a slower needle is below 0.
int levelOf(BallAttributes attribute, float value);

}
