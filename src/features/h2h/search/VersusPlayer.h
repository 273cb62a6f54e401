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

    void update() override;
    static void describe(Fields<VersusPlayer>& f);

private:
    Ref<ProfilePicController> picture;
    Ref<Label> nameLabel, trophiesLabel;
    Ref<Node> trophiesPart;
    bool isSearching = false;
    int shown = 0;
    Seconds since{0};
};

}
