#pragma once
#include "core/services/SceneBehaviourSingleton.h"

namespace Game {

class WebUtilManager : public SceneBehaviourSingleton<WebUtilManager> {
public:
    // Gives the text at an address. Rejects with a NonFatalException.
    Promise<std::string> getStringFromURL(const std::string& url);
};
}
