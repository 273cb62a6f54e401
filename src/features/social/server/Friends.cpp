#include "features/social/server/Friends.h"

#include "account/server/AccountPage.h"
#include "engine/math/ContentHash.h"
#include "engine/text/PlainText.h"
#include "features/social/ReferralUserData.h"
#include "features/social/server/ResidentFriends.h"
#include "features/social/server/Residents.h"
#include "features/social/service/FriendCommands.h"
#include "features/store/server/Rewards.h"
#include "server/GameDataPage.h"

namespace Game {

namespace {

constexpr std::size_t codeLength = 6;
// Without letters and digits that could be mistaken for others when a code is read out or written down.
constexpr std::string_view codeLetters = "ACDEFHJKMNPRTWXY3479";

struct FriendCode {  // in the shared state, by the code
    std::string playerId;
    static void describe(Fields<FriendCode>& f) { f("playerId", &FriendCode::playerId); }
};
struct Referrals {          // of a player
    int paid = 0;           // bags received for others who joined
    bool isRepaid = false;  // who brought this player has been rewarded
    bool isOver = false;    // who brought this player has ended their account
    static void describe(Fields<Referrals>& f) {
        f("paid", &Referrals::paid), f("isRepaid", &Referrals::isRepaid), f("isOver", &Referrals::isOver);
    }
};

std::shared_ptr<ReferralUserData>& referralsOf(ServerPlayer& player) {  // begun if there are none
    auto& data = player.change<User>().referralUserData;
    if (!data) data = std::make_shared<ReferralUserData>();
    return data;
}

FriendRefusal refused(const char* why) { return ServiceException{"", why, "friends"}; }

template <class Kind>
void addMessage(FriendData& data, const std::string& userId, Instant when) {
    auto message = std::make_shared<Kind>();
    message->userId = userId, message->timestamp = when;
    data.messages.push_back(std::move(message));
}
void removeMessages(FriendData& data, const std::string& userId) {
    std::erase_if(data.messages, [&](auto& message) { return message->userId == userId; });
}

const GlobalGameData::FriendConfig& limits(GameServer& server) {
    static const GlobalGameData::FriendConfig none;
    auto& config = gameDataOf(server).friendConfig;
    return config ? *config : none;
}
bool isFull(GameServer& server, const FriendData& data) {
    return int(data.friends.size()) >= limits(server).maxFriends;
}

}

void OnlinePlayers::Online::describe(Fields<Online>& f) {
    f("isShown", &Online::isShown), f("lostAt", &Online::lostAt);
}
void OnlinePlayers::describe(Fields<OnlinePlayers>& f) {
    f("players", &OnlinePlayers::players), f("noted", &OnlinePlayers::noted);
}
void LastSeen::describe(Fields<LastSeen>& f) { f("when", &LastSeen::when); }
void ResidentVisit::describe(Fields<ResidentVisit>& f) { f("until", &ResidentVisit::until); }

void tellFriends(ServerPlayer& player) {
    FriendDataUpdatedMessage message;
    message.updatedFriendData = std::make_shared<FriendData>(player.get<FriendData>());
    player.push<FriendTopic>(std::move(message));
}

bool areFriends(GameServer& server, const std::string& playerId, const std::string& otherId) {
    ServerPlayer* player = server.findPlayer(playerId);
    if (player) return player->get<FriendData>().isFriend(otherId);
    ServerPlayer* other = server.findPlayer(otherId);
    return other && other->get<FriendData>().isFriend(playerId);
}

// --- requests

FriendRefusal askToBeFriends(ServerCall& call, const std::string& otherId, Friend::Source source) {
    GameServer& server = call.server;
    ServerPlayer& player = call.player;
    ServerPlayer* other = server.findPlayer(otherId);
    if (otherId == player.id || !(other || findResident(server, otherId))) return refused("UNKNOWN_USER");
    const FriendData& known = player.get<FriendData>();
    if (known.isFriend(otherId)) return refused("PREVIOUS_REFERRAL_CODE");
    if (isFull(server, known)) return refused("MAX_FRIENDS");
    if (known.hasReceivedFriendRequest(otherId) ||
        (other && other->get<FriendData>().hasSentFriendRequest(player.id))) {
        if (other && isFull(server, other->get<FriendData>())) return refused("MAX_FRIENDS");
        makeFriends(call, otherId, source, server.now());
        return std::nullopt;
    }
    if (known.hasSentFriendRequest(otherId)) return std::nullopt;
    if (int(known.sentFriendRequestMessages().size()) >= limits(server).maxFriendRequests)
        return refused("MAX_REQUESTS");
    if (other && !other->get<FriendData>().isBlocked(player.id) &&
        int(other->get<FriendData>().receivedFriendRequestMessages().size()) >= limits(server).maxFriendRequests)
        return refused("MAX_REQUESTS");  // each further one would be sent together with all that wait
    FriendData& data = player.change<FriendData>();
    data.blockedIds.erase(otherId);
    addMessage<SentFriendRequestMessage>(data, otherId, server.now());
    tellFriends(player);
    if (other)
        hearRequest(server.callOf(*other), player.id, server.now());
    else
        residentAsked(call, otherId);
    return std::nullopt;
}

void hearRequest(ServerCall& call, const std::string& askingId, Instant when) {
    const FriendData& known = call.player.get<FriendData>();
    if (known.isBlocked(askingId) || known.isFriend(askingId) || known.hasReceivedFriendRequest(askingId)) return;
    addMessage<ReceivedFriendRequestMessage>(call.player.change<FriendData>(), askingId, when);
    tellFriends(call.player);
}

void makeFriends(ServerCall& call, const std::string& otherId, Friend::Source source, Instant when) {
    GameServer& server = call.server;
    auto join = [&](ServerPlayer& each, const std::string& with, Friend::Source how) {
        FriendData& data = each.change<FriendData>();
        removeMessages(data, with);
        data.blockedIds.erase(with);
        data.friends[with] = Friend{.source = how, .networkUserIds = {}, .createTime = when, .friendId = with};
        tellFriends(each);
        FriendPresenceUpdatedMessage presence;
        presence.updatedPresenceInfo[with] = presenceOf(server, with);
        each.push<FriendTopic>(std::move(presence));
    };
    join(call.player, otherId, source);
    if (ServerPlayer* other = server.findPlayer(otherId)) join(*other, call.player.id, Friend::Source::Invited);
}

void acceptFriend(ServerCall& call, const std::string& otherId) {
    ServerPlayer* other = call.server.findPlayer(otherId);
    const FriendData& data = call.player.get<FriendData>();
    const bool canBe = data.hasReceivedFriendRequest(otherId) && !isFull(call.server, data) &&
                       !(other && isFull(call.server, other->get<FriendData>()));
    if (canBe)
        makeFriends(call, otherId, Friend::Source::AcceptedInvite, call.server.now());
    else
        tellFriends(call.player);  // what the player sees is out of date
}

// Removes all requests between the two, on both sides.
static void endRequests(ServerCall& call, const std::string& otherId) {
    removeMessages(call.player.change<FriendData>(), otherId);
    tellFriends(call.player);
    ServerPlayer* other = call.server.findPlayer(otherId);
    if (!other || !(other->get<FriendData>().hasSentFriendRequest(call.player.id) ||
                    other->get<FriendData>().hasReceivedFriendRequest(call.player.id)))
        return;
    removeMessages(other->change<FriendData>(), call.player.id);
    tellFriends(*other);
}

void withdrawRequest(ServerCall& call, const std::string& otherId) {
    if (call.player.get<FriendData>().hasSentFriendRequest(otherId)) endRequests(call, otherId);
}

// Blocks the other player, even if they have ended the friendship or withdrawn their request in the meantime.
static void blockPlayer(ServerCall& call, const std::string& otherId) {
    if (otherId == call.player.id || !(call.server.findPlayer(otherId) || findResident(call.server, otherId))) return;
    call.player.change<FriendData>().blockedIds.insert(otherId);
    residentRefused(call, otherId);
    endRequests(call, otherId);
}

void declineFriend(ServerCall& call, const std::string& otherId, AndBlock block) {
    if (block == AndBlock::Yes) return blockPlayer(call, otherId);
    if (!call.player.get<FriendData>().hasReceivedFriendRequest(otherId)) return;
    residentRefused(call, otherId);
    endRequests(call, otherId);
}

void removeFriend(ServerCall& call, const std::string& otherId, AndBlock block) {
    auto part = [](ServerPlayer& each, const std::string& from) {
        FriendData& data = each.change<FriendData>();
        if (const Friend* lost = data.friends.get(from))
            for (auto& [network, id] : lost->networkUserIds) data.removedNetworkFriendIds[network].insert(id);
        data.friends.erase(from);
    };
    if (block == AndBlock::Yes) blockPlayer(call, otherId);
    if (!call.player.get<FriendData>().isFriend(otherId)) return;
    part(call.player, otherId);
    residentRefused(call, otherId);
    tellFriends(call.player);
    ServerPlayer* other = call.server.findPlayer(otherId);
    if (!other) return;
    part(*other, call.player.id);
    tellFriends(*other);
}

// --- codes

void giveFriendCode(ServerCall& call) {
    ServerPlayer& player = call.player;
    if (auto& data = player.get<User>().referralUserData; data && !data->code.empty()) return;
    ServerState& shared = call.server.shared();
    Random chance(ContentHash().add(player.id).add(toText(call.server.now())).value());
    std::string code;
    do {
        code.clear();
        while (code.size() < codeLength) code += codeLetters[std::size_t(chance.between(0, int(codeLetters.size())))];
    } while (shared.has<FriendCode>(code));
    shared.change<FriendCode>(code).playerId = player.id;
    referralsOf(player)->code = code;
}

std::string playerWithCode(GameServer& server, const std::string& friendCode) {
    std::string code;
    for (char letter : friendCode)
        if (letter != ' ') code += char(letter >= 'a' && letter <= 'z' ? letter - 'a' + 'A' : letter);
    const std::string id = code.size() == codeLength ? server.shared().get<FriendCode>(code).playerId : "";
    return server.findPlayer(id) ? id : "";
}

// For both: at once for who comes with a code, and for its owner when the newcomer has played for a while.
static Reward invitationBag(GameServer& server) {
    Reward reward;
    reward.bags.push_back({.type = limits(server).friendInviteRewardBagType});
    return reward;
}

FriendRefusal useFriendCode(ServerCall& call, const std::string& friendCode) {
    const std::string owner = playerWithCode(call.server, friendCode);
    if (owner.empty()) return refused("INVALID_REFERRAL_CODE");
    if (const auto refusal = askToBeFriends(call, owner, Friend::Source::AcceptedInvite)) return refusal;
    auto& data = referralsOf(call.player);
    if (!data->referrerUserId.empty() || call.player.get<Referrals>().isOver) return std::nullopt;
    data->referrerUserId = owner;
    call.sideband().referralUserData = data;
    auto grant = std::make_shared<AcceptedReferralRewardGrant>();
    grant->reason = GrantReason::acceptedReferralBonus;
    grant->referrerUserId = owner;
    addGrant(call, grant, invitationBag(call.server));
    payReferrer(call);
    return std::nullopt;
}

// Friends who came by the player's code say so in the list of friends. Older states lack them until they play.
static void nameToReferrer(ServerCall& call) {
    const auto& own = call.player.get<User>().referralUserData;
    ServerPlayer* referrer =
        own && !own->referrerUserId.empty() ? call.server.findPlayer(own->referrerUserId) : nullptr;
    if (!referrer) return;
    const auto& before = referrer->get<User>().referralUserData;
    if (before && (std::ranges::count(before->invitedUserIds, call.player.id) ||
                   int(before->invitedUserIds.size()) >= limits(call.server).maxFriends))
        return;
    auto& data = referralsOf(*referrer);
    data->invitedUserIds.push_back(call.player.id);
    call.server.callOf(*referrer).sideband().referralUserData = data;
}

void forgetReferrals(ServerCall& call) {
    const auto gone = call.player.get<User>().referralUserData;
    if (!gone) return;
    call.server.shared().remove<FriendCode>(gone->code);
    const auto change = [&call](const std::string& id, auto forget) {
        ServerPlayer* other = call.server.findPlayer(id);
        if (!other || !other->get<User>().referralUserData) return;
        auto& data = other->change<User>().referralUserData;
        forget(*data, *other);
        call.server.callOf(*other).sideband().referralUserData = data;
    };
    change(gone->referrerUserId,
           [&](ReferralUserData& data, ServerPlayer&) { std::erase(data.invitedUserIds, call.player.id); });
    for (auto& id : gone->invitedUserIds)
        change(id, [](ReferralUserData& data, ServerPlayer& other) {
            data.referrerUserId.clear();
            other.change<Referrals>().isOver = true;
        });
}

void payReferrer(ServerCall& call) {
    nameToReferrer(call);
    const User& user = call.player.get<User>();
    const auto& config = limits(call.server);
    if (!user.referralUserData || user.referralUserData->referrerUserId.empty() || !user.h2hUserData ||
        user.h2hUserData->getTotalTrophies() < config.numTrophiesUntilReferrerReward ||
        call.player.get<Referrals>().isRepaid)
        return;
    ServerPlayer* referrer = call.server.findPlayer(user.referralUserData->referrerUserId);
    if (!referrer || referrer->get<Referrals>().paid >= config.inviteRewardLimit) return;
    call.player.change<Referrals>().isRepaid = true;
    ++referrer->change<Referrals>().paid;
    auto grant = std::make_shared<SentReferralRewardGrant>();
    grant->reason = GrantReason::sentReferralBonus;
    grant->userId = call.player.id;
    addGrant(call.server.callOf(*referrer), grant, invitationBag(call.server));
}

// --- presence

// When a resident was last online by their own hours.
static Instant leftAt(const Resident& resident, Instant now) {
    Instant hour = std::chrono::floor<std::chrono::hours>(now);
    for (int back = 0; back < 24 && !resident.isUp(hour - 1min); ++back) hour -= std::chrono::hours(1);
    return hour;
}

PresenceInfo presenceOf(GameServer& server, const std::string& userId) {
    const Instant now = server.now();
    if (const Resident* resident = findResident(server, userId)) {
        const Instant visit = server.shared().get<ResidentVisit>(userId).until;
        const bool isThere = resident->isUp(now) || now < visit;
        return {.connected = isThere, .mode = {}, .lastSeen = isThere ? now : std::max(leftAt(*resident, now), visit)};
    }
    const auto* online = server.shared().get<OnlinePlayers>().players.get(userId);
    if (online && online->isShown) return {.connected = true, .mode = {}, .lastSeen = now};
    ServerPlayer* player = server.findPlayer(userId);
    return {.connected = false, .mode = {}, .lastSeen = player ? player->get<LastSeen>().when : Instant()};
}

void tellPresence(GameServer& server, const std::string& userId) {
    ServerPlayer* player = server.findPlayer(userId);
    if (!player) return;
    FriendPresenceUpdatedMessage message;
    message.updatedPresenceInfo[userId] = presenceOf(server, userId);
    auto& online = server.shared().get<OnlinePlayers>().players;
    for (auto& [id, each] : player->get<FriendData>().friends)
        if (ServerPlayer* present = online.contains(id) ? server.findPlayer(id) : nullptr)
            present->push<FriendTopic>(message);
}

}
