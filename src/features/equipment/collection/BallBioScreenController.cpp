/*
 * Shows one ball of somebody's collection with its attributes, amount and playing records, and
 * leads on to the store or the ball's web page. beginLoad takes the data, settles whether the
 * collection is the player's own, and draws the screen through showBall, which ends in
 * showFigures. A localization update runs the same two methods again on the same data, so they
 * must stay repeatable. The button handlers and tell read loadData without a check and depend on a
 * beginLoad that has succeeded.
 */
#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "core/text/NumberExtensions.h"
#include "core/text/PlayerText.h"
#include "core/text/Translation.h"
#include "engine/device/Device.h"
#include "engine/interface/Button.h"
#include "features/equipment/BallWindows.h"
#include "features/equipment/InventoryServiceApi.h"
#include "features/equipment/balls/BallAttributesController.h"
#include "features/equipment/balls/UIBall3D.h"
#include "features/equipment/collection/BallCollectionHeaderController.h"
#include "features/equipment/collection/BallCollectionSort.h"
#include "features/equipment/collection/RarityDots.h"
#include "features/store/StoreServiceApi.h"
#include "models/StoreSection.h"
#include "play/ui/GolfTextUtil.h"
#include "ui/localization/LocManager.h"
#include "ui/views/FlowManager.h"
#include "ui/views/UIScreen.h"
#include "ui/views/ViewExample.h"
#include "ui/views/Window.h"

namespace Game {

namespace {

// One ball of a collection, and what the player has done with it.
class BallBioScreenController : public UIScreen {
public:
    // Opens the store in place of this screen, so that leaving the store leads back to the collection.
    void onBuyButtonClicked() {
        tell("Selected Buy Button");
        // A ball that is part of a special offer opens the store at the offers, and another ball
        // opens it at the ball section.
        const bool isInOffer =
            getService<StoreServiceApi>().isBallInASpecialOffer(loadData->ballProgressionItem->ballId);
        FlowManager::instance()->openStore(isInOffer ? StoreSection::SPECIAL_OFFER : StoreSection::BALLS);
        dismiss();
    }

    // Its page on the web.
    void onBallInfoButtonClicked() { Device::current().openLink(loadData->ballProgressionItem->metadata.ballUrl); }

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override {
        loadData = data.shared<BallBioLoadData>();
        // The data and the ball in it are checked here because all that follows dereferences them.
        // A rejected load returns before the base class is called and before "Opened" is told.
        if (!loadData || !loadData->ballProgressionItem)
            return loadPromise.reject(std::invalid_argument("The ball bio screen needs a ball"));
        // Must be known before showBall and tell, which both read it. It compares ids, so a player
        // who reaches their own collection through a list of others still counts as the owner.
        isOwn = player().id == loadData->player.userSummary.userId;
        header->updateHeader(loadData->player.userSummary, loadData->player.socialUserInfo);
        showBall();
        // Translated texts are written into the labels as plain strings, so they have to be set
        // again when the localization changes.
        LocManager::instance()->onLocalizationUpdated.subscribe(this, [this] { showBall(); });
        tell("Opened");
        // The base class gets the promise last, when the labels already hold this ball's texts.
        UIScreen::beginLoad(loadPromise, data, restoreState);
    }

    void beginHide() override {
        UIScreen::beginHide();
        // Without load data there is no ball to name in the event, and tell would read through a
        // null pointer.
        if (loadData) tell("Dismiss");
    }

    static void describe(Fields<BallBioScreenController>& f) {
        f.inherit<UIScreen>();
        using S = BallBioScreenController;
        // None of these parts is bound as optional: showBall and showFigures use them without a
        // null check, so a part made optional here needs a check there.
        f("header", &S::header), f("ball3D", &S::ball3D), f("rarity", &S::rarity),
            f("ballAttributes", &S::ballAttributes);
        f("ballNameLabel", &S::ballNameLabel), f("dateReleased", &S::dateReleased),
            f("quantityLabel", &S::quantityLabel);
        f("noStatsText", &S::noStatsText), f("unownedTextLabel", &S::unownedTextLabel);
        f("longestDrive", &S::longestDrive), f("longestPutt", &S::longestPutt), f("eagleCount", &S::eagleCount);
        f("birdieCount", &S::birdieCount), f("albatross", &S::albatross), f("holeInOnes", &S::holeInOnes);
        f("buyButtonContainer", &S::buyButtonContainer), f("StatsGrid", &S::StatsGrid);
        f("StatsUnownedGrid", &S::StatsUnownedGrid), f("ballInfoIcon", &S::ballInfoIcon);
        f.method("onBuyButtonClicked", &S::onBuyButtonClicked);
        f.method("onBallInfoButtonClicked", &S::onBallInfoButtonClicked);
    }

private:
    void showBall() {
        const BallProgressionItem& ball = *loadData->ballProgressionItem;
        ballNameLabel->setText(ball.getName());
        ball3D->setBall(ball.ballId);
        rarity->show(ball.cardType);
        // The result says whether the ball has attributes to show. It switches the attributes and
        // the text for a ball without any, so that exactly one of the two is active.
        const bool hasAttributes = ballAttributes->setBallProgressionItem(loadData->ballProgressionItem);
        ballAttributes->node().setActive(hasAttributes);
        noStatsText->node().setActive(!hasAttributes);
        dateReleased->setText(translate("ballBio", "launched") + " " + releaseDateOf(ball));
        buyButtonContainer->setActive(loadData->showBuyButton);
        ballInfoIcon->setActive(!ball.metadata.ballUrl.empty());

        // A ball that was never acquired has no entry in this map, so the count is read with a
        // fallback.
        const auto acquired = loadData->player.userSummary.ballCollection.ballsAcquired.valueOr(ball.ballId);
        // The amount is for the owner's eyes. The text below is set in either case, which does no
        // harm to a hidden label.
        quantityLabel->node().setActive(isOwn);
        // An unlimited ball gets a word in place of a number, whatever count is stored for it.
        quantityLabel->setText(ball.refillType == RefillType::unlimited
                                   ? translate("inventory", "unlimited")
                                   : translate("ballBio", "amount-owned") + " " +
                                         toText(acquired, NumberFormat::Thousands));
        showFigures();
    }

