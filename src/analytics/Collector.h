#pragma once
#include "engine/net/Http.h"

namespace Game {

// Builds a request of this device to a service on the game server's address, such as "push" or "installs/start".
engine::HttpRequest collectorRequest(const std::string& service, const std::string& key, std::string body);
std::string collectorAddress();

}
