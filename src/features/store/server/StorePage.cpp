/*
 * Shows players the goods of the store and sells them. Assortment decides what is on offer, and
 * this page sends the list when a player logs in or returns, and after events that may change it,
 * such as a new tour or a gem bonus. A purchase is checked against the goods as they stand on the
 * server, then paid, given and counted, in that order. The page also answers claims of grants and
 * a testers' command that sets a bonus.
 */
#include "engine/text/PlainText.h"
#include "features/clubs/server/ClubDeeds.h"
#include "features/progression/Deeds.h"
#include "features/store/server/Assortment.h"
#include "features/store/service/StoreCommands.h"
#include "server/OneByOne.h"
#include "server/Testers.h"

namespace Game {

namespace {

// The callbacks registered in the constructor capture `this`, so the page must stay at its address
// for as long as the server may call them.
class StorePage : public ServerPage {
public:
    explicit StorePage(GameServer& gameServer) : server(gameServer), assortment(server) {
        // The welcome comes first, so that the list sent right after it already reflects what it
        // did.
        server.when(PlayerMoment::LoggedIn, [this](ServerPlayer& player) {
            ServerCall& call = server.callOf(player);
            assortment.welcome(call);
            tell(call);
        });
        server.when(PlayerMoment::Returned, [this](ServerPlayer& player) {  // the goods may have changed meanwhile
            if (Assortment::knows(player)) tell(server.callOf(player));
        });
        assortment.whenChanged([this] { tellAll(); });
        // Trophies are checked first, so a reward without them does not ask for the tour at all.
        server.hear<ThingsWon>([this](ServerCall& call, const ThingsWon& won) {
            if (won.trophies > 0 && assortment.isOnNewTour(call)) tell(call);
        });
        server.hear<MatchPlayed>([this](ServerCall& call, const MatchPlayed&) {
            if (assortment.isOnNewTour(call)) tell(call);
        });
        // This step sends the list without asking about a tour, because what changes here is the
        // unlock itself.
        server.hear<SchoolStepDone>([this](ServerCall& call, const SchoolStepDone& step) {
            if (std::ranges::count(step.unlocks, QSchoolUnlock::Seasons)) tell(call);
        });
        server.on<PurchaseItemCommand>(
            [this](ServerCall& call, const PurchaseItemCommand::Params& params) { return purchase(call, params); });
        // The list goes back as the command's answer, not as a pushed message.
        server.on<UpdateAndGetItemsCommand>([this](ServerCall& call, const Empty&) {
            return UpdateAndGetItemsCommand::Result{shelfOf(call, assortment.of(call))};
        });
        server.on<ClaimGlobalRewardGrantsCommand>(
            [](ServerCall& call, const ClaimGlobalRewardGrantsCommand::Params& params) {
                return ClaimGlobalRewardGrantsCommand::Result{claimGrants(call, params.grantIds)};
            });
        // The bonus can reach a player who is not connected or has no assortment yet. Neither is
        // sent a list.
        server.hear<GemBonusGiven>([this](ServerCall& call, const GemBonusGiven&) {
            if (call.player.isConnected() && Assortment::knows(call.player)) tell(call);
        });
        server.on<GrantPassivePCBonusDebugCommand>(
            [](ServerCall& call, const GrantPassivePCBonusDebugCommand::Params& params) {
                return grantBonus(call, params);
            });
    }

private:
    // What the player sees: the goods, and offers that are still to come.
    StoreItems shelfOf(ServerCall& call, const std::vector<Good>& goods) const {
        StoreItems items;
        for (auto& good : goods) items.push_back(good.item);
        for (auto& item : assortment.toCome(call, goods)) items.push_back(item);
        return items;
    }
    // Sends the complete list, not the differences, so it can be repeated without harm.
    void tell(ServerCall& call) {
        StoreItemsUpdatedMessage list;
        list.storeItems = shelfOf(call, assortment.of(call));
        call.player.push<StoreTopic>(list);
    }
    void tellAll() {
        eachConnected(server, [this](ServerPlayer& player) {
            if (Assortment::knows(player)) tell(server.callOf(player));
        });
    }

    // The steps up to `pay` leave the player's goods and money as they were, so a refusal needs
    // nothing undone. The reward is given only once the payment has succeeded.
    PurchaseItemCommand::Result purchase(ServerCall& call, const PurchaseItemCommand::Params& params) {
        // Kept until the end: `found` and `cost` point into it, and the list after the purchase is
        // compared with it.
        const std::vector<Good> before = assortment.of(call);
        auto refused = [](const char* why, StoreItems items = {}) {
            return PurchaseItemCommand::Result{{}, std::move(items), why};
        };
        if (isSameWord(params.currency, enumText(CurrencyType::RealMoney))) return refused("PURCHASES_NOT_AVAILABLE");
        // Searches the goods alone, not the whole shelf, so an offer that is still to come is
        // refused as INVALID_ITEM.
        const auto found =
            std::ranges::find_if(before, [&](const Good& good) { return good.item->id == params.itemId; });
        // The current shelf goes along with this refusal, so a client with an outdated list can
        // replace it.
        if (found == before.end()) return refused("INVALID_ITEM", shelfOf(call, before));
        const auto& costs = found->item->costs;
        // The client names the price that it showed. If a good now costs 120 and the client still
        // sends 100, no cost matches and nothing is charged.
        const auto cost = std::ranges::find_if(costs, [&](const CurrencyPrice& each) {
            return isSameWord(params.currency, enumText(each.currency)) && params.price == each.price;
        });
        if (cost == costs.end()) return refused("INVALID_ITEM", shelfOf(call, before));
        if (!pay(call, *cost)) return refused("UNABLE_TO_FULFILL");

        PurchaseItemCommand::Result result;
        result.rewardedItem = giveReward(call, found->pays);
        // Precedes the second call of `assortment.of`, so that the list built there takes this
        // purchase into account.
        assortment.count(call, *found);
        server.tell(call, ThingBought{found->item->storeItemId, *cost});
        const StoreItems after = shelfOf(call, assortment.of(call));
        // Compares the ids and their order. If a, b becomes a, c, the answer carries the new list;
        // if the ids stay the same, it carries none, even if other details of an item differ.
        if (!std::ranges::equal(after, shelfOf(call, before), {}, &StoreItemDefn::id, &StoreItemDefn::id))
            result.storeItems = after;
        return result;
    }

    static GrantPassivePCBonusDebugCommand::Result grantBonus(ServerCall& call,
                                                              const GrantPassivePCBonusDebugCommand::Params& params) {
        if (!isTester(call)) return {ServiceException{"Only for developers", "REQUIREMENTS_NOT_MET", ""}};
        auto& rewards = call.player.change<User>().rewards;
        if (!rewards) rewards = std::make_shared<Rewards>();
        // Replaces all passive bonuses, so a second grant does not add to the first. Without an
        // expiry date the bonus lasts one day from now.
        rewards->passiveBonuses = {{PassiveBonus::BonusType::PREMIUM, params.passiveBonusPercent,
                                    params.expiresAt.value_or(call.server.now() + std::chrono::days(1))}};
        call.sideband().passiveBonuses = rewards->passiveBonuses;
        // The page's own listener for this event then pushes the list to the player.
        call.server.tell(call, GemBonusGiven());
        return {};
    }

    // Must be declared before `assortment`, which is constructed from this reference; members are
    // initialized in the order of their declaration.
    GameServer& server;
    Assortment assortment;
};
const ServerPageClass<StorePage> storePage;

}

}
