#pragma once
#include <string>

#include "engine/net/Http.h"

namespace Game {

// Makes a text safe to stand between the tags of a page that this server shows in a browser.
inline std::string asHtml(const std::string& text) {
    std::string html;
    for (char letter : text)
        html += letter == '&' ? "&amp;" : letter == '<' ? "&lt;" : letter == '>' ? "&gt;" : std::string(1, letter);
    return html;
}

inline constexpr const char* pageBegins = "<!doctype html><meta charset=utf-8><title>Golf</title>";
inline engine::HttpResponse htmlPage(std::string html) {
    engine::HttpResponse page{.status = 200, .body = std::move(html)};
    page.headers.add("Content-Type", "text/html; charset=utf-8");
    return page;
}

// What the request says under this name; empty if it says nothing.
inline std::string headerOf(const engine::HttpRequest& request, std::string_view name) {
    const std::string* value = request.headers.find(name);
    return value ? *value : "";
}

// Asked when the host looks at /collect/PLAYER. Pages add what they know of the player of the call.
struct PlayerPageAsked {
    std::string& html;
};

}
