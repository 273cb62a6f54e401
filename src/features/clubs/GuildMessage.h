#pragma once
#include "models/GameDataVocabulary.h"
#include "models/Model.h"

// What hangs on a club's message board, and what its members and former members find among their own messages. One of a
// kind that this client does not know is left out.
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
struct GuildUserKickMessage : GuildMessageBase {  // to the one who had to go
    std::string guildId, kickingMemberId;
    GuildRole kickingMemberRole{};
    static void describe(Fields<GuildUserKickMessage>& f);
};

}
