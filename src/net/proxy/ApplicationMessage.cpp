/*
 * Names the keys of the base message, which the server's error message takes over before adding
 * its exception.
 */
#include "net/proxy/ApplicationMessage.h"

namespace Game {

void ApplicationMessage::describe(Fields<ApplicationMessage>& f) {
    f("id", &ApplicationMessage::id);
    f("topic", &ApplicationMessage::topic);
}

void ServerErrorMessage::describe(Fields<ServerErrorMessage>& f) {
    f.inherit<ApplicationMessage>();
    f("exception", &ServerErrorMessage::exception);
}

}
