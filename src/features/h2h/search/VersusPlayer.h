#pragma once
#include "engine/interface/Label.h"
#include "features/social/ProfilePicController.h"

namespace Game {

// One of the two players before a match: the picture with the club's badge, the names of player and club, and the
// trophies. Until there is an opponent, pictures of others pass by.
class VersusPlayer : public Component {
public:
    // Resolves when name and picture are there, or cannot be had.
    Promise<> show(const std::string& userId, int trophies);
    void search();
    // After a match: counts on to the player's present trophies, and shows beside them what the match has brought.
    void gain(int trophies, int coins);
    void gainForClub(int clubPoints);

    void update() override;
    static void describe(Fields<VersusPlayer>& f);

private:
    void showClub(const std::string& guildId);
    Ref<ProfilePicController> picture;
    Ref<Label> nameLabel, trophiesLabel;
    Ref<Node> trophiesPart;
    Ref<Label> clubLabel;
    Ref<Label> changeLabel, coinsLabel, clubPointsLabel;  // where results are shown
    Ref<Node> coinsPart, clubPointsPart;
    std::string shownClub;
    int shownTrophies = 0;
    bool isSearching = false;
    int shown = 0;
    Seconds since{0};
};

}
