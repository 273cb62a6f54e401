#pragma once
#include "features/social/server/Residents.h"
#include "models/UserSummary.h"

// What others see of a golfer, whether he is a player or a resident. Each page adds what its feature knows of him:
//     server.hear<SummaryAsked>([](ServerCall&, const SummaryAsked& asked) { asked.summary.division = ...; });
namespace Game {

struct GolferShown {  // one of the two
    ServerPlayer* player = nullptr;
    const Resident* resident = nullptr;
};
struct SummaryAsked : GolferShown {
    UserSummary& summary;
};
struct SocialInfoAsked : GolferShown {
    SocialUserInfo& info;
};

// None for somebody who never came, or whose account has ended.
std::optional<UserSummary> summaryOf(ServerCall& call, const std::string& id);
std::optional<SocialUserInfo> socialInfoOf(ServerCall& call, const std::string& id);

// Why nobody may call himself so, as clients know the reasons: "INVALID_PROFANE". None when he may.
const char* refusalOfName(const std::string& name);

}
