#include "features/store/LateBag.h"

#include "features/store/BagOpening.h"
#include "features/store/RewardSums.h"
#include "features/store/boxes/WalletFlight.h"
#include "menu/MenuEntries.h"
#include "ui/views/UIManager.h"

namespace Game {

namespace {

// By the frame in which they came. Rewards are asked for one at a time, so what comes in the same frame is the same
// answer: the player has asked for it twice.
struct Late {
    std::map<std::int64_t, OpenMysteryRewardsLoadData> bags;
    std::optional<std::int64_t> lastShown;  // by a page
};
Late& late() { return World::current().part<Late>(); }

// Coins and gems need no window. In a match, no wallet tells of them.
bool isToldAtOnce(const OpenMysteryRewardsLoadData& bag) {
    return isForWallet(sumOf(bag.rewardedItems)) && !UIManager::viewOn(LayerType::Gameplay);
}

// In the next frame it is clear whether a page has shown the same.
void tellSoon(std::int64_t frame) {
    callLater(UIManager::instance(), 0s, [frame] {
        const auto bag = late().bags.find(frame);
        if (bag == late().bags.end()) return;
        if (isToldAtOnce(bag->second))
            showBag(late().bags.extract(bag).mapped());
        else
            World::current().part<MenuEntries>().hasNewResult = true;
    }).onRealTime();
}

}

Asker::Asker(Object* page) : page(page), place(UIManager::placeOfPlayer()) {}

bool Asker::shows(const OpenMysteryRewardsLoadData& bag) const {
    const bool isThere = page && place.get() == UIManager::placeOfPlayer();
    if (!isThere) return showAtHome(bag), false;
    late().lastShown = World::current().time.frame;
    late().bags.erase(*late().lastShown);
    return true;
}

Promise<> showOnceWon(const Promise<OpenMysteryRewardsLoadData>& bag) {
    return bag.then(detached([asker = Asker(UIManager::instance())](const OpenMysteryRewardsLoadData& won) {
        return asker.shows(won) ? showBag(won) : Promise<>::resolved();
    }));
}

void showAtHome(OpenMysteryRewardsLoadData bag) {
    const std::int64_t frame = World::current().time.frame;
    if (getNumberOfRewarded(bag.rewardedItems) < 1 || late().lastShown == frame) return;
    if (late().bags.insert_or_assign(frame, std::move(bag)).second) tellSoon(frame);
}

std::vector<std::string> LateBags::waiting() {
    std::vector<std::string> ids;
    for (auto& [frame, bag] : late().bags) ids.push_back(std::to_string(frame));
    return ids;
}

Promise<> LateBags::show(UIView&, const std::string& id) {
    const auto bag = std::ranges::find(late().bags, id, [](auto& each) { return std::to_string(each.first); });
    return bag == late().bags.end() ? Promise<>::resolved() : showBag(late().bags.extract(bag).mapped());
}

void LateBags::forget() { late() = {}; }

}
