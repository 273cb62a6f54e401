/*
 * Builds the function that fetches game data from the server. It keeps a reference to `requests`,
 * which must therefore outlive it.
 */
#include "net/services/GameDataRequest.h"

namespace Game {

GameDataService::Fetch fetchGameData(RequestServiceApi& requests) {
    return [&requests](std::optional<std::string> shaHash) {
        UpdatedGameDataRequest::Params parameters{std::move(shaHash)};
        return requests.sendRequest<UpdatedGameDataRequest>(parameters)
            .then(detached([](const UpdatedGameDataRequest::Result& result) { return result.sent; }));
    };
}

}
