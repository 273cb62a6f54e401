/*
 * Shows a closed bag with its title and a line about its contents, then plays its opening. show
 * sets pictures and texts, open runs the motion and hides the node at its end, and remove cuts
 * that short.
 */
#include "features/store/rewards/ClosedBag.h"

#include "core/text/Translation.h"
#include "engine/interface/Group.h"
#include "engine/tween/MotionSetting.h"

namespace Game {

static const ComponentClass<ClosedBag> closedBagClass("ClosedBag");

void ClosedBag::describe(Fields<ClosedBag>& f) {
    using B = ClosedBag;
    f("bagPicture", &B::bagPicture), f("bagContent", &B::bagContent), f("bagImage", &B::bagImage);
    f("contentImage", &B::contentImage), f("bagTitle", &B::bagTitle), f("insideLabel", &B::insideLabel);
}

void ClosedBag::show(const OpenMysteryRewardsLoadData& opened, int rewards) {
    const bool holdsPins = opened.storeItemType == "pinPack" || opened.storeItemType == "specialPinPack";
    // An opening without a bag type is shown as a bronze bag.
    const BagType type = opened.mysteryBagType.value_or(BagType::bronze);
    const std::string folder = "Images/bags/open/", kind = holdsPins ? "pinBag_" : "mysteryBag_";
    (void)bagImage->setResourceImageDefaultOnFail(folder + kind + std::string(enumText(type)));
    (void)contentImage->setResourceImageDefaultOnFail(folder + (holdsPins ? "pins" : "clubs"));
    // The built-in pictures are set first and stay if the web picture does not arrive. Once it has
    // arrived, the separate picture of the contents is hidden.
    if (!opened.bagImageUrl.empty())
        bagImage->setImageUrl(opened.bagImageUrl)
            .then(this, [this] { bagContent->node().setActive(false); })
            .ifPossible();
    bagTitle->setText(BagTypeUtil::getBagTypeDisplayName(type));
    // A known number of club cards goes before the number of rewards: 12 cards in 3 rewards are
    // told as 12.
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
    opens
        .then(tween(this, 0.0f, 1.0f, motion.ofMove(0.3s),
                    [this](float share) {
                        // Halfway, at a share of 0.5, the contents are 310 higher and the bag has
                        // shrunk to 0.93.
                        bagContent->setNudge({0, up * share});
                        bagPicture->node().setLocalScale(Vec3(mix(1, sinksTo, share)));
                    })
                  .ease(Ease::outCubic))
        .at(0.12s, tween(this, 1.0f, 0.0f, 0.24s, [&group](float alpha) { group.setAlpha(alpha); }))
        .onRealTime()
        .onComplete(this, [this] { node().setActive(false); });
}

void ClosedBag::remove() {
    // The node is also hidden by hand, because open may not have been called.
    opens.finish();
    node().setActive(false);
}

}
