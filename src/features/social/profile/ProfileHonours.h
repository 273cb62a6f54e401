#pragma once
#include <functional>

#include "assets/WebImage.h"
#include "engine/blueprint/Blueprint.h"
#include "models/UserSummary.h"
#include "ui/lists/ListViewController.h"
#include "ui/widgets/UIToolTipItem.h"

// What a player has achieved, as their profile shows it: badges, and the tournaments that they have played.
namespace Game {

// One of the game's badges. It has no colours until the player has earned it.
class ProfileBadgeItem : public Component {
public:
    using Press = std::function<void(const std::string& badgeId)>;
    void setData(AchievementBadgeType badge, bool hasEarned, Press onPress);
    void onBadgePressed() { press(badgeId); }
    static void describe(Fields<ProfileBadgeItem>& f);

private:
    std::string badgeId;
    Press press;
    Ref<WebImage> image;
};

// All badges that the player can earn, and how many it is so far. A tap on one says what it is for.
class ProfileBadges : public Component {
public:
    void show(const UserSummary& player);
    static void describe(Fields<ProfileBadges>& f);

private:
    Ref<Label> badgesLabelField;
    Ref<Node> badges, badgeInfoAnchor;
    BlueprintRef badgeBlueprint;
    Ref<UIToolTipItem> badgeInfo;
};

// Shows the player's place and division in a tournament, on the tournament's picture.
class ProfileTournamentPlace : public Component {
public:
    void setData(const TournamentBadge& badge);
    static void describe(Fields<ProfileTournamentPlace>& f);

private:
    Ref<WebImage> iconImage, placeTop10;
    Ref<Label> placeField;
    Ref<Graphic> divisionColorImage;
    Ref<Node> placeFirst, placeSecond, placeThird;
};

struct ProfileTournament {
    TournamentBadge badge;
    std::function<void(const TournamentBadge&)> open;  // a tap on it
};
class ProfileTournamentsListItem : public ListRow<ProfileTournament> {
public:
    void onBadgePress() { value().open(value().badge); }
    static void describe(Fields<ProfileTournamentsListItem>& f);

private:
    void show(const ProfileTournament& tournament) override { badge->setData(tournament.badge); }
    Ref<ProfileTournamentPlace> badge;
};
using ProfileTournamentsList = ListOf<ProfileTournamentsListItem>;

// Shows more about one tournament, until the next touch.
class TournamentHistoryInfo : public UIToolTipItem {
public:
    void setData(const TournamentBadge& badge, Node* anchor);
    static void describe(Fields<TournamentHistoryInfo>& f);

private:
    Ref<Label> scoreInfo, divisionInfo;
    Ref<WebImage> tournamentImage, divisionLogo;
};

// All tournaments that the player has played, the latest first.
class ProfileTournaments : public Component {
public:
    void show(const UserSummary& player);
    static void describe(Fields<ProfileTournaments>& f);

private:
    Ref<ProfileTournamentsList> tournaments;
    Ref<Node> userNotPlacedText, tournamentHistoryInfoAnchor;
    Ref<TournamentHistoryInfo> tournamentHistoryInfo;
};

}
