/*
 * Fetches text over HTTP, and splits the query of an address into parameters. The two do not use
 * each other: the request takes its address as given. A request that ends badly becomes a rejected
 * promise, so callers get either a body or a failure.
 */
#include "core/repertoire/WebUtilManager.h"

#include "core/Failures.h"
#include "engine/net/Network.h"

namespace Game {

OrderedMap<std::string, std::string> UrlHelper::decodeQueryParameters(std::string_view uri) {
    OrderedMap<std::string, std::string> parameters;
    uri = uri.substr(0, uri.find('#'));
    std::size_t mark = uri.find('?');
    std::string_view query = mark == uri.npos ? "" : uri.substr(mark + 1);
    while (!query.empty()) {
        std::size_t end = std::min(query.find_first_of("&;"), query.size());
        std::string_view piece = query.substr(0, end);
        // Removes the separator too. For the last piece end equals the size, and the limit keeps
        // the cut within the view.
        query.remove_prefix(std::min(end + 1, query.size()));

        // Splits at each "=". Empty parts don't count, so "a==b" is the same as "a=b".
        std::string key, value;
        int parts = 0;
        while (!piece.empty()) {
            std::size_t sign = std::min(piece.find('='), piece.size());
            std::string_view part = piece.substr(0, sign);
            piece.remove_prefix(std::min(sign + 1, piece.size()));
            if (part.empty()) continue;
            if (parts++ == 0)
                key = part;
            else
                value += (parts > 2 ? "=" : "") + std::string(part);
        }
        // Drops pieces without a key, such as those from "&&" or a lone "=".
        if (parts == 0) continue;
        // A key without a value counts as well: "x&x=1" gives ",1".
        if (std::string* earlier = parameters.get(key))
            *earlier += "," + value;
        else
            parameters[key] = value;
    }
    return parameters;
}

static const ComponentClass<WebUtilManager> webUtilManagerClass("Game.Utilities.WebUtilManager");

// The callback holds its own copy of the address, because the caller's string may be gone when the
// response comes.
Promise<std::string> WebUtilManager::getStringFromURL(const std::string& url) {
    return world().part<Network>().send({.url = url}).then(this, [url](const HttpResponse& response) {
        // The status only matters once the exchange has finished. Every code below 400 passes.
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
