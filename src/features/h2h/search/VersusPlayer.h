#pragma once
#include "engine/interface/Label.h"
#include "features/social/ProfilePicController.h"

namespace Game {

// One of the two before a match: picture, name and trophies. Until there is an opponent, pictures of others pass by.
class VersusPlayer : public Component {
public:
    // Resolves when name and picture are there, or cannot be had.
    Promise<> show(const std::string& userId, int trophies);
    void search();
    // After a match: his trophies count on to what he has now, and beside them stands what it has brought him.
    void gain(int trophies, int coins);

    void update() override;
    static void describe(Fields<VersusPlayer>& f);

private:
    Ref<ProfilePicController> picture;
    Ref<Label> nameLabel, trophiesLabel;
    Ref<Node> trophiesPart;
    Ref<Label> changeLabel, coinsLabel;  // where results are shown
    Ref<Node> coinsPart;
    int shownTrophies = 0;
    bool isSearching = false;
    int shown = 0;
    Seconds since{0};
};

}
