/*
 * Checks how store items become shelves, and how special offers appear, end and take turns. Small
 * helpers build items in memory, and the results are flattened to strings of ids, so that one
 * comparison covers both the choice and the order. Shelves are worked out from the items, a list
 * of ids to show in spite of their hidden flag, the player's records and a fixed time. Offer
 * states are written into the items themselves, while the rotation keeps what it must remember in
 * the settings.
 */
#include "features/store/shop/StoreShelves.h"

#include <gtest/gtest.h>

#include "features/equipment/CourseMasteryUserData.h"
#include "features/store/shop/OfferRotation.h"

using namespace Game;

namespace {

constexpr Instant noon{std::chrono::hours(500'000)};

// Both hidden flags start alike, so the item looks as if no offer state had been applied to it
// yet.
StoreItem item(const std::string& id, const char* type, bool isHidden = false) {
    auto made = std::make_shared<StoreItemDefn>();
    made->storeItemId = id;
    made->storeItemType = type;
    made->metadata = StoreItemDefn::MetaData{.hidden = isHidden, .origHidden = isHidden};
    return made;
}
StoreItem balls(const std::string& id, const std::string& ball) {
    auto made = item(id, StoreItemType::BALL_PACK);
    made->metadata->ballId = ball;
    return made;
}
StoreItem offer(const std::string& id, int priority, std::optional<Instant> end = {}) {
    auto made = item(id, StoreItemType::SPECIAL_OFFER);
    made->metadata->priority = priority;
    made->expirationDT = end;
    return made;
}

// A space follows each id, the last one too, which is why the expected texts end in one.
std::string idsOf(const StoreItems& items) {
    std::string ids;
    for (auto& each : items) ids += each->storeItemId + " ";
    return ids;
}
// A missing shelf reads "none", so a failed comparison tells it apart from a shelf that is there
// but empty.
std::string idsIn(const std::vector<StoreShelf>& shelves, StoreSection section) {
    const auto found = std::ranges::find(shelves, section, &StoreShelf::section);
    return found == shelves.end() ? "none" : idsOf(found->items);
}

struct StoreShelves : testing::Test {
    // The order of these members counts: the scope needs the world, and the user's records are
    // made while the scope is in force. They are destroyed in reverse, so the scope ends before
    // its world does.
    World world;
    World::Scope scope{world};
    User user;
    StoreShelves() { user.makeMissingRecords(); }
};

}

TEST_F(StoreShelves, StandInOneOrderAndShowWhatCanBeBoughtNow) {
    StoreItems items{item("coins", StoreItemType::VIRTUAL_PACK),
                     balls("dew-5", "dewdrop"),
                     balls("dew-20", "dewdrop"),
                     balls("moon-5", "full_moon"),
                     item("gold-pins", StoreItemType::MASTERY_PIN_PACK),
                     item("pins", StoreItemType::PIN_PACK),
                     item("secret", StoreItemType::CLUB_PACK, true),
                     offer("ended", 0, noon - 1s),
                     offer("this-second", 0, noon),
                     item("forced", StoreItemType::SPECIAL_OFFER, true),
                     item("hidden", StoreItemType::SPECIAL_OFFER, true)};
    // Index 4 is "gold-pins"; an item put in before it would move the lock to another one.
    items[4]->metadata->lockedMastery = "gold";
    // The offer that ended a second ago drops out and the one that ends at this very instant still
    // stands. Of the two hidden offers only the one named here comes back.
    auto shelves = shelvesOf(items, {"forced"}, user, noon);
    std::vector<StoreSection> order;
    for (auto& shelf : shelves) order.push_back(shelf.section);
    using enum StoreSection;
    // Coins are first in the list but last here, so the order of the shelves is not that of the
    // items. The hidden club pack is the only item of its type, and no shelf is left for it.
    EXPECT_EQ(order, (std::vector{SPECIAL_OFFER, BALLS, PINS, COINS}));
    EXPECT_EQ(idsIn(shelves, SPECIAL_OFFER), "this-second forced ");
    EXPECT_EQ(idsIn(shelves, BALLS), "dew-5 moon-5 ") << "one card for each ball";
    EXPECT_EQ(idsIn(shelves, PINS), "pins ");

    user.courseMastery = std::make_shared<CourseMasteryUserData>();
    user.courseMastery->masteryPinTier = CourseMasteryTier::GOLD;
    // The same items are used again, so only the player's new tier can have brought the locked
    // pins in.
    EXPECT_EQ(idsIn(shelvesOf(items, {}, user, noon), PINS), "gold-pins pins ");
}

TEST_F(StoreShelves, FollowThePlayersOwnOffers) {
    using enum OfferState::EligibilityState;
    const auto day = readPeriod("P1D");
    const struct {
        bool isHidden;
        OfferState state;
        bool isShown;
        // A duration counts from the start in the store: 23 hours ago plus one day leaves one
        // hour, while 24 hours ago ends exactly now and is already over. A hidden offer needs both
        // the active state and a start; one that is not hidden shows without them, unless it waits
        // for its reset.
        std::optional<Instant> end;
    } cases[] = {
        {true, {.eligibilityState = ACTIVE, .storeStartTime = noon - 23h, .durationInStore = day}, true, noon + 1h},
        {true, {.eligibilityState = ACTIVE, .storeStartTime = noon - 24h, .durationInStore = day}, false, {}},
        {true, {.eligibilityState = READY, .storeStartTime = noon - 1h, .durationInStore = day}, false, {}},
        {true, {.eligibilityState = ACTIVE, .durationInStore = day}, false, {}},
        {false, {.eligibilityState = READY, .durationInStore = day}, true, {}},
        {false, {.eligibilityState = WAITING_FOR_RESET}, false, {}},
        {false, {.eligibilityState = ACTIVE}, true, {}},
        {true, {.eligibilityState = ACTIVE}, false, {}},
    };
    user.store = std::make_shared<Store>();
    for (auto& each : cases) {
        SCOPED_TRACE(&each - cases);
        const StoreItems items{item("mine", StoreItemType::SPECIAL_OFFER, each.isHidden)};
        user.store->offers["mine"] = each.state;
        // The first pass may overwrite the hidden flag, as in the first case, which turns it from
        // true to false. The second pass must still reach the same answer from the changed item.
        for (int again = 0; again < 2; ++again) applyOfferStates(items, user, noon);
        EXPECT_EQ(items[0]->metadata->hidden, !each.isShown);
        EXPECT_EQ(items[0]->expirationDT, each.end);
    }
}

TEST(OfferRotation, ShowsTheNextOfferWithEachStartAndBeginsAnewAfterAPause) {
    using enum OfferRotation::Opening;
    const StoreItems offers{offer("none", 0), offer("b", 2), offer("a", 1), offer("c", 2)};
    GlobalSettings settings;
    // Each call makes a new rotation, so whatever carries over from one call to the next has to
    // come from the settings.
    const auto open = [&](Instant now, OfferRotation::Opening opening, const StoreItems& sold) {
        OfferRotation rotation;
        rotation.begin(settings, now, std::chrono::hours(24));
        const std::string first = rotation.choose(settings, sold, opening);
        const bool isSaved = rotation.takeChange(settings);
        rotation.choose(settings, sold, Later);
        EXPECT_FALSE(rotation.takeChange(settings)) << "each rebuild would save the settings again";
        return first + (isSaved ? " saved" : "");
    };
    EXPECT_EQ(open(noon, FirstOfThisStart, offers), "a saved");
    EXPECT_EQ(settings.specialOfferPriorityResetCooldown, noon + 24h);
    EXPECT_EQ(open(noon + 1h, Later, offers), "a");
    EXPECT_EQ(open(noon + 2h, FirstOfThisStart, offers), "b saved");
    EXPECT_EQ(open(noon + 3h, FirstOfThisStart, offers), "c saved");
    EXPECT_EQ(open(noon + 4h, FirstOfThisStart, offers), "a saved") << "after the last one";
    EXPECT_EQ(open(noon + 5h, FirstOfThisStart, offers), "b saved");
    // After b the turn would be c's, but with b gone its place is lost and the round starts from
    // a.
    EXPECT_EQ(open(noon + 6h, FirstOfThisStart, {offers[2], offers[3]}), "a saved") << "b is not sold any more";
    // The last one shown was a, so without the end of the pause b would follow. The starts in
    // between must not have moved that end: counted from noon + 6h it would lie at noon + 30h.
    EXPECT_EQ(open(noon + 25h, FirstOfThisStart, offers), "a saved") << "the pause is over, and begins anew";
    EXPECT_EQ(settings.specialOfferPriorityResetCooldown, noon + 49h);
    // Priority 0 keeps an offer out of the rotation, so nothing is chosen here, yet the settings
    // still change once.
    EXPECT_EQ(open(noon + 26h, FirstOfThisStart, {offers[0]}), " saved");
}
