#pragma once
#include "features/h2h/H2HMatchSession.h"
#include "features/h2h/match/MatchChat.h"
#include "features/h2h/results/MatchGains.h"
#include "features/h2h/search/VersusPlayer.h"

namespace Game {

// Both players of a match, one above the other, with what each of them needed on the last hole: strokes, or the
// distance to the cup where that decides. What they say is shown beside them.
class MatchupRows : public Component {
public:
    Promise<> show(const H2HMatchSession& session);  // resolves when both are there
    void count(const MatchGains& gains);             // what the match has brought them
    // The match's own hole, or that of its tie-breakers: "Whisper Vale: Hole 4, par 3".
    static std::string holeOf(const H2HMatchSession& session, MatchHoleType type);
    static void describe(auto& f) {
        f("user", &MatchupRows::user), f("opponent", &MatchupRows::opponent);
        f("userBubbles", &MatchupRows::userBubbles), f("opponentBubbles", &MatchupRows::opponentBubbles);
        f("userShots", &MatchupRows::userShots), f("opponentShots", &MatchupRows::opponentShots);
    }

private:
    static std::string shotsOf(const H2HMatchSession& session, const std::string& userId);
    Ref<VersusPlayer> user, opponent;
    Ref<Label> userShots, opponentShots;
    std::vector<Ref<H2HChatBubble>> userBubbles, opponentBubbles;
};

}
