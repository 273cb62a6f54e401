/*
 * Leads the player through an opened bag: first the closed bag, then one card after the other,
 * then all cards together. Rewards wait in queue and move to cards as they are shown, while grants
 * holds what must still be claimed from the server. Each tap ends in goOn, which reveals a queued
 * card, or else claims the next grant, or else shows the summary. claimLock and summaryLock hold
 * taps back in between. From the summary, better new clubs can be put into play.
 */
#include "features/store/rewards/OpenMysteryRewardsModalController.h"

#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "engine/tween/MotionSetting.h"
#include "features/equipment/InventoryServiceApi.h"
#include "features/store/RewardServiceApi.h"
#include "features/store/RewardSums.h"
#include "features/store/rewards/RewardAnalytics.h"
#include "models/User.h"
#include "ui/modals/TellFailure.h"
#include "ui/theme/UISounds.h"
#include "ui/views/ViewExample.h"

namespace Game {

namespace {

const ComponentClass<OpenMysteryRewardsModalController> openMysteryRewardsClass("OpenMysteryRewardsModalController");

const ViewExample wonBag(openMysteryRewardsModal, [] {
    RewardedItem won;
    won.virtualCoins = 500;
    won.clubCardPacks = {{"putter_steady_hand", 8}, {"long_iron_lark", 8},   {"wood_willow_bend", 8},
                         {"wedge_feather", 5},      {"driver_northwind", 3}, {"short_iron_merlin", 1}};
    OpenMysteryRewardsLoadData data{.mysteryBagType = BagType::platinum, .rewardedItems = {won}};
    data.previousUserClubAndBallIds = std::set<std::string>{"wood_willow_bend", "long_iron_lark"};
    return ViewData(std::move(data));
});

constexpr Seconds summaryIsSafe = 0.24s;  // a tap that was meant for the last card does nothing for so long
constexpr float sizeOfCurrentDot = 1.36f;
constexpr int mostDots = 14;  // in one row; more are shown as a number
constexpr int triesOfGrant = 2;

// The rarer the card, the bigger its entrance: how long it waits face down, and how it is greeted.
struct Drama {
    Seconds waits;
    int paper;
    float reach, glow;
    const char* sound;
    Color color;
};
// The entries are static, so the tween and the callback in reveal can keep a reference to one
// after reveal has returned.
const Drama& dramaOf(const RevealedReward& reward) {
    static const Drama plain{0s, 24, 480, 0, "UI_ClaimReward", Palette::cream},
        common{0s, 32, 560, 0.25f, "UI_ClaimReward", Palette::lightBrass},
        rare{0.25s, 64, 760, 0.6f, "UI_ClaimRewardSTAB", Color::rgb(0x8FC4DC)},
        epic{0.7s, 130, 1080, 1, "UI_Achievement", Palette::brass};
    return reward.dots >= 3 ? epic : reward.dots == 2 ? rare : reward.dots == 1 ? common : plain;
}

}

void OpenMysteryRewardsModalController::describe(Fields<OpenMysteryRewardsModalController>& f) {
    using M = OpenMysteryRewardsModalController;
    f.inherit<UIScreen>();
    f("bag", &M::bag), f("single", &M::single), f("summary", &M::summary), f("dots", &M::dots), f("dot", &M::dot);
    f("showAllButton", &M::showAllButton), f("collectButton", &M::collectButton);
    f("leftLabel", &M::leftLabel), f("nextLabel", &M::nextLabel);
    f("halo", &M::halo), f("card", &M::card), f("burst", &M::burst);
    f.method("onRewardPress", &M::onRewardPress), f.method("onFlagPress", &M::onFlagPress);
    f.method("showAll", &M::showAll);
}

void OpenMysteryRewardsModalController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                                  const ViewData& restoreState) {
    const auto* given = data.as<LoadData>();
    // Without its data the window fails to load, and the base class never starts.
    if (!given) return loadPromise.reject(std::invalid_argument("There is no bag to open"));
    opened = *given;
    if (opened.storeItemType == "specialPinPack") opened.mysteryBagType = BagType::special;
    heldGains.emplace();
    // Grants of other kinds are passed over. They get no cards here and are not claimed by this
    // window.
    for (auto& grant : opened.rewardGrants)
        if (const auto* box = dynamic_cast<const MysteryBoxRewardGrant*>(grant.get()))
            grants.push_back({.id = box->grantId, .rewards = box->numberOfRewards});
    // Without grants the rewards are already known, so they are queued and reported now. With
    // grants, claimed does this for each one as it arrives.
    if (opened.rewardGrants.empty()) {
        const RewardedItem all = sumOf(opened.rewardedItems);
        std::ranges::move(revealOrder(all, opened.previousUserClubAndBallIds), std::back_inserter(queue));
        tellClaimedRewards(opened, all);
        tellAwardedBag(opened);
    }
    // Has to follow the filling of queue and grants, from which the number of rewards is counted.
    bag->show(opened, rewardsToCome());
    enter(Stage::Closed);
    UIScreen::beginLoad(loadPromise, data, restoreState);
}

