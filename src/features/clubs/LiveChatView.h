#pragma once
#include "features/clubs/chat/ChatView.h"

namespace Game {

// The chat of a battle, for players who wait in the lobby or between its stages. The screen that shows it calls `init`
// with the battle's channel when the chat is first opened, and afterwards only switches its node on and off:
//     Components/LiveChat liveChat  at=fill active=false
//     if (!liveChat->getInitStatus()) liveChat->init(division.config->chatChannelId);
class LiveChatView : public ChatView {
public:
    void init(const std::string& chatChannelId) { enterChannel(ViewContext::BATTLE, chatChannelId); }
    static void describe(Fields<LiveChatView>& f);

private:
    std::string invitation() const override;
    void trace(std::string_view step, const std::string& details) const override;
    bool verbose = false;  // sends all steps, and what is written, to the server's log
};

}
