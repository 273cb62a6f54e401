/*
 * Plugs the store into the game: its services, a tab and a button in the menu, reminders for the
 * device, and notices that wait for a fitting moment. storeFeature at the end is the way in; it
 * hands the menu plain functions that run later and fetch their services then. Two arrivals, one
 * for bags and one for matches, share claimWhatWasLeft to collect rewards that an earlier run did
 * not hand over. The reminder functions read the player's present state and return an empty list
 * when there is nothing to remind of.
 */
#include "account/LoginManager.h"
#include "account/UserServiceApi.h"
#include "app/FeatureStart.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "engine/describe/Enumeration.h"
#include "features/equipment/CourseMasteryServiceApi.h"
#include "features/equipment/MasteryPinRules.h"
#include "features/equipment/PinServiceApi.h"
#include "features/store/LateBag.h"
#include "features/store/MysteryBoxServiceApi.h"
#include "features/store/MysteryBoxUserData.h"
#include "features/store/PromoCodeServiceApi.h"
#include "features/store/RewardServiceApi.h"
#include "features/store/StoreServiceApi.h"
#include "features/store/StoreWindows.h"
#include "features/store/service/StoreCommands.h"
#include "models/Currencies.h"
#include "models/GameNotification.h"
#include "net/services/ConnectionServiceApi.h"
#include "ui/modals/WaitingNotices.h"
#include "ui/views/UIManager.h"

namespace Game {

// Tells what pins have added in a match whose results nobody has seen.
static void tellOfPins(const std::string& matchId, RewardedItem paid) {
    // paid is this function's own copy, so whatever take does to it does not reach the claimed
    // grant. The pin is displayed with the reward as it stands after that call.
    if (const auto pin = PinOfReward::take(paid))
        getService<CourseMasteryServiceApi>().displayMasteryPinPaid(*pin, {paid});
    getService<PinServiceApi>()
        .getPropPinResults(matchId, 0, 0)
        .then([](const std::vector<PropPinResult>& results) {
            // An empty list opens no window.
            if (!results.empty()) getService<PinServiceApi>().showPropConclusion(results);
        })
        .ifPossible();
}

// Claims rewards that the player was promised but did not get, because the game ended at that moment. The wallet shows
// what a match has paid, and home what was in a bag.
static Promise<> claimWhatWasLeft(GrantReason reason) {
    std::vector<std::int64_t> grants;
    // The claimed grants are told apart by grantId further down, so the match is noted here, while
    // the full grant is at hand.
    Map<std::int64_t, std::string> matches;
    for (auto& grant : getService<RewardServiceApi>().getFilteredRewardsToClaim()) {
        // Null entries are passed over. Grants with another reason are left alone, so the arrival
        // for bags does not claim what a match owes, nor the other way round.
        if (!grant || grant->reason != reason) continue;
        grants.push_back(grant->grantId);
        if (const auto* match = dynamic_cast<const H2HMatchRewardGrant*>(grant.get()))
            matches[grant->grantId] = match->h2HRewardsDefn.matchId;
    }
    // With nothing left, no claim is sent and showAtHome is not reached.
    if (grants.empty()) return Promise<>::resolved();
    return getService<RewardServiceApi>()
        .claimGlobalRewardGrants(grants, reason)
        .then(detached([matches](const std::vector<ClaimedRewardGrant>& claimed) {
            OpenMysteryRewardsLoadData bag{.locationOpened = "main-menu", .rewardSource = "mystery-bag"};
            // A reward with a noted match is told through its pins; the others are gathered into
            // one bag. If grants 7 and 8 are claimed and only 7 has a match, the bag holds just
            // the item of 8.
            for (auto& each : claimed)
                if (const auto* match = matches.get(each.grantId))
                    tellOfPins(*match, each.rewardedItem);
                else
                    bag.rewardedItems.push_back(each.rewardedItem);
            showAtHome(std::move(bag));
        }));
}

// Tells of tickets that the player has won and had no room for.
class TicketNotices : public WaitingNotices<TicketNotices, NotificationLoadData> {
public:
    static constexpr auto& window = notificationModal;

