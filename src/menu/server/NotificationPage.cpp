#include "menu/NotificationService.h"
#include "server/GameServer.h"

namespace Game {

namespace {

// Where messages from outside reach the player's devices.
struct PushTokens {
    std::set<std::string> tokens;
    static void describe(Fields<PushTokens>& f) { f("tokens", &PushTokens::tokens); }
};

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
