#pragma once
#include "features/clubs/ChatMessage.h"
#include "models/GameDataVocabulary.h"

// What the server says in a club's chat when somebody joins, leaves, is invited or gets another role.
namespace Game {

struct ClubNotice : InGameChatItem {
    virtual std::string getChatLoc(const std::string& user) const = 0;  // the line about them, in the player's language
};

struct GuildUserJoinedChatItem : ClubNotice {
    std::string getChatLoc(const std::string& user) const override;
    static void describe(Fields<GuildUserJoinedChatItem>&) {}
};
struct GuildUserLeftChatItem : ClubNotice {
    std::string getChatLoc(const std::string& user) const override;
    static void describe(Fields<GuildUserLeftChatItem>&) {}
};
struct GuildUserKickedChatItem : ClubNotice {
    std::string getChatLoc(const std::string& user) const override;
    static void describe(Fields<GuildUserKickedChatItem>&) {}
};
struct GuildUserInvitedChatItem : ClubNotice {
    std::string getChatLoc(const std::string& user) const override;
    static void describe(Fields<GuildUserInvitedChatItem>&) {}
};
struct GuildUserAcceptedChatItem : ClubNotice {
    std::string getChatLoc(const std::string& user) const override;
    static void describe(Fields<GuildUserAcceptedChatItem>&) {}
};
struct GuildUserDeclinedChatItem : ClubNotice {
    std::string getChatLoc(const std::string& user) const override;
    static void describe(Fields<GuildUserDeclinedChatItem>&) {}
};
struct GuildUserRoleChangedChatItem : ClubNotice {
    GuildUserRoleChangedChatItem() = default;
    GuildUserRoleChangedChatItem(GuildRole oldRole, GuildRole newRole) : oldRole(oldRole), newRole(newRole) {}
    GuildRole oldRole{}, newRole{};
    std::string getChatLoc(const std::string& user) const override;
    static void describe(Fields<GuildUserRoleChangedChatItem>& f);
};

}
