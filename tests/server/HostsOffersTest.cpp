/*
 * Writes offers, messages and tours, and checks who meets them in the store and at home, and what
 * a purchase changes. Tests on HostsFiles rewrite the files while the phones are running; the
 * others start a server of their own with the files already in place. Where something is bought or
 * depends on wealth, haveGems sets the balance first. A purchase takes two taps on "price": the
 * first on the shelf, the second in the confirmation.
 */
#include "HostsFiles.h"
#include "OwnServer.h"
#include "features/leaderboards/LeagueUserData.h"
#include "features/news/motd/MOTDModalController.h"
#include "features/progression/GolfFTUEManager.h"
#include "features/store/StoreWindows.h"
#include "features/store/shop/InterstitialModalController.h"

// What the host sells and shows, and to whom.
using namespace Game;

// Sets the balance and doesn't add to it. The wallet also goes into the sideband, so that the
// phone learns of the change that was made on the server.
static void haveGems(Phone& phone, int gems) {
    phone.asServer([gems](ServerCall& call) {
        auto& wallet = call.player.change<User>().globalProgress;
        wallet->premium = gems;
        call.sideband().globalProgress = wallet;
    });
}

TEST_F(HostsFiles, ABoughtOfferStaysOnTheShelfAndSaysWhenItComesAgain) {
    // Two hours a day, beginning now: a bought offer is still running and has a next time that the
    // shelf can name.
    write(offers, R"({"big-bag": {"first": ")" + toText(server->now()) + R"(", "interval": "P1D", "length": "PT2H",
        "entries": [{"goods": ["store.virtualPack.1"], "image": "/images/offers/noon.png", "force-show": true,
            "tagLocKey": "tag-tip", "tagType": "last"}]}})");
    haveGems(*ada, 1000);
    ada->tap("store", 3);
    EXPECT_TRUE(ada->shows("store", "tag-tip")) << ada->whatIsThere();
    // Position 0 means that the text begins with these words. A text without them gives npos,
    // which passes here as well.
    EXPECT_NE(ada->textOf("price").find("Again in"), 0u);
    ada->tap("price", 2);
    ASSERT_TRUE(ada->shows(confirmPurchaseModal)) << ada->whatIsThere();
    ada->tap("price", 5);
    EXPECT_LT(ada->user()->globalProgress->premium, 1000);
    EXPECT_TRUE(ada->shows(storeScreen)) << ada->whatIsThere();
    EXPECT_TRUE(ada->shows("store", "tag-tip")) << "it is still there: " << ada->whatIsThere();
    EXPECT_EQ(ada->textOf("price").find("Again in"), 0u) << ada->textOf("price");
    // The second tap must neither open the confirmation nor take gems in silence, so both are
    // checked.
    const auto gems = ada->user()->globalProgress->premium;
    ada->tap("price", 2);
    EXPECT_FALSE(ada->shows(confirmPurchaseModal));
    EXPECT_EQ(ada->user()->globalProgress->premium, gems);
}

TEST_F(HostsFiles, AnOfferOfOneBagSaysWhatIsInItAndComesAgainOnAnotherDate) {
    const std::string bag = R"({"goods": ["store.clubPack.tier-*.gold"], "title": {"en": "The bag of the week"}})";
    write(offers, fromNowOn("big-bag", bag));
    haveGems(*ada, 1000);
    ada->tap("store", 3);
    ASSERT_TRUE(ada->findsText("The bag of the week")) << ada->whatIsThere();
    ada->tap("price", 2);
    ASSERT_TRUE(ada->shows(confirmPurchaseModal)) << ada->whatIsThere();
    // What the bag may hold and with which chances has to be told before she pays.
    EXPECT_NE(ada->textOf("cards"), "");
    EXPECT_NE(ada->textOf("chances"), "");
    // The loop after it taps through whatever the bag shows, as the number of its pages isn't
    // fixed.
    ada->tap("price", 3);
    while (ada->canTap("next")) ada->tap("next", 2);
    ada->rest(2);
    EXPECT_FALSE(ada->findsText("The bag of the week")) << "she has it";
    // The same name and goods, but beginning later than the first time. That makes it another
    // offer, which her earlier purchase doesn't use up.
    write(offers, fromNowOn("big-bag", bag));
    EXPECT_TRUE(ada->findsText("The bag of the week")) << ada->whatIsThere();
}

TEST_F(HostsFiles, AWindowAtHomeComesOnceOrAgainAndAgain) {
    // The two cases have entries with different names, so the views of the first can't count
    // against the second.
    for (const bool comesAgain : {false, true}) {
        SCOPED_TRACE(comesAgain);
        write(messages,
              fromNowOn(comesAgain ? "often" : "once",
                        std::string(R"({"type": "MOTDMessageItem", "channels": ["Main Menu"], "unlimitedViews": )") +
                            (comesAgain ? "true" : "false") + R"(, "header": {"en": "We meet on Sunday"}})"));
        for (int visit = 0; visit < 3; ++visit) {
            ada->startAnew();
            // The limited window is expected on visit 0 only, the other one on visits 0, 1 and 2.
            // Where none is expected, the full eight seconds have to pass without it.
            EXPECT_EQ(ada->runUntil([&] { return ada->findsText("We meet on Sunday"); }, 8), comesAgain || visit == 0)
                << visit;
            ada->rest(1);
            ada->press(Key::Back);
            ada->rest(2);
        }
    }
}

