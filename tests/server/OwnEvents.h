#pragma once
#include "OwnServer.h"

namespace Game {

// The same, where only one file of what runs when is another one.
struct OwnEvents : OwnServer {
    OwnEvents(const std::string& file, const std::string& text, std::optional<Folder> state = {})
        : OwnServer({{"events/" + file, text}}, std::move(state)) {}
};

}
