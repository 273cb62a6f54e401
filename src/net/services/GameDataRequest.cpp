#include "net/services/GameDataRequest.h"

#include "core/LoadTimes.h"

namespace Game {

GameDataService::Fetch fetchGameData(RequestServiceApi& requests) {
    return [&requests](std::optional<std::string> shaHash) {
        UpdatedGameDataRequest::Params parameters{std::move(shaHash)};
        return requests.sendRequest<UpdatedGameDataRequest>(parameters)
            .then(detached([](const UpdatedGameDataRequest::Result& result) {
                recordSplit("getGlobalGameData - after fetching and deserializing GlobalGameData from server");
                return result.sent;
            }));
    };
}

}
