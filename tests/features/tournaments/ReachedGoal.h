#pragma once
#include "features/store/server/Rewards.h"
#include "features/tournaments/ChallengeServiceApi.h"
#include "models/FeatureRecords.h"
#include "server/GameServer.h"

namespace Game {

// The player has reached a goal of the challenge "whisper_sprint", and has yet to collect what it pays.
inline void reachGoal(ServerCall& call, const Reward& pays) {
    auto& data = call.player.change<User>().challenge;
    data = std::make_shared<ChallengeUserData>();
    ChallengeEntry& entry = data->entries["whisper_sprint"];
    entry.timesCompleted = 1, entry.missionsCompleted = {"par_or_better"};
    call.sideband().challenge = data;
    auto grant = std::make_shared<ChallengeRewardGrant>();
    grant->reason = GrantReason::challengeComplete;
    grant->challengeRewardDefn.challengeId = "whisper_sprint";
    grant->challengeRewardDefn.missionId = "par_or_better";
    addGrant(call, grant, pays);
}

}
