#pragma once
#include "features/clubs/GuildInfo.h"
#include "features/clubs/LiveChatView.h"

namespace Game {

// The chat of the player's club, which tells what each of them is there.
class ClubChatView final : public LiveChatView {
public:
    void init(GuildInfoPointer newGuildInfo);
    void setGuildInfo(GuildInfoPointer changed) { guildInfo = std::move(changed); }  // roles have changed
    static void describe(Fields<ClubChatView>& f) { f.inherit<LiveChatView>(); }

private:
    GuildRole roleOf(const std::string& userId) const override;
    GuildInfoPointer guildInfo;
};

}
