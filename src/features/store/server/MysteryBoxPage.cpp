/*
 * Answers a player's requests about bags: to start a wait, to pay for skipping it, and to open a
 * slot bag, the free bag or the pin chest. A slot bag is locked until unlock starts its wait, and
 * openSlot and speedUp both end in open, which removes it from the entries. The free bag is kept
 * apart from the entries and is refilled in place after each opening. The server's clock decides,
 * with a small tolerance where the client may be ahead.
 */
#include "features/leaderboards/LeagueUserData.h"
#include "features/progression/Deeds.h"
#include "features/progression/server/SeasonTrack.h"
#include "features/store/MysteryBoxUserData.h"
#include "features/store/server/RewardDraw.h"
#include "features/store/server/Rewards.h"
#include "features/store/service/MysteryBoxCommands.h"
#include "models/User.h"
#include "server/ChangeRecord.h"
#include "server/GameDataPage.h"
#include "server/Testers.h"

namespace Game {

namespace {

constexpr Duration clocksDiffer = std::chrono::seconds(2);  // between a player's clock and this one

// The player's bags. A wrong or repeated request changes nothing and gives nothing: the answer's sideband tells the
// client how things are.
class MysteryBoxPage : public ServerPage {
public:
    explicit MysteryBoxPage(GameServer& server) : server(server) {
        server.when(PlayerMoment::Came, [this](ServerPlayer& player) { shortenWaits(player); });
        server.on<UnlockMysteryBoxCommand>([this](ServerCall& call, const UnlockMysteryBoxCommand::Params& params) {
            return unlock(call, params.slotIndex);
        });
        server.on<SpeedUpMysteryBoxCommand>([this](ServerCall& call, const SpeedUpMysteryBoxCommand::Params& params) {
            return speedUp(call, params.slotIndex, params.speedupCost);
        });
        server.on<ClaimMysteryBoxRewardCommand>(
            [this](ServerCall& call, const ClaimMysteryBoxRewardCommand::Params& params) {
                switch (params.mysteryBoxType) {
                    case MysteryBoxType::PINS_EARNED: return openPinChest(call);
                    case MysteryBoxType::SLOT: return openSlot(call, params.slotIndex.value_or(-1));
                    case MysteryBoxType::BRONZE_BAG: return openFreeBag(call);
                    case MysteryBoxType::LEAGUE_COMPLETE: return OpenedMysteryBox();
                }
                return OpenedMysteryBox();
            });
        // Only a tester can clear or add bags with this command; for other players it just reports
        // the bags they have.
        server.on<AddMysteryBoxCommand>([this](ServerCall& call, const AddMysteryBoxCommand::Params& params) {
            if (isTester(call)) {
                if (params.reset) bagsOf(call).entries.clear();
                if (params.bagType) (void)winBag(call, {*params.bagType, params.tier});
            }
            // Called for its effect alone, just before the result is read from the sideband.
            bagsOf(call);
            return AddMysteryBoxCommand::Result{call.sideband().mysteryBoxUserData};
        });
    }

private:
    using Entry = std::shared_ptr<MysteryBoxEntry>;

    static MysteryBoxUserData& bagsOf(ServerCall& call) { return changeRecord(call, &User::mysteryBoxUserData); }

    // A type without a config or a duration has no wait, so its bag can be opened as soon as it is
    // unlocked.
    Duration wait(BagType type) const {
        const auto* config = gameDataOf(server).mysteryBagConfig.get(type);
        return config && config->durationToOpen ? config->durationToOpen->duration() : Duration();
    }

    // A bag whose wait began while the server's clock was ahead waits no longer than one that begins now.
    void shortenWaits(ServerPlayer& player) {
        const auto waitsTooLong = [this](const Entry& bag) {
            return bag && bag->openTime > server.now() + wait(bag->bagType);
        };
        // The record is read first and taken for changing only if some bag waits too long, so that
        // an ordinary arrival changes nothing.
        const auto& known = player.get<User>().mysteryBoxUserData;
        if (!known || !(waitsTooLong(known->bronzeBag) || std::ranges::any_of(known->entries, waitsTooLong))) return;
        MysteryBoxUserData& bags = *player.change<User>().mysteryBoxUserData;
        // This copies pointers, not bags, so a new openTime set below reaches the player's own
        // entries. The free bag may be null, which waitsTooLong allows for.
        std::vector<Entry> all = bags.entries;
        all.push_back(bags.bronzeBag);
        for (auto& bag : all)
            if (waitsTooLong(bag)) bag->openTime = server.now() + wait(bag->bagType);
    }

    // Only one bag can wait at a time.
    UnlockMysteryBoxCommand::Result unlock(ServerCall& call, int slotIndex) {
        const Entry bag = bagsOf(call).inSlot(slotIndex);
        // A bag that is unlocked and whose time has come no longer counts as waiting, so it does
        // not block the next one even while it is still unopened.
        const bool isOneWaiting = std::ranges::any_of(
            bagsOf(call).entries, [&](const Entry& each) { return !each->locked && each->openTime > server.now(); });
        if (bag && bag->locked && !isOneWaiting) {
            bag->locked = false;
            bag->openTime = server.now() + bagWait(call, wait(bag->bagType));
        }
        // After a refusal this is the unchanged bag, or null if the slot has none.
        return {bag};
    }

