/*
 * Gives the fields of the account commands their names, with one list for each struct and no logic
 * beyond that. The names are spelled like the members they stand for.
 */
#include "account/service/AuthCommands.h"

namespace Game {

void PhoneNumberCommand::Params::describe(Fields<Params>& f) { f("phoneNumber", &Params::phoneNumber); }
void PhoneNumberCommand::Result::describe(Fields<Result>& f) {
    f("success", &Result::success), f("expireTime", &Result::expireTime), f("exception", &Result::exception);
}
void CompleteAccountVerificationCommand::Params::describe(Fields<Params>& f) { f("code", &Params::code); }
void CompleteAccountVerificationCommand::Result::describe(Fields<Result>& f) { f("exception", &Result::exception); }
// Only the result has a list here, because the parameters are those of
// CompleteAccountVerificationCommand.
void CompleteAccountRecoveryCommand::Result::describe(Fields<Result>& f) {
    f("recoveredGuestToken", &Result::recoveredGuestToken), f("exception", &Result::exception);
}
void UnverifyAccountCommand::Result::describe(Fields<Result>& f) {
    f("success", &Result::success), f("exception", &Result::exception);
}
void CheckNetworkIdentityCommand::Params::describe(Fields<Params>& f) {
    f("networkId", &Params::networkId), f("networkUserId", &Params::networkUserId);
}
void CheckNetworkIdentityCommand::Result::describe(Fields<Result>& f) { f("available", &Result::available); }
// Its result needs no list, since it is the one of CompleteAccountVerificationCommand under
// another name.
void ConnectToNetworkCommand::Params::describe(Fields<Params>& f) {
    f("connectCredentials", &Params::connectCredentials);
}

}
