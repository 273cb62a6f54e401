#pragma once
#include "engine/interface/ScrollView.h"
#include "features/leaderboards/CrestalCupProfile.h"
#include "features/social/FriendWindows.h"
#include "features/social/PlayerAtAGlance.h"
#include "features/social/profile/ProfileClubs.h"
#include "features/social/profile/ProfileFigures.h"
#include "features/social/profile/ProfileHonours.h"
#include "ui/views/UIScreen.h"
#include "ui/widgets/ProgressBars.h"

namespace Game {

// Shows a golfer's profile: figures, club seasons, collections and awards. Leaders of the golfer's club can change the
// golfer's role here, and members of other clubs can invite the golfer to theirs. Opens with a UserProfileLoadData.
class UserProfileModalController : public UIScreen {
public:
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void afterLoad() override;
    void closed() override;
    static void describe(Fields<UserProfileModalController>& f);

private:
    // --- what is on it
    void fill();
    void fillHead();
    void fillFigures();
    void fillClub();
    void fillCollections();
    void showNewContent();
    void updateActionButtons();
    void setStartingSection();
    void scrollTo(const Ref<Element>& section);

    // --- its pages
    enum class Page { OnlyPlayer, Club, Player, MemberRole };
    void showPage(Page page);
    void showTabs() { showPage(seasonSummaries.empty() ? Page::OnlyPlayer : Page::Player); }
    void onTab(int tab) { showPage(tab == 0 ? Page::Club : Page::Player); }
    void showGuildRecord(int step);
    void handlePreviousGuildRecord() { showGuildRecord(-1); }
    void handleNextGuildRecord() { showGuildRecord(1); }

    // --- the golfer's role in the player's club
    void handleMemberRole();
    void handleAcceptMemberRole();
    void leaveMemberRole() { showTabs(); }
    void changeRole(GuildRole role);
    void clubHasChanged();
    void handleSendGuildInvite();
    void handleUpdatedUserGuildData();

    // --- where it leads
    void onChangeNamePress();
    void handleReportUser();
    void openBallCollectionScreen();
    void openCourseMasteryScreen();
    void openClubsHubScreenController();

    UserProfileLoadData loadData;
    UserSummary userSummary;
    SocialUserInfo socialUserInfo;
    bool isLocalUser = false;
    ProfileClubs clubs;
    std::vector<GuildUserSeasonSummary> seasonSummaries;
    int currentSeasonIndex = 0;
    bool hasClubAwards = false;

    Ref<ToggleGroup> tabGroup;
    Ref<ScrollView> scrollRect;
    Ref<UserProfilePlayerInfoWidget> playerInfoWidget;
    Ref<UserProfileGeneralInfoWidget> generalInfoWidget;
    Ref<UserProfileBattleWidget> battleInfoWidget;
    Ref<UserProfileGameplayStatsWidget> gameplayStatsWidget;
    Ref<UserProfileGuildMemberRoleWidget> memberRoleWidget;
    Ref<UserProfileGuildGraphWidget> guildGraphWidget;
    Ref<CrestalCupProfile> crestalCup;
    Ref<Node> changeNameButton, optionsButton, guildMemberButton, guildInviteButton;
    Ref<Button> guildAwards;
    Ref<Label> guildAwardsLabel, ballsField;
    Ref<Node> newBallCollectionBadge, newCountryClubsBadge, newCourseMasteryBadge, courseMasteryGrowlBadge;
    Ref<Label> courseMasteryCompletePercentLabel, courseMasteryDivisionLabel;
    Ref<WebImage> courseMasteryDivisionImage;
    Ref<RadialProgressBar> masteryProgressBar;
    Ref<ProfileBadges> profileBadges;
    Ref<ProfileTournaments> profileTournaments;
    // The sections to which it can open.
    Ref<Element> ballCollectionPositionObject, trophyRoomsPositionObject, badgesPositionObject,
        tournamentsPositionObject, generalStatsPositionObject, battleRoyalePositionObject, onTheCoursePositionObject;
    Event<> onClubTab, onPlayerTab, onMemberRoleTab, onDefaultTab;
};

}
