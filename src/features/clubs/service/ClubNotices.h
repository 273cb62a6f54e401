#pragma once
#include "features/clubs/ChatMessage.h"
#include "models/GameDataVocabulary.h"

// What the server says in a club's chat when somebody joins, leaves, is invited or gets another role.
namespace Game {

struct ClubNotice : InGameChatItem {
    virtual std::string getChatLoc(const std::string& user) const = 0;  // the line about them, in the player's language
};

// One that says nothing but who it is about.
struct PlainClubNotice : ClubNotice {
    explicit PlainClubNotice(const char* text) : text(text) {}
    std::string getChatLoc(const std::string& user) const override;
    static void describe(auto&) {}

private:
    const char* text;  // in the file "guilds"
};
struct GuildUserJoinedChatItem : PlainClubNotice {
    GuildUserJoinedChatItem() : PlainClubNotice("chat-message-join") {}
};
struct GuildUserLeftChatItem : PlainClubNotice {
    GuildUserLeftChatItem() : PlainClubNotice("chat-message-leave") {}
};
struct GuildUserKickedChatItem : PlainClubNotice {
    GuildUserKickedChatItem() : PlainClubNotice("chat-message-kicked") {}
};
struct GuildUserInvitedChatItem : PlainClubNotice {
    GuildUserInvitedChatItem() : PlainClubNotice("chat-message-invited") {}
};
struct GuildUserAcceptedChatItem : PlainClubNotice {
    GuildUserAcceptedChatItem() : PlainClubNotice("chat-message-accepted") {}
};
struct GuildUserDeclinedChatItem : PlainClubNotice {
    GuildUserDeclinedChatItem() : PlainClubNotice("chat-message-declined") {}
};

struct GuildUserRoleChangedChatItem : ClubNotice {
    GuildUserRoleChangedChatItem() = default;
    GuildUserRoleChangedChatItem(GuildRole oldRole, GuildRole newRole) : oldRole(oldRole), newRole(newRole) {}
    GuildRole oldRole{}, newRole{};
    std::string getChatLoc(const std::string& user) const override;
    static void describe(Fields<GuildUserRoleChangedChatItem>& f);
};

}