// With 2 cards queued and unclaimed grants of 3 and 4 rewards, this gives 9. Once a grant is
// claimed, the cards that it really brought count instead of its announced number.
int OpenMysteryRewardsModalController::rewardsToCome() const {
    int count = int(queue.size());
    for (auto& grant : grants) count += grant.rewards;
    return count;
}

// --- taps

// No tap comes through while the server is asked. If the player goes on without waiting, the next tap closes the
// window: what was not claimed by then comes at home.
bool OpenMysteryRewardsModalController::waitsOrLeaves() {
    if (!claimLock) return false;
    // The lock object is still held here, but its key is gone from the input locks: the player
    // chose not to wait.
    if (!world().part<InputLocks>().has(claimLock->key())) dismiss();
    return true;
}

void OpenMysteryRewardsModalController::onRewardPress() {
    if (waitsOrLeaves() || summaryLock) return;
    if (stage != Stage::Summary) return goOn();
    // While the cards still come in, a tap only completes them. It takes another to close the
    // window.
    if (summary->areComing()) return summary->finish();
    dismiss();
}

void OpenMysteryRewardsModalController::showAll() {
    if (waitsOrLeaves() || stage == Stage::Summary) return;
    // Stays set, so the cards of grants that are claimed later also skip their own entrance.
    isShowingAll = true;
    goOn();
}

void OpenMysteryRewardsModalController::goOn() {
    if (isShowingAll) {
        // These cards go straight to the summary. The queue is then empty, so the steps below
        // claim grant after grant until none is left.
        cards.insert(cards.end(), queue.begin(), queue.end());
        queue.clear();
    }
    if (!queue.empty()) return reveal();
    if (!grants.empty()) return claimNext();
    showSummary();
}

// --- grants

void OpenMysteryRewardsModalController::claimNext() {
    claimLock.emplace("CLAIM_MYSTERY_BOX_REWARD_INPUT_LOCK");
    getService<RewardServiceApi>()
        .claimGlobalRewardGrants({grants.front().id}, GrantReason::mysteryBox)
        .finally(this, [this] { claimLock.reset(); })
        .catchError(this,
                    [this](const Failure&) {
                        // A grant that always fails must not keep the player here. It is skipped, and
                        // can be claimed later.
                        const bool isGivenUp = ++grants.front().failures >= triesOfGrant;
                        // After a first failure the grant stays in front, and the player's next
                        // tap tries it again. When all are being shown there is no such tap, so
                        // the next try follows at once.
                        if (isGivenUp) grants.pop_front();
                        if (isGivenUp || isShowingAll) goOn();
                    })
        .then(this, [this](const std::vector<ClaimedRewardGrant>& given) { claimed(given); });
}

void OpenMysteryRewardsModalController::claimed(const std::vector<ClaimedRewardGrant>& given) {
    // An empty answer brings no cards, but the grant still counts as done and is removed below.
    if (!given.empty()) {
        const RewardedItem& reward = given.front().rewardedItem;
        std::ranges::move(revealOrder(reward, opened.previousUserClubAndBallIds), std::back_inserter(queue));
        tellClaimedRewards(opened, reward);
    }
    // Must come before goOn, which would otherwise claim the same grant again if it brought no
    // cards.
    grants.pop_front();
    goOn();
}

// --- the bag and its cards

void OpenMysteryRewardsModalController::enter(Stage next) {
    stage = next;
    single->setActive(stage == Stage::Revealing);
    summary->node().setActive(stage == Stage::Summary);
    // Cards already shown count as well, so the total stays the same while cards move from the
    // queue.
    const int all = int(cards.size()) + rewardsToCome();
    showAllButton->setActive(stage == Stage::Revealing && all > 1);
    nextLabel->setText(stage == Stage::Closed      ? translate("openMystery", "open")
                       : stage == Stage::Revealing ? translate("openMystery", "next")
                                                   : translate("common", "collect"));
    // Comes after the label of the next button is set, because it may replace that text.
    offerClubs();
    showDots();
}

void OpenMysteryRewardsModalController::showDots() {
    const std::size_t all = cards.size() + std::size_t(rewardsToCome());
    const bool fits = int(all) <= mostDots;
    dots->setActive(stage == Stage::Revealing && all > 1 && fits);
    leftLabel->node().setActive(stage == Stage::Revealing && !fits);
    // With 15 rewards, the third card reads 3 / 15.
    leftLabel->setText(std::to_string(cards.size()) + " / " + std::to_string(all));
    if (!fits) return;
    while (dots->children().size() < all) dot.instantiate(dots.get());
    // Dots are added but never removed, so those beyond the present total are only hidden.
    for (std::size_t i = 0; i < dots->children().size(); ++i) {
        Node& ball = *dots->children()[i];
        ball.setActive(i < all);
        // With 3 cards shown, the third dot is the large one. The first three are opaque and the
        // rest are faint.
        ball.setLocalScale(Vec3(i + 1 == cards.size() ? sizeOfCurrentDot : 1));
        if (auto* picture = ball.get<Picture>()) picture->setAlpha(i < cards.size() ? 1 : 0.4f);
    }
}

