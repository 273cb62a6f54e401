#pragma once
#include "core/Failures.h"
#include "engine/describe/Fields.h"

namespace Game {

// A message in a numbered frame: a command, its reply or a push. "type" contains the name of its class. A message of an
// unknown class is read as this base class.
struct ApplicationMessage {
    static constexpr auto unknownType = UnknownType::ReadAsBase;
    std::string id;                    // a new one each time it is sent
    std::optional<std::string> topic;  // none for commands, their replies and server errors

    virtual ~ApplicationMessage() = default;
    static void describe(Fields<ApplicationMessage>& f);
};

// Reports a failure on the server that belongs to no command.
struct ServerErrorMessage : ApplicationMessage {
    std::optional<ServiceException> exception;
    static void describe(Fields<ServerErrorMessage>& f);
};

}
