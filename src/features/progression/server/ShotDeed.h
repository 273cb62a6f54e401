#pragma once
#include "features/progression/Deeds.h"
#include "features/replay/ReplayShotData.h"

namespace Game {

// The deed that lies in a shot as clients send it. Its place is the record's where `on` names none; whether it counts
// for the longest drives and putts, the page says that judges it.
ShotPlayed shotPlayed(Occasion on, const ReplayShotData& record);

}
