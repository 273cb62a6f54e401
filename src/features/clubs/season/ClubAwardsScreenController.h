#pragma once
#include "engine/interface/Label.h"
#include "engine/interface/Picture.h"
#include "features/clubs/ClubAwards.h"
#include "features/clubs/ClubPicController.h"
#include "features/clubs/season/ClubTitles.h"
#include "features/social/PlayerAtAGlance.h"
#include "ui/lists/ListViewController.h"

namespace Game {

// One season of a player in a club: where the club ended, and the titles that the player won.
class ClubSeasonAwardListItem : public ListRow<GuildSeasonRecord> {
public:
    void Cleanup() override;
    static void describe(Fields<ClubSeasonAwardListItem>& f);

private:
    void show(const GuildSeasonRecord& record) override;
    Ref<Label> seasonLabel, date, awardName, clubNameText;
    Ref<Picture> awardImage;
    Ref<ClubPicController> clubAvatar;
    std::vector<Ref<ClubTitleReward>> challengeItems;
    int request = 0;  // counts up; pictures and names of another season are ignored
};

class ClubAwardsScreenController : public UIScreen {
public:
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    static void describe(Fields<ClubAwardsScreenController>& f);

private:
    Ref<UserProfilePlayerInfoWidget> playerInfo;
    Ref<ListOf<ClubSeasonAwardListItem>> awardsList;
    Ref<Node> noAwards;
};

// The seasons in which the player has won something, the latest first.
std::vector<GuildSeasonRecord> awardsOf(const UserSummary& player);

}
