/*
 * Gives each season its own lasting copy of the track that designers write, and takes later mends
 * into it. writtenTrack reads the file as it is today; seasonTrackOf stores that in the shared
 * state when a season id is first asked for, together with the places of its mistakes;
 * mendSeasonTrack works on those places alone. For players with the pass, the track of their
 * active season also changes the pins for a chest and the wait for a bag.
 */
#include "features/progression/server/SeasonTrack.h"

#include "models/PlayerFacts.h"
#include "server/GameDataPage.h"
#include "server/MendedContent.h"
#include "server/WrittenContent.h"

namespace Game {

namespace {

struct TrackMistakes {  // in the shared state, by season: told of the track that it has
    MistakenPlaces places;
    static void describe(Fields<TrackMistakes>& f) { f("places", &TrackMistakes::places); }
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
    // An empty text means that the look exists; any other is the mistake to tell.
    return {{typeid(decltype(SeasonDay::look)), [&server](auto& look, auto&) -> std::string {
                 return writtenTrack(server).looks.contains(look) ? "" : "track.json has no look " + look;
             }}};
}

SeasonTrack writtenTrack(GameServer& server) {
    auto track = readContent<SeasonTrack>(server, seasonTrackFile);
    // The place in the list is the rank's number, whatever the file says. SeasonPage relies on it
    // when it uses stage as an index.
    for (std::size_t i = 0; i < track.ranks.size(); ++i) track.ranks[i].stage = int(i);
    return track;
}
const SeasonTrack& seasonTrackOf(GameServer& server, const std::string& seasonId) {
    if (!server.shared().has<SeasonTrack>(seasonId)) {
        const SeasonTrack track = writtenTrack(server);
        server.shared().change<SeasonTrack>(seasonId) = track;
        // Places are stored only if there are any. Without them, mendSeasonTrack leaves the
        // season's track alone, even if the file has changed.
        if (auto places = mistakenPlaces(server, seasonTrackFile, writeJson(track)); !places.empty())
            server.shared().change<TrackMistakes>(seasonId).places = std::move(places);
    }
    return server.shared().get<SeasonTrack>(seasonId);
}
bool mendSeasonTrack(GameServer& server, const std::string& seasonId) {
    MistakenPlaces places = server.shared().get<TrackMistakes>(seasonId).places;
    if (places.empty()) return false;
    const std::string written = writeJson(writtenTrack(server));
    const std::string track = withMended(places, writeJson(seasonTrackOf(server, seasonId)), written,
                                         mistakenPlaces(server, seasonTrackFile, written));
    // An empty text means that nothing was mended, so the stored track and its places stay as they
    // are.
    if (track.empty()) return false;
    server.shared().change<SeasonTrack>(seasonId) = readJson<SeasonTrack>(track);
    server.shared().change<TrackMistakes>(seasonId).places = std::move(places);
    return true;
}
// Needs an active season, so the functions below ask hasSeasonPass before they call it.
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
