#pragma once
#include "features/matches/MatchActions.h"
#include "features/tournaments/Challenge.h"
#include "features/tournaments/TournamentUserData.h"
#include "server/GameServer.h"

namespace Game {

// Knows who has played a challenge, and the best round of each. Residents join a new challenge within some weeks.
class ChallengeBoard {
public:
    explicit ChallengeBoard(GameServer& server);

    // The challenge, with the pars of its holes. None when there is no such challenge, or a mistake in it.
    const Challenge* find(const std::string& id) const;

    // Adds a finished round; `isAllDone` when no mission is left.
    void add(const Challenge& challenge, const std::string& userId, const MatchScorecard::PlayerScorecard& card,
             bool isAllDone);
    void forget(const std::string& userId);

    std::vector<ChallengeLeaderboardEntry> best(const Challenge& challenge, std::size_t mostRows);
    ChallengeLeaderboardEntry rowOf(const Challenge& challenge, const std::string& userId);  // rank 0: not there
    ChallengeStats stats(const Challenge& challenge);

private:
    struct ResidentRound {
        Instant doneAt{};
        ChallengeLeaderboardEntry row;
    };
    const std::vector<ResidentRound>& fieldOf(const Challenge& challenge);
    std::vector<ChallengeLeaderboardEntry> all(const Challenge& challenge);  // ranked

    GameServer& server;
    std::map<std::string, Challenge> challenges;
    std::map<std::string, std::vector<ResidentRound>> fields;
};

ChallengeLeaderboardEntry rowOfRound(const Challenge& challenge, const std::string& userId,
                                     const MatchScorecard::PlayerScorecard& card);
bool isBetterRound(const ChallengeLeaderboardEntry& a, const ChallengeLeaderboardEntry& b);

// The shots of a challenge's featured players with this number on this hole, by player. They come from a recorded round
// with as many strokes as the player took there. Whoever had already holed out has none.
Map<std::string, std::shared_ptr<StrokePlayUserShotTakenAction>> featuredShots(GameServer& server,
                                                                               const Challenge& challenge,
                                                                               const std::string& made, int holeIndex,
                                                                               int shotIndex);

}
