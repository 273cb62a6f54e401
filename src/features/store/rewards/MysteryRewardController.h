#pragma once
#include "assets/WebImage.h"
#include "engine/interface/Face.h"
#include "engine/interface/Label.h"
#include "engine/interface/Look.h"
#include "features/store/rewards/RevealedReward.h"

namespace Game {

// One line of what a club is good at.
class RewardFigure : public Component {
public:
    void show(const RevealedReward::Figure& figure);
    static void describe(Fields<RewardFigure>& f);

private:
    Ref<Label> nameLabel, valueLabel;
    Ref<BarLook> bar;
};

// The card of one reward, large while it is shown alone and small among all of them.
class MysteryRewardController : public Component {
public:
    void setData(const RevealedReward& reward);
    void turnOver();  // comes into sight, and its quantity counts up
    void finish();    // at once as it is in the end
    static void describe(Fields<MysteryRewardController>& f);

private:
    void showProgress(const RevealedReward& reward);
    void showFigures(const RevealedReward& reward);

    Ref<Face> ground;
    Ref<WebImage> image;
    Ref<Label> kindLabel, titleLabel, captionLabel, quantityLabel, progressLabel;  // small cards have only some of them
    Ref<Node> newLabel, progress;
    std::vector<Ref<Face>> rarity;  // four dots
    Ref<BarLook> progressBar;
    std::vector<Ref<RewardFigure>> figures;
    std::int64_t quantity = 0;
    Tween turn, rollUp;
};

}
