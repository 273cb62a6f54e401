/*
 * Ties the kinds of club messages to their names in data and lists the fields that each kind reads
 * and writes. Every derived kind first takes in the fields of GuildMessageBase and then adds its
 * own, so a field common to all of them belongs in the base description alone.
 */
#include "features/clubs/GuildMessage.h"

#include "engine/describe/Fields.h"

namespace Game {

// Nothing here refers to these objects by name; constructing them does the work. The string is the
// kind's name in data, separate from the C++ name, so renaming a class must leave it as it is.
static const SubtypeOf<GuildMessageBase, GuildMessage> guildMessage("GuildMessage");
static const SubtypeOf<GuildMessageBase, GuildApplicationMessage> applicationMessage("GuildApplicationMessage");
static const SubtypeOf<GuildMessageBase, GuildInvitationMessage> invitationMessage("GuildInvitationMessage");
static const SubtypeOf<GuildMessageBase, GuildUserKickMessage> kickMessage("GuildUserKickMessage");

void GuildMessageBase::describe(Fields<GuildMessageBase>& f) {
    f("id", &GuildMessageBase::id), f("expiresAt", &GuildMessageBase::expiresAt);
    f("sendTime", &GuildMessageBase::sendTime);
}
void GuildMessage::describe(Fields<GuildMessage>& f) {
    f.inherit<GuildMessageBase>();
    f("senderId", &GuildMessage::senderId), f("messageBody", &GuildMessage::messageBody);
}
void GuildApplicationMessage::describe(Fields<GuildApplicationMessage>& f) {
    f.inherit<GuildMessageBase>();
    f("applicantId", &GuildApplicationMessage::applicantId);
}
void GuildInvitationMessage::describe(Fields<GuildInvitationMessage>& f) {
    f.inherit<GuildMessageBase>();
    f("invitedUserId", &GuildInvitationMessage::invitedUserId);
}
void GuildUserKickMessage::describe(Fields<GuildUserKickMessage>& f) {
    f.inherit<GuildMessageBase>();
    f("guildId", &GuildUserKickMessage::guildId), f("kickingMemberId", &GuildUserKickMessage::kickingMemberId);
    f("kickingMemberRole", &GuildUserKickMessage::kickingMemberRole);
}

}
