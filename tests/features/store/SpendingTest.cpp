/*
 * Checks what players see when they can't pay, on two levels. PoorPlayer drives a whole phone
 * against a server: the state is written on the server, the phone starts anew to load it, and then
 * buttons are tapped as a player would. SpendingTest calls spend() and tellFailure() directly on a
 * small view fixture, with a user and an analytics service of its own, and looks at the popup, the
 * promise and the event that come of it.
 */
#include "features/store/Spending.h"

#include "Phone.h"
#include "account/OnePlayer.h"
#include "core/AnalyticsServiceApi.h"
#include "features/store/MysteryBoxUserData.h"
#include "features/store/StoreWindows.h"
#include "features/store/server/Rewards.h"
#include "models/User.h"
#include "server/GameServer.h"
#include "ui/modals/TellFailure.h"
#include "ui/views/FlowManager.h"
#include "ui/views/ViewFixture.h"

using namespace Game;

namespace {

constexpr const char *clubId = "driver_long_morning", *clubName = "Long Morning";

// A player who has ten coins, and something to spend more on everywhere.
struct PoorPlayer : testing::Test {
    Phone phone;

    // Prepares the player on the server in one attempt, then starts the phone anew so that it
    // loads the result. The bag must be won first, because the lines after it change entry 0.
    void SetUp() override {
        const Failure failure = phone.server.attempt("a test", [&] {
            ServerCall& call = phone.server.callOf(phone.server.player(phone.user()->id));
            EXPECT_TRUE(winBag(call, {BagType::silver, 1}));
            User& user = call.player.change<User>();
            auto& bag = *user.mysteryBoxUserData->entries[0];
            // Unlocked but not ready for another hour, so its window has a price to ask for
            // opening it now.
            bag.locked = false, bag.openTime = call.server.now() + 1h;
            user.globalProgress->virtualCoins = 10, user.globalProgress->premium = 0;
            // The points are there for the next level, so the coins alone stand in the way.
            user.inventory->clubs[clubId] =
                std::make_shared<InventoryClub>(InventoryClub{.clubId = clubId, .level = 1, .upgradePoints = 5});
        });
        ASSERT_FALSE(failure) << failure.message();
        phone.startAnew();
    }
    std::int64_t coins() { return phone.onServer().get<User>().globalProgress->virtualCoins; }
};

// Keeps the events about missing funds and drops the others, so a test can count them.
struct Analytics final : AnalyticsServiceApi {
    void postGeneralEventWithDefaultUser(const std::string& name, const AnalyticsParameters& event) override {
        if (name == "insufficient-funds") told.push_back(event);
    }
    std::vector<AnalyticsParameters> told;
};

struct SpendingTest : ViewFixture {
    std::shared_ptr<OnePlayer> player = std::make_shared<OnePlayer>();
    std::shared_ptr<Analytics> analytics = std::make_shared<Analytics>();

    SpendingTest() {
        player->user->globalProgress = std::make_shared<GlobalProgress>();
        auto& services = managers.add<ServiceLocator>();
        services.registerService<UserServiceApi>(player);
        services.registerService<AnalyticsServiceApi>(analytics);
    }
    // Path of the popup on top, or an empty string when there is none. The tables below use the
    // empty string in the same sense.
    std::string popup() {
        const UIView* shown = ui.getUILayer(LayerType::Popups)->getCurrentView();
        return shown ? shown->path : "";
    }
};

}

// Goes to each place where something is paid for, taps the price with too few coins, closes the
// offer and taps again. A place that stays blocked after the first refusal fails on the second
// tap.
TEST_F(PoorPlayer, IsLedToMoreWhereverTheyPay) {
    const struct {
        const char* what;
        std::function<void()> go;
        const char *button, *again;  // the second time in a window of its own
    } places[] = {
        {"a match", [&] { phone.play("headToHeadButton"); }, "playFlag", "playFlag"},
        {"a round",
         [&] {
             FlowManager::instance()->loadHyperlink("tournaments/challenge/Whisper_Sprint");
             phone.rest(3), phone.tap("priceButton");
         },
         "fee", "fee"},
        {"a club", [&] { phone.tap("bag"), phone.tap(clubName); }, "upgradeButton", "upgradeButton"},
        {"a bag", [&] { phone.tap("bagButton"); }, "priceButton", "priceButton"},
    };
    for (auto& place : places) {
        SCOPED_TRACE(place.what);
        World::Scope inHand(phone.world);
        place.go();
        phone.rest(2);
        phone.tap(place.button);
        // Has to stop the test when it fails, since the next tap needs this window's close button.
        ASSERT_TRUE(phone.shows(oocModal)) << phone.whatIsThere();
        phone.tap("closeButton");
        phone.tap(place.again);
        EXPECT_TRUE(phone.shows(oocModal)) << "they may try again: " << phone.whatIsThere();
        // Two refused attempts must not have cost anything.
        EXPECT_EQ(coins(), 10);
        // Clears the windows and returns to the main menu, where the path to the next place
        // begins.
        UIManager::instance()->getUILayer(LayerType::Popups)->unloadAndHideAllViews();
        FlowManager::instance()->loadFrontEndScreen(mainMenuScreen);
        phone.rest(2);
    }
}

