/*
 * Ties the members of a command's request and of its reply to their keys, after those inherited
 * from the base message.
 */
#include "net/commands/ClientCommand.h"

namespace Game {

void ClientCommandRequest::describe(Fields<ClientCommandRequest>& f) {
    f.inherit<ApplicationMessage>();
    f("command", &ClientCommandRequest::command);
}

void ClientCommandResponse::describe(Fields<ClientCommandResponse>& f) {
    f.inherit<ApplicationMessage>();
    f("commandMessageId", &ClientCommandResponse::commandMessageId);
    // The key is spelled unlike the member, so neither follows from the other.
    f("OOSCode", &ClientCommandResponse::oosCode);
    f("result", &ClientCommandResponse::result);
    f("exception", &ClientCommandResponse::exception);
    f("sideband", &ClientCommandResponse::sideband);
}

}
