/*
 * Hands out push tokens and holds short messages until games in the background ask for them. One
 * record maps a device to its token, another maps the token to a player, the time of the last
 * request and the waiting lines. A device first posts its consent and gets the token, then names
 * its player, and from then on asks for lines with the token. The function pushLine fills the
 * second record, and a request for lines empties it.
 */
#include "analytics/Collector.h"
#include "analytics/server/Collected.h"
#include "analytics/server/Journey.h"
#include "analytics/server/PushedLines.h"
#include "core/text/Guid.h"
#include "models/User.h"
#include "server/HtmlText.h"

namespace Game {

namespace {

constexpr std::size_t mostLines = 20;
// Counted over device tokens. When this many exist, a new device gets status 429, while one that
// has a token still receives it.
constexpr std::size_t mostPushedDevices = 10'000;                    // any client may invent some
constexpr std::size_t longestDeviceId = 100, longestPlayerId = 100;  // bytes
// Devices in the background ask once a minute. If one has not asked for this long, the game is being played, or the
// device is off.
constexpr Duration isAsideFor = 150s;

struct PushedDevice {  // stored by its token
    struct Line {
        std::string kind, from;
        static void describe(Fields<Line>& f) { f("kind", &Line::kind), f("from", &Line::from); }
    };
    std::string player;
    // The default lies far more than 150 seconds back, so pushLine gives a device nothing until it
    // has asked once.
    Instant askedAt{};
    std::vector<Line> lines;
    static void describe(Fields<PushedDevice>& f) {
        f("player", &PushedDevice::player), f("askedAt", &PushedDevice::askedAt), f("lines", &PushedDevice::lines);
    }
};
struct DeviceToken {  // stored by the device; exists once its player has agreed
    std::string token;
    static void describe(Fields<DeviceToken>& f) { f("token", &DeviceToken::token); }
};

bool allows(const User& user, PushedLine line) {
    const auto& settings = user.clientSettings;
    if (!settings) return true;
    return line == PushedLine::Challenge ? settings->showFriendsPushNotifications
                                         : settings->showFriendsOnlinePushNotifications;
}

// Gives out push tokens, and delivers messages to games in the background.
class PushPage : public ServerPage {
public:
    explicit PushPage(GameServer& server) : server(server) {
        server.serve("/collect/push", [this](const HttpRequest& request) {
            const std::string device = headerOf(request, "Collect-Device");
            if (request.method != HttpMethod::POST || headerOf(request, "Collect-Key") != CollectorKeys().push)
                return HttpResponse{.status = 403};
            if (device.empty() || device.size() > longestDeviceId) return HttpResponse{.status = 400};
            try {
                const Json asked = readJson(request.body);
                return request.url.starts_with("/collect/push/lines") ? linesFor(asked) : join(device, asked);
            } catch (const JsonError&) {
                return HttpResponse{.status = 400};
            }
        });
        // Only the records under the tokens go here. If the device consents again, join finds its
        // old token and makes an empty record under it.
        server.when(PlayerMoment::Gone, [&server](ServerPlayer& player) {
            for (auto& token : player.get<PushTokens>().tokens) server.shared().remove<PushedDevice>(token);
        });
        server.hear<DeviceForgotten>([&server](ServerCall&, const DeviceForgotten& forgotten) {
            if (server.shared().has<DeviceToken>(forgotten.device))
                server.shared().remove<DeviceToken>(forgotten.device);
        });
    }

private:
    // A request with consent returns the token, and repeating it returns the same one. Without
    // consent it must name a player, and the device must have a token already.
    HttpResponse join(const std::string& device, const Json& asked) {
        auto& state = server.shared();
        if (asked["consent"].asBool()) {
            if (!state.has<DeviceToken>(device)) {
                if (state.names<DeviceToken>().size() >= mostPushedDevices) return {.status = 429};
                state.change<DeviceToken>(device).token = newSecret();
            }
            const std::string& token = state.get<DeviceToken>(device).token;
            if (!state.has<PushedDevice>(token)) state.change<PushedDevice>(token);
            return {.status = 200, .body = writeJson(Json::object({{"token", token}}))};
        }
        const std::string player = asked["player"].asText();
        if (!state.has<DeviceToken>(device) || player.empty()) return {.status = 409};
        if (player.size() > longestPlayerId) return {.status = 400};
        auto& known = state.change<PushedDevice>(state.get<DeviceToken>(device).token);
        // The exchange stores the player and yields the former one, so the journey gets an event
        // only when the player differs, not at a repeated request.
        if (std::exchange(known.player, player) != player)
            addToJourney(server, player, "push", "consent", Json::object({{"device", device}}));
        return {.status = 200};
    }

    HttpResponse linesFor(const Json& asked) {
        const std::string token = asked["token"].asText();
        // Must come before the change below, which would create a record for an unknown token.
        if (token.empty() || !server.shared().has<PushedDevice>(token)) return {.status = 404};
        auto& device = server.shared().change<PushedDevice>(token);
        device.askedAt = server.now();
        // The lines leave the record before the answer is sent, so a line is handed out at most
        // once.
        const auto lines = std::exchange(device.lines, {});
        // The first request after the game was left gets no messages: those that came just after the player had
        // returned are old by now.
        return {.status = 200, .body = asked["isFirst"].asBool() ? "[]" : writeJson(lines)};
    }

    GameServer& server;
};
const ServerPageClass<PushPage> pushPage;

}

void pushLine(GameServer& server, ServerPlayer& to, PushedLine line, const std::string& from) {
    if (!allows(to.get<User>(), line)) return;
    for (auto& token : to.get<PushTokens>().tokens) {
        if (!server.shared().has<PushedDevice>(token)) continue;
        // With a request each minute, one may be missed: after asking at 0 s, a line at 110 s is
        // still kept, but one at 151 s is dropped. A new line is also dropped while 20 are
        // waiting.
        const auto& device = server.shared().get<PushedDevice>(token);
        // Skips a device on which somebody else has signed in since.
        if (device.player != to.id || server.now() - device.askedAt > isAsideFor || device.lines.size() >= mostLines)
            continue;
        server.shared().change<PushedDevice>(token).lines.push_back(
            {line == PushedLine::Challenge ? "challenge" : "friend-online", from});
    }
}

}
