#include "analytics/server/PushedLines.h"
#include "menu/NotificationService.h"

namespace Game {

namespace {

class NotificationPage : public ServerPage {
public:
    explicit NotificationPage(GameServer& server) {
        server.on<RegisterForNotificationsCommand>(
            [](ServerCall& call, const RegisterForNotificationsCommand::Params& params) {
                call.player.change<PushTokens>().tokens.insert(params.id);
                return Empty();
            });
        server.on<ClickedNotificationCommand>(
            [](ServerCall&, const ClickedNotificationCommand::Params&) { return Empty(); });
    }
};
const ServerPageClass<NotificationPage> notificationPage;

}

}
