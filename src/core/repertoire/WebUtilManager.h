#pragma once
#include "core/services/SceneBehaviourSingleton.h"

namespace Game {

class WebUtilManager : public SceneBehaviourSingleton<WebUtilManager> {
public:
    // The text behind an address. Rejects with a NonFatalException.
    Promise<std::string> getStringFromURL(const std::string& url);
};
}
