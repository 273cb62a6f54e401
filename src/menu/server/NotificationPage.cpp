#include "analytics/server/PushedLines.h"
#include "menu/NotificationService.h"

namespace Game {

namespace {

constexpr std::size_t mostDevices = 10;    // of one player; a further one takes the oldest's place
constexpr std::size_t longestToken = 200;  // bytes

class NotificationPage : public ServerPage {
public:
    explicit NotificationPage(GameServer& server) {
        server.on<RegisterForNotificationsCommand>(
            [](ServerCall& call, const RegisterForNotificationsCommand::Params& params) {
                if (params.id.size() > longestToken) return Empty();
                auto& tokens = call.player.change<PushTokens>().tokens;
                std::erase(tokens, params.id);
                tokens.push_back(params.id);
                if (tokens.size() > mostDevices) tokens.erase(tokens.begin());
                return Empty();
            });
        server.on<ClickedNotificationCommand>(
            [](ServerCall&, const ClickedNotificationCommand::Params&) { return Empty(); });
    }
};
const ServerPageClass<NotificationPage> notificationPage;

}

}
