#pragma once
#include "features/leaderboards/CrestalCupUserData.h"
#include "features/leaderboards/server/CupGroup.h"
#include "server/Calendar.h"

namespace Game {

// The cups that the host has written in content/events/cups.json, by the ids that players have of them, and the tables
// of their groups.
class Cups {
public:
    using Run = Calendar<CupPlan>::Run;
    using Row = CrestalCupLeaderboard::Entry;

    explicit Cups(GameServer& server);

    static std::string idOf(const Run& run);
    std::optional<Run> running() const;
    const CupPlan* planOf(const std::string& cupId) const;  // none for an id that is none
    bool isCalledOff(const std::string& cupId) const;
    std::string logoOfCalledOff(const std::string& cupId) const;  // its path; empty for a cup that nobody knows

    const CupGroup& groupOf(const std::string& groupId) const { return server.shared().get<CupGroup>(groupId); }
    // The latest group while it is open to further players, then a new one.
    std::string openGroup(const Run& cup, CrestalCupBracket bracket);
    CupGroup::Table table(const std::string& groupId) const;
    std::optional<Row> rowOf(const std::string& groupId, const std::string& userId) const;

private:
    GameServer& server;
    Calendar<CupPlan> calendar;
};

std::vector<BagRewardPreview::RewardDefn> cupPrizes(const CupPlan& plan, CrestalCupType part,
                                                    CrestalCupBracket bracket);

// Adds a grant for each part of the cup in which the player has a place, and its id to the cup's entry.
void grantCupPrizes(ServerCall& call, const CupPlan& plan, const CupGroup& group, const CupGroup::Player& player,
                    CrestalCupEntry& ended);

// Answers what clients ask about a cup: its table, what somebody has done in it, and what it pays.
void answerCupQuestions(GameServer& server, const Cups& cups);

}
