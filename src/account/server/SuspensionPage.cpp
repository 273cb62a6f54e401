/*
 * Keeps suspended players out of the game for as long as a run in the host's calendar names them.
 * Each command is checked against the runs of the moment, and whenever the calendar reports
 * something, connected players who are suspended are sent away. Both ways use the same lookup and
 * the same message. The start of a player's first suspension is kept in their User, so that their
 * page can still tell of it when the run is over.
 */
#include "models/User.h"
#include "server/Calendar.h"
#include "server/CommandAsked.h"
#include "server/HtmlText.h"
#include "server/OneByOne.h"
#include "server/WrittenContent.h"
#include "ui/localization/server/PlayerLanguage.h"

namespace Game {

namespace {

// Players who may not play while its series runs, as the host writes it in content/events/suspensions.json.
struct Suspension {
    std::vector<std::string> players;      // ids
    Map<std::string, std::string> reason;  // by language
    static void describe(Fields<Suspension>& f) {
        f("players", &Suspension::players), f("reason", &Suspension::reason);
    }
};

// Goes with the refusal of a command as well as with the sending away, so the client can treat
// both alike.
constexpr const char* refusal = "USER_SUSPENDED";

class SuspensionPage : public ServerPage {
public:
    explicit SuspensionPage(GameServer& server) : server(server), suspensions(server, "suspensions.json", allSeries) {
        suspensions.tryAll([&server](const auto& run) { expectPlayers(server, run.entry->players); });
        server.hear<CommandAsked>([this](ServerCall& call, const CommandAsked&) {
            // Throwing here answers the command with the refusal. Players without a run pass on
            // with nothing changed.
            if (const auto run = of(call.player)) throw KeptOut(refusal, messageOf(call.player, *run));
        });
        suspensions.whenChanged([this](const auto&) { tellAll(); });
        suspensions.follow([this] { tellAll(); });
        server.hear<PlayerPageAsked>([this, &server](ServerCall& call, const PlayerPageAsked& asked) {
            const auto run = of(call.player);
            if (run) asked.lines += "<p><mark>Suspended until " + asHtml(messageOf(call.player, *run)) + "</mark>";
            // Players who were never suspended get the latest possible time, which the comparison
            // below never finds to be earlier.
            const Instant first = call.player.get<User>().suspendedDT.value_or(Instant::max());
            // During a first suspension suspendedDT equals the start of the run, so nothing is
            // added. If the first began on 1 May and the present one on 1 June, the line appears.
            if (first < (run ? run->start() : server.now()))
                asked.lines += "<p>Was suspended before, first at " + toText(first);
        });
    }

private:
    using Run = Calendar<Suspension>::Run;

    // Also in the middle of a match: nothing of what they do there counts any more.
    void tellAll() {
        for (auto& run : suspensions.on(server.now()))
            for (auto& id : run.entry->players)
                laterFor(server, id, [start = run.start()](ServerPlayer& player) {
                    if (!player.get<User>().suspendedDT) player.change<User>().suspendedDT = start;  // the first time
                });
        // Players who are not connected need nothing here: their next command is refused.
        eachConnected(server, [this](ServerPlayer& player) {
            if (const auto run = of(player)) player.sendAway({messageOf(player, *run), refusal, ""});
        });
    }

    std::optional<Run> of(const ServerPlayer& player) const {  // the one that ends last
        std::optional<Run> longest;
        // A player may be named in several runs at once. The last end is the one that matters to
        // them, and of two with the same end the first found stays.
        for (auto& run : suspensions.on(server.now()))
            if (std::ranges::count(run.entry->players, player.id) && (!longest || run.end() > longest->end()))
                longest = run;
        return longest;
    }
    // When it ends, and on a second line why it is.
    static std::string messageOf(ServerPlayer& player, const Run& run) {
        const std::string reason = textFor(player, run.entry->reason);
        // The second line is left out if there is no reason to show.
        return toText(run.end()) + (reason.empty() ? "" : "\n" + reason);
    }

    GameServer& server;
    Calendar<Suspension> suspensions;
};
const ServerPageClass<SuspensionPage> suspensionPage;

}

}
