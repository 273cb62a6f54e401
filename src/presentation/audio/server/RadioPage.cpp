/*
 * Runs the announcer's station on the server. It adds the announcer and the radio's configuration
 * to the settings told to a game, notes who has asked for a radio token, and turns each
 * Announcement into the address of a recording, which it also serves. Everything hangs on
 * listeners: a player without an entry there is sent no lines.
 */
#include "account/server/AccountPage.h"
#include "engine/text/PlainText.h"
#include "net/services/server/RemoteConfiguration.h"
#include "presentation/audio/RadioManager.h"
#include "presentation/audio/StationVoice.h"
#include "presentation/audio/server/Announcer.h"
#include "server/SentPictures.h"
#include "server/WrittenContent.h"

namespace Game {

namespace {

constexpr const char *folder = "announcer", *file = "announcer/announcer.json", *channel = "battles";

// The station of the battles' announcer.
class RadioPage : public ServerPage {
public:
    explicit RadioPage(GameServer& server) : server(server) {
        (void)announcer();  // mistakes are told now
        whenWritten(server, file, [&server] { tellRemoteConfiguration(server); });
        server.hear<SettingsTold>([this](ServerCall& call, const SettingsTold& told) {
            auto shown = announcer();
            // Without a usable announcer both settings stay as they were.
            if (!shown) return;
            // Changes only this call's copy, since announcer() reads the content anew each time.
            shown->imageUrl = pictureAddress(call, shown->imageUrl);
            told.settings["announcer"].stringVal = writeJson(*shown);
            told.settings["radioConfiguration"].stringVal =
                writeJson(RadioStationData{.radioChannel = channel, .duckSfx = 0.3f, .duckLoopSfx = 0.1f});
        });
        server.on<GetRadioTokenCommand>([this](ServerCall& call, const GetRadioTokenCommand::Params& params) {
            // This entry is what lets lines through; StationVoice ignores the token itself. Asking
            // again keeps the counts, so the takes go on in turn.
            listeners.try_emplace(call.player.id);
            return GetRadioTokenCommand::Result{params.channel_name + "/" + std::to_string(params.userId)};
        });
        // Coming clears the entry as well as going, so each visit begins without lines until the
        // game asks for a token, and with all counts at 0.
        for (const auto moment : {PlayerMoment::Came, PlayerMoment::Gone})
            server.when(moment, [this](ServerPlayer& player) { listeners.erase(player.id); });
        server.hear<Announcement>([this](ServerCall& call, const Announcement& said) {
            const auto listener = listeners.find(call.player.id);
            if (listener == listeners.end()) return;
            RadioLineMessage line;
            // The first time, the count is created as 0 and handed over before it goes up. It
            // rises even when there is no recording.
            line.address = takeOf(said.line, listener->second[std::string(said.line)]++);
            line.time = said.time;
            if (!line.address.empty()) call.player.push<RadioTopic>(std::move(line));
        });
        server.serve("/announcer/", [this](const HttpRequest& request) {
            // What remains is the name within the folder. The prefix has to match the addresses
            // that takeOf builds from `folder`.
            return servedFile(recordings(), request.url.substr(std::string_view("/announcer/").size()));
        });
    }

private:
    Folder recordings() const { return Folder(server.settings().content).inside(folder); }

    std::optional<RadioAnnouncerData> announcer() {
        if (!hasAnnouncer(server)) return std::nullopt;
        auto written = readContent<RadioAnnouncerData>(server, file);
        const auto isNamed = [&] {
            if (written.name.empty()) throw std::runtime_error("the announcer needs a name");
        };
        // A missing file and content that is turned down give the same answer, so callers need
        // only one check.
        return isOfUse(server, file, {}, isNamed) ? std::optional(written) : std::nullopt;
    }

    // "holed.ogg" and "holed-2.ogg" take turns.
    std::string takeOf(std::string_view line, std::size_t timesHeard) const {
        std::vector<std::string> takes;
        for (auto& name : recordings().files()) {
            if (!name.starts_with(line) || !name.ends_with(".ogg")) continue;
            // For "holed", "holed-2.ogg" leaves "-2" and counts as a take. For "leader", a file
            // "leaderboard.ogg" would leave "board" and be passed over. The 4 is the length of
            // ".ogg".
            const std::string_view rest = std::string_view(name).substr(line.size(), name.size() - line.size() - 4);
            if (rest.empty() || (rest.front() == '-' && readNumber<int>(rest.substr(1)))) takes.push_back(name);
        }
        // With two takes, counts of 0, 1 and 2 give the first, the second and the first again, in
        // the order in which the folder lists them.
        return takes.empty() ? "" : std::string("/") + folder + "/" + takes[timesHeard % takes.size()];
    }

    GameServer& server;
    // How often each player whose game has joined the channel has heard each line.
    std::map<std::string, std::map<std::string, std::size_t>> listeners;
};
const ServerPageClass<RadioPage> radioPage;

}

// Looks at the disk on every call, so a file that is added or removed while the server runs counts
// at once.
bool hasAnnouncer(const GameServer& server) {
    return std::filesystem::exists(Folder(server.settings().content).at(file));
}

}
