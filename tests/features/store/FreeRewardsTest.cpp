/*
 * Plays two ways to free rewards on a Phone with a server behind it: a track of rewards for
 * watched films, and a chest that fills with won pins. The first test puts a fake film service in
 * place, writes the state of the track on the server and then taps through the screen. The second
 * gives pins through the server and reads the chest's segments from the window. Changes are
 * followed by a rest, so that the phone can catch up before it is looked at.
 */
#include "../../Phone.h"
#include "OtherServices.h"
#include "account/UserServiceApi.h"
#include "core/time/TimeUtil.h"
#include "engine/blueprint/States.h"
#include "features/ads/AdvertisingServiceApi.h"
#include "features/ads/WatchAndEarnUserData.h"
#include "features/equipment/InventoryServiceApi.h"
#include "features/store/MysteryBoxServiceApi.h"
#include "features/store/OpenMysteryRewards.h"
#include "features/store/RewardServiceApi.h"
#include "features/store/StoreServiceApi.h"
#include "features/store/boxes/PinsEarnedMysteryBox.h"
#include "features/store/rewards/FreeRewardItem.h"
#include "features/store/rewards/FreeRewardsScreenController.h"
#include "features/store/server/Rewards.h"
#include "models/FeatureRecords.h"
#include "models/GameDataServiceApi.h"
#include "server/GameServer.h"
#include "ui/views/UIManager.h"

using namespace Game;

namespace {

// Films that are always there, and end as the test says.
struct Films final : AdvertisingServiceApi, WatchAndEarnServiceApi {
    // Set by the test before each tap on the film's button; the next film ends this way.
    AdResult::ResultCode end{};
    // Counts the rewards asked for, which tells whether a film that was broken off still paid.
    int claims = 0;
    Promise<AdResult> showRewardAd(const std::string& placement) override {
        return Promise<AdResult>::resolved(AdResult{placement, end});
    }
    Promise<bool> isRewardAdReady(const std::string&) override { return Promise<bool>::resolved(true); }
    bool validate() override { return true; }
    void registerCallback(Object*, std::function<void()>) override {}
    bool isPlacementSupported(const std::string&) const override { return true; }
    Promise<RewardedItem> claimWatchAndEarnReward(const std::string&, Instant) override {
        ++claims;
        RewardedItem reward;
        // Gems and nothing else: the test expects that such a reward opens no bag window.
        reward.premium = 5;
        return Promise<RewardedItem>::resolved(reward);
    }
};

}

TEST(FreeRewards, AFilmSeenToItsEndBringsTheNextReward) {
    Phone ada;
    ada.rest(2);
    OtherServices services;
    const auto films = std::make_shared<Films>();
    // One object answers for both interfaces, so the end that the test sets and the claims it
    // counts belong to the same films.
    services.own.registerService<AdvertisingServiceApi>(films);
    services.own.registerService<WatchAndEarnServiceApi>(films);
    services.keep<UserServiceApi, InventoryServiceApi, MysteryBoxServiceApi, GameDataServiceApi, RewardServiceApi,
                  StoreServiceApi>();
    WatchAndEarnUserData::ProgressiveRewardTrackState track;
    // Index 2 means that two rewards are taken and the third is next. Starting now with a day to
    // run, the track cannot end during the test.
    track.id = "morning_walk", track.nextToClaimIndex = 2, track.startTime = TimeUtil::now(), track.duration.days = 1;
    ada.asServer([&](ServerCall& call) {
        User& user = call.player.change<User>();
        user.targetedAdsConsentState->requiresGDPRModal = false;  // the player has answered before
        user.watchAndEarnUserData = std::make_shared<WatchAndEarnUserData>();
        user.watchAndEarnUserData->progressiveRewards.emplace().currentRewardTrack = track;
        // The changed records also go into the sideband of the call, as the phone shows its own
        // state and not the server's.
        call.sideband().targetedAdsConsentState = user.targetedAdsConsentState;
        call.sideband().watchAndEarnUserData = user.watchAndEarnUserData;
    });
    ada.tap("FreeRewardsButton", 2);
    std::string seen;  // of seven places for five rewards
    const UIView& screen = *UIManager::instance()->getUILayer(LayerType::Popups)->getCurrentView();
    // Hidden places are included, so each of the seven has its letter and the string shows where
    // the gaps are.
    for (auto* item : screen.node().findAllBelow<FreeRewardItem>(Inactive::Include)) {
        const auto* states = item->node().get<States>();
        seen += !item->node().isActive()           ? "-"
                : states->current() == "onWatched" ? "w"
                : states->current() == "onWatch"   ? "n"
                                                   : "l";
    }
    // Read by place: two watched in the first and fourth, the next one in the fifth, two locked
    // after it, and two places left out, which fits five rewards with index 2.
    EXPECT_EQ(seen, "w--wnll");
    ada.drag("claimReward", {0, -600});
    // The film that is broken off has to come first: claims is then 0 and grows to 1 with the one
    // seen to its end. The other way round, the first claim would still be counted when none is
    // expected.
    for (auto end : {AdResult::ResultCode::USER_CANCELLED, AdResult::ResultCode::USER_SEEN}) {
        films->end = end;
        ada.tap("watchButton", 2);
        const bool isSeen = end == AdResult::ResultCode::USER_SEEN;
        EXPECT_EQ(films->claims, isSeen);
        EXPECT_FALSE(ada.shows(openMysteryRewardsModal)) << "gems alone fly to the wallet";
        EXPECT_EQ(ada.shows(genericModal), !isSeen);
        // The message after a broken-off film has to be closed before the button can be tapped for
        // the second one.
        if (!isSeen) ada.tap("closeButton", 2);
    }
}

TEST(PinChest, FillsWithThePinsWonAndOpensWhenItIsFull) {
    Phone ada;
    ada.rest(2);
    const auto view = loadWindow(freeRewardsScreen);
    ada.rest(1);
    ASSERT_TRUE(view.isResolved());
    auto& chest = *view.value()->node().findBelow<PinsEarnedMysteryBox>();
    const int needed = getService<UserServiceApi>().getPinsRequired();
    // Counts the filled segments and checks each time that the chest has as many segments as pins
    // are needed.
    auto filled = [&] {
        const auto all = chest.node().findAllBelow<PinChestSegment>();
        EXPECT_EQ(int(all.size()), needed);
        return std::ranges::count_if(all, [](auto* segment) { return segment->isFilled(); });
    };
    // The pins are won on the server, as in a match, and the rest gives the open chest time to
    // show them.
    auto win = [&](int pins) {
        ada.asServer([pins](ServerCall& call) {
            Reward reward;
            reward.pinsEarned = pins;
            giveReward(call, reward);
        });
        ada.rest(1);
    };
    // One pin short of full, so that the last win alone decides. With 10 needed the count goes 9,
    // 8, 9, and the chest may be claimed at 10.
    win(needed - 1);
    EXPECT_EQ(filled(), needed - 1);
    // Taking off a pin and putting one on must cancel out, and must not make the chest claimable.
    chest.removeLastPin();
    EXPECT_EQ(filled(), needed - 2);
    chest.manualAddPin();
    EXPECT_EQ(filled(), needed - 1);
    EXPECT_FALSE(chest.getIsClaimable());
    win(1);
    EXPECT_TRUE(chest.getIsClaimable());
    ada.tap("button", 2);
    EXPECT_TRUE(ada.shows(openMysteryRewardsModal)) << ada.whatIsThere();
    EXPECT_EQ(ada.user()->numberOfPinsEarned, 0) << "it fills anew";
}
