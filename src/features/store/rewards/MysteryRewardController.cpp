/*
 * Fills the card of one reward and animates it. setData puts every part at its final value, so the
 * card is complete without any animation. comeOut and popUp then move it in, and comeOut also
 * replays the amounts from their start. Both begin with finish, which ends whatever still runs, so
 * two animations never work on the card at once.
 */
#include "features/store/rewards/MysteryRewardController.h"

#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "engine/blueprint/States.h"
#include "engine/math/Palette.h"
#include "engine/tween/MotionSetting.h"
#include "features/equipment/InventoryServiceApi.h"
#include "features/store/StoreUIUtil.h"
#include "models/User.h"
#include "ui/modals/TellFailure.h"
#include "ui/widgets/UIUtil.h"

namespace Game {

namespace {

const ComponentClass<RewardFigure> rewardFigureClass("RewardFigure");
const ComponentClass<MysteryRewardController> mysteryRewardClass("MysteryRewardController");

constexpr Seconds riseTime = 0.2s, turnTime = 0.6s, popTime = 0.24s;
// For a card that does not wait, the face counts as shown after 0.2 + 0.6 * 0.25 = 0.35 seconds.
constexpr double faceShows = 0.25;  // of the turn, with its ease
constexpr float dotLine = 4;        // units
// Seconds in which a number counts up: at most, and for each thing.
constexpr double longestRollUp = 1, rollUpOfOne = 0.1;

struct Paint {
    Color light, deep, text;
};
Paint paintOf(RevealedReward::Look look) {
    switch (look) {
        case RevealedReward::Look::Common: return {Color::rgb(0xF6EDD6), Color::rgb(0xE0CFA6), Color::rgb(0x6B4710)};
        case RevealedReward::Look::Rare: return {Color::rgb(0xE6F2F1), Color::rgb(0xAFD3DE), Color::rgb(0x1F5A80)};
        case RevealedReward::Look::Epic: return {Color::rgb(0xF0E8F4), Color::rgb(0xC9B3DC), Color::rgb(0x5E3A7C)};
        case RevealedReward::Look::Coins: return {Color::rgb(0xFFF6DC), Color::rgb(0xF0CF85), Palette::darkBrass};
        case RevealedReward::Look::Gems: return {Color::rgb(0xEAF6FA), Color::rgb(0x9CCBDD), Color::rgb(0x1F5A80)};
    }
    // Reached only by a value outside the enumeration, since each look above returns.
    return {};
}

// Accepts a label that the card does not have, and hides one that has nothing to say, so callers
// need no checks.
void setText(const Ref<Label>& label, const std::string& text) {
    if (!label) return;
    label->node().setActive(!text.empty());
    label->setText(text);
}

}

void RewardFigure::describe(Fields<RewardFigure>& f) {
    f("nameLabel", &RewardFigure::nameLabel);
    f("valueLabel", &RewardFigure::valueLabel);
    f("bar", &RewardFigure::bar);
}
void RewardFigure::show(const RevealedReward::Figure& figure) {
    nameLabel->setText(figure.name);
    valueLabel->setText(figure.value);
    // Kept so that grow can empty the bar and fill it again to the same share.
    share = figure.share;
    bar->setShareAtOnce(share);
}

void MysteryRewardController::describe(Fields<MysteryRewardController>& f) {
    using M = MysteryRewardController;
    // Parts named with optional may be missing from a card, so code that small cards reach has to
    // test them before use.
    f("ground", &M::ground), f("image", &M::image), f("quantityLabel", &M::quantityLabel), f("newLabel", &M::newLabel);
    f.optional("kindLabel", &M::kindLabel), f.optional("titleLabel", &M::titleLabel);
    f.optional("captionLabel", &M::captionLabel), f.optional("progress", &M::progress);
    f.optional("progressBar", &M::progressBar), f.optional("progressLabel", &M::progressLabel);
    f.optional("levelLabel", &M::levelLabel);
    f.optional("figures", &M::figures), f("rarity", &M::rarity), f("upgradeLabel", &M::upgradeLabel);
    f.optional("back", &M::back), f.optional("playButton", &M::playButton);
    f.method("play", &M::play);
}

void MysteryRewardController::setData(const RevealedReward& reward) {
    const Paint paint = paintOf(reward.look);
    ground->secondColor = paint.deep;
    ground->setColor(paint.light);
    if (kindLabel) kindLabel->setColor(paint.text);
    for (int i = 0; i < int(rarity.size()); ++i) {
        Face& dot = *rarity[std::size_t(i)];
        dot.node().setActive(reward.dots > 0);
        // With 2 dots the first two are filled and the rest are rings. With 0 the line above hides
        // the whole row.
        dot.isRing = i >= reward.dots;
        dot.setColor(paint.text);
        dot.setOutline(dotLine, paint.text);
    }
    setText(kindLabel, reward.kind);
    setText(titleLabel, reward.title);
    setText(captionLabel, reward.caption);
    // Kept for countUp, which runs the label from 0 to this number again.
    quantity = reward.quantity;
    quantityLabel->setText(StoreUIUtil::timesText(quantity));
    newLabel->setActive(reward.isNew);
    image->setResourceImageDefaultOnFail(reward.picture);
    fillPlaces(figures, reward.figures, [](RewardFigure& place, const auto& figure) { place.show(figure); });
    showProgress(reward);
    clubId = reward.clubId;
    // Cards without a button end here, so anything that concerns all cards has to be set above.
    if (!playButton) return;
    playButton->node().setActive(reward.isBetter);
    // The same card is filled again for further rewards, and play may have left its button
    // disabled.
    playButton->setInteractable(true);
}

// From then on the club is in the player's bag.
void MysteryRewardController::play() {
    // Disabled before the request is sent, so a second tap cannot send another. Success hides the
    // button, and failure enables it again.
    playButton->setInteractable(false);
    getService<InventoryServiceApi>()
        .selectClub(player(), clubId)
        .then(this,
              [this](const InventoryBag&) {
                  playButton->node().setActive(false);
                  if (captionLabel) captionLabel->setText(translate("ballInfo", "selected"));
              })
        .catchError(this, [this](const Failure& failure) {
            playButton->setInteractable(true);
            tellFailure(failure);
        });
}

// Shows how near a club is to its next level with the new cards, and whether the player can raise it now.
void MysteryRewardController::showProgress(const RevealedReward& reward) {
    const auto* owned = player().inventory->clubs.get(reward.clubId);
    // Stays null if the player does not own the club, if the reward is no club, or if there is no
    // higher level to be had.
    const auto next = owned && *owned
                          ? getService<InventoryServiceApi>().getClubProgressionItem(reward.clubId, (*owned)->level + 1)
                          : nullptr;
    // At least 1 is needed, because the shares below divide by this number.
    const int points = next ? (*owned)->upgradePoints : 0, needed = next ? std::max(next->instances, 1) : 1;
    upgradeLabel->setActive(next && points >= needed);
    if (!progress) return;
    progress->setActive(next && !reward.isNew);
    // The points already include the new cards, so these are taken off for the starting share.
    // With 12 points, 8 of them new, and 10 needed, the bar runs from 0.4 to 1, while the label
    // says 12/10.
    progressBefore = float(std::max(points - int(reward.quantity), 0)) / float(needed);
    progressNow = std::min(float(points) / float(needed), 1.0f);
    progressBar->setShareAtOnce(progressNow);
    setText(progressLabel, std::to_string(points) + "/" + std::to_string(needed));
    if (next) setText(levelLabel, translate("inventory", "level", {{"value", std::to_string(next->level)}}));
}

// -1 shows the back, 1 the face; between them the card is seen from the side.
void MysteryRewardController::showSide(float side) {
    // Only a card that has a back can be turned, so comeOut must not be used on one without it.
    back->setActive(side < 0);
    constexpr float spring = 0.5f;  // of the turn's overshoot, which makes the card a little wider
    // At -0.5 the card is half as wide, and at 1.1 its width is 1.05.
    const float width = side > 1 ? 1 + (side - 1) * spring : std::abs(side);
    // The width never reaches 0, which would leave the card with a scale that cannot be inverted.
    node().setLocalScale({std::max(width, 0.01f), 1, 1});
}

void MysteryRewardController::comeOut(float fromScale, Seconds waits, std::function<void()> turned) {
    finish();
    // With reduced motion the card stays as setData filled it, and the caller hears at once that
    // its face is in sight.
    if (world().part<MotionSetting>().isReduced()) return turned();
    showSide(-1);
    // Has to follow showSide, which sets the scale itself and would undo the small start.
    node().setLocalScale(Vec3(fromScale));
    moves = Sequence();
    moves
        .then(tween(this, fromScale, 1.0f, riseTime, [this](float size) { node().setLocalScale(Vec3(size)); })
                  .ease(Ease::outCubic))
        .wait(waits)
        .then(tween(this, -1.0f, 1.0f, turnTime, [this](float side) { showSide(side); }).ease(Ease::outBack))
        .cue(this, riseTime + waits + turnTime * faceShows,
             [this, turned = std::move(turned)] {
                 // The amounts start over only when the face comes into sight, so the player does
                 // not miss the beginning.
                 countUp();
                 turned();
             })
        .onRealTime();
}

void MysteryRewardController::countUp() {
    for (auto& figure : figures) figure->grow();
    if (progressBar) progressBar->setShareAtOnce(progressBefore), progressBar->setShare(progressNow);
    // A quantity of 5 takes 0.5 seconds, and 10 or more take the full second. Even 0 gets the
    // shortest time, so the length is never zero.
    const Seconds length(std::clamp(double(quantity) * rollUpOfOne, rollUpOfOne, longestRollUp));
    rollUp = UIUtil::tweenBetweenValues(0, quantity, length, *quantityLabel, std::string("x{0}")).onComplete([this] {
        ticking.stop();
    });
    ticking.start();
}

// Amounts do not count up here. The card grows from nothing with its final values already in
// place.
void MysteryRewardController::popUp() {
    finish();
    moves = Sequence();
    moves
        .then(tween(this, 0.0f, 1.0f, popTime, [this](float size) { node().setLocalScale(Vec3(size)); })
                  .ease(Ease::outBack))
        .onRealTime();
}

void MysteryRewardController::tellInBag() {
    // The state is changed before the card pops up, so the player sees it grow in its new look.
    setState(node(), "inBag");
    popUp();
}

void MysteryRewardController::finish() {
    moves.finish();
    rollUp.finish();
    ticking.stop();
    // The bar moves apart from the sequence and the number, so it has to be put at its end
    // separately.
    if (progressBar) progressBar->setShareAtOnce(progressNow);
}

}
