/*
 * Turns the network and token that a client sends into a login name, and that name into a player.
 * Guests are named by the hash of their token; for other networks the token must first lead to a
 * user id, through a record issued here or the list of network tokens. Login names key the
 * NetworkLogin records, and names of the same form key the issued tokens and each user's list of
 * them.
 */
#include "account/server/AccountPage.h"
#include "core/text/Guid.h"
#include "engine/text/Digest.h"

namespace Game {

void NetworkLogin::describe(Fields<NetworkLogin>& f) { f("playerId", &NetworkLogin::playerId); }
void NetworkTokens::describe(Fields<NetworkTokens>& f) { f("userIds", &NetworkTokens::userIds); }

namespace {

// A token that this server has issued to a network's user. Its record is named by the hash of the token.
struct IssuedToken {
    std::string networkUserId;
    static void describe(Fields<IssuedToken>& f) { f("networkUserId", &IssuedToken::networkUserId); }
};

constexpr std::size_t mostTokens = 20;  // for each user of a network: their devices, and lost ones
struct TokensOfUser {                   // names of the token records, the oldest first
    std::vector<std::string> names;
    static void describe(Fields<TokensOfUser>& f) { f("names", &TokensOfUser::names); }
};

}

std::string loginName(SNID network, const std::string& networkUserId) {
    // The form of this text is the key of stored records, so changing it would cut players off
    // from their logins.
    return std::string(enumText(network)) + " " + networkUserId;
}
std::string guestLoginName(const std::string& token) { return loginName(SNID::ANONYMOUS_DEVICE, sha256(token)); }

void addLogin(GameServer& server, ServerPlayer& player, const std::string& loginName) {
    // A login leads to one player: adding it for another one redirects it. Adding it twice for the
    // same player changes nothing.
    server.shared().change<NetworkLogin>(loginName).playerId = player.id;
    auto& logins = player.change<Account>().logins;
    if (!std::ranges::count(logins, loginName)) logins.push_back(loginName);
}

std::optional<std::string> networkUserOf(GameServer& server, SNID network, const std::string& token) {
    // The network is part of the record's name, so a token issued for one network isn't found here
    // under another.
    const std::string& issued = server.shared().get<IssuedToken>(loginName(network, sha256(token))).networkUserId;
    if (!issued.empty()) return issued;
    const std::string* user = server.shared().get<NetworkTokens>().userIds.get(token);
    return user ? std::optional(*user) : std::nullopt;
}

AuthCredentials issueToken(GameServer& server, const NetworkIdentity& identity) {
    const std::string token = newSecret();
    const SNID network = identity.socialNetworkId;
    const std::string name = loginName(network, sha256(token));
    server.shared().change<IssuedToken>(name).networkUserId = identity.socialNetworkUserId;
    auto& tokens = server.shared().change<TokensOfUser>(loginName(network, identity.socialNetworkUserId)).names;
    tokens.push_back(name);
    // Drops the oldest tokens beyond the limit: a 21st removes the first. The record has to go
    // before its name leaves the list, as nothing else here finds it.
    for (; tokens.size() > mostTokens; tokens.erase(tokens.begin()))
        server.shared().remove<IssuedToken>(tokens.front());
    return {network, identity.socialNetworkUserId, token};
}

std::optional<std::string> provenLogin(GameServer& server, const HttpHeaders& client) {
    const std::string *network = client.find("network-id"), *token = client.find("authorization");
    const auto snid = network ? enumValue<SNID>(*network) : std::nullopt;
    if (!snid || !token || token->empty()) return std::nullopt;
    // A guest's token isn't looked up here, so a name comes back even for an unknown guest.
    if (*snid == SNID::ANONYMOUS_DEVICE) return guestLoginName(*token);
    const auto user = networkUserOf(server, *snid, *token);
    return user ? std::optional(loginName(*snid, *user)) : std::nullopt;
}

ServerPlayer* signedInPlayer(GameServer& server, const HttpHeaders& client) {
    const auto login = provenLogin(server, client);
    return login ? server.findPlayer(server.shared().get<NetworkLogin>(*login).playerId) : nullptr;
}

}
