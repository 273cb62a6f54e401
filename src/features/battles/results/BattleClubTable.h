#pragma once
#include "features/battles/BattleServiceApi.h"
#include "features/clubs/ClubOverviewList.h"

namespace Game {

// How the clubs stand in a stage, the player's own among them. Each stage is asked for once, after a failure again.
class BattleClubTable final : public Component {
public:
    void show(const std::string& battleId, int stageIndex);
    const BattleGuildLeaderboardResult* known(int stageIndex) const;  // or none
    static void describe(Fields<BattleClubTable>& f);

private:
    void fill(const BattleGuildLeaderboardResult& clubs);

    std::map<int, BattleGuildLeaderboardResult> stageGuildLeaderboards;
    int shownStage = 0;
    Ref<ClubOverviewList> clubs;
    Ref<Node> noClubDataText, fetchingClubs;
};
}
