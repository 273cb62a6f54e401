#include "features/h2h/server/MatchHoles.h"

#include "features/matches/MatchInfo.h"
#include "server/GameDataPage.h"

namespace Game {

namespace {

using TourHole = H2HConfigItem::MatchConfig::CourseDefn;
using TourHoles = std::vector<TourHole>;

constexpr int windsOfAHole = 3;

// What a player has played in matches, the last one at the end.
struct HolesLately {
    struct Played {
        std::string course;
        int hole = 0, tee = 0, pin = 0;
        bool isTieBreaker = false;
        static void describe(Fields<Played>& f) {
            f("course", &Played::course), f("hole", &Played::hole), f("tee", &Played::tee), f("pin", &Played::pin);
            f("isTieBreaker", &Played::isTieBreaker);
        }
    };
    static constexpr std::size_t kept = 30;  // more flags than a tour has
    std::vector<Played> holes;
    static void describe(Fields<HolesLately>& f) { f("holes", &HolesLately::holes); }

    // How long ago: 0 for the last one, `kept` for never.
    std::size_t since(const auto& isIt) const {
        const auto found = std::find_if(holes.rbegin(), holes.rend(), isIt);
        return found == holes.rend() ? kept : std::size_t(found - holes.rbegin());
    }
};

// --- the newest hole: first those that a player has never played, never one of the last match, and of the others
// the flag that was not seen for the longest time

enum class HoleIs { JustPlayed, Known, New };
using Newness = std::pair<HoleIs, std::size_t>;  // of the hole, and how long ago the flag was played

Newness newnessOf(const TourHole& row, const HolesLately& lately) {
    const auto isHole = [&](const auto& each) { return each.course == row.course && each.hole == row.hole; };
    const auto isFlag = [&](const auto& each) {
        return isHole(each) && each.tee == int(row.tee) && each.pin == int(row.pin);
    };
    const std::size_t since = lately.since(isHole);
    // The last match's own hole lies before its tie-breakers.
    const std::size_t lastMatch = lately.since([](const auto& each) { return !each.isTieBreaker; });
    HoleIs hole = HoleIs::Known;
    if (since <= lastMatch) hole = HoleIs::JustPlayed;
    if (since == HolesLately::kept) hole = HoleIs::New;
    return {hole, lately.since(isFlag)};
}

// Among holes that are equally new to both, chance decides.
const TourHole& newestOf(GameServer& server, const TourHoles& holes, const std::array<H2HEntrant, 2>& entrants) {
    std::vector<const TourHole*> newest;
    Newness most{HoleIs::JustPlayed, 0};
    for (const TourHole& row : holes) {
        Newness its{HoleIs::New, HolesLately::kept};
        for (const H2HEntrant& entrant : entrants)
            if (ServerPlayer* player = server.findPlayer(entrant.userId))
                its = std::min(its, newnessOf(row, player->get<HolesLately>()));
        if (its > most) newest.clear(), most = its;
        if (its == most) newest.push_back(&row);
    }
    return *newest.at(std::size_t(server.random.between(0, int(newest.size()))));
}

// --- as the match describes them

MatchHoleInfo describedHole(GameServer& server, const TourHole& row, MatchHoleType type) {
    MatchHoleInfo hole{.course = row.course,
                       .hole = row.hole,
                       .wind = windsBetween(server.random, row.windMin, row.windMax, windsOfAHole),
                       .matchHoleType = type};
    hole.pin = row.pin == PinType::random ? server.random.between(0, int(PinType::random)) : int(row.pin);
    hole.tee = int(row.tee);
    return hole;
}

TourHoles withoutUnknown(GameServer& server, TourHoles holes) {
    std::erase_if(holes, [&](auto& each) {
        const auto* course = gameDataOf(server).courseConfig.get(each.course);
        return !course || !(*course)->getHoleInfo(each.hole);
    });
    return holes;
}

// A mistake in the content may have left a tour without a hole: then its matches are on those of another one.
TourHoles regulationHoles(GameServer& server, const H2HConfigItem::MatchConfig& tour) {
    TourHoles holes = withoutUnknown(server, tour.regulationCourseInfo);
    for (auto& [number, other] : gameDataOf(server).h2hConfig)
        if (holes.empty()) holes = withoutUnknown(server, other->matchConfig.regulationCourseInfo);
    return holes;
}

}

MatchCourseInfo chooseHoles(GameServer& server, const H2HConfigItem::MatchConfig& tour,
                            const std::array<H2HEntrant, 2>& entrants, bool isFirstMatch) {
    const auto choose = [&](const TourHoles& holes) -> const TourHole& {
        return isFirstMatch ? holes.front() : newestOf(server, holes, entrants);
    };
    const TourHoles regulation = regulationHoles(server, tour);
    const TourHole& own = choose(regulation);
    MatchCourseInfo courses{own.course, {}, {describedHole(server, own, MatchHoleType::REGULATION)}};
    for (const H2HEntrant& entrant : entrants) keepHole(server, courses.holes.front(), entrant.userId);
    const TourHoles forTies = withoutUnknown(server, tour.tieBreakerCourseInfo);
    const TourHole& tieBreaker = choose(forTies.empty() ? regulation : forTies);
    courses.tieBreakerCourse = tieBreaker.course;
    // Whoever is level again stays on that hole, with its other flags.
    TourHoles flags{tieBreaker};
    for (const TourHole& each : forTies)
        if (each.course == tieBreaker.course && each.hole == tieBreaker.hole && each.pin != tieBreaker.pin)
            flags.push_back(each);
    for (std::size_t i = 0; i < H2HMatch::tieBreakers; ++i)
        courses.holes.push_back(describedHole(server, flags[i % flags.size()], MatchHoleType::TIEBREAKER));
    return courses;
}

void keepHole(GameServer& server, const MatchHoleInfo& hole, const std::string& userId) {
    ServerPlayer* player = server.findPlayer(userId);
    if (!player) return;
    auto& played = player->change<HolesLately>().holes;
    played.push_back({hole.course, hole.hole, hole.tee, hole.pin, hole.matchHoleType == MatchHoleType::TIEBREAKER});
    if (played.size() > HolesLately::kept) played.erase(played.begin());
}

}
