/*
 * Puts the signed-in player's credentials into a request's headers, and leaves the headers alone
 * while there are none.
 */
#include "net/services/SignIn.h"

namespace Game {

void SignIn::addTo(HttpHeaders& headers) const {
    if (!credentials) return;
    headers.add("network-id", std::string(enumText(credentials->networkId)));
    if (credentials->networkUserId) headers.add("network-user-id", *credentials->networkUserId);
    headers.add("authorization", credentials->token);
}

}
