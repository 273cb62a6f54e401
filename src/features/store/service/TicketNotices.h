#pragma once
#include "ui/modals/WaitingNotices.h"

namespace Game {

// Tells of tickets that the player has won and had no room for.
class TicketNotices : public WaitingNotices<TicketNotices, NotificationLoadData> {
public:
    static constexpr auto& window = notificationModal;
    void created() override;
};

}
