#pragma once
#include "engine/interface/Label.h"
#include "features/social/ProfilePicController.h"

namespace Game {

// One of the two before a match: picture with the badge of his club, names of both, and trophies. Until there is an opponent, pictures of others pass by.
class VersusPlayer : public Component {
public:
    // Resolves when name and picture are there, or cannot be had.
    Promise<> show(const std::string& userId, int trophies);
    void search();
    // After a match: his trophies count on to what he has now, and beside them stands what it has brought him.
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
