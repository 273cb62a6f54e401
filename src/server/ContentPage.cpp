#include "server/ContentPage.h"

#include "engine/log/Log.h"
#include "net/services/BuildSettings.h"
#include "server/ContentPacker.h"
#include "server/GameServer.h"
#include "server/Ground.h"
#include "server/OneByOne.h"
#include "server/SentPictures.h"
#include "server/WrittenContent.h"

namespace Game {

HttpResponse PackedContent::answer(const HttpRequest& request) const {
    constexpr std::string_view released = "/released/android/", content = "/content/android/";
    if (request.url.starts_with(released)) return servedFile(folder, ContentPacker::releaseFile);
    if (!request.url.starts_with(content)) return {.status = 404};
    return servedFile(folder, std::string_view(request.url).substr(content.size()));
}

namespace {

constexpr const char* holdFile = "events/release.json";
struct WrittenHold {
    bool isHeld = false;
    static void describe(Fields<WrittenHold>& f) { f("isHeld", &WrittenHold::isHeld); }
};

// Serves the packed content to players. A server for players packs it when it starts and when it has changed, so that
// they see all changes. A test's server only packs it when a client asks.
class ContentPage : public ServerPage {
public:
    explicit ContentPage(GameServer& gameServer)
        : server(gameServer),
          own(server.settings().content),
          made(server.settings().made),
          bundles(server.settings().bundles) {
        server.serve("/released/", [this](const HttpRequest& request) {
            const int held = heldRelease();
            if (held && !request.url.ends_with(testersPackage))
                return HttpResponse{.status = 200, .body = std::to_string(held)};
            return answer(request);
        });
        server.serve("/content/", [this](const HttpRequest& request) { return answer(request); });
        server.serve("/images/", [this](const HttpRequest& request) {  // pictures that are named by their address
            return servedFile(Folder(own).inside("images"), request.url.substr(std::string_view("/images/").size()));
        });
        if (server.settings().folder) {
            pack();
            holdOrLetGo();
            whenWritten(server, holdFile, [this] { holdOrLetGo(); });
        }
        // Who is away for a moment hears of a release afterwards.
        server.when(PlayerMoment::Lost, [this](ServerPlayer& player) { leftAt[player.id] = release; });
        server.when(PlayerMoment::Returned, [this](ServerPlayer& player) {
            if (std::exchange(leftAt[player.id], release) != release) tell(player);
        });
        server.when(PlayerMoment::Gone, [this](ServerPlayer& player) { leftAt.erase(player.id); });
        server.every(1min, [this] {
            ++minutes;
            if (release && isTimeToLook()) releaseChanges();
        });
        server.every(24h, [this] { forgetOldGround(server); });
    }

private:
    HttpResponse answer(const HttpRequest& request) {
        if (!release) pack();
        return content.answer(request);
    }

    // 0 also if its files are gone: what isn't there can't be held.
    int heldRelease() {
        const int id = server.shared().get<HeldRelease>().manifestId;
        return id && Folder(bundles).exists(ContentPacker::manifestName(id)) ? id : 0;
    }

    // Players stay on what they had when the host first said so, also over a new start of the server. A file with a
    // mistake changes nothing.
    void holdOrLetGo() {
        const int before = server.shared().get<HeldRelease>().manifestId;
        bool isHeld = readContent<WrittenHold>(server, holdFile).isHeld;
        if (mistakesInFile(server, holdFile) > 0) isHeld = before != 0;
        int held = 0;
        if (isHeld) held = heldRelease() ? before : release;
        if (held == before) return;
        if (before && held)
            logWarning(contentFiles::nameOf(server, holdFile) +
                       ": the holes on which players were held are gone. They are held on the newest ones.");
        server.shared().change<HeldRelease>().manifestId = held;
        if (before) eachConnected(server, [this](ServerPlayer& player) { tell(player); });
    }

    ContentPacker packer() const { return {{own, made}, Folder(bundles)}; }
    void pack() { take(packer().pack()); }
    void take(int packedRelease) {
        release = packedRelease;
        // Only this server's state says what is in use: one without a state shares the folder with others.
        if (server.settings().folder) packer().removeOldReleases(releasesInUse(server));
    }

    // To look takes some time, so it is seldom done while nobody plays: what has changed is released within the hour.
    bool isTimeToLook() {
        constexpr int seldom = 30;  // minutes
        const bool isBeingWritten = seen != packed;
        return isBeingWritten || minutes % seldom == 0 || !server.connectedPlayers().empty();
    }

    // Half a course is no course: only files that nobody has touched for a minute are released.
    void releaseChanges() {
        const std::string now = packer().state();
        if (std::exchange(seen, now) == now) packOn(now);
    }
    // One bundle in a call, since all of them would hold up all players for seconds. What is written meanwhile waits for
    // the next look.
    void packOn(const std::string& state) {
        constexpr Duration forPlayers = 50ms;
        if (packed == state || packer().state() != state) return;
        const int next = packer().pack(SystemClock().utc(), 1);
        if (next == 0) return void(server.later(forPlayers, [this, state] { packOn(state); }));
        const int before = release;
        take(next);
        holdOrLetGo();
        packed = state;  // not if the disk was full: the next look tries again
        if (release == before) return;
        eachConnected(server, [this](ServerPlayer& player) { tell(player); });
    }
    void tell(ServerPlayer& player) { server.tell(server.callOf(player), ContentReleased()); }

    GameServer& server;
    std::string own, made, bundles;
    std::string seen, packed;           // states of the files: at the last look, and when they were packed
    int release = 0;                    // of what is packed; 0: nothing yet
    int minutes = 0;                    // since the server began
    std::map<std::string, int> leftAt;  // the release when a player's connection was lost
    PackedContent content{Folder(bundles)};
};

const ServerPageClass<ContentPage> contentPage;

}

}
