#pragma once
#include "account/AuthCredentials.h"
#include "server/GameServer.h"

// By what the server knows who a client is. AccountPage.h has what other pages need of it.
namespace Game {

// The network's user to whom a token belongs: the network's own, or one that this server has issued.
std::optional<std::string> networkUserOf(GameServer& server, SNID network, const std::string& token);
AuthCredentials issueToken(GameServer& server, const NetworkIdentity& identity);

// The name of the login that a client proves by its token. Other ids that the client sends do not count.
std::optional<std::string> provenLogin(GameServer& server, const HttpHeaders& client);

}
