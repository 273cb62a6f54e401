/*
 * Drives the question whether mastery pins are used for a game, on a simulated phone with a server
 * behind it. A test gives pins, calls ask() with the cost, taps, and calls confirm(); what the
 * controller decides arrives in answers. The lasting preference is read from the server, apart
 * from the answer for this one game. The last test goes on into the store, with prices of its own.
 */
#include "features/equipment/MasteryPinEntryController.h"

#include "../../../server/OwnServer.h"
#include "Phone.h"
#include "engine/blueprint/Blueprint.h"
#include "features/store/StoreWindows.h"
#include "features/store/server/Rewards.h"
#include "ui/views/UIManager.h"

using namespace Game;

namespace {

struct MasteryPinEntry : testing::Test {
    // The options are for the last test, which needs a phone on a server of its own.
    explicit MasteryPinEntry(Phone::Options options = {}) : phone(std::move(options)) {}
    Phone phone;
    // Words are appended, so the text also shows how often the callback came: "yes yes " would
    // mean twice. An empty text means that nothing is decided yet.
    std::string answers;  // "yes no "
    // Must stay below phone, whose world and notification layer are needed to build it.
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
    // Asks the server's copy of the user, so it also shows that the choice has left the phone.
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
    // Two pins do not pay for three, so the first confirmation leads to the offer and leaves the
    // question open.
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
    // Skipping the offer takes back the preference that the toggle had set just before.
    EXPECT_FALSE(isPreferred());
    answers.clear();
    // No confirm() follows: the answer has to come from initialize() alone.
    ask({.masteryPinCost = 3, .showVc = false});
    EXPECT_EQ(answers, "no ") << "without a club there is nothing to gain but coins";
}

TEST_F(MasteryPinEntry, PinsCanBeUsedOnceAndStayOff) {
    give(2);
    ask({.masteryPinCost = 1});
    phone.tap("useMasteryPinToggle");
    EXPECT_FALSE(phone.canTap("useOnce")) << "they are used each time";
    // The second tap turns the toggle off again, which lets "useOnce" be tapped.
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
    // The wish to use pins once has to outlast the offer: it still leads to "yes " here, though
    // the toggle was not touched and the preference stays off.
    confirm();
    EXPECT_EQ(answers, "yes ");
    EXPECT_FALSE(isPreferred());
}

TEST(MasteryPins, CostWhatTheHostAsksForThePlayersOwnTier) {
    std::string goods = *Folder("content").read("store/goods.json");
    const auto at = goods.find("\"masteryPins\"");
    // Replaces the text from the key to the end of its line, so the entry has to stand on one line
    // in goods.json. The same five pins now cost 25 in bronze and 20 in gold.
    goods.replace(at, goods.find('\n', at) - at, R"("masteryPins": {"columns": ["quantity", "price", "tier"],
        "rows": [[5, 25, "BRONZE"], [5, 20, "GOLD"]]},)");
    OwnServer server(OwnServer::Files{{"store/goods.json", goods}});
    // Makes the fixture usable as a local object inside a plain TEST. TestBody is pure virtual in
    // testing::Test and has to be defined for that.
    struct Player : MasteryPinEntry {
        using MasteryPinEntry::MasteryPinEntry;
        void TestBody() override {}
    } ada(Phone::Options{.server = &*server});
    Phone& phone = ada.phone;
    ada.give(1);
    phone.asServer([](ServerCall& call) {
        User& user = call.player.change<User>();
        // Exactly 20 premium: enough for the gold price, too little for the bronze one of 25.
        user.courseMastery->masteryPinTier = CourseMasteryTier::GOLD, user.globalProgress->premium = 20;
        call.sideband().courseMastery = user.courseMastery, call.sideband().globalProgress = user.globalProgress;
    });
    ada.ask({.masteryPinCost = 3});
    phone.tap("useMasteryPinToggle");
    ada.confirm();
    EXPECT_NE(phone.textOf("rechargeButton").find("20"), std::string::npos) << phone.textOf("rechargeButton");
    phone.tap("rechargeButton", 3);
    ASSERT_TRUE(phone.shows(storeScreen)) << phone.whatIsThere();
    ada.entry.node().setActive(false);  // it lies above all
    phone.tapText("store", "masteryPinPack");
    phone.tap("price", 3);
    // One pin given and five bought make 6, and 20 premium less the price of 20 leaves 0.
    EXPECT_EQ(phone.user()->courseMastery->masteryPinCount, 6) << phone.whatIsThere();
    EXPECT_EQ(phone.user()->globalProgress->premium, 0);
}
