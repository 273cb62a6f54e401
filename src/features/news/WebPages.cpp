/*
 * Turns page names from the game data into addresses and has the device open them. A button of the
 * community row passes its setting to openPageOfSetting, which finds the written address in the
 * cached game data and sends it through pageAddress. Game data and server address are both read
 * from caches at the moment of use, so nothing here waits for the network.
 */
#include "features/news/WebPages.h"

#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "engine/device/Device.h"
#include "engine/world/Component.h"
#include "models/GameDataServiceApi.h"
#include "net/services/RuntimeConfigServiceApi.h"

namespace Game {

std::string pageAddress(const std::string& written) {
    // Only a leading slash marks a page of the server: "/pages/terms" gets the server's address in
    // front and "?language=" with the player's language behind. An empty text comes back as it is.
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

namespace {

// Buttons to pages outside the game. Each is named like the setting with its address, and is hidden without one.
struct CommunityRow final : Component {
    void onTwitter() { openPageOfSetting("twitterURL"); }
    void onYoutube() { openPageOfSetting("youtubeURL"); }
    void onFacebook() { openPageOfSetting("facebookURL"); }
    void onDiscord() { openPageOfSetting("discordURL"); }
    void onReddit() { openPageOfSetting("redditURL"); }
    void onInstagram() { openPageOfSetting("instagramURL"); }

    void started() override {
        const auto* service = serviceIfAny<GameDataServiceApi>();
        if (!service) return;  // a preview
        const auto gameData = service->getCachedGlobalGameData();
        // The node's name is the key, so a child whose name is no setting is hidden too. Without
        // game data all children are.
        for (Node* button : node().children())
            button->setActive(gameData && !gameData->getSetting(button->name()).value_or("").empty());
    }
    static void describe(Fields<CommunityRow>& f) {
        f.method("onTwitter", &CommunityRow::onTwitter), f.method("onYoutube", &CommunityRow::onYoutube);
        f.method("onFacebook", &CommunityRow::onFacebook), f.method("onDiscord", &CommunityRow::onDiscord);
        f.method("onReddit", &CommunityRow::onReddit), f.method("onInstagram", &CommunityRow::onInstagram);
    }
};
const ComponentClass<CommunityRow> communityRowClass("CommunityRow");

}

}
