#pragma once
#include "models/GameDataService.h"
#include "net/services/RequestServiceApi.h"

namespace Game {

// Asks for the static game data that follow a version. Without a hash: for all of it.
struct UpdatedGameDataRequest : ServiceRequest {
    static constexpr std::string_view path = "/api/gameData/updated";
    struct Params {
        std::optional<std::string> shaHash;
        static void describe(Fields<Params>& f) { f("shaHash", &Params::shaHash); }
    };
    struct Result {
        std::shared_ptr<GlobalGameData> gameData;  // none when the version is current
        static void describe(Fields<Result>& f) { f("gameData", &Result::gameData); }
    };
};

// How the GameDataService reaches the server.
GameDataService::Fetch fetchGameData(RequestServiceApi& requests);

}