    // Shows what the player has done with this ball, or a text if they have never had it.
    void showFigures() {
        const BallCollection& collection = loadData->player.userSummary.ballCollection;
        const std::string& id = loadData->ballProgressionItem->ballId;
        const GameplayStats* found = collection.ballStats.get(id);
        // Either record is enough. A ball that was acquired but not yet played has no stats and
        // still gets the grid of figures.
        const bool isCollected = found || collection.ballsAcquired.contains(id);
        StatsGrid->setActive(isCollected);
        StatsUnownedGrid->setActive(!isCollected);
        if (!isCollected) {
            // Cut to the same length as in the header, so that the name reads alike in both
            // places. It goes into the text about another player's collection.
            const std::string name = NameUtil::trimToLength(loadData->player.socialUserInfo.name,
                                                            BallCollectionHeaderController::longestName);
            // Ends the method here: the figures below belong to the grid that was just hidden, so
            // they may keep their old texts.
            return unownedTextLabel->setText(isOwn ? translate("ballBio", "unowned")
                                                   : translate("ballBio", "user-unowned", {{"user", name}}));
        }
        // An acquired ball without stats is shown with default ones, which spares the lines below
        // a null check.
        const GameplayStats stats = found ? *found : GameplayStats();
        const std::string none = translate("ballBio", "not-applicable");
        // A distance counts as a record when it is above zero, otherwise the label reads as not
        // applicable. The counts further down have no such case, since zero eagles is a proper
        // result.
        longestDrive->setText(stats.longestDrive > 0 ? GolfTextUtil::getFormattedDistance(stats.longestDrive, true)
                                                     : none);
        longestPutt->setText(stats.longestPutt > 0 ? GolfTextUtil::getPuttingFormattedDistance(stats.longestPutt, true)
                                                   : none);
        // The braces form one list, so the four pairs must have the same type. A count of a
        // different type would need a conversion here to compile.
        for (auto& [label, count] : {std::pair(eagleCount, stats.eagles), std::pair(birdieCount, stats.birdies),
                                     std::pair(albatross, stats.albatrosses), std::pair(holeInOnes, stats.holeInOnes)})
            label->setText(toText(count, NumberFormat::Thousands));
    }

    // Adds the ball's name to the facts that tellOfCollection sends, so it needs load data with a
    // ball in it.
    void tell(const std::string& action) const {
        tellOfCollection("ball-bio-screen", "Ball Bio Screen", action, isOwn,
                         {{"BALL_DISPLAY_NAME", loadData->ballProgressionItem->getName()}});
    }

    // Null until beginLoad has run. The screen reads it and doesn't change it.
    std::shared_ptr<const BallBioLoadData> loadData;
    bool isOwn = false;

    Ref<BallCollectionHeaderController> header;
    Ref<UIBall3D> ball3D;
    Ref<RarityDots> rarity;
    Ref<BallAttributesController> ballAttributes;
    Ref<Label> ballNameLabel, dateReleased, quantityLabel, noStatsText, unownedTextLabel;
    Ref<Label> longestDrive, longestPutt, eagleCount, birdieCount, albatross, holeInOnes;
    Ref<Node> buyButtonContainer, StatsGrid, StatsUnownedGrid, ballInfoIcon;
};
const ComponentClass<BallBioScreenController> ballBioScreenClass("BallBioScreenController");

const ViewExample ballBioExample(ballBioScreen, [] {
    // The player's own id makes isOwn true, so the amount is visible. With 1234 acquired and no
    // stats, showFigures takes the branch for a collected ball and fills it from default stats.
    BallBioLoadData own{.ballProgressionItem = getService<InventoryServiceApi>().getBallProgressionItem("dewdrop"),
                        .showBuyButton = true};
    own.player.userSummary.userId = player().id;
    own.player.userSummary.ballCollection.ballsAcquired["dewdrop"] = 1234;
    return ViewData(own);
});

}

}
