#pragma once
#include "engine/describe/Fields.h"
#include "models/Model.h"

namespace Game {

struct ReferralUserData {
    std::string code;            // the player's own, by which others find them
    std::string referrerUserId;  // the player whose code brought this one here, or empty
    static void describe(auto& f) {
        f("code", &ReferralUserData::code), f("referrerUserId", &ReferralUserData::referrerUserId);
    }
};

}
