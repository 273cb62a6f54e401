#pragma once
#include "engine/interface/Label.h"
#include "features/social/ProfilePicController.h"

namespace Game {

// Says whose balls a screen shows, and how many of all released balls this player has had.
class BallCollectionHeaderController : public Component {
public:
    void updateHeader(const UserSummary& userSummary, const SocialUserInfo& socialUserInfo);
    static void describe(Fields<BallCollectionHeaderController>& f);

    static constexpr int longestName = 14;  // letters

private:
    Ref<ProfilePicController> profilePic;
    Ref<WebImage> divisionIcon;
    Ref<Label> profileName, trophyText, ballStatsText;  // each may be missing
};

// Tells analytics what is done with a collection, with the facts about the player that each such event has.
void tellOfCollection(const std::string& event, const std::string& screen, const std::string& action, bool isOwn,
                      Json::Object more = {});

}
