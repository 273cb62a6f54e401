#pragma once
#include "features/social/server/Residents.h"
#include "models/UserSummary.h"

// What others see of a golfer, whether that is a player or a resident. Each page adds what its feature knows:
//     server.hear<SummaryAsked>([](ServerCall&, const SummaryAsked& asked) { asked.summary.division = ...; });
namespace Game {

struct GolferShown {  // one of the two is set
    ServerPlayer* player = nullptr;
    const Resident* resident = nullptr;
};
struct SummaryAsked : GolferShown {
    UserSummary& summary;
};
struct SocialInfoAsked : GolferShown {
    SocialUserInfo& info;
};

// None for somebody who never came, or whose account has been deleted.
std::optional<UserSummary> summaryOf(ServerCall& call, const std::string& id);
std::optional<SocialUserInfo> socialInfoOf(ServerCall& call, const std::string& id);

// Why nobody may have this name, by the reasons that clients know, such as "INVALID_PROFANE". None when it is allowed.
const char* refusalOfName(const std::string& name);

// Whether everybody knows this golfer, from a challenge or from battles with stars. Stars have a frame around their
// picture. They cannot be challenged to a match, but invite their friends, who then play for nothing.
bool isStar(GameServer& server, const Resident& resident);

}
