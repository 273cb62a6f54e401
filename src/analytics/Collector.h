#pragma once
#include "engine/net/Http.h"

namespace Game {

// A request of this device to one of the services on the game server's address: "push" or "installs/start".
engine::HttpRequest collectorRequest(const std::string& service, const std::string& key, std::string body);
std::string collectorAddress();

}
