#include "engine/net/Network.h"

#include "engine/net/SystemLink.h"
#include "engine/text/PlainText.h"

namespace engine {

const std::string* HttpHeaders::find(std::string_view name) const {
    for (auto& [each, value] : *this)
        if (isSameWord(each, name)) return &value;
    return nullptr;
}

NetworkLink& Network::link() {
    if (!current) current = std::make_shared<SystemLink>(world);
    return *current;
}

}
