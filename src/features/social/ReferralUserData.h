#pragma once
#include "engine/describe/Fields.h"
#include "models/Model.h"

namespace Game {

struct ReferralUserData {
    std::string code;                         // the player's own, by which others find them
    std::string referrerUserId;               // the player whose code brought this one here, or empty
    std::vector<std::string> invitedUserIds;  // who has come by the player's code
    static void describe(auto& f) {
        f("code", &ReferralUserData::code), f("referrerUserId", &ReferralUserData::referrerUserId);
        f("invitedUserIds", &ReferralUserData::invitedUserIds);
    }
};

}
