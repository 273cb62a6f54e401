#pragma once
#include "engine/describe/Fields.h"
#include "models/Model.h"

namespace Game {

struct ReferralUserData {
    std::string code;            // the player's own, by which others find him
    std::string referrerUserId;  // whose code brought him here; empty for nobody's
    static void describe(Fields<ReferralUserData>& f) {
        f("code", &ReferralUserData::code), f("referrerUserId", &ReferralUserData::referrerUserId);
    }
};

}
