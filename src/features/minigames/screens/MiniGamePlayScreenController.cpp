/*
 * Shows the player's state between two shots and passes the buttons on to the play state, which
 * starts the next shot or leaves the game. Each redraw starts in updateUI() with a new
 * MiniGameNow, sets texts and buttons, and then hands every visible ring its reward and its won
 * state. Between redraws, pings reach tellTime(), which renews only the time text unless shots
 * have come or gone. The play state is shared by all of this: it tells which game is played, which
 * ring was just won and whether something was bought during the visit.
 */
#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "engine/interface/Button.h"
#include "engine/interface/Face.h"
#include "features/minigames/play/MiniGamePlay.h"
#include "features/minigames/screens/LuckyShotRewardsListItemController.h"
#include "features/minigames/screens/MiniGameNow.h"
#include "features/minigames/service/RingRewards.h"
#include "features/store/Purchase.h"
#include "features/store/StoreUIUtil.h"
#include "net/PeriodicPing.h"
#include "ui/localization/LocManager.h"
#include "ui/theme/UISounds.h"
#include "ui/views/UIScreen.h"

namespace Game {

namespace {

// A ring just won gets its tick 1 s after show(), and the tick is at full size 0.3 s later.
constexpr Seconds beforeTick = 1s, tickTime = 0.3s;
constexpr Duration afterEnd = std::chrono::seconds(2);  // after an event's end: then the server has begun the next one
constexpr float thinLine = 3, boldLine = 8;             // units

// The colour of a ring, as on the ground: it depends on the bag that the ring pays.
Color colorOf(const std::optional<BagRewardPreview::RewardDefn>& reward) {
    // A reward that isn't a club bag gets the same ink as no reward at all.
    if (!reward || !reward->clubDefn) return Palette::ink;
    switch (reward->clubDefn->bagType) {
        case BagType::bronze: return Color::rgb(0xB0744A);
        case BagType::silver: return Color::rgb(0x8C9A97);
        case BagType::gold: return Palette::brass;
        case BagType::platinum: return Palette::heather;
        default: return Palette::ink;
    }
}
}

// The store item for a player without any shots left. None if the store does not sell that number.
static StoreItem moreShotsOf(const MiniGameNow& now) {
    // Null stands for both a missing store service and an unknown item, so callers need one check.
    // The number of shots is part of the item's key: 5 shots of mini golf give
    // "store.miniGolf.bundle.5".
    const auto* store = serviceIfAny<StoreServiceApi>();
    if (!store) return nullptr;
    const std::string bundle = now.game == MiniGames::MINI_GOLF ? "store.miniGolf.bundle." : "store.luckyShots.bundle.";
    return store->getItemDefn(bundle + std::to_string(now.shotsWithPurchase));
}

// One ring on the board: its reward, or a tick if it has been won.
class MiniGameRing : public Component {
public:
    enum class Won { No, Before, JustNow };  // JustNow: the player sees the tick appear

    // Can be called again at any time: the picture and the reward are set on each call, but the
    // tick changes only when the won state does.
    void show(int ring, int rings, const std::optional<BagRewardPreview::RewardDefn>& reward, Won won) {
        for (int i = 0; i < int(circles.size()); ++i) {
            Face& circle = *circles[std::size_t(i)];
            // Circles beyond the event's rings are hidden: with 4 rings and 6 circles, circles 4
            // and 5 go.
            circle.node().setActive(i < rings);
            circle.setOutline(i == ring ? boldLine : thinLine, i == ring ? colorOf(reward) : Palette::sand);
        }
        rewards->node().setActive(reward.has_value());
        noRewardFound->setActive(!reward);
        if (reward) rewards->updateData(*reward);
        // A redraw repeats the same state for each ring, and without this return JustNow would
        // start its delay and sound again. Before the first call shownWon is empty, which differs
        // from every state, so even No is drawn once.
        if (std::exchange(shownWon, won) == won) return;  // a tick appears once
        // A tick that still waits or grows belongs to the former state and would otherwise show
        // the checkmark later, whatever the new state is.
        tick.kill();
        highlight->setActive(won != Won::No);
        checkmark->setActive(won == Won::Before);
        if (won != Won::JustNow) return;
        // The one handle holds first the delay and then the growth, so a single kill() stops
        // whichever is running.
        tick = callLater(this, beforeTick, [this] {
            UISounds::playSfx("Golf_UI_Lucky_Checkmark");
            checkmark->setActive(true);
            tick = tween(this, 0.0f, 1.0f, tickTime, [this](float size) {
                       checkmark->setLocalScale(Vec3(size));
                   }).ease(Ease::outBack);
        });
    }