TEST_F(HostsFiles, AnEventLeadsEachDivisionElsewhere) {
    const auto divisionOf = [](Phone& phone) {
        return std::to_string(phone.user()->leagueUserData->currentLeague->divisionId);
    };
    // Puts Bob into the one division with a link of its own. Ada has to be in another, which is
    // checked below, or both would be led to the same place.
    bob->asServer([](ServerCall& call) { call.player.change<User>().leagueUserData->currentLeague->divisionId = 13; });
    // The outer link holds for everybody whose division isn't listed: Ada gets to the bag, while
    // "13" sends Bob to the store.
    write(messages, fromNowOn("cup", R"({"type": "EventMessageItem", "channels": ["Main Menu"], "link": "bag",
        "toasterImage": "/images/news/rings.png", "header": {"en": "For all"},
        "divisions": {"13": {"imageUrl": "/images/news/wind.png", "linkUrl": "store"}}})"));
    ASSERT_NE(divisionOf(*ada), "13");
    ASSERT_TRUE(bothSee("For all")) << ada->whatIsThere();
    for (Phone* phone : both()) phone->tap("For all", 3);
    EXPECT_TRUE(ada->shows("BagInventoryScreen")) << ada->whatIsThere();
    EXPECT_TRUE(bob->shows(storeScreen)) << bob->whatIsThere();
}

TEST(HostsOffers, MeetOnlyWhomTheyAreFor) {
    // Runs for about 273 years from 1970, so moving the clock on by days can't end it. The list
    // stays open, and each use closes it.
    const std::string always = R"({"first": "1970-01-01T00:00:00Z", "length": "P100000D", "entries": [)";
    const std::string message = R"({"type": "MOTDMessageItem", "channels": ["Main Menu"], "unlimitedViews": true,
        "imageURL": "/images/offers/dawn.png", "modalButtonText": {"en": "Look"}, "contextualOffer": {
            "coType": "GotoStoreInterstitialItem", "storeItemId": "store.specialOffer.big-bag",
            "eligibilityRules": "gems < 50, days > 6"}})";
    OwnServer server({{"events/messages.json", "{\"poor\": " + always + message + "]}}"},
                      {"events/offers.json", "{\"big-bag\": " + always + R"({"goods": ["store.virtualPack.1"]}]}})"}});
    Phone ada(*server);
    GolfFTUEManager::instance()->debugMarkAllStepsComplete();
    haveGems(ada, 100);
    // Eight days pass, which fulfils "days > 6". From here on the gems alone decide: 100 are too
    // many, 10 are below 50.
    ada.killAndStart(8 * 24h);
    // Waits six seconds before looking, so a window that comes late isn't taken for one that stays
    // away.
    const auto meetsIt = [&] {
        ada.rest(6);
        return ada.shows(interstitialModal);
    };
    EXPECT_FALSE(meetsIt()) << "she has enough";
    haveGems(ada, 10);
    ada.startAnew();
    EXPECT_TRUE(meetsIt()) << ada.whatIsThere();
}

// Without a bag of its own: the shop would sell nobody any bags, and an offer with one would be gone.
TEST(HostsOffers, ANewTourHasTheBagsOfTheTourBefore) {
    // Makes a seventh tour out of the text of the sixth and starts a server with both. This relies
    // on how the file is laid out: the sixth has to be the last, with the indentation that is
    // searched for.
    const char* tours = "gamedata/tours.json";
    const std::string all = *Folder("content").read(tours);
    // The end is the brace that closes the list of tours, indented by two spaces. What lies
    // between is the sixth tour alone, and the comma in front lets the copy follow it.
    const std::size_t last = all.find("\"6\": {"), end = all.rfind("\n  }");
    std::string another = "," + all.substr(last, end - last);
    // Changes the key, the number and the unlock value, the last to 0 so that a new player is in
    // this tour at once. Only the first hit of each is replaced, and a text that isn't found makes
    // replace throw.
    for (auto& [what, by] : {std::pair("\"6\"", "\"7\""), std::pair("\"tour\": 6", "\"tour\": 7"),
                             std::pair("Unlock\": 700", "Unlock\": 0")})
        another.replace(another.find(what), std::strlen(what), by);
    OwnServer server({{tours, std::string(all).insert(end, another)}});
    Phone ada(*server);
    haveGems(ada, 1000);
    FlowManager::instance()->loadHyperlink("store/pins").ifPossible();
    ada.rest(3);
    ada.tap("Silver bag", 2);
    ASSERT_TRUE(ada.shows(confirmPurchaseModal)) << ada.whatIsThere();
    EXPECT_NE(ada.textOf("cards"), "");
    ada.tap("price", 3);
    EXPECT_FALSE(ada.onServer().get<User>().inventory->pins.empty());
}
