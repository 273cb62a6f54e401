#include "account/server/AccountPage.h"
#include "analytics/server/PushedLines.h"
#include "features/progression/Deeds.h"
#include "features/social/ResetFriendData.h"
#include "features/social/server/FriendDeeds.h"
#include "features/social/server/Friends.h"
#include "features/social/server/ResidentFriends.h"
#include "features/social/server/Residents.h"
#include "features/social/service/FriendCommands.h"
#include "server/Once.h"
#include "server/Testers.h"

namespace Game {

namespace {

constexpr Duration shortCut = 30s;  // without a connection: friends hear nothing of it
constexpr Duration notesTheTime = 60s;
constexpr std::size_t mostInvited = 200;  // on networks, by one player; further ones are ignored

struct InvitedOnNetwork {  // in the shared state, by the login name of somebody who may join one day
    std::string byPlayerId;
    static void describe(Fields<InvitedOnNetwork>& f) { f("byPlayerId", &InvitedOnNetwork::byPlayerId); }
};
struct NetworkInvitations {  // of a player: the login names
    std::set<std::string> logins;
    static void describe(Fields<NetworkInvitations>& f) { f("logins", &NetworkInvitations::logins); }
};

// Friends, their requests and codes, and who is there.
class FriendPage : public ServerPage {
public:
    explicit FriendPage(GameServer& gameServer) : server(gameServer) {
        takeCommands();
        server.hear<CameByInvitation>([](ServerCall& call, const CameByInvitation& came) {
            useFriendCode(call, came.friendCode);  // a code that is refused keeps nobody out
        });
        server.hear<MatchPlayed>([](ServerCall& call, const MatchPlayed& match) {
            metResident(call, match.opponentId);
            payReferrer(call);
        });
        server.hear<ResidentAsksToBeFriends>([](ServerCall& call, const ResidentAsksToBeFriends& deed) {
            hearRequest(call, deed.residentId, call.server.now());
        });
        server.hear<ResidentComesOnline>([](ServerCall& call, const ResidentComesOnline& deed) {
            call.server.shared().change<ResidentVisit>(deed.residentId).until = call.server.now() + deed.stays;
        });
        server.when(PlayerMoment::Came, [this](ServerPlayer& player) {
            if (player.has<User>()) giveFriendCode(server.callOf(player));
        });
        server.when(PlayerMoment::LoggedIn, [this](ServerPlayer& player) { welcome(server.callOf(player)); });
        server.when(PlayerMoment::Gone, [this](ServerPlayer& player) { forget(player); });
        server.every(1s, [this] { goOn(); });
    }

private:
    void takeCommands() {
        server.on<SendFriendRequestCommand>([](ServerCall& call, const FriendCommand::Params& params) {
            return FriendCommandResult{askToBeFriends(call, params.friendId, Friend::Source::ingame)};
        });
        server.on<ConsumeFriendReferralCodeCommand>(
            [](ServerCall& call, const ConsumeFriendReferralCodeCommand::Params& params) {
                return FriendCommandResult{useFriendCode(call, params.referralCode)};
            });
        server.on<CancelFriendRequestCommand>([](ServerCall& call, const FriendCommand::Params& params) {
            return withdrawRequest(call, params.friendId), Empty();
        });
        server.on<AcceptFriendRequestCommand>([](ServerCall& call, const FriendCommand::Params& params) {
            return acceptFriend(call, params.friendId), Empty();
        });
        server.on<DeclineFriendRequestCommand>([](ServerCall& call, const FriendEndCommand::Params& params) {
            return declineFriend(call, params.friendId, params.block ? AndBlock::Yes : AndBlock::No), Empty();
        });
        server.on<RemoveFriendCommand>([](ServerCall& call, const FriendEndCommand::Params& params) {
            return removeFriend(call, params.friendId, params.block ? AndBlock::Yes : AndBlock::No), Empty();
        });
        server.on<UnblockFriendRequestCommand>([](ServerCall& call, const UnblockFriendRequestCommand::Params& params) {
            call.player.change<FriendData>().blockedIds.erase(params.friendId);
            return tellFriends(call.player), Empty();
        });
        server.on<ResetFriendDataCommand>([this](ServerCall& call, const Empty&) {
            if (!isTester(call)) return Empty();
            forgetAmongOthers(call.player.id);
            call.player.remove<FriendData>();
            forgetResidents(call.player);
            return tellFriends(call.player), Empty();
        });
        server.on<SendAppInviteCommand>([](ServerCall&, const Empty&) { return Empty(); });
        server.on<ReferUsersCommand>([](ServerCall& call, const ReferUsersCommand::Params& params) {
            auto& invited = call.player.change<NetworkInvitations>().logins;
            for (auto& id : once(params.userIdsReferred)) {
                if (invited.size() >= mostInvited) break;
                const std::string login = loginName(SNID::FACEBOOK, id);
                invited.insert(login);
                call.server.shared().change<InvitedOnNetwork>(login).byPlayerId = call.player.id;
            }
            return Empty();
        });
        // The client says whom the player knows on the network. It could name anybody, so these people are asked first.
        server.on<AddNetworkFriendsCommand>([](ServerCall& call, const AddNetworkFriendsCommand::Params& params) {
            FriendCommandResult result;
            for (auto& [network, ids] : params.networkFriends)
                for (auto& id : once(ids)) {
                    const std::string other = call.server.shared().get<NetworkLogin>(loginName(network, id)).playerId;
                    if (!other.empty() && !call.player.get<FriendData>().isBlocked(other))
                        result.exception = askToBeFriends(call, other, Friend::Source::SocialNetwork);
                }
            return result;
        });
    }

