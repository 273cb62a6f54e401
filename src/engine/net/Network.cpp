#include "engine/net/Network.h"

#include "engine/net/SystemLink.h"

namespace engine {

namespace {
char lower(char c) { return c >= 'A' && c <= 'Z' ? char(c + 32) : c; }
}

const std::string* HttpHeaders::find(std::string_view name) const {
    for (auto& [each, value] : *this)
        if (std::ranges::equal(each, name, {}, lower, lower)) return &value;
    return nullptr;
}

NetworkLink& Network::link() {
    if (!current) current = std::make_shared<SystemLink>(world);
    return *current;
}

}
