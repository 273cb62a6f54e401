#pragma once
#include "net/services/DivoServiceApi.h"
#include "server/GameServer.h"

namespace Game {

// The settings in content/events/remote.json, which the server can change in clients while they run. Clients get them
// when they connect and with each change, and the server follows them too. An entry of no use is left out.
DivoConfigs remoteConfiguration(GameServer& server);

// Told for each client that gets the settings (GameServer::hear): pages add what they find out by themselves.
struct SettingsTold {
    DivoConfigs& settings;
};
void tellRemoteConfiguration(GameServer& server);  // to all clients

struct SwitchedOff {  // by the name of the setting that lists it
    static constexpr const char* chats = "chatChannelsDisabled";
    static constexpr const char *battleChats = "battle", *clubChats = "guilds";
};
bool isSwitchedOff(GameServer& server, const std::string& list, const std::string& name);

// By the number of a client's version, such as "4.7.5.296787". An unknown version is never too old.
enum class ClientAge { Served, NeedsUpdate, NoLongerServed };
ClientAge ageOfClient(GameServer& server, const HttpHeaders& client);

}
