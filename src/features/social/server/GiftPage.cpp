#include "account/server/Newcomers.h"
#include "features/social/FriendData.h"
#include "features/social/server/ResidentFriends.h"
#include "features/social/server/Residents.h"
#include "features/social/service/GiftService.h"
#include "features/store/server/Rewards.h"
#include "server/ChangeRecord.h"
#include "server/CommandAsked.h"

namespace Game {

namespace {

constexpr int giftCoins = 10;
constexpr Duration nextDay = std::chrono::hours(24);  // until an answer can be claimed
constexpr Duration longestWay = 2 * nextDay + 1h;     // of a resident's answer, who may be asleep

struct GiftsOfResidents {  // to a player, of their own accord
    std::optional<Instant> last;
    static void describe(Fields<GiftsOfResidents>& f) { f("last", &GiftsOfResidents::last); }
};

// Gifts of coins between friends. An accepted gift is answered with another one, so each brings the next.
class GiftPage : public ServerPage {
public:
    explicit GiftPage(GameServer& server) : server(server) {
        server.on<AcceptAndSendGiftsCommand>([this](ServerCall& call, const AcceptAndSendGiftsCommand::Params& params) {
            AcceptAndSendGiftsCommand::Result result;
            for (auto& id : once(params.friendUserIds))
                result.giftResults[id] = params.initialSend ? sendFirst(call, id) : accept(call, id);
            return result;
        });
        server.hear<ResidentSendsGift>(
            [](ServerCall& call, const ResidentSendsGift& gift) { receive(call, gift.residentId, call.server.now()); });
        server.when(PlayerMoment::LoggedIn, [this](ServerPlayer& player) {
            bringForward(player);
            hearFromResidents(player);
        });
        server.when(PlayerMoment::Gone, [this](ServerPlayer& player) { forget(player); });
    }

private:
    static const GiftUserData& giftsOf(const ServerCall& call) {
        static const GiftUserData none;
        const auto& gifts = call.player.get<User>().giftUserData;
        return gifts ? *gifts : none;
    }
    static GiftUserData& changeGifts(ServerCall& call) { return changeRecord(call, &User::giftUserData); }
    static bool isFriend(const ServerCall& call, const std::string& id) {
        return call.player.get<FriendData>().isFriend(id);
    }
    static GiftResult refused(const char* code) { return {.exception = ServiceException{"", code, "gift"}}; }

    static GiftEntry receive(ServerCall& call, const std::string& senderId, Instant claimTime) {
        return changeGifts(call).pendingGifts.emplace_back(GiftEntry{senderId, giftCoins, claimTime});
    }

    GiftEntry send(ServerCall& call, const std::string& friendId, Instant claimTime) {
        if (const Resident* resident = findResident(server, friendId)) {
            receive(call, friendId, acceptsAt(*resident) + nextDay);
        } else if (ServerPlayer* player = server.findPlayer(friendId)) {
            ServerCall& friendsCall = server.callOf(*player);
            receive(friendsCall, call.player.id, claimTime);
        }
        return {call.player.id, giftCoins, claimTime};
    }
    // When a resident accepts a gift: some minutes after it was sent, or after coming online. The gift in return is on
    // its way from the beginning.
    Instant acceptsAt(const Resident& resident) const {
        constexpr Duration step = std::chrono::minutes(10);
        Instant when = server.now() + step / 2;
        for (int steps = 0; !resident.isUp(when) && steps < nextDay / step; ++steps) when += step;
        return when;
    }

    GiftResult sendFirst(ServerCall& call, const std::string& friendId) {
        if (!isFriend(call, friendId)) return refused("NOT_A_FRIEND");
        if (giftsOf(call).hasExchangedWith(friendId)) return refused("ALREADY_SENT");
        changeGifts(call).sentInitialGiftUserIds.insert(friendId);
        // Otherwise somebody could make friends with guests of their own all day, for the coins that each brings.
        const bool isNewHere = Newcomers::contain(server, call.player.id);
        return {.sentGift = send(call, friendId, server.now() + (isNewHere ? nextDay : Duration()))};
    }

    // Pays all gifts from this friend that are due. One gift answers them, even if there are two that have crossed.
    GiftResult accept(ServerCall& call, const std::string& friendId) {
        if (!isFriend(call, friendId)) return refused("NOT_A_FRIEND");
        const Instant now = server.now();
        const auto isDue = [&](const GiftEntry& gift) {
            return gift.senderUserId == friendId && gift.claimTime <= now;
        };
        const auto& pending = giftsOf(call).pendingGifts;
        const auto first = std::ranges::find_if(pending, isDue);
        if (first == pending.end()) return refused("NO_GIFT");
        GiftResult result{.receivedGift = *first};
        Reward coins;
        for (auto& gift : pending)
            if (isDue(gift)) coins.things.virtualCoins += gift.coins;
        GiftUserData& gifts = changeGifts(call);
        std::erase_if(gifts.pendingGifts, isDue);
        gifts.acceptedGiftTimestamps[friendId] = now;
        giveReward(call, coins);
        result.sentGift = send(call, friendId, now + nextDay);
        return result;
    }

    // Those that were sent while the server's clock was ahead come when one of today would.
    void bringForward(ServerPlayer& player) {
        const Instant latest = server.now() + longestWay;
        const auto isTooLate = [latest](const GiftEntry& gift) { return gift.claimTime > latest; };
        ServerCall& call = server.callOf(player);
        if (std::ranges::none_of(giftsOf(call).pendingGifts, isTooLate)) return;
        for (auto& gift : changeGifts(call).pendingGifts)
            if (isTooLate(gift)) gift.claimTime = latest;
    }

    // Once a day, one resident sends a gift to a friend with whom they have never exchanged one.
    void hearFromResidents(ServerPlayer& player) {
        ServerCall& call = server.callOf(player);
        const Instant now = server.now();
        const auto& last = player.get<GiftsOfResidents>().last;
        if (last && std::chrono::abs(now - *last) < nextDay) return;
        for (auto& [id, each] : player.get<FriendData>().friends) {
            if (now - each.createTime < nextDay || !findResident(server, id) || giftsOf(call).hasExchangedWith(id))
                continue;
            player.change<GiftsOfResidents>().last = now;
            receive(call, id, now);
            return;
        }
    }

    // Both sides of a gift remember it, so the player's own record names all others who do.
    void forget(ServerPlayer& gone) {
        const GiftUserData& own = giftsOf(server.callOf(gone));
        std::set<std::string> others = own.sentInitialGiftUserIds;
        for (auto& [id, when] : own.acceptedGiftTimestamps) others.insert(id);
        for (auto& gift : own.pendingGifts) others.insert(gift.senderUserId);
        for (auto& id : others) {
            ServerPlayer* other = server.findPlayer(id);
            if (!other) continue;
            GiftUserData& gifts = changeGifts(server.callOf(*other));
            std::erase_if(gifts.pendingGifts, [&](auto& gift) { return gift.senderUserId == gone.id; });
            gifts.acceptedGiftTimestamps.erase(gone.id), gifts.sentInitialGiftUserIds.erase(gone.id);
        }
    }

    GameServer& server;
};
const ServerPageClass<GiftPage> giftPage;

}

}
