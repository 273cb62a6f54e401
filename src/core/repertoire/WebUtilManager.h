#pragma once
#include "core/services/SceneBehaviourSingleton.h"
#include "engine/object/OrderedMap.h"

namespace Game {

namespace UrlHelper {

// Reads "https://a/b?x=1&y=2;x=3" as x: "1,3" and y: "2". The parameters keep the order of the text, which is not
// decoded.
OrderedMap<std::string, std::string> decodeQueryParameters(std::string_view uri);

}

class WebUtilManager : public SceneBehaviourSingleton<WebUtilManager> {
public:
    // Gives the text at an address. Rejects with a NonFatalException.
    Promise<std::string> getStringFromURL(const std::string& url);
};

}
