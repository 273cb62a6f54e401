/*
 * Connects the clients' friend commands and the events of a player's life to the functions that
 * keep friend records. A refusal travels back inside the command's result. Invitations to people
 * on a network wait in the shared state under their login name until somebody logs in with that
 * login. Each of them is also noted in the inviter's own list, so that it can be found from both
 * ends. Once a second, residents who are due to act get their turn.
 */
#include "account/server/AccountPage.h"
#include "features/progression/Deeds.h"
#include "features/social/ResetFriendData.h"
#include "features/social/server/FriendCodes.h"
#include "features/social/server/ResidentFriends.h"
#include "features/social/service/FriendCommands.h"
#include "server/CommandAsked.h"
#include "server/OneByOne.h"
#include "server/Testers.h"

namespace Game {

namespace {

constexpr std::size_t mostInvited = 200;  // on networks, by one player; further ones are ignored

struct InvitedOnNetwork {  // in the shared state, by the login name of somebody who may join one day
    // The last player who invited this login, since a later invitation overwrites an earlier one.
    std::string byPlayerId;
    static void describe(Fields<InvitedOnNetwork>& f) { f("byPlayerId", &InvitedOnNetwork::byPlayerId); }
};
struct NetworkInvitations {  // of a player: the login names
    // May still hold logins that have joined or that somebody else has invited since, so an entry
    // is compared with the shared state before that is changed.
    std::set<std::string> logins;
    static void describe(Fields<NetworkInvitations>& f) { f("logins", &NetworkInvitations::logins); }
};

// Friends, their requests, and the codes by which they find each other.
class FriendPage : public ServerPage {
public:
    explicit FriendPage(GameServer& gameServer) : server(gameServer) {
        takeCommands();
        server.hear<CameByInvitation>([](ServerCall& call, const CameByInvitation& came) {
            useFriendCode(call, came.friendCode);  // a code that is refused keeps nobody out
        });
        // Each match may bring the trophies that the thanks wait for, so they are tried here as
        // well as at login.
        server.hear<MatchPlayed>([](ServerCall& call, const MatchPlayed& match) {
            metResident(call, match.opponentId);
            thankReferrer(call);
        });
        server.hear<ResidentAsksToBeFriends>([](ServerCall& call, const ResidentAsksToBeFriends& deed) {
            hearRequest(call, deed.residentId, call.server.now());
        });
        server.when(PlayerMoment::Came, [this](ServerPlayer& player) {
            if (player.has<User>()) giveFriendCode(server.callOf(player));
        });
        server.when(PlayerMoment::LoggedIn, [this](ServerPlayer& player) { welcome(server.callOf(player)); });
        server.when(PlayerMoment::Gone, [this](ServerPlayer& player) { forget(player); });
        server.every(1s, [this] { letResidentsAct(); });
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
            // Here and below, the comma first runs a function that returns nothing and then gives
            // the empty answer.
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
            // Only the block goes. No friendship or request comes back with it.
            call.player.change<FriendData>().blockedIds.erase(params.friendId);
            return tellFriends(call.player), Empty();
        });
        server.on<ResetFriendDataCommand>([this](ServerCall& call, const Empty&) {
            if (!isTester(call)) return Empty();
            // Clears the player from the records of others but skips their own, which is why that
            // is removed next. The client is told last, when all of it is done.
            forgetFriend(server, call.player.id);
            call.player.remove<FriendData>();
            forgetResidents(call.player);
            return tellFriends(call.player), Empty();
        });
        server.on<SendAppInviteCommand>([](ServerCall&, const Empty&) { return Empty(); });
        server.on<ReferUsersCommand>([](ServerCall& call, const ReferUsersCommand::Params& params) {
            auto& invited = call.player.change<NetworkInvitations>().logins;
            for (auto& id : once(params.userIdsReferred)) {
                // With 198 logins noted and five new ones named, two are added and the other three
                // are ignored.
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
                    // Asking would lift the player's own block, so those whom they have blocked
                    // are left out.
                    if (!other.empty() && !call.player.get<FriendData>().isBlocked(other))
                        result.exception = askToBeFriends(call, other, Friend::Source::SocialNetwork);
                }
            return result;
        });
    }

    void welcome(ServerCall& call) {
        // The request is made in the inviter's call, so it counts as theirs and is held to their
        // limits. The invitation is removed first and is used up even if the request is refused or
        // the inviter is no longer found. `by` is a copy and outlives it.
        for (auto& login : call.player.get<Account>().logins)
            if (const std::string by = server.shared().get<InvitedOnNetwork>(login).byPlayerId; !by.empty()) {
                server.shared().remove<InvitedOnNetwork>(login);
                if (ServerPlayer* other = server.findPlayer(by))
                    askToBeFriends(server.callOf(*other), call.player.id, Friend::Source::SocialNetwork);
            }
        thankReferrer(call);
        catchUpWithResidents(call);
        welcomeByResidents(call);
        // Comes last, because the steps before it may change the record.
        tellFriends(call.player);
    }

    void letResidentsAct() {
        for (ServerPlayer* player : server.connectedPlayers())
            if (isResidentDue(*player, server.now()))
                laterFor(server, player->id, [this](ServerPlayer& due) { catchUpWithResidents(server.callOf(due)); });
    }

    void forget(ServerPlayer& gone) {
        // If two players invited the same login, it stays with the later one when the earlier
        // one's account ends.
        for (auto& login : gone.get<NetworkInvitations>().logins)
            if (server.shared().get<InvitedOnNetwork>(login).byPlayerId == gone.id)
                server.shared().remove<InvitedOnNetwork>(login);
        forgetFriend(server, gone.id);
        forgetReferrals(server.callOf(gone));
    }

    GameServer& server;
};
const ServerPageClass<FriendPage> friendPage;

}

}
