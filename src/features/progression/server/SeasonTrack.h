#pragma once
#include "engine/describe/Written.h"
#include "features/progression/RewardSeasonUserData.h"
#include "server/GameServer.h"

namespace Game {

// What all seasons have in common, as designers write it in content/events/track.json.
struct SeasonTrack {
    struct Look {
        Map<std::string, std::string> name;  // by language
        std::string picture, logo;
        std::string passColor, passWithRanksColor;  // "#RRGGBB", of the two cards in the store
        static void describe(Fields<Look>& f);
    };
    float pinPerkMult = 1, openBagPerkMult = 1;
    int gemsPerPoint = 0, vaultIndex = -1;
    bool passHidesBoards = false;  // those beside the holes, until the season ends
    Map<std::string, Look> looks;
    std::vector<RewardSeasonConfig::Stage> ranks;
    static void describe(Fields<SeasonTrack>& f);
};
struct SeasonDay {  // an entry of seasons.json
    NameOf<SeasonTrack::Look> look;
    static void describe(Fields<SeasonDay>& f);
};
engine::WrittenReferences looksIn(GameServer& server);  // for a Calendar of that file

inline constexpr const char* seasonTrackFile = "events/track.json";
SeasonTrack writtenTrack(GameServer& server);  // as the file has it today
// A season keeps the track that it had when the first player saw it. If a mistake was told of that one, it goes on with
// what the host mends there: `mendSeasonTrack` takes that, and returns true if there is any.
const SeasonTrack& seasonTrackOf(GameServer& server, const std::string& seasonId);
bool mendSeasonTrack(GameServer& server, const std::string& seasonId);

// For the player of this call; the pass changes both.
int pinsForChest(const ServerCall& call);
Duration bagWait(const ServerCall& call, Duration standard);

}
