#pragma once
#include <optional>
#include <string>
#include <string_view>

namespace engine {

// The parts of an absolute address: "ws://127.0.0.1:8480/ws-api/".
struct Url {
    std::string scheme, host, port;  // in lower case; the port is never empty
    std::string target;              // path and query, at least "/"
    bool isSecure() const { return scheme == "https" || scheme == "wss"; }

    std::string root() const;  // "http://host:port"
};
std::optional<Url> readUrl(std::string_view text);  // none unless http, https, ws or wss

}
