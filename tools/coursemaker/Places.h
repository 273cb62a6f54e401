/*
 * Gathers a hole's pins, aims, cameras and borders; throws when curve starts differ between pins.
 */
#pragma once
#include "SolidGround.h"
#include "Woods.h"
#include "physics/course/HolePlaces.h"

namespace Game::coursemaker {

HolePlaces findPlaces(const Survey& survey, const SolidGround& ground, const std::vector<Plant>& plants);
}
