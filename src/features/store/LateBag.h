#pragma once
#include "engine/async/Promise.h"
#include "features/store/OpenMysteryRewards.h"

namespace Game {

class UIView;

// Who has asked the server for something that the player gets. The player may have gone on when the answer comes. Then
// home shows it, as soon as the player is there.
//     service.claim(id).then(detached([asker = Asker(this)](const Rewards& won) {
//         if (asker.shows({.rewardedItems = won})) ...
//     }));
class Asker {
public:
    explicit Asker(Object* page);  // the one that shows the answer, unless the player has left it or the place below it
    // Call this once, with the answer. Where it says no, the bag is left to home.
    bool shows(const OpenMysteryRewardsLoadData& bag) const;

private:
    Ref<Object> page, place;
};

// Shows a bag that opens by itself (BagOpening.h) once its content is known, where the player is now or at home.
// Resolves when it has closed, or is left to home.
Promise<> showOnceWon(const Promise<OpenMysteryRewardsLoadData>& bag);

// Leaves what the player has got already to home, or to the wallet if that counts it all.
void showAtHome(OpenMysteryRewardsLoadData bag);

// For the menu (MenuEntries::Result).
namespace LateBags {
std::vector<std::string> waiting();
Promise<> show(UIView& home, const std::string& id);
void forget();  // those of the player before
}

}
