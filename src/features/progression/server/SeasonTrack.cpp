#include "features/progression/server/SeasonTrack.h"

#include <mutex>

#include "models/SeasonPass.h"
#include "server/GameDataPage.h"
#include "server/WrittenContent.h"

namespace Game {

void SeasonTrack::Look::describe(Fields<Look>& f) {
    f("name", &Look::name), f("picture", &Look::picture), f("logo", &Look::logo);
    f("passColor", &Look::passColor), f("passWithRanksColor", &Look::passWithRanksColor);
}
void SeasonTrack::describe(Fields<SeasonTrack>& f) {
    using T = SeasonTrack;
    f("pinPerkMult", &T::pinPerkMult), f("openBagPerkMult", &T::openBagPerkMult), f("gemsPerPoint", &T::gemsPerPoint);
    f("passHidesBoards", &T::passHidesBoards);
    f("vaultIndex", &T::vaultIndex), f("looks", &T::looks), f("ranks", &T::ranks);
}
void SeasonDay::describe(Fields<SeasonDay>& f) { f("look", &SeasonDay::look); }
WrittenReferences looksIn(GameServer& server) {
    return [&server](auto&, std::string_view member, auto& value, auto&) -> std::string {
        const std::string look = value.plain.asText();
        if (member != "look" || seasonTrackOf(server).looks.contains(look)) return "";
        return "track.json has no look " + look;
    };
}

// The file is read only once, because tests start many servers.
const SeasonTrack& seasonTrackOf(GameServer& server) {
    static std::mutex mutex;
    static std::map<std::string, SeasonTrack> known;
    std::lock_guard lock(mutex);
    const std::string& content = server.settings().content;
    if (const auto found = known.find(content); found != known.end()) return found->second;
    auto track = readContent<SeasonTrack>(server, "events/track.json");
    for (std::size_t i = 0; i < track.ranks.size(); ++i) track.ranks[i].stage = int(i);
    return known[content] = std::move(track);
}

int pinsForChest(const ServerCall& call) {
    const int required = gameDataOf(call.server).pinsEarnedRequired();
    return hasSeasonPass(call.player.get<User>()) ? pinsWithPass(required, seasonTrackOf(call.server).pinPerkMult)
                                                  : required;
}

Duration bagWait(const ServerCall& call, Duration standard) {
    return hasSeasonPass(call.player.get<User>())
               ? bagWaitWithPass(standard, seasonTrackOf(call.server).openBagPerkMult)
               : standard;
}

}
