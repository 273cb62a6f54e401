#pragma once
#include "features/clubs/ClubOverviewList.h"
#include "features/clubs/GuildServiceApi.h"
#include "features/clubs/widgets/ClubMemberList.h"
#include "features/clubs/widgets/CountryClubsPopupModal.h"

namespace Game {

class ClubHouseScreenController;

// Shows one club, the player's own or another one, with a button for what the player can do there: leave, join or ask.
// The button belongs to the screen that shows the profile.
class ClubProfileController : public Component {
public:
    // The members are shown with their points of one season, or with all that they ever earned for the club.
    void setupClubProfile(GuildInfoPointer newClubInfo, Button* mainButton, ClubHouseScreenController* clubHouse,
                          ClubPointSortTypes clubPointSortType, const std::string& seasonViewingId);
    void mainButtonHidden() { updateMainButton(); }
    // Tells in words why the server does not let somebody in. None for a reason that is not the player's business.
    static std::optional<std::string> textOfRefusal(const Failure& failure);
    static void alreadyInClubPopup();  // for a player who wants to join another club

    static void describe(Fields<ClubProfileController>& f);

private:
    void showMembers(const std::string& seasonId);
    void updateMainButton();
    void offer(const std::string& text, const std::function<void()>& action);  // none: the button is disabled
    bool isQualified() const;
    void leaveClubBtn();
    void checkIfPresident();
    void leave();
    void joinClubBtn();
    void applyClubBtn();
    void dealWithJoinFailedMessage(const Failure& failure);

    Ref<ClubPicController> clubLogo;
    Ref<Label> clubName, clubDescription, clubEst, clubLocation, clubTrophies, clubMinRank, clubMembers, clubType;
    Ref<Picture> clubLocationImage;
    Ref<WebImage> clubMinRankImage;
    Ref<Node> clubRetiredText, minRankRow;
    Ref<ClubMemberList> clubMemberList;
    Ref<Button> profileButton;
    Ref<ClubHouseScreenController> clubHouseScreenController;
    GuildInfoPointer clubInfo;
    ClubPointSortTypes sortType{};
};

}
