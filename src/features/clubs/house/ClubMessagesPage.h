#pragma once
#include "engine/interface/Button.h"
#include "features/clubs/GuildInfo.h"
#include "features/clubs/house/ClubMessagesList.h"

namespace Game {

// The messages in the clubs' menu: what members have written, and what waits for the player's answer.
class ClubMessagesPage final : public Component {
public:
    void show(const GuildInfoPointer& shown);  // none without a club
    void updateClubMessages();
    static void describe(Fields<ClubMessagesPage>& f);

private:
    using Message = ClubMessagesListItemData;
    using enum Message::ClubMessageType;
    Message& add(Message::ClubMessageType type, const std::string& fromUser, const std::string& fromClub, Instant when);
    void addFromBoard();
    void updateMessagesVisuals();
    void removeClubMessage(const Message& message);

    void openMessage(const Message& message);
    void ask(const Message& message, const std::string& name);
    void inviteMessageResolution(const Message& message, bool isAccepted);
    void joinRequestMessageResolution(const Message& message, bool isAccepted);
    void settle(const Message& message, const Promise<>& answered);
    void dismissClubMessage(const Message& message);
    void onSendClubMessageBtn();

    GuildInfoPointer club;
    ClubMessagesList::Data clubMessages;
    Ref<ClubMessagesList> clubMessagesList;
    Ref<Node> noMessagesLabel, menuBadge;
    Ref<Label> menuBadgeLabel;
    Ref<Button> sendClubMessageBtn;
};

}
