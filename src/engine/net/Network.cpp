/*
 * Takes addresses apart, looks up headers and chooses the link behind a Network. What readUrl
 * accepts has a lower-case scheme, a host without brackets, a port in digits and a target that
 * begins with a slash; Url::root joins the first three again. The link is chosen at first use and
 * then kept.
 */
#include "engine/net/Network.h"

#include "engine/net/Http.h"
#include "engine/net/LocalLink.h"
#include "engine/text/PlainText.h"
#include "engine/world/World.h"

namespace engine {

// A host with a colon is IPv6. readUrl took its brackets off, so `::1` becomes `[::1]` again.
std::string Url::root() const {
    return scheme + "://" + (host.find(':') == host.npos ? host : "[" + host + "]") + ":" + port;
}

std::optional<Url> readUrl(std::string_view text) {
    Url url;
    std::size_t schemeEnd = text.find("://");
    if (schemeEnd == text.npos) return std::nullopt;
    url.scheme = inLowerCase(text.substr(0, schemeEnd));
    if (url.scheme != "http" && url.scheme != "https" && url.scheme != "ws" && url.scheme != "wss") return std::nullopt;

    text.remove_prefix(schemeEnd + 3);
    std::size_t hostEnd = std::min(text.find_first_of("/?#"), text.size());
    std::string_view authority = text.substr(0, hostEnd);
    url.target = text.substr(hostEnd, text.find('#', hostEnd) - hostEnd);
    if (!url.target.starts_with('/')) url.target.insert(0, "/");

    if (authority.find('@') != authority.npos) return std::nullopt;  // credentials have no place in an address
    std::size_t portMark = authority.rfind(':');
    if (authority.starts_with('[')) {
        std::size_t end = authority.find(']');
        if (end == authority.npos) return std::nullopt;
        url.host = authority.substr(1, end - 1);
        // In `[::1]` the last colon is at 2, before the bracket at 4: it belongs to the host, and
        // the default port applies.
        if (portMark < end) portMark = authority.npos;
    } else {
        url.host = authority.substr(0, portMark);
    }
    url.port =
        portMark == authority.npos ? (url.isSecure() ? "443" : "80") : std::string(authority.substr(portMark + 1));
    bool isNumber = !url.port.empty() && url.port.size() <= 5 &&
                    std::ranges::all_of(url.port, [](char c) { return c >= '0' && c <= '9'; });
    if (url.host.empty() || !isNumber) return std::nullopt;
    return url;
}

// The first match counts. The pointer leads into these headers and holds only until they change.
const std::string* HttpHeaders::find(std::string_view name) const {
    for (auto& [each, value] : *this)
        if (isSameWord(each, name)) return &value;
    return nullptr;
}

// For a world without threads. What happens there is the same each time, whatever else runs on this machine.
static std::shared_ptr<NetworkLink> linkToNobody(World& world) {
    static struct Nobody final : Peer {
        void step(Instant) override {}
        void request(const HttpRequest&, std::function<void(Reply)>) override {}
        void opened(Client&, const SocketRequest&) override {}
        void received(Client&, std::string) override {}
        void closed(Client&) override {}
    } nobody;
    auto link = std::make_shared<LocalLink>(world, nobody);
    link->weather().isDown = true;
    return link;
}

// A link named by `use` wins over both. After `use` with null, the next call chooses again.
NetworkLink& Network::link() {
    if (!current && !world.settings().usesThreads) current = linkToNobody(world);
    if (!current) current = std::make_shared<SystemLink>(world);
    return *current;
}

}