void OpenMysteryRewardsModalController::reveal() {
    constexpr float outOfBag = 0.12f, fromBelow = 0.8f;
    // Has to be read before the card is added below, after which there is always one.
    const bool isFirst = cards.empty();
    isFirst ? bag->open() : bag->remove();
    cards.push_back(std::move(queue.front()));
    queue.pop_front();
    // Called after the card has moved to cards, so the dots already mark it as the current one.
    enter(Stage::Revealing);
    card->setData(cards.back());
    const Drama& drama = dramaOf(cards.back());
    burst->stop();
    burst->count = drama.paper, burst->reach = drama.reach;
    burst->setColor(drama.color);
    halo->secondColor = drama.color.withAlpha(0);
    halo->setColor(drama.color.withAlpha(0));
    // The glow of the card before may still be growing, and two tweens would fight over the
    // colour.
    haloGrows.kill();
    // For an epic card the glow takes 0.7 + 0.3 = 1 second and is full just before the face shows,
    // at 0.2 + 0.7 + 0.15 = 1.05.
    haloGrows = tween(this, 0.0f, drama.glow, drama.waits + 0.3s, [this, &drama](float alpha) {
                    halo->setColor(drama.color.withAlpha(alpha));
                }).onRealTime();
    card->comeOut(isFirst ? outOfBag : fromBelow, drama.waits, [this, &drama] {
        burst->play();
        UISounds::playSfx(drama.sound);
    });
}

// --- all of them together

void OpenMysteryRewardsModalController::showSummary() {
    // Happens if no grant brought a card, for example because each was given up.
    if (cards.empty()) return dismiss();
    bag->remove();
    // Ends the counting and its sound, which would otherwise go on behind the summary.
    card->finish();
    enter(Stage::Summary);
    UISounds::playSfx("UI_BagReceived");
    summaryLock.emplace("FINAL_SEQUENCE_LOCK", false);
    callLater(this, summaryIsSafe, [this] { summaryLock.reset(); }).onRealTime();
    summary->show(cards);
}

// --- new clubs

// None if the player has none of these that does more than the one in play. Of clubs that the player had before, it is
// their own choice not to play them.
static const RevealedReward* betterOf(const std::vector<RevealedReward>& cards) {
    // Takes the first match in the order of the cards, not the best one. The pointer returned
    // holds only as long as the list is not changed.
    const auto found = std::ranges::find_if(
        cards, [](const RevealedReward& card) { return card.isNew && beatsTheOneInPlay(card.clubId); });
    return found == cards.end() ? nullptr : &*found;
}

// Players tap from flag to flag, so the last one puts new clubs into play.
void OpenMysteryRewardsModalController::offerClubs() {
    const bool hasBetter = stage == Stage::Summary && betterOf(cards);
    collectButton->setActive(hasBetter);
    if (hasBetter) nextLabel->setText(translate("openMystery", "play-new"));
}

void OpenMysteryRewardsModalController::onFlagPress() {
    // Without a better club the flag acts like a tap anywhere else, and such a tap does nothing
    // while the summary is locked.
    if (!collectButton->isActive() || summaryLock) return onRewardPress();
    if (waitsOrLeaves()) return;
    summary->finish();
    playNewClubs();
}

// One after the other: of two clubs of a kind, the better one stays in play.
void OpenMysteryRewardsModalController::playNewClubs() {
    const RevealedReward* better = betterOf(cards);
    if (!better) {
        // Entering the stage again withdraws the offer, so the next press collects and closes.
        enter(Stage::Summary);
        return tellWhatIsInBag();
    }
    claimLock.emplace("PLAY_NEW_CLUBS_LOCK");
    getService<InventoryServiceApi>()
        .selectClub(player(), better->clubId)
        .finally(this, [this] { claimLock.reset(); })
        .then(this, [this](const InventoryBag&) { playNewClubs(); })
        .catchError(this, tellFailure);
}

void OpenMysteryRewardsModalController::tellWhatIsInBag() {
    // Read after the last choice, so a new club that was replaced on the way is not marked.
    const auto& inPlay = player().inventory->selectedBag().selectedClubIds;
    for (std::size_t i = 0; i < cards.size(); ++i)
        if (cards[i].isNew && inPlay.contains(cards[i].clubId)) summary->tellInBag(i);
}

// --- the end

void OpenMysteryRewardsModalController::beginHide() {
    UIScreen::beginHide();
    // What beginLoad began to hold is let go as the window starts to hide, without waiting for it
    // to unload.
    heldGains.reset();
}

void OpenMysteryRewardsModalController::beginUnload(const ViewPromise& unloadPromise) {
    summary->finish();
    card->finish();
    burst->stop();
    // The player may leave while a claim is still under way, so its lock is given up here rather
    // than when the answer comes.
    claimLock.reset();
    summaryLock.reset();
    UIScreen::beginUnload(unloadPromise);
}

}