    // The names are plain strings, so renaming a member does not change them.
    static void describe(Fields<MiniGameRing>& f) {
        f("rewards", &MiniGameRing::rewards);
        f("highlight", &MiniGameRing::highlight);
        f("checkmark", &MiniGameRing::checkmark);
        f("noRewardFound", &MiniGameRing::noRewardFound);
        f("circles", &MiniGameRing::circles);
    }

private:
    Ref<LuckyShotRewardsListItemController> rewards;
    Ref<Node> highlight, checkmark, noRewardFound;
    std::vector<Ref<Face>> circles;  // of a small picture of the target, the innermost first
    std::optional<Won> shownWon;
    Tween tick;
};
static const ComponentClass<MiniGameRing> miniGameRingClass("MiniGameRing");

// The screen between two shots of a small game: how many shots are left, what the rings pay, and the
// button for the next shot.
class MiniGamePlayScreenController : public UIScreen {
public:
    void onPlayBtn() {
        UISounds::playSfx("Golf_UI_Lucky_SelectPlay");
        if (playState) playState->play();
    }

    void onBuyBtn() {
        // Looked up at the press, since the event may have changed after the button was drawn. No
        // event and no item for sale end in the same error message.
        const auto now = MiniGameNow::of(game);
        const StoreItem moreShots = now ? moreShotsOf(*now) : nullptr;
        if (!moreShots) return showTransactionError();
        purchase(this, {.item = moreShots, .itemType = "store_item", .location = now->texts, .fromView = this})
            .then(this,
                  [this](const Purchased&) {  // the shots have already arrived
                      // Told before the redraw, because updateUI() asks the play state about
                      // purchases when it chooses the title.
                      if (playState) playState->purchaseHasOccurred();
                      updateUI();
                  })
            .orTold();
    }

    void onBackBtn() {
        if (playState) playState->exit();
    }

    Promise<> onBackButton() override {
        // Both ways back go through the play state, so that leaving is handled in one place.
        onBackBtn();
        return Promise<>::resolved();
    }

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override {
        if (const auto* opened = data.as<MiniGamePlayData>()) playState = opened->playState;
        // The kind of play state decides the game. A cast of null gives null, so without a play
        // state it is the lucky shot. This has to come before updateUI(), which looks up the event
        // by this field.
        game = dynamic_cast<IMiniGolfPlay*>(playState.get()) ? MiniGames::MINI_GOLF : MiniGames::LUCKY_SHOT;
        updateUI();
        // A ping needs only the time; tellTime() itself asks for a full redraw if the shots have
        // changed.
        hear<PeriodicPingEvent>(this, [this](const PeriodicPingEvent&) { tellTime(); });
        if (game == MiniGames::MINI_GOLF)
            hear<MiniGolfUserDataUpdatedEvent>(this, [this](const MiniGolfUserDataUpdatedEvent&) { updateUI(); });
        if (auto* texts = LocManager::instance()) texts->onLocalizationUpdated.subscribe(this, [this] { updateUI(); });
        UIScreen::beginLoad(loadPromise, data, restoreState);
    }

