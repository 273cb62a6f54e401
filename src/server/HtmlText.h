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

// With the title, which is HTML, as its headline. A phone shows all of it without moving sideways: long words wrap.
inline std::string pageBegins(const std::string& title) {
    return "<!doctype html><meta charset=utf-8><meta name=viewport content=\"width=device-width\"><title>" + title +
           "</title><style>body { overflow-wrap: anywhere } td { vertical-align: top }"
           " td:first-child { min-width: 7em }</style><h1>" +
           title + "</h1>";
}
inline engine::HttpResponse htmlPage(std::string html) {
    engine::HttpResponse page{.status = 200, .body = std::move(html)};
    page.headers.add("Content-Type", "text/html; charset=utf-8");
    return page;
}

// In which language the page is to be: "de" for "/pages/help?language=de". English when the address names none.
inline std::string languageOf(const engine::HttpRequest& request) {
    static constexpr std::string_view query = "?language=";
    const std::size_t at = request.url.find(query);
    return at == request.url.npos ? "en" : request.url.substr(at + query.size());
}

// What the request says under this name; empty if it says nothing.
inline std::string headerOf(const engine::HttpRequest& request, std::string_view name) {
    const std::string* value = request.headers.find(name);
    return value ? *value : "";
}

// Asked when the host looks at /collect/PLAYER. Pages add what they know of the player of the call, in three places.
struct PlayerPageAsked {
    std::string& lines;    // below the name: what fits into a line or two
    std::string& reports;  // of others about the player, and the player's own
    std::string& lists;    // what is long or raw, near the end
};

}
