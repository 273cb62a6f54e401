#pragma once
#include "features/h2h/server/H2HMatch.h"
#include "features/store/server/Rewards.h"

namespace Game {

// What a match of two pays, once it is decided.
class H2HPayout {
public:
    struct Result {
        const H2HSide* winner = nullptr;  // none for a tie
        bool isPlayedToTheEnd = false;    // nobody gave up or went away
    };
    // `last` is the hole that was played last.
    H2HPayout(GameServer& server, H2HMatch& match, Occasion last, Result result)
        : server(server), match(match), last(std::move(last)), result(result) {}

    void pay();  // both, the winner first; not a player who has read the end already

private:
    using End = MatchPlayed::End;
    End endOf(const H2HSide& side) const {
        if (!result.winner) return End::Tied;
        return &side == result.winner ? End::Won : End::Lost;
    }
    const H2HConfigItem& tour() const;
    const MatchInfo& info() const { return server.shared().get<MatchInfo>(last.id); }

    bool countsForNothing(const H2HSide& loser);
    void payStake(const H2HSide& side);
    void payFriend(const H2HSide& side);
    void thankGuest(const H2HSide& side);
    void payInFull(const H2HSide& side);
    int trophiesFor(End end) const;
    void noteTrophies(const H2HSide& resident);
    std::shared_ptr<H2HMatchRewardGrant> grantFor(End end) const;
    void forget(ServerCall& call, const H2HSide& side);

    GameServer& server;
    H2HMatch& match;
    const Occasion last;
    const Result result;
};

}
