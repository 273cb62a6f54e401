#pragma once
#include "core/Failures.h"
#include "engine/describe/RegisterByUse.h"

namespace Game {

// What travels in a numbered frame: a command, its reply or a push. Its class name stands in "type"; a message of a
// class that nobody here knows is read as this base.
struct ApplicationMessage {
    static constexpr auto unknownType = UnknownType::ReadAsBase;
    std::string id;                    // new at each sending
    std::optional<std::string> topic;  // none for commands, their replies and server errors

    virtual ~ApplicationMessage() = default;
    static void describe(Fields<ApplicationMessage>& f) {
        f("id", &ApplicationMessage::id);
        f("topic", &ApplicationMessage::topic);
    }
};

// A failure on the server that belongs to no command.
struct ServerErrorMessage : ApplicationMessage {
    std::optional<ServiceException> exception;
    static void describe(Fields<ServerErrorMessage>& f) {
        f.inherit<ApplicationMessage>();
        f("exception", &ServerErrorMessage::exception);
    }
};

}
