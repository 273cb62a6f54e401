#include "features/news/WebPages.h"

#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "engine/device/Device.h"
#include "models/GameDataServiceApi.h"
#include "net/services/RuntimeConfigServiceApi.h"

namespace Game {

std::string pageAddress(const std::string& written) {
    if (!written.starts_with('/')) return written;
    const auto config = getService<RuntimeConfigServiceApi>().getCachedRuntimeConfig();
    return (config ? config->gameServerURL : "") + written +
           "?language=" + World::current().part<Translation>().language;
}

void openPageOfSetting(const std::string& setting) {
    const auto gameData = getService<GameDataServiceApi>().getCachedGlobalGameData();
    const auto page = gameData ? gameData->getSetting(setting) : std::nullopt;
    if (page && !page->empty()) Device::current().openLink(pageAddress(*page));
}

}
