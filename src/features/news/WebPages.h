#pragma once
#include <string>

namespace Game {

// What the window at BlueprintPaths::WebViewModal opens with: WebViewLoadData{.rulesURL = "/pages/terms"}.
struct WebViewLoadData {
    std::string rulesURL;    // an address, or a path on the server as the game data has it
    bool isPrivacy = false;  // for the title
};

// The game data is kept on the device while the server may move: its own pages are written there as paths,
// "/pages/terms". Gives the address at which one is found now, in the player's language. Other addresses stay as they
// are.
std::string pageAddress(const std::string& written);

// In the browser, outside the game: what a setting of the game data names, such as "siteURL". Nothing without it.
void openPageOfSetting(const std::string& setting);

}
