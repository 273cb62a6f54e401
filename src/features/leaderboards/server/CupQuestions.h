#pragma once
#include "features/leaderboards/server/Cups.h"

namespace Game {

// Answers what clients ask about a cup: its table, what somebody has done in it, and what it pays.
void answerCupQuestions(GameServer& server, const Cups& cups);

}
