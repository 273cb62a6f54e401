#pragma once
#include "features/matches/MatchInfo.h"
#include "server/GameServer.h"

// Which resident plays against somebody, and how well.
namespace Game {

// A new player's opponent is the golfer whom the tutorial has shown.
bool isFirstMatchOf(GameServer& server, const std::string& userId);
// A resident who is up at this hour, may play on this tour and has about as many trophies: somebody new to the player,
// and now and then a familiar face. Nobody comes again soon, and whom the player has refused doesn't come at all.
std::string residentFor(GameServer& server, const std::string& userId, int tour);
enum class DecidedOn { Hole, TieBreaker };
// How well they play, by each match against a resident that ends.
void learnForm(ServerPlayer& player, bool hasWon, DecidedOn what);
float skillInMatches(ServerPlayer& player);  // on the scale of residents' skill

// The resident plays as golfers of the same skill have done on these holes in this wind. A rematch, or a match with a
// friend, goes against somebody whom the player knows: then the resident is as strong as a new opponent would be now, so
// that nobody wins all matches from the same one. In tie-breakers all residents are as good as the player `against` whom
// the match goes. `holes`: the match's own and the tie-breaker.
MatchPlayerInfo residentPlayerOf(GameServer& server, const std::string& userId, const std::string& against,
                                 const MatchInfo& match, const std::array<CourseConfigItem::HoleInfo, 2>& holes);

}