    static void describe(Fields<MiniGamePlayScreenController>& f) {
        using S = MiniGamePlayScreenController;
        f.inherit<UIScreen>();
        f("logo", &S::logo), f("titleLabel", &S::titleLabel), f("courseLabel", &S::courseLabel);
        f("holeLabel", &S::holeLabel), f("descriptionLabel", &S::descriptionLabel);
        f("paidShotsBadge", &S::paidShotsBadge), f("paidShotsLabel", &S::paidShotsLabel);
        f("playButton", &S::playButton), f("playLabel", &S::playLabel);
        f("buyButton", &S::buyButton), f("buyLabel", &S::buyLabel);
        f("rewardItems", &S::rewardItems);
        f.method("onPlayBtn", &S::onPlayBtn);
        f.method("onBuyBtn", &S::onBuyBtn);
        f.method("onBackBtn", &S::onBackBtn);
    }

private:
    void updateUI() {
        const auto now = MiniGameNow::of(game);
        if (!now) return;
        const auto* golf = dynamic_cast<IMiniGolfPlay*>(playState.get());
        const bool hasShots = now->shots.shotsRemaining() > 0;
        // Mini golf asks its play state for the type, but only while there are shots; in all other
        // cases the type follows from the player's shots.
        const MiniGameShotType type = golf && hasShots ? golf->getShotType() : nextShotOf(now->shots);
        const bool isPaid = type == MiniGameShotType::paid;
        // Marks the visit as paid as soon as paid shots are seen, also those bought earlier. When
        // they are used up, hasShots is false, and this mark is what keeps the paid title below as
        // long as the type is still paid.
        if (hasShots && isPaid && playState) playState->purchaseHasOccurred();
        // After the last paid shot of a visit, the title for paid shots stays.
        const bool hasPaidTitle = isPaid && (hasShots || (playState && playState->didAPurchaseOccur()));

        titleLabel->setText(translate(now->texts, hasPaidTitle ? "play-title-paid" : "play-title"));
        courseLabel->setText(now->config.courseDefn.configItem->getName());
        // The play state's hole gets one added for display, so its 4 is shown as 5; the number
        // from the config is shown as it is.
        const int hole = golf ? golf->getCurrentMiniGolfHole() + 1 : now->config.courseDefn.hole;
        holeLabel->setText(translate("game", "hole", {{"value", std::to_string(hole)}}));
        now->showLogo(*logo, type);
        paidShotsBadge->setActive(hasShots && isPaid);
        paidShotsLabel->setText(std::to_string(now->shots.paidShotsRemaining));
        // Has to be set before tellTime() is called at the end: that compares the shots with this
        // button, and with an old state there the two methods would call each other again and
        // again.
        playButton->node().setActive(hasShots);
        playLabel->setText(translate(now->texts, isPaid ? "play.button-premium" : "play.button-free"));
        buyButton->node().setActive(!hasShots);
        const StoreItem moreShots = moreShotsOf(*now);
        // Filled even while the button is hidden. If the store has no such item, the price stays
        // empty.
        buyLabel->setText(translate(now->texts, "play.button-buy",
                                    {{"quantity", std::to_string(now->shotsWithPurchase)},
                                     {"price", moreShots ? StoreUIUtil::getStoreItemButtonText(*moreShots) : ""}}),
                          Marks::Read);
        if (hasShots)
            descriptionLabel->setText(translate(now->texts,
                                                isPaid ? "play.description-premium" : "play.description-free",
                                                {{"value", std::to_string(now->shots.freeShotsRemaining)}}));
        else
            tellTime();
        updateRewards(*now, type);
    }

    void updateRewards(const MiniGameNow& now, MiniGameShotType type) {
        const auto rewards = now.rewards(type);
        // Without a play state, -1 matches no ring, so a ring that was won shows its tick at once.
        const int justWon = playState ? playState->getRingClearedLastShot() : -1;
        for (int i = 0; i < int(rewardItems.size()); ++i) {
            MiniGameRing& slot = *rewardItems[std::size_t(i)];
            slot.node().setActive(i < now.rings);
            // The rewards have one entry per ring of the event, so a slot beyond them must not
            // read there. With 3 rings and 5 slots, slots 3 and 4 are hidden and skipped.
            if (i >= now.rings) continue;
            using Won = MiniGameRing::Won;
            Won won = Won::No;
            if (now.shots.targetIndexesAchieved.contains(i)) won = i == justWon ? Won::JustNow : Won::Before;
            slot.show(i, now.rings, rewards[std::size_t(i)], won);
        }
    }

    // Says when there will be free shots again, while there are none. New ones may come while the player watches.
    void tellTime() {
        const auto now = MiniGameNow::of(game);
        if (!now) return;
        const bool hasShots = now->shots.shotsRemaining() > 0;
        // The play button holds what was last drawn. If shots have come or run out since, titles,
        // buttons and rings are out of date too, so everything is drawn again.
        if (hasShots != playButton->node().isActive()) return updateUI();
        if (hasShots || !now->shots.eventEndTime) return;
        const Duration left = *now->shots.eventEndTime - TimeUtil::now();
        // At 1 s past the end the text is still renewed; at 3 s past it the visit is over. Without
        // a play state there is nothing to leave, and the text goes on.
        if (left < -afterEnd && playState) return playState->exit();  // the new shots are for another hole
        const std::string time = TimeUtilFormatter::timeRemainingFormat(left);
        descriptionLabel->setText(translate(now->texts, "play.description-buy", {{"time", time}}));
    }

    // Null if the screen was opened without MiniGamePlayData, so check it before each use.
    Ref<IMiniGamePlay> playState;
    MiniGames game{};
    Ref<WebImage> logo;
    Ref<Label> titleLabel, courseLabel, holeLabel, descriptionLabel, paidShotsLabel;
    Ref<Node> paidShotsBadge;
    Ref<Button> playButton, buyButton;
    Ref<Label> playLabel, buyLabel;
    std::vector<Ref<MiniGameRing>> rewardItems;  // more rings than these are not shown
};
static const ComponentClass<MiniGamePlayScreenController> miniGamePlayScreenClass("MiniGamePlayScreenController");

}
