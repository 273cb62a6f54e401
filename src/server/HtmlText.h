#pragma once
#include <string>

namespace Game {

// Between the tags of a page that this server shows to a browser.
inline std::string asHtml(const std::string& text) {
    std::string html;
    for (char letter : text)
        html += letter == '&' ? "&amp;" : letter == '<' ? "&lt;" : letter == '>' ? "&gt;" : std::string(1, letter);
    return html;
}

}
