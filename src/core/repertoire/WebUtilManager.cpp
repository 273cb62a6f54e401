#include "core/repertoire/WebUtilManager.h"

#include "core/Failures.h"
#include "engine/net/Network.h"

namespace Game {

static const ComponentClass<WebUtilManager> webUtilManagerClass("Game.Utilities.WebUtilManager");

Promise<std::string> WebUtilManager::getStringFromURL(const std::string& url) {
    return world().part<Network>().send({.url = url}).then(this, [url](const HttpResponse& response) {
        const char* trouble = response.end == HttpEnd::Aborted    ? "not done"
                              : response.end != HttpEnd::Finished ? "network error"
                              : response.status >= 400            ? "http error"
                                                                  : nullptr;
        if (trouble)
            throw NonFatalException("Failed to get data from [" + (url.empty() ? "<null>" : url) + "] (" + trouble +
                                    ")");
        return response.body;
    });
}

}
