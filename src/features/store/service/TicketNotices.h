#pragma once
#include <deque>

#include "core/services/SceneBehaviourSingleton.h"
#include "features/store/service/StoreCommands.h"

namespace Game {

// Keeps what the player has to hear of tickets that had no room, until it is a good moment (MenuEntries::Notice).
class TicketNotices : public SceneBehaviourSingleton<TicketNotices> {
public:
    bool isWaiting() const { return !waiting.empty(); }
    Promise<> showNext();  // settled when it has gone

    void created() override;

private:
    std::deque<TicketsLeftOutMessage> waiting;
};

}
