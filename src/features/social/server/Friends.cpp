/*
 * Keeps the two sides of each friendship and request in step: a change to the caller's FriendData
 * is followed by the matching change in the other player's, and a changed record is sent to its
 * owner. A request is a sent message on one side and a received one on the other, and makeFriends
 * replaces both with friend entries. Residents have no record, so only the player's side is
 * written for them. Limits are checked by the callers of makeFriends, not by makeFriends itself.
 */
#include "features/social/server/Friends.h"

#include "account/server/AccountPage.h"
#include "features/social/server/ResidentFriends.h"
#include "features/social/server/Residents.h"
#include "features/social/service/FriendCommands.h"
#include "server/GameDataPage.h"

namespace Game {

namespace {

FriendRefusal refused(const char* why) { return ServiceException{"", why, "friends"}; }

template <class Kind>
void addMessage(FriendData& data, const std::string& userId, Instant when) {
    auto message = std::make_shared<Kind>();
    message->userId = userId, message->timestamp = when;
    data.messages.push_back(std::move(message));
}
// Takes sent and received requests alike, as does removeMessages, so one call covers both
// directions.
bool hasMessage(const FriendData& data, const std::string& userId) {
    return std::ranges::any_of(data.messages, [&](auto& message) { return message->userId == userId; });
}
void removeMessages(FriendData& data, const std::string& userId) {
    std::erase_if(data.messages, [&](auto& message) { return message->userId == userId; });
}

// Accepts players and residents, so askToBeFriends and blockPlayer never write down an id that
// belongs to nobody.
bool isSomebodyElse(const ServerCall& call, const std::string& id) {
    return id != call.player.id && (call.server.findPlayer(id) || findResident(call.server, id));
}

// Cuts the network's beginning off each matching login and keeps the rest as the id. The result is
// empty for residents, and of several logins on the network the last one read is kept.
Map<SNID, std::string> networkIdsOf(GameServer& server, const std::string& id) {
    Map<SNID, std::string> ids;
    const std::string begins = loginName(SNID::FACEBOOK, "");
    if (ServerPlayer* player = server.findPlayer(id))
        for (auto& login : player->get<Account>().logins)
            if (login.starts_with(begins)) ids[SNID::FACEBOOK] = login.substr(begins.size());
    return ids;
}

// `player`: none for a resident, who has room for everybody.
bool isFull(GameServer& server, ServerPlayer* player) {
    // With a limit of 50, a player with 49 friends can take one more and a player with 50 cannot.
    return player && int(player->get<FriendData>().friends.size()) >= friendLimits(server).maxFriends;
}
bool hasTooManyRequests(GameServer& server, const FriendData::Messages& waiting) {
    return int(waiting.size()) >= friendLimits(server).maxFriendRequests;  // all are sent with each change
}

}

const GlobalGameData::FriendConfig& friendLimits(GameServer& server) {
    // Stands in when the game data has no friend settings. It is static because a reference to it
    // is returned.
    static const GlobalGameData::FriendConfig none;
    auto& config = gameDataOf(server).friendConfig;
    return config ? *config : none;
}

void tellFriends(ServerPlayer& player) {
    FriendDataUpdatedMessage message;
    // A copy, so that the message does not hold the player's own record, which may change later.
    message.updatedFriendData = std::make_shared<FriendData>(player.get<FriendData>());
    player.push<FriendTopic>(std::move(message));
}

bool areFriends(GameServer& server, const std::string& playerId, const std::string& otherId) {
    ServerPlayer* player = server.findPlayer(playerId);
    // One record is enough, since both sides of a friendship between players are written together.
    // The other one is asked only when the first id is not a player's, such as a resident's. For
    // two residents the answer is false.
    if (player) return player->get<FriendData>().isFriend(otherId);
    ServerPlayer* other = server.findPlayer(otherId);
    return other && other->get<FriendData>().isFriend(playerId);
}

// --- requests

FriendRefusal askToBeFriends(ServerCall& call, const std::string& otherId, Friend::Source source) {
    GameServer& server = call.server;
    ServerPlayer& player = call.player;
    if (!isSomebodyElse(call, otherId)) return refused("UNKNOWN_USER");
    const FriendData& known = player.get<FriendData>();
    if (known.isFriend(otherId)) return refused("PREVIOUS_REFERRAL_CODE");
    ServerPlayer* other = server.findPlayer(otherId);
    if (isFull(server, &player)) return refused("MAX_FRIENDS");
    // Asks both records because they can differ: a request to a player who blocks the sender
    // stands only in the sender's record. If that player later asks the sender, the two still
    // become friends at once.
    const bool haveTheyAsked =
        known.hasReceivedFriendRequest(otherId) || (other && other->get<FriendData>().hasSentFriendRequest(player.id));
    if (haveTheyAsked) {
        if (isFull(server, other)) return refused("MAX_FRIENDS");
        makeFriends(call, otherId, source, server.now());
        return std::nullopt;
    }
    // Asking twice counts as done, without a second message.
    if (known.hasSentFriendRequest(otherId)) return std::nullopt;
    if (hasTooManyRequests(server, known.sentFriendRequestMessages())) return refused("MAX_REQUESTS");
    // Somebody who blocks the player gets no request, so their full list is no reason to refuse.
    // The player's own side is written as usual, which keeps the block hidden.
    const bool willTheyHear = other && !other->get<FriendData>().isBlocked(player.id);
    if (willTheyHear && hasTooManyRequests(server, other->get<FriendData>().receivedFriendRequestMessages()))
        return refused("MAX_REQUESTS");
    // No refusal can follow from here on, so a refused request leaves both records as they were,
    // the player's own block included.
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
    // Runs once for each side that is a player. It takes away requests in both directions and any
    // block, writes the friend, and sends the record before the presence of that friend.
    auto join = [&](ServerPlayer& each, const std::string& with, Friend::Source how) {
        FriendData& data = each.change<FriendData>();
        removeMessages(data, with);
        data.blockedIds.erase(with);
        data.friends[with] =
            Friend{.source = how, .networkUserIds = networkIdsOf(server, with), .createTime = when, .friendId = with};
        tellFriends(each);
        FriendPresenceUpdatedMessage presence;
        presence.updatedPresenceInfo[with] = presenceOf(server, with);
        each.push<FriendTopic>(std::move(presence));
    };
    join(call.player, otherId, source);
    if (ServerPlayer* other = server.findPlayer(otherId)) join(*other, call.player.id, Friend::Source::Invited);
}

void acceptFriend(ServerCall& call, const std::string& otherId) {
    const bool haveRoom = !isFull(call.server, &call.player) && !isFull(call.server, call.server.findPlayer(otherId));
    if (haveRoom && call.player.get<FriendData>().hasReceivedFriendRequest(otherId))
        makeFriends(call, otherId, Friend::Source::AcceptedInvite, call.server.now());
    else
        tellFriends(call.player);  // what the player sees may be out of date
}

// Removes all requests between the two, on both sides.
static void endRequests(ServerCall& call, const std::string& otherId) {
    removeMessages(call.player.change<FriendData>(), otherId);
    tellFriends(call.player);
    ServerPlayer* other = call.server.findPlayer(otherId);
    // The other player is told only if their record holds a request, so a block without one sends
    // them nothing.
    if (!other || !hasMessage(other->get<FriendData>(), call.player.id)) return;
    removeMessages(other->change<FriendData>(), call.player.id);
    tellFriends(*other);
}

void withdrawRequest(ServerCall& call, const std::string& otherId) {
    if (call.player.get<FriendData>().hasSentFriendRequest(otherId)) endRequests(call, otherId);
}

// Blocks the other player, even if they have ended the friendship or withdrawn their request in the meantime.
static void blockPlayer(ServerCall& call, const std::string& otherId) {
    if (!isSomebodyElse(call, otherId)) return;
    call.player.change<FriendData>().blockedIds.insert(otherId);
    residentRefused(call, otherId);
    endRequests(call, otherId);
}

void declineFriend(ServerCall& call, const std::string& otherId, AndBlock block) {
    // A block needs no waiting request, while a plain refusal does.
    if (block == AndBlock::Yes) return blockPlayer(call, otherId);
    if (!call.player.get<FriendData>().hasReceivedFriendRequest(otherId)) return;
    residentRefused(call, otherId);
    endRequests(call, otherId);
}

void removeFriend(ServerCall& call, const std::string& otherId, AndBlock block) {
    auto part = [](ServerPlayer& each, const std::string& from) {
        FriendData& data = each.change<FriendData>();
        // Notes the network ids before the erase, since `lost` points into the map.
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

void forgetFriend(GameServer& server, const std::string& gone) {
    for (auto& id : server.playerIds()) {
        ServerPlayer& player = server.player(id);
        const FriendData& known = player.get<FriendData>();
        // Reads first, so that only records which name the player are changed and sent. The
        // player's own record is left to the caller.
        const bool isKnown = known.isFriend(gone) || known.isBlocked(gone) || hasMessage(known, gone);
        if (id == gone || !isKnown) continue;
        FriendData& data = player.change<FriendData>();
        data.friends.erase(gone);
        data.blockedIds.erase(gone);
        removeMessages(data, gone);
        tellFriends(player);
    }
}

}
