/*
 * Draws the two ends of opening a bag: the closed bag with its title and content, and the list of
 * all rewards. ClosedBag sets up its pictures and words in show() and then leaves the screen
 * through open(), or at once through remove(). RewardTiles brings its cards in by timers, and
 * finish() cuts these short and puts the cards in their final state.
 */
#include "features/store/rewards/ShownBag.h"

#include "core/text/Translation.h"
#include "engine/interface/Group.h"
#include "engine/interface/ScrollView.h"
#include "engine/tween/MotionSetting.h"
#include "ui/theme/UISounds.h"

namespace Game {

static const ComponentClass<ClosedBag> closedBagClass("ClosedBag");

void ClosedBag::describe(Fields<ClosedBag>& f) {
    using B = ClosedBag;
    f("bagPicture", &B::bagPicture), f("bagContent", &B::bagContent), f("bagImage", &B::bagImage);
    f("contentImage", &B::contentImage), f("bagTitle", &B::bagTitle), f("insideLabel", &B::insideLabel);
}

void ClosedBag::show(const OpenMysteryRewardsLoadData& opened, int rewards) {
    const bool holdsPins = opened.storeItemType == "pinPack" || opened.storeItemType == "specialPinPack";
    // A bag without a type borrows the bronze picture and name.
    const BagType type = opened.mysteryBagType.value_or(BagType::bronze);
    const std::string folder = "Images/bags/open/", kind = holdsPins ? "pinBag_" : "mysteryBag_";
    bagImage->setResourceImageDefaultOnFail(folder + kind + std::string(enumText(type)));
    contentImage->setResourceImageDefaultOnFail(folder + (holdsPins ? "pins" : "clubs"));
    // The built-in pictures are set first, so there is something to see while the bag's own
    // picture loads. The separate content is hidden when that picture has arrived, not before.
    if (!opened.bagImageUrl.empty())
        bagImage->replaceBy(opened.bagImageUrl)
            .then(this, [this] { bagContent->node().setActive(false); })
            .ifPossible();
    bagTitle->setText(BagTypeUtil::getBagTypeDisplayName(type));
    // If the bag states a number of club cards, the label shows that; otherwise it shows the count
    // of rewards that the caller passed.
    const int clubCards = opened.bagReward ? opened.bagReward->numCueCards : 0;
    insideLabel->setText(clubCards > 0
                             ? translate("openMystery", "total-items", {{"quantity", std::to_string(clubCards)}})
                             : translate("openMystery", "inside", {{"value", std::to_string(rewards)}}));
}

void ClosedBag::open() {
    constexpr float up = 620, sinksTo = 0.86f;
    bagTitle->node().setActive(false);
    insideLabel->node().setActive(false);
    const auto& motion = world().part<MotionSetting>();
    auto& group = node().getOrAdd<CanvasGroup>();
    opens = Sequence();
    // The fade starts at 0.12 s and lasts 0.24 s, so it ends at 0.36 s, after a move of 0.3 s.
    // Halfway through its eased share, the content is 310 up and the bag is at a scale of 0.93.
    // The node is switched off at the end of the whole sequence.
    opens
        .then(tween(this, 0.0f, 1.0f, motion.ofMove(0.3s),
                    [this](float share) {
                        bagContent->setNudge({0, up * share});
                        bagPicture->node().setLocalScale(Vec3(mix(1, sinksTo, share)));
                    })
                  .ease(Ease::outCubic))
        .at(0.12s, tween(this, 1.0f, 0.0f, 0.24s, [&group](float alpha) { group.setAlpha(alpha); }))
        .onRealTime()
        .onComplete(this, [this] { node().setActive(false); });
}

void ClosedBag::remove() {
    opens.finish();
    // This is done here too, so the result does not depend on open() having been called.
    node().setActive(false);
}

static const ComponentClass<RewardTiles> rewardTilesClass("RewardTiles");

static constexpr Seconds betweenTiles = 0.08s;

void RewardTiles::describe(Fields<RewardTiles>& f) { f("tiles", &RewardTiles::tiles), f("tile", &RewardTiles::tile); }

void RewardTiles::show(const std::vector<RevealedReward>& rewards) {
    Seconds wait{0};
    for (auto& reward : rewards) {
        Node& made = tile.instantiate(tiles.get());
        Ref<MysteryRewardController> card = made.get<MysteryRewardController>();
        card->setData(reward);
        // Scale 0 hides a card that already exists, so centre() can measure the complete list
        // before the first card appears.
        made.setLocalScale(Vec3(0));
        arrivals.push_back(callLater(this, wait, [card] {
            card->node().setLocalScale(Vec3(1));
            card->popUp();
            UISounds::playSfx("UI_BagPrizeReceived");
        }));
        arrivals.back().onRealTime();
        wait += betweenTiles;
    }
    // An empty list still gets this timer, with no wait, so areComing() turns false again by
    // itself.
    arrivals.push_back(callLater(this, wait, [this] { arrivals.clear(); }));
    arrivals.back().onRealTime();
    centre();
}

// A few cards stand in the middle between the head and the flag, and the head moves down with them.
void RewardTiles::centre() {
    Element& all = Element::on(*tiles);
    // The new cards must be laid out before the height is read, or the room would be worked out
    // from the old size.
    all.layOutNow();
    const float room = tiles->findAbove<ScrollView>()->window().height() - all.height();
    Element::on(node()).setNudge({0, -std::max(room, 0.0f) / 2});
}

void RewardTiles::finish() {
    // Cards that had not arrived yet appear without their pop and sound, because the killed timers
    // would have started both.
    for (Tween& arrival : std::exchange(arrivals, {})) arrival.kill();
    for (Node* each : tiles->children()) {
        each->get<MysteryRewardController>()->finish();
        each->setLocalScale(Vec3(1));
    }
}

void RewardTiles::tellInBag(std::size_t place) {
    // Cards are found by their position among the children, so nothing else may be put under this
    // node.
    tiles->children()[place]->get<MysteryRewardController>()->tellInBag();
}

}
