#pragma once
#include "features/social/PlayerAtAGlance.h"
#include "models/Inventory.h"

namespace Game {

// One of the two players before a match: the picture with the club's badge, the ball, the names of player and club, and
// the trophies. Until there is an opponent, pictures and balls of others pass by.
class VersusPlayer : public UserPicAndTrophy {
public:
    // Resolves when name and picture are there, or cannot be had.
    Promise<> show(const std::string& userId, int totalTrophies);
    void showBall(const std::shared_ptr<const Inventory>& inventory);  // none when it is not known
    void search();
    void showStake(int coins);
    void payStake(Seconds time);  // it goes into the prize
    // After a match: counts on to the player's present trophies, and shows beside them what the match has brought.
    void gain(int change, int coins);  // of trophies
    void gainForClub(int clubPoints);
    void tellInsteadOfClub(const std::string& text);

    void update() override;
    static void describe(Fields<VersusPlayer>& f);

private:
    void showClub(const std::string& guildId);
    void writeBelowName(const std::string& text);
    void showNextOfOthers();
    Ref<Label> nameLabel, clubLabel;
    Ref<Label> changeLabel, coinsLabel, clubPointsLabel;  // where results are shown
    Ref<Node> coinsPart, clubPointsPart;
    std::string shownUser, shownClub;
    int stake = 0;
    bool isSearching = false;
    int shown = 0;
    std::vector<std::string> passingBalls;  // that are on the device
    Seconds since{0};
};

}
