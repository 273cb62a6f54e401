#pragma once
#include <string>

namespace Game {

// Makes a text safe to stand between the tags of a page that this server shows in a browser.
inline std::string asHtml(const std::string& text) {
    std::string html;
    for (char letter : text)
        html += letter == '&' ? "&amp;" : letter == '<' ? "&lt;" : letter == '>' ? "&gt;" : std::string(1, letter);
    return html;
}

}
