/*
 * Plays the server's part for the requests that a client makes around its start: configuration,
 * sign-in tokens, game states and versions. The page's constructor registers a handler for each
 * with the GameServer, and the handlers keep no state of their own. The configuration comes first
 * in the client's path, because it holds the address to which the client then opens its socket.
 */
#include "net/services/BuildSettings.h"
#include "net/services/BuildVersionsService.h"
#include "net/services/DivoService.h"
#include "net/services/RuntimeConfigServiceApi.h"
#include "server/GameServer.h"

namespace Game {

namespace {

// Requests whose records the client's features own: here they are plain JSON.
struct BootConfig : ServiceRequest {
    static constexpr HttpMethod method = HttpMethod::GET;
    static constexpr std::string_view path = "/api/boot/config";
    using Result = Json;
};
struct UpgradeToken : ServiceRequest {
    static constexpr std::string_view path = "/api/auth/upgradeToken";
    using Params = Json;
    using Result = Json;
};
// Inherits the JSON Params and Result and replaces only the path.
struct GenerateTestJwt : UpgradeToken {
    static constexpr std::string_view path = "/api/auth/generateTestJwt";
};
struct GameStates : UpgradeToken {
    static constexpr std::string_view path = "/api/user/gameStates";
};

// What every client asks for before it plays: where its server is, and what that server is.
class ConnectionPage : public ServerPage {
public:
    explicit ConnectionPage(GameServer& server) {
        server.serve("/config/", [](const HttpRequest& request) -> HttpResponse {
            // Only this build's own version is served: a URL ending in
            // "android/4.07.05.296787/conf.json" matches, another version gets a 404.
            if (!request.url.ends_with(std::string(BuildVersion::platform) + "/" + BuildVersion::configurationText() +
                                       "/conf.json"))
                return {.status = 404};
            auto* host = request.headers.find("host");
            RuntimeConfig config{.gameServerURL = "http://" + (host ? *host : "127.0.0.1")};
            return {.status = 200, .headers = {{"Content-Type", "application/json"}}, .body = writeJson(config)};
        });
        server.answer<BootConfig>([](const Empty&) {
            return Json::object({{"authConfig", Json::object({{"secondaryFacebookAuthEnabled", false}})}});
        });
        // The request itself is the answer, so the client gets back the token it sent.
        server.answer<UpgradeToken>([](const Json& token) { return token; });
        server.answer<GenerateTestJwt>([](const Json& who) {
            // The token is derived from the user id alone: "7" gives "test-7", the same at each
            // call.
            std::string user = who["socialNetworkUserId"].asText();
            return Json::object(
                {{"networkId", who["socialNetworkId"]}, {"networkUserId", user}, {"token", "test-" + user}});
        });
        server.answer<GameStates>([](const Json&) { return Json::object({{"userGameStates", Json::list()}}); });
        server.on<GetBuildVersionsCommand>([](ServerCall&, const Empty&) {
            // Filled by position in the order of Result: hash, build number, major, minor,
            // environment.
            return GetBuildVersionsCommand::Result{BuildVersion::gitHash(), std::to_string(BuildVersion::buildNumber),
                                                   std::to_string(BuildVersion::major),
                                                   std::to_string(BuildVersion::minor), "local"};
        });
        // Even a message with default configs counts as a push: DivoService then has a map, and
        // tells its listeners.
        server.when(PlayerMoment::Came,
                    [](ServerPlayer& player) { player.push<DivoTopic>(DivoConfigUpdatedMessage()); });
    }
};
const ServerPageClass<ConnectionPage> connectionPage;

}

}
