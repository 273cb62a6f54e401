#include "features/store/rewards/MysteryRewardController.h"

#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "core/text/NumberExtensions.h"
#include "engine/math/Palette.h"
#include "features/equipment/InventoryServiceApi.h"
#include "models/User.h"
#include "ui/widgets/UIUtil.h"

namespace Game {

namespace {

const ComponentClass<RewardFigure> rewardFigureClass("RewardFigure");
const ComponentClass<MysteryRewardController> mysteryRewardClass("MysteryRewardController");

constexpr Seconds turnTime = 0.6s;
constexpr float dotLine = 4;                            // units
constexpr double longestRollUp = 1, rollUpOfOne = 0.1;  // seconds

struct Paint {
    Color light, deep, text;
};
Paint paintOf(RevealedReward::Look look) {
    switch (look) {
        case RevealedReward::Look::Common: return {Color::rgb(0xF6EDD6), Color::rgb(0xE0CFA6), Palette::darkBrass};
        case RevealedReward::Look::Rare: return {Color::rgb(0xE6F2F1), Color::rgb(0xAFD3DE), Color::rgb(0x1F5A80)};
        case RevealedReward::Look::Epic: return {Color::rgb(0xF0E8F4), Color::rgb(0xC9B3DC), Color::rgb(0x5E3A7C)};
        case RevealedReward::Look::Coins: return {Color::rgb(0xFFF6DC), Color::rgb(0xF0CF85), Palette::darkBrass};
        case RevealedReward::Look::Gems: return {Color::rgb(0xEAF6FA), Color::rgb(0x9CCBDD), Color::rgb(0x1F5A80)};
    }
    return {};
}

std::string times(std::int64_t quantity) { return "x" + toText(quantity, NumberFormat::Thousands); }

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
    valueLabel->setText(std::to_string(figure.value));
    bar->setShareAtOnce(0);
    bar->setShare(float(figure.value) / 100);
}

void MysteryRewardController::describe(Fields<MysteryRewardController>& f) {
    using M = MysteryRewardController;
    f("ground", &M::ground), f("image", &M::image), f("quantityLabel", &M::quantityLabel), f("newLabel", &M::newLabel);
    f.optional("kindLabel", &M::kindLabel), f.optional("titleLabel", &M::titleLabel);
    f.optional("captionLabel", &M::captionLabel), f.optional("progress", &M::progress);
    f.optional("progressBar", &M::progressBar), f.optional("progressLabel", &M::progressLabel);
    f.optional("figures", &M::figures), f("rarity", &M::rarity);
}

void MysteryRewardController::setData(const RevealedReward& reward) {
    const Paint paint = paintOf(reward.look);
    ground->secondColor = paint.deep;
    ground->setColor(paint.light);
    if (kindLabel) kindLabel->setColor(paint.text);
    for (int i = 0; i < int(rarity.size()); ++i) {
        Face& dot = *rarity[std::size_t(i)];
        dot.node().setActive(reward.dots > 0);
        dot.isRing = i >= reward.dots;
        dot.setColor(paint.text);
        dot.setOutline(dotLine, paint.text);
    }
    setText(kindLabel, reward.kind);
    setText(titleLabel, reward.title);
    setText(captionLabel, reward.caption);
    quantity = reward.quantity;
    quantityLabel->setText(times(quantity));
    newLabel->setActive(reward.isNew);
    (void)image->setResourceImageDefaultOnFail(reward.picture);
    showProgress(reward);
    showFigures(reward);
}

void MysteryRewardController::showFigures(const RevealedReward& reward) {
    for (std::size_t i = 0; i < figures.size(); ++i) {
        figures[i]->node().setActive(i < reward.figures.size());
        if (i < reward.figures.size()) figures[i]->show(reward.figures[i]);
    }
}

// How far a club that the player knows is from its next level, with the cards that have just come.
void MysteryRewardController::showProgress(const RevealedReward& reward) {
    if (!progress) return;
    const auto user = getService<UserServiceApi>().getUser();
    const auto* owned = user && user->inventory ? user->inventory->clubs.get(reward.clubId) : nullptr;
    const auto next = owned && *owned && reward.figures.empty()
                          ? getService<InventoryServiceApi>().getClubProgressionItem(reward.clubId, (*owned)->level + 1)
                          : nullptr;
    progress->setActive(next != nullptr);
    if (!next || !progressBar) return;
    const int points = (*owned)->upgradePoints, needed = std::max(next->instances, 1);
    progressBar->setShareAtOnce(float(std::max(points - int(reward.quantity), 0)) / float(needed));
    progressBar->setShare(std::min(float(points) / float(needed), 1.0f));
    setText(progressLabel, std::to_string(points) + " / " + std::to_string(needed));
}

void MysteryRewardController::turnOver() {
    finish();
    turn = tween(this, 0.0f, 1.0f, turnTime,
                 [this](float side) {
                     node().setLocalScale({side, 1, 1});
                 })
               .ease(Ease::outBack)
               .onRealTime();
    node().setLocalScale({0, 1, 1});
    rollUp = UIUtil::tweenBetweenValues(0, quantity,
                                        Seconds(std::clamp(double(quantity) * rollUpOfOne, rollUpOfOne, longestRollUp)),
                                        *quantityLabel, std::string("x{0}"));
}

void MysteryRewardController::finish() {
    turn.finish();
    rollUp.finish();
}

}
