#pragma once
#include <string>

#include "ui/views/Window.h"

namespace Game {

// openWindow(webViewModal, {.rulesURL = "/pages/terms"})
struct WebViewLoadData {
    std::string rulesURL;    // an address, or a path on the server as the game data has it
    bool isPrivacy = false;  // for the title
};
inline constexpr Window<WebViewLoadData> webViewModal{"Blueprints/Modals/WebViewModal"};

// Gives the present address of a page, in the player's language. The game data names the server's own pages by paths,
// such as "/pages/terms", because it is kept on the device while the server may move. Other addresses stay as they are.
std::string pageAddress(const std::string& written);

// Opens a page in the browser, outside the game. `setting` is the game data's name for its address, such as "siteURL".
// Does nothing when there is none.
void openPageOfSetting(const std::string& setting);

}
