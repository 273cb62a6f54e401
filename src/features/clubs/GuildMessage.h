#pragma once
#include "models/GameDataVocabulary.h"
#include "models/Model.h"

// Messages on a club's board, and those that members and former members find among their own. A client leaves out kinds
// that it does not know.
namespace Game {

struct GuildMessageBase {
    std::string id;  // to take it down
    Instant expiresAt{}, sendTime{};
    virtual ~GuildMessageBase() = default;
    static void describe(Fields<GuildMessageBase>& f);
};
struct GuildMessage : GuildMessageBase {  // written by a member
    std::string senderId, messageBody;
    static void describe(Fields<GuildMessage>& f);
};
struct GuildApplicationMessage : GuildMessageBase {
    std::string applicantId;
    static void describe(Fields<GuildApplicationMessage>& f);
};
struct GuildInvitationMessage : GuildMessageBase {
    std::string invitedUserId;
    static void describe(Fields<GuildInvitationMessage>& f);
};
struct GuildUserKickMessage : GuildMessageBase {  // to a member who was sent away
    std::string guildId, kickingMemberId;
    GuildRole kickingMemberRole{};
    static void describe(Fields<GuildUserKickMessage>& f);
};

}
