#pragma once
#include "features/progression/Deeds.h"
#include "features/replay/ReplayShotData.h"

namespace Game {

// Turns a shot, as clients send it, into a deed. If `on` names no course, the record's is used. The page that judges
// the shot decides whether it counts as a longest drive or putt.
ShotPlayed shotPlayed(Occasion on, const ReplayShotData& record);

// Yards or feet as the game shows them. Tasks compare with this: 249.7 yards read "250 yards", and count as 250.
float asRead(float distance);

}
