/*
 * Picks a hole by ranking each candidate against both players' histories, which keepHole extends.
 * A rank is a pair: how new the hole is, then how long ago its exact flag was played. The lower
 * rank of the two players counts, the highest rank among the holes wins, and chance decides
 * between equals.
 */
#include "features/h2h/server/HolesLately.h"

namespace Game {

namespace {

// What a player has played in matches, the last one at the end.
struct HolesLately {
    struct Played {
        std::string course;
        int hole = 0, tee = 0, pin = 0;
        static void describe(Fields<Played>& f) {
            f("course", &Played::course), f("hole", &Played::hole), f("tee", &Played::tee), f("pin", &Played::pin);
        }
    };
    static constexpr std::size_t kept = 30;  // more flags than a tour has
    std::vector<Played> holes;
    static void describe(Fields<HolesLately>& f) { f("holes", &HolesLately::holes); }

    // How long ago: 0 for the last one, `kept` for never.
    std::size_t since(const auto& isIt) const {
        // Searches from the newest end, so the distance is a count of holes played since. With at
        // most 30 entries the largest distance is 29, which keeps 30 free to mean never.
        const auto found = std::find_if(holes.rbegin(), holes.rend(), isIt);
        return found == holes.rend() ? kept : std::size_t(found - holes.rbegin());
    }
};

}

const TourHoles::value_type& nextHole(GameServer& server, const TourHoles& holes,
                                      const std::array<H2HEntrant, 2>& entrants) {
    enum Hole { JustPlayed, Known, New };
    auto howNew = [&](const TourHoles::value_type& row) {
        std::pair<Hole, std::size_t> least{New, HolesLately::kept};
        for (const H2HEntrant& entrant : entrants) {
            ServerPlayer* player = server.findPlayer(entrant.userId);
            // Someone without a player record sets no limit, so the other's history decides alone.
            if (!player) continue;
            const HolesLately& lately = player->get<HolesLately>();
            auto isHole = [&](const auto& each) { return each.course == row.course && each.hole == row.hole; };
            auto isFlag = [&](const auto& each) {
                return isHole(each) && each.tee == int(row.tee) && each.pin == int(row.pin);
            };
            const std::size_t since = lately.since(isHole);
            // Pairs compare by hole first: a hole played 4 entries ago with a flag never seen
            // gives {Known, 30}, which beats {Known, 12} but loses to any New hole.
            least = std::min(least, std::pair(since == 0                   ? JustPlayed
                                              : since == HolesLately::kept ? New
                                                                           : Known,
                                              lately.since(isFlag)));
        }
        return least;
    };
    std::vector<const TourHoles::value_type*> best;
    // Starts at the lowest possible rank, so a tour with a single hole still yields it, even if it
    // was just played.
    std::pair<Hole, std::size_t> most{JustPlayed, 0};
    for (auto& row : holes) {
        const auto its = howNew(row);
        if (its > most) best.clear(), most = its;
        if (its == most) best.push_back(&row);
    }
    return *best.at(std::size_t(server.random.between(0, int(best.size()))));
}

void keepHole(GameServer& server, const MatchHoleInfo& hole, const std::string& userId) {
    ServerPlayer* player = server.findPlayer(userId);
    if (!player) return;
    auto& played = player->change<HolesLately>().holes;
    played.push_back({hole.course, hole.hole, hole.tee, hole.pin});
    if (played.size() > HolesLately::kept) played.erase(played.begin());
}

}
