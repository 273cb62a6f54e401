#pragma once
#include "core/services/ServiceLocator.h"
#include "models/GlobalGameData.h"
#include "net/services/RequestService.h"

namespace Game {

// Asks for the static game data that follow a version. Without a hash: for all of it.
struct UpdatedGameDataRequest : ServiceRequest {
    static constexpr std::string_view path = "/api/gameData/updated";
    struct Params {
        std::optional<std::string> shaHash;  // of the copy that is there
        static void describe(Fields<Params>& f) { f("shaHash", &Params::shaHash); }
    };
    struct Result {
        std::shared_ptr<GlobalGameData> gameData;  // none: the copy is current
        static void describe(Fields<Result>& f) { f("gameData", &Result::gameData); }
    };
};

// What the GameDataService fetches with.
inline Promise<std::shared_ptr<GlobalGameData>> fetchGameData(std::optional<std::string> shaHash) {
    return getService<RequestServiceApi>()
        .sendRequest<UpdatedGameDataRequest>({std::move(shaHash)})
        .then([](const UpdatedGameDataRequest::Result& result) { return result.gameData; });
}

}
