/*
 * Gives clients what they need before and while they play: the runtime configuration over HTTP,
 * the build's version as the answer to a command, and the remote settings as a pushed message. The
 * constructor registers the handlers, which read the shared state each time they run, so a
 * maintenance or a held release shows in the next answer. Settings go to a player who comes or
 * returns, and to all connected ones when their file is written.
 */
#include "net/services/BuildSettings.h"
#include "net/services/BuildVersionsService.h"
#include "net/services/DivoService.h"
#include "net/services/RuntimeConfigServiceApi.h"
#include "net/services/server/Maintenance.h"
#include "net/services/server/RemoteConfiguration.h"
#include "server/ContentPacker.h"
#include "server/Ground.h"
#include "server/OneByOne.h"
#include "server/WrittenContent.h"

namespace Game {

namespace {

void tellSettings(GameServer& server, ServerPlayer& player) {
    DivoConfigUpdatedMessage message;
    // A reference into the message, so the entries made below and those that listeners add to
    // SettingsTold are sent too.
    auto& settings = message.divoConfigs = remoteConfiguration(server);
    // Clients leave their chats as they were when these are missing.
    if (auto& closed = settings[SwitchedOff::chats].stringVal; closed.empty()) closed = "[]";
    (void)settings["chatAlphaNumericOnly"];
    // Must come before the push, which moves the message away.
    server.tell(server.callOf(player), SettingsTold{settings});
    player.push<DivoTopic>(std::move(message));
}

// Answers what every client asks before it plays: the address of its server, and that server's version.
class ConnectionPage : public ServerPage {
public:
    explicit ConnectionPage(GameServer& server) {
        (void)remoteConfiguration(server);  // mistakes in it are told now
        // Only the end of the address is compared. A client of another platform or build
        // configuration gets 404, which RuntimeConfigService does not retry.
        server.serve("/config/", [&server](const HttpRequest& request) -> HttpResponse {
            if (!request.url.ends_with(std::string(BuildVersion::platform) + "/" + BuildVersion::configurationText() +
                                       "/conf.json"))
                return {.status = 404};
            // 0 means that no release is held.
            const int held = server.shared().get<HeldRelease>().manifestId;
            // With release 12 held, players get its manifest, while an address with the testers'
            // package gets an empty one.
            const bool isHeld = held && request.url.find(testersPackage) == std::string::npos;
            const Folder bundles(server.settings().bundles);
            auto* host = request.headers.find("host");
            const RuntimeConfig config{
                .gameServerURL = "http://" + (host ? *host : "127.0.0.1"),
                .manifest = {isHeld ? bundles.read(ContentPacker::manifestName(held)).value_or("") : ""},
                .inMaintenanceMode = server.shared().get<Maintenance>().isOn};
            return {.status = 200, .headers = {{"Content-Type", "application/json"}}, .body = writeJson(config)};
        });
        server.on<GetBuildVersionsCommand>([](ServerCall&, const Empty&) {
            return GetBuildVersionsCommand::Result{BuildVersion::gitHash(), std::to_string(BuildVersion::buildNumber),
                                                   std::to_string(BuildVersion::major),
                                                   std::to_string(BuildVersion::minor), "local"};
        });
        for (PlayerMoment moment : {PlayerMoment::Came, PlayerMoment::Returned})  // they may have changed meanwhile
            server.when(moment, [&server](ServerPlayer& player) { tellSettings(server, player); });
        whenWritten(server, "events/remote.json", [&server] { tellRemoteConfiguration(server); });
    }
};
const ServerPageClass<ConnectionPage> connectionPage;

}

// The message is built anew for each player, because SettingsTold is told with that player's call
// and listeners may add different values.
void tellRemoteConfiguration(GameServer& server) {
    eachConnected(server, [&server](ServerPlayer& player) { tellSettings(server, player); });
}

}
