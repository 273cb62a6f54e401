/*
 * Answers requests under /pages/ by joining a common frame, a title taken from the page's
 * headline, and the page itself. The language comes from the request, with English as the fallback
 * when a page lacks that language. The news page gets the recent messages appended in the language
 * in which the page was found.
 */
#include "features/news/server/SitePages.h"

#include "engine/files/ZipFile.h"
#include "server/HtmlText.h"
#include "ui/localization/server/PlayerLanguage.h"

namespace Game {

namespace {

constexpr Duration newsAreKept = std::chrono::weeks(8);

// One of a message's texts, in one language and as HTML.
std::string htmlIn(const std::string& language, const std::string& written) {
    // An opening brace marks a JSON object from language to text. Any other text is used as it is
    // for every language, so a plain text can't begin with a brace.
    const bool isByLanguage = written.starts_with('{');
    const std::string text =
        isByLanguage ? textIn(language, readJson<Map<std::string, std::string>>(written)) : written;
    std::string html;
    // Line breaks are replaced after asHtml has run, as otherwise the added tags would go through
    // it too.
    for (char letter : asHtml(text)) html += letter == '\n' ? "<br>" : std::string(1, letter);
    return html;
}

std::string newsIn(const std::string& language, const GameServer& server, const MessageList& messages) {
    std::string html;
    for (auto& message : messages.between(server.now() - newsAreKept, server.now())) {
        // A message with a list of users is left out, because the page is put together without
        // asking which player reads it.
        if (!dynamic_cast<const NewsMessageItem*>(message.get()) || !message->users.empty()) continue;
        html += "<h2>" + htmlIn(language, message->header) + "</h2>\n";
        if (!message->imageURL.empty()) html += "<img src=\"" + message->imageURL + "\" alt=\"\">\n";
        html += "<p>" + htmlIn(language, message->body) + "</p>\n";
    }
    return html;
}

// The headline is its name in a browser's tab.
std::string titleOf(const std::string& body) {
    constexpr std::string_view begins = "<h1>";
    const std::size_t begin = body.find(begins), end = body.find("</h1>");
    // An end before the beginning would make the length below wrap around. For "<h1>News</h1>",
    // begin is 0 and end is 8, so 8 - 0 - 4 = 4 letters are taken: "News".
    if (begin == body.npos || end == body.npos || end < begin) return "";
    return "<title>" + body.substr(begin + begins.size(), end - begin - begins.size()) + "</title>\n";
}

std::optional<std::string> findPage(const HttpRequest& request, const GameServer& server, const MessageList& messages) {
    const std::string target = request.url.substr(std::string_view("/pages/").size());
    // From "terms?language=de" this keeps "terms". Without a question mark, find gives npos and
    // substr keeps everything.
    const std::string name = target.substr(0, target.find('?'));
    std::string language = languageOf(request);
    const Folder pages = Folder(server.settings().content).inside("pages");
    // The name comes from the request, so a path that isPathInside turns down is handled like a
    // file that does not exist.
    auto read = [&](const std::string& file) { return isPathInside(file) ? pages.read(file) : std::nullopt; };
    auto body = read(name + "." + language + ".html");
    // The assignment inside the expression matters: newsIn below then writes the news in English
    // too, rather than mixing two languages on one page.
    if (!body) body = read(name + "." + (language = "en") + ".html");
    if (!body) return std::nullopt;
    if (name == "news") *body += newsIn(language, server, messages);
    return read("frame.html").value_or("") + titleOf(*body) + *body;
}

}

void servePages(GameServer& server, const MessageList& messages) {
    server.serve("/pages/", [&](const HttpRequest& request) {
        const auto page = findPage(request, server, messages);
        return page ? htmlPage(*page) : HttpResponse{.status = 404};
    });
}

}
