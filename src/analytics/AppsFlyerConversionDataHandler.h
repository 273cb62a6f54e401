#pragma once
#include "core/services/SceneBehaviourSingleton.h"
#include "engine/describe/Json.h"

namespace Game {

// Takes what the second campaign service finds out about this installation, and the links that bring somebody back to
// the game.
class AppsFlyerConversionDataHandler : public SceneBehaviourSingleton<AppsFlyerConversionDataHandler> {
public:
    std::optional<Json> conversionDataDictionary, attributionDataDictionary;  // none until they arrive

    void onConversionDataSuccess(const std::string& conversionData);
    void onConversionDataFail(const std::string& error);
    void onAppOpenAttribution(const std::string& attributionData);
    void onAppOpenAttributionFailure(const std::string& error);
};

// Opens a link that came from one of these services.
void followAttributedLink(const std::string& link);

}