    int priceOf(const ServerCall& call, const MysteryBoxEntry& bag, Instant when) const {
        using std::chrono::duration_cast, std::chrono::minutes;
        const Duration whole = wait(bag.bagType);
        // A locked bag has its whole wait ahead, whatever the time is, so it can be sped up
        // without being unlocked first.
        const Duration remaining = bag.locked ? bagWait(call, whole) : bag.openTime - when;
        const auto* config = gameDataOf(server).mysteryBagConfig.get(bag.bagType);
        // Both durations are cut to whole minutes, so 90 remaining seconds count as 1 minute.
        return getSpeedUpCost(config ? float(config->speedupStartingCost) : 0,
                              int(duration_cast<minutes>(whole).count()), duration_cast<minutes>(remaining).count());
    }

    // The price falls while the command is on its way, and the player pays the smaller one. A price that is too low to
    // have been shown by any clock is refused.
    OpenedMysteryBox speedUp(ServerCall& call, int slotIndex, int shownCost) {
        const Entry bag = bagsOf(call).inSlot(slotIndex);
        // If the price is 10 now and 9 in two seconds, a shown 9 is accepted and paid, a shown 12
        // pays 10, and a shown 8 is refused.
        if (!bag || shownCost < priceOf(call, *bag, server.now() + clocksDiffer)) return {};
        const int cost = std::min(shownCost, priceOf(call, *bag, server.now()));
        const CurrencyPrice price{float(cost), CurrencyType::Premium};
        // Payment comes before the bag is opened, so a player who cannot pay keeps the bag.
        if (!pay(call, price)) return {};
        server.tell(call, ThingBought{"mysterybox.speedup", price});
        return open(call, bag);
    }

    OpenedMysteryBox openSlot(ServerCall& call, int slotIndex) {
        const Entry bag = bagsOf(call).inSlot(slotIndex);
        if (!bag || bag->locked || server.now() + clocksDiffer < bag->openTime) return {};
        return open(call, bag);
    }

    OpenedMysteryBox open(ServerCall& call, const Entry& bag) {
        // The callers hold their own copy of the pointer, so the bag outlives its removal and its
        // content can still be read.
        std::erase(bagsOf(call).entries, bag);
        return {{giveReward(call, contentOf(bag))}};
    }
    // The card count saved with the bag goes along, so extra cards promised when it was won are
    // drawn now.
    Reward contentOf(const Entry& bag) const {
        return bagWithCoins(gameDataOf(server), {bag->bagType, bag->tier, bag->numClubCards});
    }

    OpenedMysteryBox openFreeBag(ServerCall& call) {
        Entry& bag = bagsOf(call).bronzeBag;
        if (!bag) bag = firstFreeBag(server);
        if (server.now() + clocksDiffer < bag->openTime) return {};
        // The reward is given from the old tier and card count before the lines below overwrite
        // them for the next bag.
        const RewardedItem given = giveReward(call, contentOf(bag));
        const auto next = wonInLeague(call, {bag->bagType}, divisionIdOf(call.player.get<User>().leagueUserData));
        bag->tier = next.tour;
        bag->numClubCards = next.cards;
        // The next wait begins at this opening, not at the time when the bag became ready, so
        // waits that the player missed do not add up.
        bag->openTime = server.now() + bagWait(call, wait(bag->bagType));
        return {{given}};
    }

    OpenedMysteryBox openPinChest(ServerCall& call) {
        const int required = pinsForChest(call);
        // The count is reported even if it is too low, so that a client with a wrong number is
        // corrected.
        call.sideband().pinsEarned = call.player.get<User>().numberOfPinsEarned;
        if (*call.sideband().pinsEarned < required) return {};
        // Only the required pins are taken: with 13 earned and 10 required, 3 stay for the next
        // chest.
        call.sideband().pinsEarned = call.player.change<User>().numberOfPinsEarned -= required;
        Reward reward;
        reward.pinBags = {{BagType::pin}};
        return {{giveReward(call, reward)}};
    }

    GameServer& server;
};
const ServerPageClass<MysteryBoxPage> mysteryBoxPage;

}

// The free bag of a player who has none yet. It can be opened at once, belongs to no slot, and has
// the plain card count of tier 1 without a league bonus.
std::shared_ptr<MysteryBoxEntry> firstFreeBag(GameServer& server) {
    auto bag = std::make_shared<MysteryBoxEntry>();
    bag->id = "bronzeBag";
    bag->openTime = server.now();
    bag->slotIndex = -1;
    bag->bagType = BagType::free;
    bag->tier = 1;
    bag->numClubCards = cardsIn(gameDataOf(server), {bag->bagType, bag->tier});
    return bag;
}

}
