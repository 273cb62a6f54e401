#include "analytics/server/PushedLines.h"
#include "menu/NotificationService.h"

namespace Game {

namespace {

constexpr std::size_t mostDevices = 10, longestToken = 200;  // bytes

class NotificationPage : public ServerPage {
public:
    explicit NotificationPage(GameServer& server) {
        server.on<RegisterForNotificationsCommand>(
            [](ServerCall& call, const RegisterForNotificationsCommand::Params& params) {
                auto& tokens = call.player.change<PushTokens>().tokens;
                if (params.id.size() > longestToken || tokens.contains(params.id)) return Empty();
                if (tokens.size() >= mostDevices) tokens.erase(tokens.begin());
                tokens.insert(params.id);
                return Empty();
            });
        server.on<ClickedNotificationCommand>(
            [](ServerCall&, const ClickedNotificationCommand::Params&) { return Empty(); });
    }
};
const ServerPageClass<NotificationPage> notificationPage;

}

}
