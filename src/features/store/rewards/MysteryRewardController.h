#pragma once
#include "assets/WebImage.h"
#include "engine/interface/Button.h"
#include "engine/interface/Face.h"
#include "engine/interface/Label.h"
#include "engine/interface/Look.h"
#include "features/store/rewards/RevealedReward.h"
#include "presentation/audio/GameSoundManager.h"

namespace Game {

// One line of a club's or ball's strengths.
class RewardFigure : public Component {
public:
    void show(const RevealedReward::Figure& figure);
    void grow() { bar->setShareAtOnce(0), bar->setShare(share); }
    static void describe(Fields<RewardFigure>& f);

private:
    Ref<Label> nameLabel, valueLabel;
    Ref<BarLook> bar;
    float share = 0;
};

// The card of one reward: large while it is shown alone, small among all of them.
class MysteryRewardController : public Component {
public:
    void setData(const RevealedReward& reward);  // all of it at once

    // The card rises face down, keeps the player waiting and turns over; then its amounts count up. `turned` is called
    // when its face comes into sight, but not if the animation is cut short.
    void comeOut(float fromScale, Seconds waits, std::function<void()> turned);
    void popUp();      // among the others
    void tellInBag();  // a new club is in play from now on
    void finish();     // jumps to the end of the animation
    void disabled() override { finish(); }
    static void describe(Fields<MysteryRewardController>& f);

private:
    void showProgress(const RevealedReward& reward);
    void showSide(float side);
    void countUp();
    void play();  // a better club, from now on

    Ref<Face> ground;
    Ref<WebImage> image;
    // Small cards have only some of these.
    Ref<Label> kindLabel, titleLabel, captionLabel, quantityLabel, progressLabel, levelLabel;
    Ref<Node> newLabel, upgradeLabel, progress, back;
    std::vector<Ref<Face>> rarity;  // four dots
    Ref<BarLook> progressBar;
    std::vector<Ref<RewardFigure>> figures;
    Ref<Button> playButton;
    std::string clubId;
    std::int64_t quantity = 0;
    float progressBefore = 0, progressNow = 0;
    Sequence moves;
    Tween rollUp;
    CountingSound ticking;
};

}