    void welcome(ServerCall& call) {
        const std::string& id = call.player.id;
        const auto& settings = call.player.get<User>().clientSettings;
        const bool isShown = !settings || settings->showOnlineStatus;
        const bool hasJustCome = !server.shared().get<OnlinePlayers>().players.contains(id);  // not after a short cut
        server.shared().change<OnlinePlayers>().players[id] = {.isShown = isShown};
        for (auto& login : call.player.get<Account>().logins)
            if (const std::string by = server.shared().get<InvitedOnNetwork>(login).byPlayerId; !by.empty()) {
                server.shared().remove<InvitedOnNetwork>(login);
                if (ServerPlayer* other = server.findPlayer(by))
                    askToBeFriends(server.callOf(*other), id, Friend::Source::SocialNetwork);
            }
        payReferrer(call);
        catchUpWithResidents(call);
        welcomeByResidents(call);
        tellFriends(call.player);
        FriendPresenceUpdatedMessage all;
        auto& up = residentsUp[id];
        up.clear();
        for (auto& [friendId, each] : call.player.get<FriendData>().friends) {
            const PresenceInfo presence = all.updatedPresenceInfo[friendId] = presenceOf(server, friendId);
            if (presence.connected && findResident(server, friendId)) up.insert(friendId);
        }
        call.player.push<FriendTopic>(std::move(all));
        tellPresence(server, id);
        if (isShown && hasJustCome)
            for (auto& [friendId, each] : call.player.get<FriendData>().friends)
                if (ServerPlayer* other = server.findPlayer(friendId))
                    pushLine(server, *other, PushedLine::FriendOnline, call.player.get<User>().username);
    }

    // --- who comes and goes
    void goOn() {
        const OnlinePlayers& online = server.shared().get<OnlinePlayers>();
        if (online.players.empty()) return;
        // After a restart: players who were online when the server stopped have been gone since then.
        if (std::exchange(hasJustBegun, false))
            for (auto& [id, each] : server.shared().change<OnlinePlayers>().players)
                if (!each.lostAt) each.lostAt = online.noted;
        if (server.now() - online.noted >= notesTheTime) server.shared().change<OnlinePlayers>().noted = server.now();
        for (auto& [id, each] : online.players)
            server.later({}, [this, id = id] {  // each in a call of its own
                if (const auto* present = server.shared().get<OnlinePlayers>().players.get(id))
                    look(id, OnlinePlayers::Online(*present));
            });
    }

    void look(const std::string& id, const OnlinePlayers::Online& before) {
        ServerPlayer* player = server.findPlayer(id);
        if (!player) return void(server.shared().change<OnlinePlayers>().players.erase(id));
        const bool isLinked = player->isConnected();
        if (isLinked == before.lostAt.has_value()) {
            auto& lostAt = server.shared().change<OnlinePlayers>().players.at(id).lostAt;
            isLinked ? lostAt.reset() : void(lostAt = server.now());
        }
        if (before.lostAt && !isLinked && server.now() - *before.lostAt >= shortCut) {
            server.shared().change<OnlinePlayers>().players.erase(id);
            residentsUp.erase(id);
            if (!before.isShown) return;
            player->change<LastSeen>().when = *before.lostAt;
            return tellPresence(server, id);
        }
        const auto& settings = player->get<User>().clientSettings;
        if (const bool isShown = !settings || settings->showOnlineStatus; isShown != before.isShown) {
            server.shared().change<OnlinePlayers>().players.at(id).isShown = isShown;
            if (!isShown) player->change<LastSeen>().when = server.now();
            tellPresence(server, id);
        }
        if (isResidentDue(*player, server.now())) catchUpWithResidents(server.callOf(*player));
        tellResidents(*player);
    }

    void tellResidents(ServerPlayer& player) {
        FriendPresenceUpdatedMessage changed;
        auto& up = residentsUp[player.id];
        for (auto& [id, each] : player.get<FriendData>().friends) {
            if (!findResident(server, id)) continue;
            const PresenceInfo presence = presenceOf(server, id);
            if (presence.connected == up.contains(id)) continue;
            presence.connected ? void(up.insert(id)) : void(up.erase(id));
            changed.updatedPresenceInfo[id] = presence;
        }
        if (!changed.updatedPresenceInfo.empty()) player.push<FriendTopic>(std::move(changed));
    }

    void forget(ServerPlayer& gone) {
        server.shared().change<OnlinePlayers>().players.erase(gone.id);
        residentsUp.erase(gone.id);
        for (auto& login : gone.get<NetworkInvitations>().logins)
            if (server.shared().get<InvitedOnNetwork>(login).byPlayerId == gone.id)
                server.shared().remove<InvitedOnNetwork>(login);
        forgetAmongOthers(gone.id);
        forgetReferrals(server.callOf(gone));
    }
    void forgetAmongOthers(const std::string& gone) {
        for (auto& id : server.playerIds()) {
            ServerPlayer& player = server.player(id);
            const FriendData& known = player.get<FriendData>();
            const bool hasMessage = std::ranges::count(known.messages, gone, [](auto& each) { return each->userId; });
            if (id == gone || (!known.isFriend(gone) && !hasMessage && !known.isBlocked(gone))) continue;
            FriendData& data = player.change<FriendData>();
            data.friends.erase(gone);
            data.blockedIds.erase(gone);
            std::erase_if(data.messages, [&](auto& each) { return each->userId == gone; });
            tellFriends(player);
        }
    }

    GameServer& server;
    bool hasJustBegun = true;
    std::map<std::string, std::set<std::string>> residentsUp;  // by player: those whom they see online
};
const ServerPageClass<FriendPage> friendPage;

}

}
