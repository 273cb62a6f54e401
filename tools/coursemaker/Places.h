#pragma once
#include "Survey.h"
#include "physics/course/HolePlaces.h"

namespace Game::coursemaker {

HolePlaces findPlaces(const Survey& survey);

}
