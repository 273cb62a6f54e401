/*
 * Builds a card for each tour on offer and turns a tap on one into a match. makeItems creates the
 * cards from the cached game data, and updateEntries brings them up to date and places the flag,
 * both after a rebuild and whenever entries, Divo or the player's progress change. A chosen card
 * goes through payment and the question about the mastery pin, and then either to the callback in
 * loadData or to the search for an opponent. loadData decides between the player's own match and a
 * friend's challenge, so it is read before the cards are made.
 */
#include "account/UserServiceApi.h"
#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "engine/blueprint/Blueprint.h"
#include "engine/interface/ScrollView.h"
#include "features/h2h/H2HServiceApi.h"
#include "features/h2h/MatchScreens.h"
#include "features/h2h/MatchStart.h"
#include "features/h2h/TourRules.h"
#include "features/h2h/search/TourSelectionItem.h"
#include "features/news/MessagingProcessor.h"
#include "features/social/FriendWindows.h"
#include "features/store/Spending.h"
#include "models/GameDataServiceApi.h"
#include "models/UserEvents.h"
#include "net/services/DivoServiceApi.h"
#include "ui/localization/LocManager.h"
#include "ui/views/MenuScreen.h"
#include "ui/views/UIManager.h"

namespace Game {

// All tours, one below the other: a match begins on one of them.
class TourSelectionController final : public MenuScreen {
public:
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override {
        if (const auto* given = data.as<TourSelectionData>()) loadData = *given;
        makeItems();
        hear<TourEntriesUpdatedEvent>(this, [this](const auto&) { updateEntries(); });
        hear<DivoUpdatedEvent>(this, [this](const auto&) { updateEntries(); });
        hear<GlobalProgressUpdatedEvent>(this,
                                         [this](const auto&) { updateEntries(); });  // more tours may be affordable
        // The cards take most of their texts in setData, which refresh does not repeat, so a new
        // language needs new cards.
        if (auto* texts = LocManager::instance()) texts->onLocalizationUpdated.subscribe(this, [this] { makeItems(); });
        MenuScreen::beginLoad(loadPromise, data, restoreState);
    }

    void afterLoad() override {
        MenuScreen::afterLoad();
        // The flag has its place by now, since beginLoad ran makeItems and with it updateEntries.
        showNext();
    }

    void didShow() override {
        MenuScreen::didShow();
        // Choosing a tour for a friend's challenge is a step within another task, so neither
        // challenges nor offers come up here.
        if (loadData.isFriendTourSelection) return;
        bringBackChallenges();
        // Each showing starts with a new processor, which replaces the one from the time before.
        offers.emplace(this);
        offers->processContextualOffers(std::string(MessageItem::channel_tourSelect), MessagingProcessor::Due::OnlyNow)
            .orTold();  // the player is on the way to the store
    }

    static void describe(Fields<TourSelectionController>& f) {
        f.inherit<MenuScreen>();
        f("tours", &TourSelectionController::tours);
    }

private:
    void makeItems() {
        // The list is emptied as the old cards are destroyed, so this can run again without
        // doubling them.
        for (auto& [number, item] : std::exchange(viewItems, {})) item->node().destroy();
        const auto gameData = getService<GameDataServiceApi>().getCachedGlobalGameData();
        if (!gameData) return;
        // Sorted by tour number, whatever the order in h2hConfig. Two entries with the same number
        // would leave the later one.
        std::map<int, std::shared_ptr<const H2HConfigItem>> inOrder;
        auto isForFriends = [&](const H2HConfigItem& tour) {  // where they can play now
            return tour.friendChallengeEnabled && !getService<H2HServiceApi>().isTourEntryLocked(player(), tour.tour);
        };
        // For a friend's challenge, locked tours are left out altogether; otherwise they get a
        // card too, which says what opens them.
        for (auto& [key, tour] : gameData->h2hConfig)
            if (tour && (!loadData.isFriendTourSelection || isForFriends(*tour))) inOrder[tour->tour] = tour;
        for (auto& [number, tour] : inOrder) {
            auto& item =
                *Blueprint::load(world(), "Components/TourCard")->instantiate(tours.get()).get<TourSelectionItem>();
            item.setData(tour, loadData.isFriendTourSelection);
            item.onTourSelected = [this](auto& chosen, const CurrencyPrice& fee) { onTourSelected(chosen, fee); };
            viewItems.emplace_back(number, item);
        }
        updateEntries();
    }

    void updateEntries() {
        const User& user = player();
        const auto& service = getService<H2HServiceApi>();
        std::map<int, int> fees;  // of the open ones
        for (auto& [number, item] : viewItems) {
            const bool isLocked = service.isTourEntryLocked(user, number);
            item->refresh(user, isLocked);
            if (!isLocked) fees[number] = int(item->coinFee().price);
        }
        // The flag needs the fees of all open tours, hence two passes over the cards. With fees of
        // 100, 500 and 2000 for tours 1 to 3 and 1600 coins, it goes to tour 2: 3 * 500 = 1500 can
        // be paid, 3 * 2000 = 6000 cannot. With 200 coins it falls back to tour 1.
        const int highest = offeredTour(fees, user.globalProgress->virtualCoins);
        for (auto& [number, item] : viewItems) {
            item->markAsNext(number == highest);
            if (number == highest) next = item;
        }
    }

    // For a player who has come far, the flag is below many other tours. This scrolls to it.
    void showNext() {
        auto* list = tours->findAbove<ScrollView>();
        if (!next || !list) return;
        // Scrolling needs the places of the cards, which may not be laid out yet. The duration of
        // zero then goes there without a visible movement.
        Element::on(list->node()).layOutNow();
        list->bringIntoView(*Element::of(next->node()), Seconds(0)).ifPossible();
    }

    void onTourSelected(const std::shared_ptr<const H2HConfigItem>& tour, const CurrencyPrice& fee) {
        // The steps depend on each other: if the fee is not paid or the question about the pin
        // fails, the ones after it are skipped and no match is looked for.
        spend(this, fee, {.on = loadData.isFriendTourSelection ? "challenge_friend" : "h2h", .type = "entry_fee"})
            .then(this,
                  [this, tour] {
                      return askForMasteryPin(
                          tour->getName(), loadData.isFriendTourSelection ? std::nullopt : std::optional(tour->tour));
                  })
            .then(this,
                  [this, tour, currency = fee.currency](bool usesPin) {
                      // A caller that set onItemSelected takes over from here, and no search is
                      // opened.
                      if (loadData.onItemSelected) return loadData.onItemSelected(tour, currency, usesPin);
                      VersusData search;
                      search.tour = tour;
                      search.currency = currency;
                      search.usingMasteryPin = usesPin;
                      openWindow(loadingVsMatch, search);
                  })
            .orTold();  // the player doesn't want to get more
    }

    TourSelectionData loadData;
    Ref<Node> tours;              // the list of them
    Ref<TourSelectionItem> next;  // the one with the flag
    // Tour numbers with their cards, in the order shown.
    std::vector<std::pair<int, Ref<TourSelectionItem>>> viewItems;
    // Empty until didShow, and it stays so for a friend's challenge.
    std::optional<MessagingProcessor> offers;
};
static const ComponentClass<TourSelectionController> tourSelectionClass("TourSelectionController");

}
