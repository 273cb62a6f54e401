#pragma once
#include "models/GameDataService.h"
#include "net/services/RequestServiceApi.h"

namespace Game {

// Asks for the static game data if it is newer than a given version. Without a hash, asks for all of it.
struct UpdatedGameDataRequest : ServiceRequest {
    static constexpr std::string_view path = "/api/gameData/updated";
    struct Params {
        std::optional<std::string> shaHash;
        static void describe(auto& f) { f("shaHash", &Params::shaHash); }
    };
    struct Result {
        SentGameData sent;
        JsonText text() const { return {sent.text ? *sent.text : std::string()}; }
        void read(const JsonText& text) { sent = SentGameData::read(text.text); }
        static void describe(auto& f) { f.property("gameData", &Result::text, &Result::read); }
    };
};

// Gives the GameDataService its way to ask the server.
inline GameDataService::Fetch fetchGameData(RequestServiceApi& requests) {
    return [&requests](std::optional<std::string> shaHash) {
        return requests.sendRequest<UpdatedGameDataRequest>({std::move(shaHash)})
            .then(detached([](const UpdatedGameDataRequest::Result& result) { return result.sent; }));
    };
}

}
