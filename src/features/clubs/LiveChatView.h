#pragma once
#include "features/clubs/chat/ChatView.h"

namespace Game {

// The chat of a battle, for those who wait for it: in the lobby and between its stages. Whoever shows it calls `init`
// with the battle's channel when it is first opened, and switches its node on and off afterwards:
//     Components/LiveChat liveChat  at=fill active=false
//     if (!liveChat->getInitStatus()) liveChat->init(division.config->chatChannelId);
class LiveChatView : public ChatView {
public:
    void init(const std::string& chatChannelId) { enterChannel(ViewContext::BATTLE, chatChannelId); }
    static void describe(Fields<LiveChatView>& f);

private:
    std::string invitation() const override;
    void trace(std::string_view step, const std::string& details) const override;
    bool verbose = false;  // all steps, and what is written, go to the server's log
};

}
