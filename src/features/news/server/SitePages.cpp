#include "features/news/server/SitePages.h"

#include "engine/files/ZipFile.h"
#include "server/HtmlText.h"
#include "ui/localization/server/PlayerLanguage.h"

namespace Game {

namespace {

constexpr Duration newsAreKept = std::chrono::weeks(8);

// One of a message's texts, in one language and as HTML.
std::string htmlIn(const std::string& language, const std::string& written) {
    const bool isByLanguage = written.starts_with('{');
    const std::string text =
        isByLanguage ? textIn(language, readJson<Map<std::string, std::string>>(written)) : written;
    std::string html;
    for (char letter : asHtml(text)) html += letter == '\n' ? "<br>" : std::string(1, letter);
    return html;
}

std::string newsIn(const std::string& language, const GameServer& server, const MessageList& messages) {
    std::string html;
    for (auto& message : messages.between(server.now() - newsAreKept, server.now())) {
        if (!dynamic_cast<const NewsMessageItem*>(message.get()) || !message->users.empty()) continue;
        html += "<h2>" + htmlIn(language, message->header) + "</h2>\n";
        if (!message->imageURL.empty()) html += "<img src=\"" + message->imageURL + "\" alt=\"\">\n";
        html += "<p>" + htmlIn(language, message->body) + "</p>\n";
    }
    return html;
}

std::optional<std::string> findPage(std::string_view url, const GameServer& server, const MessageList& messages) {
    static constexpr std::string_view query = "?language=";
    url.remove_prefix(std::string_view("/pages/").size());
    const std::size_t end = std::min(url.find('?'), url.size());
    const std::string name(url.substr(0, end));
    std::string language(url.substr(end));
    language = language.starts_with(query) ? language.substr(query.size()) : "en";
    const Folder pages = Folder(server.settings().content).inside("pages");
    auto read = [&](const std::string& file) { return isPathInside(file) ? pages.read(file) : std::nullopt; };
    auto body = read(name + "." + language + ".html");
    if (!body) body = read(name + "." + (language = "en") + ".html");
    if (!body) return std::nullopt;
    if (name == "news") *body += newsIn(language, server, messages);
    return read("frame.html").value_or("") + *body;
}

}

void servePages(GameServer& server, const MessageList& messages) {
    server.serve("/pages/", [&](const HttpRequest& request) {
        const auto page = findPage(request.url, server, messages);
        return page ? htmlPage(*page) : HttpResponse{.status = 404};
    });
}

}
