#pragma once
#include "features/ads/WatchAndEarnUserData.h"
#include "features/store/server/Rewards.h"
#include "server/GameServer.h"

namespace Game {

struct ShownFilm {                              // as designers write it in content/films/films.json
    std::string hole;                           // "heron 4"
    OrderedMap<std::string, std::string> line;  // by language

    std::string course() const { return hole.substr(0, hole.find(' ')); }
    int number() const;
    static void describe(Fields<ShownFilm>& f) { f("hole", &ShownFilm::hole), f("line", &ShownFilm::line); }
};

// The films that there are: flights over our holes.
class FilmList {
public:
    explicit FilmList(GameServer& server);

    bool contains(const std::string& hole) const { return std::ranges::count(films, hole, &ShownFilm::hole) > 0; }
    // Holes that are new to the player come first; among these, the film that was not seen for the longest time. None
    // when all are broken on the player's device. `seen` has the latest one last.
    const ShownFilm* next(const std::vector<std::string>& seen, const std::vector<std::string>& played,
                          const std::vector<std::string>& broken) const;
    // For a browser; none without any films.
    std::optional<std::string> pageAbout(const std::string& course, const std::string& language) const;

private:
    std::string nameOf(const std::string& course, const std::string& language) const;

    GameServer& server;
    std::vector<ShownFilm> films;
};

// What players get for films: one reward after the other, along a track that begins anew each midnight.
class FilmRewards {
public:
    explicit FilmRewards(GameServer& server) : server(server) {}

    void renewTrack(ServerCall& call);                    // if the present one is over
    const std::string* next(ServerPlayer& player) const;  // its id; null when the track has no more
    bool mayBePaid(ServerPlayer& player, const std::string& placement) const;  // now
    Reward takeNext(ServerCall& call);                               // which is there; another one has to wait
    std::vector<std::string> cappedFor(ServerPlayer& player) const;  // placements that pay nothing now

private:
    GameServer& server;
};

}
