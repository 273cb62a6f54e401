#include "net/services/BuildSettings.h"
#include "net/services/BuildVersionsService.h"
#include "net/services/DivoService.h"
#include "net/services/RuntimeConfigServiceApi.h"
#include "net/services/server/RemoteConfiguration.h"
#include "server/WrittenContent.h"

namespace Game {

namespace {

// Answers what every client asks before it plays: the address of its server, and that server's version.
class ConnectionPage : public ServerPage {
public:
    explicit ConnectionPage(GameServer& server) {
        (void)remoteConfiguration(server);  // mistakes in it are told now
        server.serve("/config/", [](const HttpRequest& request) -> HttpResponse {
            if (!request.url.ends_with(std::string(BuildVersion::platform) + "/" + BuildVersion::configurationText() +
                                       "/conf.json"))
                return {.status = 404};
            auto* host = request.headers.find("host");
            RuntimeConfig config{.gameServerURL = "http://" + (host ? *host : "127.0.0.1")};
            return {.status = 200, .headers = {{"Content-Type", "application/json"}}, .body = writeJson(config)};
        });
        server.on<GetBuildVersionsCommand>([](ServerCall&, const Empty&) {
            return GetBuildVersionsCommand::Result{BuildVersion::gitHash(), std::to_string(BuildVersion::buildNumber),
                                                   std::to_string(BuildVersion::major),
                                                   std::to_string(BuildVersion::minor), "local"};
        });
        server.when(PlayerMoment::Came, [&server](ServerPlayer& player) {
            DivoConfigUpdatedMessage message;
            message.divoConfigs = remoteConfiguration(server);
            player.push<DivoTopic>(std::move(message));
        });
    }
};
const ServerPageClass<ConnectionPage> connectionPage;

}

DivoConfigs remoteConfiguration(GameServer& server) { return readContent<DivoConfigs>(server, "events/remote.json"); }

}
