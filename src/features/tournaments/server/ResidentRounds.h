#pragma once
#include "features/matches/MatchInfo.h"
#include "features/social/server/Residents.h"
#include "features/tournaments/server/TournamentPlans.h"
#include "server/RecordedGolf.h"

namespace Game {

struct ResidentRound {
    const Resident* golfer;
    Instant teeTime;
    std::vector<MatchScorecard::HoleScore> holes;
    std::vector<Instant> doneAt;  // each of them
    bool isOn(Instant when) const { return when >= teeTime && when < doneAt.back(); }
};

// Plays the rounds of residents in tournaments. A round depends only on the tournament and the resident.
class ResidentRounds {
public:
    explicit ResidentRounds(GameServer& server) : server(server) {}
    ResidentRound play(const Resident& golfer, const TournamentGroup& group, int stage);

private:
    std::vector<Resident::Score> bestRound(const Resident& golfer, const TournamentGroup& group, int stage);
    Resident::Score scoreOf(const Resident& golfer, const TournamentGroup& group, int stage, std::size_t hole,
                            const std::string& occasion, const std::string& made);

    GameServer& server;
    std::map<std::string, RecordedGolf> golf;  // by folder, course and hole, once they were needed
};

}
