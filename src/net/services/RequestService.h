#pragma once
#include "net/services/RequestServiceApi.h"

namespace Game {

class RequestService final : public RequestServiceApi {
public:
    static constexpr Duration timeout = 30s, connectTimeout = 5s;

    RequestService();

protected:
    Promise<std::string> exchange(HttpMethod method, std::string_view path, std::string body) override;

private:
    // Counts how often the player has left the game. A request times out while the player is away, and is then sent
    // again.
    const std::shared_ptr<int> timesAway = std::make_shared<int>(0);
    Object listener;
};

}
