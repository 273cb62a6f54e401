#include "features/equipment/MasteryPinEntryController.h"

#include "Phone.h"
#include "engine/blueprint/Blueprint.h"
#include "features/store/server/Rewards.h"
#include "ui/views/UIManager.h"

using namespace Game;

namespace {

struct MasteryPinEntry : testing::Test {
    Phone phone;
    std::string answers;  // "yes no "
    MasteryPinEntryController& entry =
        *Blueprint::load(phone.world, "Components/MasteryPinEntry")
             ->instantiate(&UIManager::instance()->getUILayer(LayerType::Notification)->node())
             .get<MasteryPinEntryController>();

    void ask(MasteryPinEntryController::LoadData play) {
        phone.rest();
        entry.initialize([this](bool usesPins) { answers += usesPins ? "yes " : "no "; }, play);
        phone.rest();
    }
    void confirm() {
        entry.askForMasteryPin();
        phone.rest();
    }
    void give(int masteryPins) {
        RewardedItem things;
        things.masteryPins = masteryPins;
        phone.asServer([&](ServerCall& call) { giveReward(call, things); });
    }
    bool isPreferred() { return phone.onServer().get<User>().clientSettings->useMasteryPinsPreference; }
};

}

TEST_F(MasteryPinEntry, WithTooFewPinsMoreAreOfferedAndThePlayerConfirmsAgain) {
    give(2);
    ask({.masteryPinCost = 3});
    EXPECT_EQ(phone.textOf("currentMasteryPinsText"), "2");
    phone.tap("useMasteryPinToggle");
    EXPECT_TRUE(isPreferred()) << "it is remembered";
    confirm();
    EXPECT_EQ(answers, "");
    EXPECT_TRUE(phone.shows("pins", "mastery.recharge-body"));
    give(5);
    EXPECT_EQ(answers, "") << "more pins alone enter nothing";
    EXPECT_TRUE(phone.canTap("useMasteryPinToggle"));
    confirm();
    EXPECT_EQ(answers, "yes ");
}

TEST_F(MasteryPinEntry, WhoWantsNoPinsIsNotAskedAgain) {
    give(1);
    ask({.masteryPinCost = 3});
    phone.tap("useMasteryPinToggle");
    confirm();
    phone.tapText("pins", "mastery.use-skip");
    EXPECT_EQ(answers, "no ");
    EXPECT_FALSE(isPreferred());
    answers.clear();
    ask({.masteryPinCost = 3, .showVc = false});
    EXPECT_EQ(answers, "no ") << "without a club there is nothing to gain but coins";
}

TEST_F(MasteryPinEntry, PinsCanBeUsedOnceAndStayOff) {
    give(2);
    ask({.masteryPinCost = 1});
    phone.tap("useMasteryPinToggle");
    EXPECT_FALSE(phone.canTap("useOnce")) << "they are used each time";
    phone.tap("useMasteryPinToggle");
    phone.tap("useOnce");
    EXPECT_EQ(answers, "yes ");
    EXPECT_FALSE(isPreferred());
}

TEST_F(MasteryPinEntry, PinsBoughtForOneGameAreNotUsedInEach) {
    give(1);
    ask({.masteryPinCost = 3});
    phone.tap("useOnce");
    EXPECT_TRUE(phone.shows("pins", "mastery.recharge-body"));
    give(5);
    confirm();
    EXPECT_EQ(answers, "yes ");
    EXPECT_FALSE(isPreferred());
}
