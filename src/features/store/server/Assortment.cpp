/*
 * Decides what a player can buy at the moment and keeps the count of purchases. of() first brings
 * the player's records up to date, then gathers calendar offers, personal offers, daily goods,
 * season passes and the permanent goods, and finishes them with bonus gems and an id that depends
 * on the contents. Two records carry the state: Customer stays with the server, while User::store
 * is also sent to the player when it changes. welcome() should run before of() for a visit, since
 * it starts the offers for returning players, and count() records what hasHadEnough() later reads.
 */
#include "features/store/server/Assortment.h"

#include "account/server/AccountPage.h"
#include "engine/math/ContentHash.h"
#include "features/leaderboards/server/QSchoolPage.h"
#include "features/progression/RewardSeasonUserData.h"
#include "features/store/server/RewardDraw.h"
#include "server/GameDataPage.h"

namespace Game {

namespace {

constexpr std::size_t clubsADay = 3;
constexpr Duration restOfOffers = std::chrono::weeks(2);  // at least, before the same offer comes again
constexpr Duration seenAhead = std::chrono::days(30);     // how long an offer may stay on the shelf before it comes

// What the store remembers about a player, apart from what the player sees (User::store).
struct Customer {
    // -1 also stands for a time when no day of the calendar is running.
    int day = -1;                       // of the daily clubs
    std::vector<std::string> clubs;     // on sale today
    Map<std::string, std::string> ids;  // by storeItemId: the run of the offer for which purchases are counted
    // 0 means that no tour has been noted yet, which keeps renew() from taking a first visit for a
    // new tour.
    int knownTour = 0;
    Instant lastVisit{};
    static void describe(Fields<Customer>& f) {
        f("day", &Customer::day), f("clubs", &Customer::clubs), f("ids", &Customer::ids);
        f("knownTour", &Customer::knownTour), f("lastVisit", &Customer::lastVisit);
    }
};

std::shared_ptr<Store> recordOf(ServerCall& call) {
    // The record is made on first use, so callers need not test for null.
    auto& store = call.player.change<User>().store;
    if (!store) store = std::make_shared<Store>();
    return store;
}

// To change it: the player gets it anew.
Store& storeOf(ServerCall& call) { return *(call.sideband().store = recordOf(call)); }

// The offer is taken by value, so the entry in the calendar keeps its own picture path.
SpecialOffer withPicture(const ServerCall& call, SpecialOffer offer) {
    offer.image = pictureAddress(call, offer.image);
    return offer;
}

// This is the key in Store::offers, and it is compared with storeItemId in toCome() and count(),
// so both must be formed alike. The name "spring" gives "store.specialOffer.spring".
std::string offerId(const std::string& name) { return "store.specialOffer." + name; }
std::string offerId(const OwnOffer& own) { return offerId(own.name); }

OfferState activeSince(Instant start, Period lasts) {
    OfferState state;
    state.eligibilityState = OfferState::EligibilityState::ACTIVE;
    state.timeBecameEligible = state.storeStartTime = start;
    state.durationInStore = lasts;
    return state;
}

// The pass can be bought once a season, alone or with ranks.
bool mayBuyPass(const ServerCall& call, const std::string& seasonId) {
    const User& user = call.player.get<User>();
    const auto* entry = user.rewardSeason ? user.rewardSeason->getEntry(seasonId) : nullptr;
    // A season without an entry counts as not bought yet. After the purchase, of() leaves out both
    // forms of the pass.
    return hasSchoolOpened(call.server, user, QSchoolUnlock::Seasons) && !(entry && entry->boughtSeasonPass);
}

// Players who have earned this bonus in their club get some more gems for a while, and see so before they pay.
void addGemBonus(const ServerCall& call, std::vector<Good>& goods) {
    const auto rewards = call.player.get<User>().rewards;
    if (!rewards) return;
    // Bonuses do not add up: of those still running, the highest counts. Without one, percent
    // stays 0 and so does the addition.
    int percent = 0;
    for (auto& bonus : rewards->passiveBonuses)
        if (bonus.bonusType == PassiveBonus::BonusType::PREMIUM && call.server.now() < bonus.expiresAt)
            percent = std::max(percent, bonus.bonusPercent);
    for (auto& good : goods)
        for (auto& part : good.pays) {
            // Adding 99 rounds up: 10 percent of 25 gems is 2.5 and gives (250 + 99) / 100 = 3.
            const std::int64_t more = (part.things.premium * percent + 99) / 100;
            part.things.premium += more;
            // The item is what the player sees, so its figures must grow by the same number as
            // what is paid out.
            if (good.item->rewardInstance) good.item->rewardInstance->premium += more;
            if (good.item->storeItemType == StoreItemType::PREMIUM_PACK) good.item->metadata->quantity += int(more);
        }
}

// Who has seen other goods under this name buys nothing by their id.
void markContents(Good& good) {
    // All parts go into the hash, so a change to any of them gives another id. This has to follow
    // addGemBonus(), or a changed bonus would not show in the id.
    ContentHash contents;
    for (auto& part : good.pays) contents.add(writeJson(part));
    good.item->id += "." + contents.text();
}

// The player's badge counts the items that are new.
void tellTimedItems(ServerCall& call, const std::vector<Good>& goods) {
    StoreItems timed;
    for (auto& good : goods)
        if (good.item->expirationDT) timed.push_back(good.item);
    const auto& store = call.player.get<User>().store;
    // The ids are compared in order, and the record is touched only if they differ, as storeOf()
    // would send it whole. A player without a record gets one here.
    if (!store || !std::ranges::equal(store->timedStoreItems, timed, {}, &StoreItemDefn::id, &StoreItemDefn::id))
        storeOf(call).timedStoreItems = std::move(timed);
}

}

Assortment::Assortment(GameServer& server)
    : days(server, "storedays.json"),
      offers(server, "offers.json", allSeries),
      server(server),
      goods(server),
      seasons(server, "seasons.json", noSeries, looksIn(server)) {
    // The offers are tried in the body, when goods has been constructed, so that each calendar
    // entry is put to it once at the start.
    offers.tryAll([this](const Calendar<SpecialOffer>::Run& run) { goods.tryOffer(run.series, *run.entry); });
}

// The changes of a file are told once, those of the seasons to their own page: a new pass comes with the new day.
void Assortment::whenChanged(const std::function<void()>& hearer) {
    days.whenChanged([hearer](const auto& change) {
        // The end of a day is not passed on; the beginning of one is what brings new clubs and
        // coins.
        if (change.what == EventChange::Began) hearer();
    });
    offers.whenChanged([hearer](const auto&) { hearer(); });
    days.follow(hearer), offers.follow(hearer), seasons.follow(hearer);
}

bool Assortment::knows(ServerPlayer& player) { return player.has<Customer>(); }

// --- what is due

void Assortment::welcome(ServerCall& call) {
    auto& customer = call.player.change<Customer>();
    // The time away is taken before lastVisit is overwritten. A first visit counts as no time
    // away, so it starts none of these offers.
    const Duration away = customer.lastVisit == Instant() ? Duration() : server.now() - customer.lastVisit;
    customer.lastVisit = server.now();
    for (auto& own : goods.ownOffers())
        if (own.daysAway && away >= std::chrono::days(own.daysAway)) begin(call, own);
}

void Assortment::begin(ServerCall& call, const OwnOffer& own) {
    const OfferState* before = storeOf(call).offers.get(offerId(own));
    // The pause runs from the planned end, even if the offer was bought earlier. One that starts
    // on day 0 and lasts 3 days cannot start again before day 17.
    if (before && server.now() < *before->storeStartTime + own.lasts.duration() + restOfOffers) return;
    storeOf(call).offers[offerId(own)] = activeSince(server.now(), own.lasts);
}

// Three steps that of() relies on: start offers for a newly reached tour, choose the clubs of a
// new day, and close personal offers whose time is over.
void Assortment::renew(ServerCall& call, int day) {
    const int tour = highestTourOf(call);
    const Customer& known = call.player.get<Customer>();
    if (known.knownTour != tour) {
        // The old tour is still needed here, so it is replaced after the loop. From tour 2 to 3
        // the offers begin; from 0, or to a lower tour, they do not.
        for (auto& own : goods.ownOffers())
            if (own.isForNewTour && known.knownTour && known.knownTour < tour) begin(call, own);
        call.player.change<Customer>().knownTour = tour;
    }
    // The clubs are chosen once for a day and then stay. Reaching a new tour during the day does
    // not change them.
    if (known.day != day) {
        auto& customer = call.player.change<Customer>();
        customer.day = day;
        customer.clubs = chooseClubs(call, tour);
        // These counts are by rarity and hold for one day, so they must go when the clubs change.
        storeOf(call).dailyClubsPurchased.clear();
    }
    // The state is read here without storeOf(), so that the record is sent only if an offer has
    // really run out. Its start time is kept, because begin() works out the pause from it.
    const auto& store = call.player.get<User>().store;
    for (auto& own : goods.ownOffers())
        if (auto* state = store ? store->offers.get(offerId(own)) : nullptr)
            if (state->isActive() && server.now() >= *state->storeStartTime + own.lasts.duration())
                storeOf(call).offers[offerId(own)].eligibilityState = OfferState::EligibilityState::WAITING_FOR_RESET;
}

// Chooses clubs that can still be improved from the tours that the player has unlocked, one of each rarity if possible.
std::vector<std::string> Assortment::chooseClubs(const ServerCall& call, int tour) const {
    struct Choice {
        std::string id;
        CardType rarity;
    };
    const GlobalGameData& data = gameDataOf(server);
    std::vector<Choice> choices;
    for (auto& [id, levels] : data.clubProgressionConfig) {
        // The first level speaks for the whole club, so a club without levels has to be skipped
        // before it is read.
        if (levels.empty() || levels.front()->hidden || levels.front()->cardType == CardType::beginner) continue;
        if (levels.front()->metadata.foundInTour > tour || data.luckyShotClubProgressionConfig.contains(id)) continue;
        if (cardsWanted(call, id) > 0) choices.push_back({id, levels.front()->cardType});
    }
    // A shuffle: each place swaps with itself or a later one, so the loops below can simply take
    // clubs from the front.
    for (std::size_t i = 0; i < choices.size(); ++i)
        std::swap(choices[i], choices[std::size_t(server.random.between(int(i), int(choices.size())))]);
    std::vector<std::string> chosen;
    std::set<CardType> rarities;
    // The first pass takes clubs of rarities not chosen yet, the second fills the places left.
    // From common A, common B and rare C come A and C, then B. With too few candidates the result
    // is shorter than three.
    for (bool isNewRarity : {true, false})
        for (auto& choice : choices) {
            if (chosen.size() == clubsADay) continue;
            if (rarities.contains(choice.rarity) == isNewRarity || std::ranges::count(chosen, choice.id)) continue;
            chosen.push_back(choice.id);
            rarities.insert(choice.rarity);
        }
    return chosen;
}

// --- what the player can buy

// What takes place once has number 0 also when the host writes another date.
static std::string timeOf(const auto& calendar, const EventRun& run) {
    // The text goes into the id of the good and so separates one run from the next when purchases
    // are counted.
    return calendar.isOnce(run.series) ? toText(run.start()) : std::to_string(run.number);
}

std::vector<Good> Assortment::of(ServerCall& call) {
    const auto today = days.on(server.now());
    // This must come first: addOwnOffers() reads the states and addDaily() the clubs that are set
    // here.
    renew(call, today.empty() ? -1 : today.back().number);
    const int tour = highestTourOf(call);
    std::vector<Good> all;
    addOffers(all, call, tour);
    addOwnOffers(all, call, tour);
    if (!today.empty()) addDaily(all, call, tour, today.back());
    for (auto& run : seasons.on(server.now()))
        if (mayBuyPass(call, run.id()))
            for (auto& pass : goods.seasonPass()) add(all, call, std::move(pass), run.end(), timeOf(seasons, run));
    // These goods do not pass through add(), so no end is set for them here and their purchase
    // limit is not checked.
    for (auto& good : goods.always(tour)) all.push_back(std::move(good));
    // The order matters: the bonus changes the contents, the contents go into the ids, and
    // tellTimedItems() compares the finished ids.
    addGemBonus(call, all);
    std::ranges::for_each(all, markContents);
    tellTimedItems(call, all);
    return all;
}

// `time` tells this one from others when the same is on sale.
void Assortment::add(std::vector<Good>& all, const ServerCall& call, Good good, Instant end, const std::string& time) {
    // The run is fixed before markContents() extends the id, so purchases still count when the
    // contents change during a run. It must also be set before hasHadEnough(), which compares it.
    good.item->id = good.run = good.item->id + "-" + time;
    good.item->expirationDT = end;
    if (!hasHadEnough(call, good)) all.push_back(std::move(good));
}

void Assortment::addOffers(std::vector<Good>& all, ServerCall& call, int tour) const {
    for (auto& run : offers.on(server.now())) {
        add(all, call, goods.specialOffer(run.series, withPicture(call, *run.entry), tour), run.end(),
            timeOf(offers, run));
        const std::string id = offerId(run.series);  // messages only offer what has a state here
        const auto& store = call.player.get<User>().store;
        const OfferState* known = store ? store->offers.get(id) : nullptr;
        const Period lasts{.time = run.end() - run.start()};
        // Another start means a new run and replaces the whole state, with any earlier purchase in
        // it. If only the length differs, just that is corrected and the rest stays. If both
        // agree, nothing is written and nothing is sent.
        if (!known || known->storeStartTime != run.start())
            storeOf(call).offers[id] = activeSince(run.start(), lasts);
        else if (known->durationInStore.value_or(Period()).duration() != lasts.duration())
            storeOf(call).offers[id].durationInStore = lasts;
    }
}

void Assortment::addOwnOffers(std::vector<Good>& all, const ServerCall& call, int tour) const {
    const auto& store = call.player.get<User>().store;
    if (!store) return;
    for (auto& own : goods.ownOffers()) {
        const OfferState* state = store->offers.get(offerId(own));
        // The state is the only sign that the player has this offer: begin() makes it active, and
        // a purchase or the end of its time takes that away.
        if (!state || !state->isActive()) continue;
        Good offer = goods.specialOffer(own.name, withPicture(call, own.offer), tour);
        for (Reward& part : offer.pays)
            for (auto& bag : part.bags) bag.isOfThisTour = own.isForNewTour;
        offer.item->metadata->hidden = true;  // the client shows it because it knows the offer's state
        // The start of the player's own run goes into the id, so a later run counts its purchases
        // anew.
        add(all, call, std::move(offer), *state->storeStartTime + own.lasts.duration(), toText(*state->storeStartTime));
    }
}

void Assortment::addDaily(std::vector<Good>& all, const ServerCall& call, int tour,
                          const Calendar<Day>::Run& day) const {
    for (auto& club : call.player.get<Customer>().clubs)
        if (auto good = goods.dailyClub(club, tour); good && cardsWanted(call, club) > 0)
            add(all, call, std::move(*good), day.end(), timeOf(days, day));
    add(all, call, goods.dailyCoins(day.entry->coins, day.entry->gems), day.end(), timeOf(days, day));
}

// Lists offers that are announced before they start. These are bare items without an entry among
// the goods on sale, and count() and the purchase limits play no part in them.
StoreItems Assortment::toCome(const ServerCall& call, const std::vector<Good>& onSale) const {
    StoreItems items;
    const auto isThere = [](const std::string& id) {
        return [&id](const auto& item) { return item->storeItemId == id; };
    };
    for (auto& run : offers.between(server.now(), server.now() + seenAhead)) {
        const std::string id = offerId(run.series);
        // One item per offer is enough: a later run is skipped if the same offer is on sale now or
        // is already in this list.
        if (!run.entry->isForceShown || run.start() <= server.now() || std::ranges::any_of(items, isThere(id)) ||
            std::ranges::any_of(onSale, isThere(id), &Good::item))
            continue;
        auto& item =
            items.emplace_back(goods.specialOffer(run.series, withPicture(call, *run.entry), highestTourOf(call)).item);
        item->id += "-" + timeOf(offers, run);
        // The start of the run is handed over as text, which tells the client when the offer
        // comes.
        item->metadata->forceShow = toText(run.start());
        item->metadata->priority = 0;  // the store opens with something that one can buy
    }
    return items;
}

// Purchases in an earlier run of the offer do not count.
bool Assortment::hasHadEnough(const ServerCall& call, const Good& good) {
    const StoreItemDefn& item = *good.item;
    const auto& store = call.player.get<User>().store;
    // A purchase limit of 0 means no limit.
    if (!store || !item.purchaseLimit) return false;
    if (auto* club = dynamic_cast<const DailyClubStoreItemDefn*>(&item)) {
        // Daily clubs are counted by rarity and not by club, so two clubs of the same rarity on
        // one day share a count.
        const int* bought = store->dailyClubsPurchased.get(club->cardType);
        return bought && *bought >= item.purchaseLimit;
    }
    const std::string* run = call.player.get<Customer>().ids.get(item.storeItemId);
    const int* bought = store->itemsPurchased.get(item.getPurchaseLimitItemId());
    // With a limit of 2 and two purchases in run "x-7", the good is gone for that run, but "x-8"
    // does not match the stored run and is on sale again.
    return run && *run == good.run && bought && *bought >= item.purchaseLimit;
}

// The player gets the counts and the item, not the whole record with all that is on sale for a while.
void Assortment::count(ServerCall& call, const Good& good) {
    const StoreItemDefn& item = *good.item;
    // recordOf() is used because storeOf() would put the whole record into the answer.
    Store& store = *recordOf(call);
    if (auto* club = dynamic_cast<const DailyClubStoreItemDefn*>(&item)) {
        ++store.dailyClubsPurchased[club->cardType];
        call.sideband().dailyClubsPurchased = store.dailyClubsPurchased;
    }
    int& bought = store.itemsPurchased[item.getPurchaseLimitItemId()];
    if (item.purchaseLimit) {
        std::string& run = call.player.change<Customer>().ids[item.storeItemId];
        // The old count belongs to another run, so it starts again: 2 from "x-7" becomes 0 here
        // and 1 below. Items without a limit keep a running total.
        if (run != good.run) bought = 0;
        run = good.run;
    }
    ++bought;
    call.sideband().storeItemsPurchased = store.itemsPurchased;
    call.sideband().storeItemWrapper = {.updatedStoreItems = {good.item}};
    // An offer with a state is closed by its first purchase, which takes a personal offer off the
    // list. Here the whole record does go to the player, since the state is part of it.
    if (store.offers.contains(item.storeItemId)) {
        OfferState& own = storeOf(call).offers[item.storeItemId];
        own.timeBought = server.now();
        own.eligibilityState = OfferState::EligibilityState::WAITING_FOR_RESET;
    }
}

bool Assortment::isOnNewTour(const ServerCall& call) const {
    // True from the moment the player reaches another tour until renew() has noted it, which
    // happens in the next call of of().
    return highestTourOf(call) != call.player.get<Customer>().knownTour;
}

}
