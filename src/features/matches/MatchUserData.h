#pragma once
#include "engine/describe/Fields.h"
#include "models/Model.h"

// The matches that a player is in, as the player's document lists them: by a token, which exists before the match does.
namespace Game {

struct MatchParams {
    static constexpr auto unknownType = UnknownType::ReadAsBase;
    virtual ~MatchParams() = default;
    virtual bool isFriendMatch() const { return false; }
    static void describe(Fields<MatchParams>&) {}
};
struct FriendMatchParams : MatchParams {
    bool isFriendMatch() const override { return true; }
    static void describe(Fields<FriendMatchParams>&) {}
};

struct MatchTicket {
    std::string token;
    std::string matchId;  // empty until the server has found a place for the player
    Instant createTime{};
    std::shared_ptr<MatchParams> matchParams;

    bool isFriendMatch() const { return matchParams && matchParams->isFriendMatch(); }
    static void describe(auto& f) {
        f("token", &MatchTicket::token), f("matchId", &MatchTicket::matchId);
        f("createTime", &MatchTicket::createTime), f("matchParams", &MatchTicket::matchParams);
    }
};

struct MatchUserData {
    Map<std::string, MatchTicket> activeMatches;
    static void describe(auto& f) { f("activeMatches", &MatchUserData::activeMatches); }
};

}
