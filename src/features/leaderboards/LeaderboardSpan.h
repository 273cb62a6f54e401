#pragma once

namespace Game {

enum class LeaderboardSpan { ALL_TIME, WEEKLY };  // the time that a table of all players counts

}
