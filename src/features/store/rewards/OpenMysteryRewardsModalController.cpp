#include "features/store/rewards/OpenMysteryRewardsModalController.h"

#include "core/AnalyticsServiceApi.h"
#include "core/text/Translation.h"
#include "ui/theme/UISounds.h"
#include "ui/views/ViewExample.h"

namespace Game {

namespace {

const ComponentClass<OpenMysteryRewardsModalController> openMysteryRewardsClass("OpenMysteryRewardsModalController");

const ViewExample wonBag("Modals/OpenRewards/OpenMysteryRewardsModal", LayerType::Popups, [] {
    RewardedItem won;
    won.virtualCoins = 500;
    won.clubCardPacks = {{"short_iron_merlin", 1}, {"driver_northwind", 3}, {"wedge_feather", 5},
                         {"wood_willow_bend", 8},  {"long_iron_lark", 8},   {"putter_steady_hand", 8}};
    OpenMysteryRewardsLoadData data{.mysteryBagType = BagType::platinum, .rewardedItems = {won}};
    data.previousUserClubAndBallIds = std::set<std::string>{"wood_willow_bend", "long_iron_lark"};
    return ViewData(std::move(data));
});

constexpr Seconds betweenTiles = 0.08s;
constexpr float sizeOfCurrentDot = 1.36f;

}

void OpenMysteryRewardsModalController::describe(Fields<OpenMysteryRewardsModalController>& f) {
    using M = OpenMysteryRewardsModalController;
    f.inherit<UIScreen>();
    f("bag", &M::bag), f("single", &M::single), f("summary", &M::summary), f("dots", &M::dots), f("tiles", &M::tiles);
    f("showAllButton", &M::showAllButton), f("bagImage", &M::bagImage), f("bagTitle", &M::bagTitle);
    f("insideLabel", &M::insideLabel), f("nextLabel", &M::nextLabel), f("card", &M::card), f("burst", &M::burst);
    f("dot", &M::dot), f("tile", &M::tile);
    f.method("onRewardPress", &M::onRewardPress);
    f.method("showAll", &M::showAll);
}

void OpenMysteryRewardsModalController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                                  const ViewData& restoreState) {
    const auto* opened = data.as<LoadData>();
    if (!opened) return loadPromise.reject(std::invalid_argument("There is no bag to open"));
    const RewardedItem all = together(opened->rewardedItems);
    rewards = revealOrder(all, opened->previousUserClubAndBallIds);
    showBag(*opened);
    tellAnalytics(*opened, all);
    for (std::size_t i = 0; i < rewards.size(); ++i) dot.instantiate(dots.get());
    enter(Stage::Closed);
    UIScreen::beginLoad(loadPromise, data, restoreState);
}

void OpenMysteryRewardsModalController::showBag(const LoadData& data) {
    const bool holdsSpecialPins = data.storeItemType == "specialPinPack";
    const BagType type = holdsSpecialPins ? BagType::special : data.mysteryBagType.value_or(BagType::bronze);
    const char* folder =
        holdsSpecialPins || data.storeItemType == "pinPack" ? "Images/bags/pinBag_" : "Images/bags/mysteryBag_";
    (void)bagImage->setResourceImageDefaultOnFail(folder + std::string(enumText(type)));
    if (!data.bagImageUrl.empty()) bagImage->setImageUrl(data.bagImageUrl).catchError([](const Failure&) {});
    bagTitle->setText(BagTypeUtil::getBagTypeDisplayName(type));
    insideLabel->setText(translate("openMystery", "inside", {{"value", std::to_string(rewards.size())}}));
}

void OpenMysteryRewardsModalController::onRewardPress() {
    switch (stage) {
        case Stage::Closed:
        case Stage::Revealing:
            if (shown < rewards.size()) return reveal(shown++);
            return showAll();
        case Stage::Summary: return dismiss();
    }
}

void OpenMysteryRewardsModalController::showAll() {
    if (stage == Stage::Summary) return;
    enter(Stage::Summary);
    fillSummary();
    UISounds::playSfx("UI_BagReceived");
}

void OpenMysteryRewardsModalController::enter(Stage next) {
    stage = next;
    bag->setActive(stage == Stage::Closed);
    single->setActive(stage == Stage::Revealing);
    summary->setActive(stage == Stage::Summary);
    dots->setActive(stage == Stage::Revealing && rewards.size() > 1);
    showAllButton->setActive(stage == Stage::Revealing && shown < rewards.size());
    nextLabel->setText(stage == Stage::Closed      ? translate("openMystery", "open")
                       : stage == Stage::Revealing ? translate("openMystery", "next")
                                                   : translate("common", "collect"));
}

void OpenMysteryRewardsModalController::reveal(std::size_t index) {
    enter(Stage::Revealing);
    card->setData(rewards[index]);
    card->turnOver();
    burst->play();
    UISounds::playSfx("UI_ClaimReward");
    for (std::size_t i = 0; i < dots->children().size(); ++i) {
        Node& ball = *dots->children()[i];
        ball.setLocalScale(Vec3(i == index ? sizeOfCurrentDot : 1));
        if (auto* picture = ball.get<Picture>()) picture->setAlpha(i <= index ? 1 : 0.4f);
    }
}

void OpenMysteryRewardsModalController::fillSummary() {
    Seconds wait{0};
    for (auto& reward : rewards) {
        Node& made = tile.instantiate(tiles.get());
        auto* small = made.get<MysteryRewardController>();
        small->setData(reward);
        made.setLocalScale(Vec3(0));
        callLater(small, wait, [small] {
            small->node().setLocalScale(Vec3(1));
            small->turnOver();
            UISounds::playSfx("UI_BagPrizeReceived");
        }).onRealTime();
        wait += betweenTiles;
    }
}

void OpenMysteryRewardsModalController::tellAnalytics(const LoadData& data, const RewardedItem& all) const {
    const std::string type = data.mysteryBagType ? std::string(enumText(*data.mysteryBagType)) : "N/A";
    auto tell = [&](const char* kind, const std::string& item, std::int64_t amount) {
        if (amount <= 0) return;
        AnalyticsUtils::post("claim-bag-rewards", {{"BAG_TYPE", type},
                                                   {"REWARD_TYPE", kind},
                                                   {"REWARD_ITEM", item},
                                                   {"REWARD_AMOUNT", amount},
                                                   {"LOCATION_OPENED", data.locationOpened},
                                                   {"SOURCE", data.rewardSource}});
    };
    for (auto& pack : all.ballCardPacks) tell("ball", pack.ball, pack.count);
    for (auto& pack : all.clubCardPacks) tell("club", pack.club, pack.count);
    for (auto& pack : all.pinCardPacks) tell("pin", pack.pin, pack.count);
    for (auto& [pin, count] : all.specialPins) tell("specialPin", std::string(enumText(pin)), count);
    tell("currency", "VIRTUAL_CURRENCY", all.virtualCoins);
    tell("currency", "PREMIUM_CURRENCY", all.premium);
    if (data.locationOpened != "lucky-shot" && data.locationOpened != "battle" && data.locationOpened != "tournament")
        return;
    std::string name = type;
    if (data.mysteryBagType) name[0] = char(std::toupper(static_cast<unsigned char>(name[0])));
    AnalyticsUtils::post("award-bag", {{"SOURCE", data.locationOpened}, {"TYPE", name}});
}

}
