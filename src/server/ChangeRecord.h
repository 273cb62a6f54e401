#pragma once
#include "models/SidebandData.h"
#include "models/User.h"
#include "server/GameServer.h"

namespace Game {

// A record of the player's document, to be changed. It is begun if there is none yet, and the player's client gets it
// anew.
//
//     changeRecord(call, &User::giftUserData).pendingGifts.push_back(gift);
template <class Record>
Record& changeRecord(ServerCall& call, std::shared_ptr<Record> PlayerRecords::*which) {
    auto& record = call.player.change<User>().*which;
    if (!record) record = std::make_shared<Record>();
    call.sideband().*which = record;
    return *record;
}

}
