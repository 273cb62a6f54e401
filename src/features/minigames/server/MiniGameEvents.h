#pragma once
#include "engine/math/ContentHash.h"
#include "features/minigames/MiniGamesServiceApi.h"
#include "features/progression/Deeds.h"
#include "models/BattleConfig.h"
#include "server/Calendar.h"
#include "server/Ground.h"
#include "server/WrittenContent.h"

namespace Game {

// One day of a small game, as designers write it in content/events. The days of the series "daily" take turns.
template <class Config>
struct MiniGameDay {
    int freeShots = 0;       // for each player
    std::vector<Vec3> cups;  // for mini golf, the middle of the rings: one for each of the event's pins
    std::vector<Vec3> tees;  // for mini golf, one for each of the event's tees
    MatchWindInfo wind;      // for the lucky shot
    MiniGameEvent<Config> event;
    std::vector<std::string> players;  // of a pause: the ids of those to whom the game is closed; without any, to all

    static void describe(auto& f) {
        f("freeShots", &MiniGameDay::freeShots);
        f("cups", &MiniGameDay::cups);
        f("tees", &MiniGameDay::tees);
        f("wind", &MiniGameDay::wind);
        f("event", &MiniGameDay::event);
        f("players", &MiniGameDay::players);
    }
};
// The day as a player got it, by the small game. The host may mend a mistake in it later.
struct MiniGameDayGiven {
    int number = -1, freeShots = 0;
    std::string contents;
    static void describe(auto& f) {
        f("number", &MiniGameDayGiven::number), f("freeShots", &MiniGameDayGiven::freeShots);
        f("contents", &MiniGameDayGiven::contents);
    }
};

using LuckyShotDay = MiniGameDay<LuckyShotConfig>;
using MiniGolfDay = MiniGameDay<MiniGameConfig>;

// The events of one small game, as its file in content/events has them: one a day, and pauses in between. Also one that
// was called off still counts for those who have played in it: clients show it while the game is closed.
template <class Config>
class MiniGameEvents {
public:
    using Day = MiniGameDay<Config>;
    using Run = typename Calendar<Day>::Run;

    MiniGameEvents(GameServer& server, PlayedIn game, const std::string& file)
        : server(server), game(game), calendar(server, file, isPause) {
        calendar.tryAll([&server](const Run& run) {
            if (!isPause(run.series)) expectPlaces(run);
            expectPlayers(server, run.entry->players);
        });
    }
    void whenChanged(const std::function<void()>& hearer) {
        calendar.whenChanged([hearer](const auto&) { hearer(); });
        calendar.follow(hearer);
    }

    std::optional<Run> today() const {  // none between two events
        auto runs = calendar.on(server.now());
        std::erase_if(runs, [](auto& run) { return run.series != daily; });
        return runs.empty() ? std::nullopt : std::optional(runs.back());
    }
    std::optional<Run> find(int number) const {
        const auto run = calendar.find(daily, number);
        return run ? run : calendar.findCalledOff(daily, number);
    }
    MiniGameDayGiven asGiven(const Run& run) const {
        return {run.number, run.entry->freeShots, ContentHash().add(writeJson(*run.entry)).text()};
    }
    bool isMended(ServerPlayer& player, const Run& run) const {  // since the player got it
        const auto& given = player.get<MiniGameDayGiven>(name());
        return given.number == run.number && given.contents != asGiven(run).contents;
    }
    std::string name() const { return std::string(enumText(game)); }

    // The event in which a shot was played: the player's present one, or the one before if the shot arrives late.
    Run eventOf(const ReplayShotData& shot, const MiniGameShots& shots) const {
        const auto present = find(shots.sequenceNumber);
        const bool isLate = shot.createdTime && *shot.createdTime < present->start();
        const auto before = isLate ? find(present->number - 1) : std::nullopt;
        return before ? *before : *present;
    }
    // Whoever plays during the event does so on the same ground.
    Ground groundOf(const Run& run) const { return keepGround(server, name() + " " + run.id(), run.end()); }
    MiniGameEvent<Config> toSend(int number) const {  // as players get it
        const auto run = find(number);
        auto event = run->entry->event;
        event.config.sequenceNumber = number;
        event.config.courseDefn.manifestId = groundOf(*run).manifestId;
        return event;
    }

    struct Closing {
        std::optional<Instant> until;  // none: the game is open
        bool isRestriction = false;    // closed to this player, and not to everybody
    };
    Closing closingFor(const ServerPlayer& player, const MiniGameShots& shots) const {
        Closing closing;
        for (auto& run : calendar.on(server.now())) {
            const auto& players = run.entry->players;
            if (!isPause(run.series) || (!players.empty() && !std::ranges::count(players, player.id))) continue;
            closing.until = std::max(closing.until.value_or(run.end()), run.end());
            closing.isRestriction |= !players.empty();
        }
        const auto calledOff = calendar.findCalledOff(daily, shots.sequenceNumber);
        if (!closing.until && calledOff && server.now() < calledOff->end()) closing.until = calledOff->end();
        return closing;
    }

private:
    inline static const std::string daily = "daily";
    static void expectPlaces(const Run& run) {
        if (run.series != daily) throw std::runtime_error("expected " + daily + ", or a name that begins with pause");
        if constexpr (std::is_same_v<Config, MiniGameConfig>) {
            const Day& day = *run.entry;
            const std::size_t cups = day.event.config.pins.size(), tees = day.event.config.tees.size();
            if (day.cups.size() != cups) throw std::runtime_error("cups: expected " + std::to_string(cups));
            if (day.tees.size() != tees) throw std::runtime_error("tees: expected " + std::to_string(tees));
        }
    }
    static bool isPause(const std::string& series) { return series.starts_with("pause"); }  // "pause", "pause-bob"

    GameServer& server;
    const PlayedIn game;
    Calendar<Day> calendar;
};

}
