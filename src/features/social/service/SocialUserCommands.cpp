/*
 * Lists the fields of the social user commands under the names that their messages use. Each
 * describe hands the field mapper a name and a member pointer. The picture bytes go through a
 * getter and a setter instead, because they travel as text.
 */
#include "features/social/service/SocialUserCommands.h"

#include "core/tasks/ZipUtils.h"

namespace Game {

void GetCurrentSocialUserInfoCommand::Result::describe(Fields<Result>& f) {
    f("socialUser", &Result::socialUser), f("networkIdentity", &Result::networkIdentity);
}
void GetSocialUserInfoCommand::Params::describe(Fields<Params>& f) { f("userIds", &Params::userIds); }
void GetSocialUserInfoCommand::Result::describe(Fields<Result>& f) { f("socialUsers", &Result::socialUsers); }

void UpdateUserNameCommand::Params::describe(Fields<Params>& f) { f("name", &Params::name); }
void UpdateUserNameCommand::Result::describe(Fields<Result>& f) {
    f("exception", &Result::exception), f("updatedSocialInfo", &Result::updatedSocialInfo);
    f("networkIdentity", &Result::networkIdentity);
}

// Presence decides here, not length: a present but empty picture still goes through the encoder,
// and only an unset one gives the default Json.
Json UpdateUserProfileImageCommand::Params::writtenBytes() const {
    return pngBytes ? Json(ZipUtils::encodeBytesToString(*pngBytes)) : Json();
}
// A null leaves pngBytes as it was and does not clear it, so read into fresh Params.
void UpdateUserProfileImageCommand::Params::readBytes(const Json& text) {
    if (!text.isNull()) pngBytes = ZipUtils::decodeStringToBytes(text.asText());
}
void UpdateUserProfileImageCommand::Params::describe(Fields<Params>& f) {
    f.property("pngBytes", &Params::writtenBytes, &Params::readBytes);
    f("stockImage", &Params::stockImage);
}

void GetFriendUserIdsCommand::Params::describe(Fields<Params>& f) {
    f("snid", &Params::snid), f("friendNetworkUserIds", &Params::friendNetworkUserIds);
}
void GetFriendUserIdsCommand::Result::describe(Fields<Result>& f) { f("friendUserIds", &Result::friendUserIds); }

}
