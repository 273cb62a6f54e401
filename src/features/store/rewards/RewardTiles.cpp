/*
 * Lays the rewards of a bag out as small cards that pop up one after another. show() makes all
 * cards at once, hidden by a scale of 0, and keeps a timer for each in arrivals. While that list
 * has entries, areComing() is true; it is emptied by a last timer or by finish().
 */
#include "features/store/rewards/RewardTiles.h"

#include "engine/interface/ScrollView.h"
#include "ui/theme/UISounds.h"

namespace Game {

static const ComponentClass<RewardTiles> rewardTilesClass("RewardTiles");

static constexpr Seconds betweenTiles = 0.08s;

void RewardTiles::describe(Fields<RewardTiles>& f) { f("tiles", &RewardTiles::tiles), f("tile", &RewardTiles::tile); }

void RewardTiles::show(const std::vector<RevealedReward>& rewards) {
    Seconds wait{0};
    for (auto& reward : rewards) {
        Node& made = tile.instantiate(tiles.get());
        Ref<MysteryRewardController> card = made.get<MysteryRewardController>();
        card->setData(reward);
        made.setLocalScale(Vec3(0));
        // The timers hold a Ref to the card and not the local node reference, as they run after
        // this function has returned.
        arrivals.push_back(callLater(this, wait, [card] {
            card->node().setLocalScale(Vec3(1));
            card->popUp();
            UISounds::playSfx("UI_BagPrizeReceived");
        }));
        arrivals.back().onRealTime();
        wait += betweenTiles;
    }
    // With three cards the timers run at 0, 0.08 and 0.16 s, and this one at 0.24 s, one step
    // after the last card.
    arrivals.push_back(callLater(this, wait, [this] { arrivals.clear(); }));
    arrivals.back().onRealTime();
    centre();
}

// A few cards stand in the middle between the head and the flag, and the head moves down with them.
void RewardTiles::centre() {
    Element& all = Element::on(*tiles);
    all.layOutNow();
    // A window of 900 and a list of 600 leave 300, so the node moves down by 150. A list higher
    // than the window gives 0 and scrolls from the top.
    const float room = tiles->findAbove<ScrollView>()->window().height() - all.height();
    Element::on(node()).setNudge({0, -std::max(room, 0.0f) / 2});
}

void RewardTiles::finish() {
    // The list is emptied before the timers are killed, so areComing() is false from here on.
    // Killed timers no longer enlarge their cards, which is why the loop below does it.
    for (Tween& arrival : std::exchange(arrivals, {})) arrival.kill();
    for (Node* each : tiles->children()) {
        each->get<MysteryRewardController>()->finish();
        each->setLocalScale(Vec3(1));
    }
}

void RewardTiles::tellInBag(std::size_t place) {
    // The place is the index in the list given to show(), as cards are added in that order; it
    // must be lower than the number of cards.
    tiles->children()[place]->get<MysteryRewardController>()->tellInBag();
}

}
