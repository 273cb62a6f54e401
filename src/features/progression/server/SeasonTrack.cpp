#include "features/progression/server/SeasonTrack.h"

#include "models/PlayerFacts.h"
#include "server/GameDataPage.h"
#include "server/WrittenContent.h"

namespace Game {

namespace {

struct TrackMistakes {  // in the shared state, by season: told of the track that it has
    int count = 0;
    static void describe(Fields<TrackMistakes>& f) { f("count", &TrackMistakes::count); }
};

}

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
    return {{typeid(decltype(SeasonDay::look)), [&server](auto& look, auto&) -> std::string {
                 return writtenTrack(server).looks.contains(look) ? "" : "track.json has no look " + look;
             }}};
}

SeasonTrack writtenTrack(GameServer& server) {
    auto track = readContent<SeasonTrack>(server, seasonTrackFile);
    for (std::size_t i = 0; i < track.ranks.size(); ++i) track.ranks[i].stage = int(i);
    return track;
}
static void keepTrack(GameServer& server, const std::string& seasonId, const SeasonTrack& track) {
    server.shared().change<SeasonTrack>(seasonId) = track;
    const int mistakes = mistakesInFile(server, seasonTrackFile);
    if (mistakes != server.shared().get<TrackMistakes>(seasonId).count)
        server.shared().change<TrackMistakes>(seasonId).count = mistakes;
}
const SeasonTrack& seasonTrackOf(GameServer& server, const std::string& seasonId) {
    if (!server.shared().has<SeasonTrack>(seasonId)) keepTrack(server, seasonId, writtenTrack(server));
    return server.shared().get<SeasonTrack>(seasonId);
}
bool mendSeasonTrack(GameServer& server, const std::string& seasonId) {
    const int mistakes = server.shared().get<TrackMistakes>(seasonId).count;
    if (mistakes == 0) return false;
    const SeasonTrack track = writtenTrack(server);
    if (mistakesInFile(server, seasonTrackFile) >= mistakes) return false;
    keepTrack(server, seasonId, track);
    return true;
}
static const SeasonTrack& trackOfPass(const ServerCall& call) {
    return seasonTrackOf(call.server, call.player.get<User>().rewardSeason->activeEntry->seasonId);
}

int pinsForChest(const ServerCall& call) {
    const int required = gameDataOf(call.server).pinsEarnedRequired();
    return hasSeasonPass(call.player.get<User>()) ? pinsWithPass(required, trackOfPass(call).pinPerkMult) : required;
}

Duration bagWait(const ServerCall& call, Duration standard) {
    return hasSeasonPass(call.player.get<User>()) ? bagWaitWithPass(standard, trackOfPass(call).openBagPerkMult)
                                                  : standard;
}

}
