/*
 * Turns the text of a link into a description and keeps the latest one until it is cleared. A text
 * that comes before the service exists waits in the World, and the constructor picks it up; later
 * ones replace the link and publish the referrer. For reading, the text is cleaned and decoded,
 * cut into path and query, and split into pieces, from which read() builds the description. It
 * calls itself when a parameter holds another link. Null stands for a text that cannot be read,
 * and callers have to expect it.
 */
#include "menu/DeepLinkingService.h"

#include "core/Log.h"
#include "core/services/ServiceLocator.h"
#include "engine/object/OrderedMap.h"
#include "engine/text/PlainText.h"

namespace Game {

namespace {
struct EarlyDeepLink {
    std::optional<std::string> text;
};
}

void DeepLinkingService::setDeepLinkMaybeWayTooEarly(const std::string& deepLinkString) {
    // A link that arrives early is kept as plain text, and a second one overwrites it.
    if (auto* links = serviceIfAny<DeepLinkingServiceApi>())
        links->setDeepLinkDescriptionFromString(deepLinkString);
    else
        World::current().part<EarlyDeepLink>().text = deepLinkString;
}

// For an early link the login reports who sent it, because the login comes later.
DeepLinkingService::DeepLinkingService() {
    // The exchange empties the store, so a service created later in the same World does not take
    // up the old link again.
    if (const auto early = std::exchange(World::current().part<EarlyDeepLink>().text, {}))
        deepLinkDescription = DeepLinkDescription::fromDeepLinkString(*early);
}

std::optional<std::string> DeepLinkingService::getReferrerCode() const {
    return deepLinkDescription ? deepLinkDescription->referrerId : std::nullopt;
}

void DeepLinkingService::setDeepLinkDescriptionFromString(const std::string& deepLinkString) {
    deepLinkDescription = DeepLinkDescription::fromDeepLinkString(deepLinkString);
    if (!deepLinkDescription) LOG_INFO("a link that leads nowhere");
    // Published after the link is replaced, so that it carries the new referrer. It is also
    // published for an unreadable link, then without a code.
    referrerCodeUpdated.publish({.reffererCode = getReferrerCode()});
}

// Reads links. They come from outside the game, so nothing in them is taken for granted.
namespace {

constexpr int mostLinks = 8;  // links inside each other

// Mail programs that break a link put blanks and control characters into it. Letters beyond ASCII don't belong into
// links.
std::string cleaned(std::string_view text) {
    std::string clean;
    // Read as unsigned, because a plain char may be negative for bytes from 0x80 on and the
    // comparisons would fail. A letter of two bytes, such as "é", becomes a single '?': its first
    // byte is replaced and the other dropped.
    for (unsigned char byte : text) {
        const bool isLead = byte >= 0xC0, isRest = byte >= 0x80 && !isLead;  // parts of a character of several bytes
        if (isLead) clean += '?';
        if (!isRest && !isLead && byte > ' ') clean += char(byte);
    }
    return clean;
}

std::string decoded(std::string_view text) {
    std::string plain;
    for (std::size_t i = 0; i < text.size(); ++i) {
        // A '%' at the very end gives empty digits, since substr() accepts a start equal to the
        // size.
        const std::string_view digits = text[i] == '%' ? text.substr(i + 1, 2) : "";
        const auto code = digits.size() == 2 ? engine::readNumber<unsigned char>(digits, 16) : std::nullopt;
        // "%41" becomes "A" and the two digits are skipped. A '%' without two readable digits
        // stays as it is, and '+' becomes a blank.
        plain += code ? char(*code) : text[i] == '+' ? ' ' : text[i];
        if (code) i += 2;
    }
    return plain;
}

std::vector<std::string> piecesOf(std::string_view text, std::string_view marks) {
    // Starts with one empty piece, so the result is never empty, even for an empty text; read()
    // relies on that when it takes the front. "a//b" gives "a", "" and "b".
    std::vector<std::string> parts(1);
    for (char letter : text)
        if (marks.find(letter) == marks.npos)
            parts.back() += letter;
        else
            parts.emplace_back();
    return parts;
}

// Reads "a=1&a=2;b" as a: "1,2" and b: "".
engine::OrderedMap<std::string, std::string> valuesOf(std::string_view query) {
    engine::OrderedMap<std::string, std::string> values;
    for (const std::string& pair : piecesOf(query, "&;")) {
        // Only the first '=' divides: "a=b=c" gives the value "b=c". Without one the whole pair is
        // the key, and the size check below keeps substr() inside the text.
        const std::string key = pair.substr(0, pair.find('='));
        if (key.empty()) continue;
        const std::string value = key.size() < pair.size() ? pair.substr(key.size() + 1) : "";
        std::string* known = values.get(key);
        if (known)
            *known += "," + value;
        else
            values[key] = value;
    }
    return values;
}

struct Address {
    std::string path, query;  // `path` begins with the host, except for web pages
};

std::optional<Address> addressOf(const std::string& link) {
    const std::size_t schemeEnd = link.find("://");
    const std::string scheme = engine::inLowerCase(link.substr(0, schemeEnd));
    if (schemeEnd == link.npos || scheme.empty() || scheme[0] < 'a' || scheme[0] > 'z' ||
        scheme.find_first_not_of("abcdefghijklmnopqrstuvwxyz0123456789+-.") != scheme.npos)
        return std::nullopt;
    std::string_view rest = std::string_view(link).substr(schemeEnd + 3);
    // The fragment goes first, so that a '?' behind the '#' does not start a query.
    rest = rest.substr(0, rest.find('#'));
    const std::size_t queryStart = std::min(rest.find('?'), rest.size());
    std::string_view path = rest.substr(0, queryStart);
    const std::size_t hostEnd = std::min(path.find('/'), path.size());
    std::string host = engine::inLowerCase(path.substr(0, hostEnd));
    // Drops a user name and a port: "me@store:80" becomes "store". Without an '@', npos + 1 wraps
    // to 0 and the host stays whole.
    host = host.substr(host.rfind('@') + 1);
    host = host.substr(0, host.rfind(':'));
    path.remove_prefix(hostEnd);
    const bool isWebPage = link.starts_with("http");  // any host may have one
    return Address{isWebPage ? std::string(path) : host + std::string(path),
                   std::string(rest.substr(std::min(queryStart + 1, rest.size())))};
}

std::shared_ptr<DeepLinkDescription> read(std::string_view text, int linksLeft) {
    // The outermost link uses up the first of the eight. A ninth inside the others gives null, and
    // that makes the whole chain null.
    if (text.empty() || linksLeft == 0) return nullptr;
    const auto address = addressOf(decoded(cleaned(text)));
    if (!address) return nullptr;

    std::string_view path = address->path;
    while (path.starts_with('/')) path.remove_prefix(1);
    while (path.ends_with('/')) path.remove_suffix(1);
    auto link = std::make_shared<DeepLinkDescription>();
    link->parameters = piecesOf(path, "/");
    // The path "store/coins/5" gives the command "store" and the parameters "coins" and "5". An
    // empty path gives an empty command.
    link->command = link->parameters.front();
    link->parameters.erase(link->parameters.begin());

    for (const auto& [key, value] : valuesOf(address->query)) {
        if ((key == "deep_link" || key == "adj_deep_link") && !value.empty()) {
            // The inner link takes the place of the outer one, command and parameters included. A
            // referrer that follows in the outer query is then written onto the inner link.
            link = read(value, linksLeft - 1);
            if (!link) return nullptr;
        } else if (key == "qor_rid" || key == "rid") {
            link->referrerId = decoded(value);
            break;
        }
    }
    return link;
}

}

std::shared_ptr<DeepLinkDescription> DeepLinkDescription::fromDeepLinkString(std::string_view deepLinkString) {
    auto link = read(deepLinkString, mostLinks);
    // Set out here, so that the text is the whole link as it was opened, even when the rest comes
    // from an inner one.
    if (link) link->text = deepLinkString;
    return link;
}

}
