/*
 * Asks the server to skip one school item, or all remaining ones.
 */
#pragma once
#include "net/commands/ClientCommand.h"

namespace Game {

struct SkipQSchoolItemCommand : ClientCommand {
    struct Params {
        std::optional<std::string> itemToSkip;  // none: all that is left
        static void describe(auto& f) { f("itemToSkip", &Params::itemToSkip); }
    };
};

}