// The server knows that the player's coins are gone; the phone doesn't.
TEST_F(PoorPlayer, HearsThatTheirClubDidNotRise) {
    // With 1000 coins loaded by the restart, the phone's own check lets the upgrade through. The
    // server's copy is emptied only when the club's window is already open, so the refusal has to
    // come from the server and shows as a transaction error, not as the offer of more coins.
    auto& user = phone.onServer().change<User>();
    user.globalProgress->virtualCoins = 1000;
    phone.startAnew();
    phone.tap("bag");
    phone.tap(clubName);
    phone.onServer().change<User>().globalProgress->virtualCoins = 0;
    phone.tap("upgradeButton");
    EXPECT_TRUE(phone.shows("store", "transaction-error.title")) << phone.whatIsThere();
}

TEST_F(SpendingTest, LeadsToWhatIsMissingAndTellsWhatFor) {
    using enum CurrencyType;
    player->user->globalProgress->virtualCoins = 100;
    // The wallet holds 100 coins. A price of 100 just fits, 101 is one short. Real money passes
    // without a look at the wallet. Tickets that are missing bring up a plain message, as no offer
    // follows for them.
    const struct {
        CurrencyPrice price;
        const char* window;
    } cases[] = {{{100, Virtual}, ""},
                 {{4.99f, RealMoney}, ""},
                 {{101, Virtual}, oocModal},
                 {{1, Premium}, oocModal},
                 {{1, SponsorshipTicketsBattle}, genericModal}};
    for (auto& [price, window] : cases) {
        SCOPED_TRACE(std::string(enumText(price.currency)) + " " + std::to_string(price.price));
        // The service is shared by the rows, so events of the row before would be counted again.
        analytics->told.clear();
        const auto paid = spend(&ui, price, {.on = "battle", .type = "entry_fee"});
        run(1);
        EXPECT_EQ(popup(), window);
        // A row without a window is paid at once. With a window the promise stays open until the
        // player decides.
        EXPECT_EQ(paid.isResolved(), !*window);
        // Compared as text; two character pointers would be compared by address.
        const bool isOffered = window == std::string_view(oocModal);
        // The flag serves as a number: one event when more is offered, otherwise none.
        ASSERT_EQ(analytics->told.size(), isOffered);
        if (isOffered) {
            auto& told = analytics->told[0];
            EXPECT_EQ(told.at("ITEM_NAME").asText() + told.at("ITEM_TYPE").asText(), "battleentry_fee");
            EXPECT_EQ(told.at("PURCHASE_LOCATION").asText(), "Menus");
            // The shortfall is 101 - 100 = 1 for the coins and 1 - 0 = 1 for the premium currency,
            // so one value serves both rows.
            EXPECT_EQ(told.at("CURRENCY_SHORTFALL").toJson().asDouble(), 1);
        }
        // Closing the window is the player's no, and it must reject the open promise. A price that
        // was paid stays resolved.
        ui.getUILayer(LayerType::Popups)->unloadAndHideAllViews();
        run(1);
        EXPECT_EQ(paid.isRejected(), bool(*window));
    }
}

TEST_F(SpendingTest, AFailureIsToldUnlessItWasCalledOff) {
    const std::runtime_error broken("no answer");
    // What counts is the cause at the end of the chain. A NonFatalException around a real error is
    // told, one that stands alone or wraps only its own kind is not, and neither is an aborted
    // download.
    const struct {
        Failure failure;
        bool isTold;
    } cases[] = {{broken, true},
                 {NonFatalException("the view did not load", broken), true},
                 {NonFatalException("closed"), false},
                 {NonFatalException("nothing came of it", NonFatalException("closed")), false},
                 {DownloadAbortedException(), false}};
    for (auto& [failure, isTold] : cases) {
        Promise<>::rejected(failure).catchError(tellFailure);
        run(1);
        EXPECT_EQ(popup(), isTold ? genericModal : "") << failure.message();
        // Without this a popup of one row would still be there for the next, which may expect
        // none.
        ui.getUILayer(LayerType::Popups)->unloadAndHideAllViews();
        run(1);
    }
}