    // The text is made when the message arrives, not when the notice is shown, so it keeps the
    // language and the numbers of that moment. Two messages make two notices; they are not merged.
    void created() override {
        SceneBehaviourSingleton::created();
        getService<ConnectionServiceApi>().serverProxy()->topic<StoreTopic>().subscribe<TicketsLeftOutMessage>(
            this, [this](const TicketsLeftOutMessage& push) {
                waiting.push_back(std::make_shared<NotificationLoadData>(translate("common", "tickets-full-title"),
                                                                         textOf(push), 0.f, 0.f));
            });
    }

private:
    static std::string textOf(const TicketsLeftOutMessage& told) {
        // A ticket that findCurrency does not know leaves the name empty, and the three numbers
        // are told all the same.
        const Currency* ticket = findCurrency(told.ticket);
        return translate("common", "tickets-full-body",
                         {{"name", ticket ? translate("base", ticket->name) : ""},
                          {"count", std::to_string(told.added)},
                          {"quantity", std::to_string(told.won)},
                          {"value", std::to_string(told.most)}});
    }
};
static const ComponentClass<TicketNotices> ticketNoticesClass("Game.TicketNotices");

// --- what the device reminds of while the game is not running

static constexpr auto pinChestDelay = std::chrono::hours(3);
// An offer is announced one hour before it ends, and only if that moment is still more than an
// hour away.
static constexpr auto beforeOfferEnds = std::chrono::hours(1), leastNotice = std::chrono::hours(1);

// The reminder falls due at the bag's openTime. The caller chooses the type, because the entry
// itself does not say whether it is the bronze bag or one from the slots.
static MenuEntries::Reminder reminderOf(const MysteryBoxEntry& bag, NotificationType type) {
    return {
        .type = std::string(enumText(type)),
        .when = bag.openTime,
        .text = translate("notification", "caseReady", {{"bagType", BagTypeUtil::getBagTypeDisplayName(bag.bagType)}})};
}

static std::vector<MenuEntries::Reminder> bagReminders() {
    std::vector<MenuEntries::Reminder> reminders;
    // No time is compared here, so a bag whose openTime has already passed is listed as well. The
    // bronze bag is kept apart from the entries and may be absent.
    const auto& bags = player().mysteryBoxUserData;
    if (bags->bronzeBag) reminders.push_back(reminderOf(*bags->bronzeBag, NotificationType::FREE_PACK_AVAILABLE));
    for (auto& bag : bags->entries) reminders.push_back(reminderOf(*bag, NotificationType::MB_AVAILABLE));
    return reminders;
}

static std::vector<MenuEntries::Reminder> pinChestReminders() {
    // With too few pins there is no chest to remind of. The delay counts from the moment the list
    // is asked for, not from the last pin: asked at 14:00, the reminder is due at 17:00.
    if (player().numberOfPinsEarned < getService<UserServiceApi>().getPinsRequired()) return {};
    return {{.type = std::string(enumText(NotificationType::PIN_CHEST_AVAILABLE)),
             .when = TimeUtil::now() + pinChestDelay,
             .text = translate("notification", "pinBagReady")}};
}

static std::vector<MenuEntries::Reminder> offerReminders() {
    std::vector<MenuEntries::Reminder> reminders;
    for (auto& [id, offer] : player().store->offers) {
        // An offer without a start or a duration has no end to count back from, and both are
        // dereferenced in the next step.
        if (!offer.isActive() || !offer.storeStartTime || !offer.durationInStore) continue;
        // An offer that starts at 10:00 and lasts 24 hours gives 09:00 on the next day. Asked at
        // 07:30 on that day, the reminder is 90 minutes off and is kept; asked at 08:00, it is
        // exactly one hour off and is dropped.
        const Instant when = *offer.storeStartTime + offer.durationInStore->duration() - beforeOfferEnds;
        if (when - TimeUtil::now() <= leastNotice) continue;
        reminders.push_back({.type = std::string(enumText(NotificationType::CONTEXTUAL_OFFER)),
                             .when = when,
                             .text = translate("notification", "unclaimedNotification")});
    }
    return reminders;
}

static void addToMenu(MenuEntries& menu) {
    using Moment = MenuEntries::Moment;
    // open gives up the loaded view in its last step, so the menu learns that the store has loaded
    // but gets no hold on its window.
    menu.tabs.push_back({.place = MenuEntries::TabPlace::Store,
                         .icon = "icons/store",
                         .text = "menu.store",
                         .screen = storeScreen,
                         .menu = "STORE",
                         .badge = "StoreBadgeController",
                         .open = [] { return loadWindow(storeScreen).then([](const Ref<UIView>&) {}); }});
    menu.widgets.push_back(
        {.place = MenuEntries::Place::Buttons, .rank = 10, .blueprint = "Components/FreeRewardsButton"});
    menu.arrivals.push_back({Moment::BagGrants, "what was left of bags",
                             [](UIView&) { return claimWhatWasLeft(GrantReason::mysteryBox); }});
    // Runs while the feature starts, before the menu can ask LateBags::waiting through the entry
    // below.
    LateBags::forget();
    menu.results.push_back({Moment::Unlock, "what has come too late", LateBags::waiting, LateBags::show});
    menu.arrivals.push_back({Moment::MatchGrants, "what was left of matches",
                             [](UIView&) { return claimWhatWasLeft(GrantReason::h2hMatch); }});
}

const Feature storeFeature("store", [](FeatureStart& game) {
    game.addService<StoreServiceApi>([] {
        // The condition looks the service up each time it is run, because the service is still
        // being made at this point. An empty list of items therefore keeps the login from
        // completing.
        LoginManager::instance()->completesWhen([] { return !getService<StoreServiceApi>().getStoreItems().empty(); });
        return makeStoreService();
    });
    game.addManager<TicketNotices>();
    game.addService<RewardServiceApi>(makeRewardService);
    game.addService<MysteryBoxServiceApi>(makeMysteryBoxService);
    game.addService<PromoCodeServiceApi>(makePromoCodeService);
    game.menu.reminders.push_back({.name = "bags", .rank = 1, .list = bagReminders});
    game.menu.reminders.push_back({.name = "pin chest", .rank = 3, .list = pinChestReminders});
    game.menu.reminders.push_back({.name = "offers", .rank = 9, .list = offerReminders});
    // The notices are held back while a view is on the Gameplay layer and stay in the queue until
    // it is gone.
    game.menu.notices.push_back({.name = "tickets",
                                 .rank = 5,
                                 .isWaiting = [] { return TicketNotices::instance()->isWaiting(); },
                                 .suits = [] { return !UIManager::viewOn(LayerType::Gameplay); },
                                 .showNext = [] { return TicketNotices::instance()->showNext(); }});
    addToMenu(game.menu);
});

}
