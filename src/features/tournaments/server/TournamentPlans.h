#pragma once
#include "models/TournamentConfig.h"
#include "server/Calendar.h"

// Which tournaments there are. They are described in content/events/tournaments.json; see its README.
namespace Game {

struct GlobalGameData;

struct TournamentPlan {  // what a series brings
    struct Qualifier {   // it lets in the best of the tournament with the same number in another series
        std::string series;
        int maxFinalRank = 0;
        static void describe(auto& f) { f("series", &Qualifier::series), f("maxFinalRank", &Qualifier::maxFinalRank); }
    };
    struct PracticeWind {  // by how much the wind of practised strokes differs from the real one, at most
        int percent = 0, degrees = 0;
        static void describe(auto& f) { f("percent", &PracticeWind::percent), f("degrees", &PracticeWind::degrees); }
    };
    Map<std::string, std::string> name, rules;                       // by language
    std::vector<std::vector<TournamentConfigItem::HoleInfo>> holes;  // of each stage, for all divisions
    std::optional<Qualifier> follows;
    std::vector<std::string> players;  // ids of those who are invited; empty: everybody may enter
    // By place; coins are thousandths of the division's purse.
    std::vector<BagRewardPreview::RewardDefn> prizes;
    Map<DivisionType, int> purses;
    PracticeWind practiceWind;
    TournamentConfigItem config;  // all else, without times
    static void describe(auto& f) {
        f("name", &TournamentPlan::name), f("rules", &TournamentPlan::rules), f("holes", &TournamentPlan::holes);
        f("follows", &TournamentPlan::follows), f("players", &TournamentPlan::players);
        f("prizes", &TournamentPlan::prizes), f("purses", &TournamentPlan::purses);
        f("practiceWind", &TournamentPlan::practiceWind), f("config", &TournamentPlan::config);
    }
};

// A tournament of the past, the present or the future.
struct Tournament {
    // Shots that were played in time may arrive this much later, and still count.
    static constexpr Duration closesAfter = std::chrono::seconds(5);

    std::string id;  // the same for ever
    std::shared_ptr<const TournamentConfigItem> config;
    const TournamentPlan* plan;

    const TournamentConfigItem::DivisionConfig* division(DivisionType type) const;  // or none
    std::optional<int> stageOn(Instant when) const;
    int stages() const { return int(config->stages.size()); }
    Instant start() const { return config->stages.front().startTime; }
    Instant end() const { return config->stages.back().endTime; }
    bool isOn(int stage, Instant when) const;
    bool isClosed(int stage, Instant when) const;  // nothing changes any more
};

using TournamentPointer = std::shared_ptr<const Tournament>;

struct TournamentGroup {  // a division of a tournament: those who are ranked together
    TournamentPointer tournament;
    DivisionType division{};

    std::string id() const { return tournament->id + "." + std::string(enumText(division)); }
    std::string idOf(int stage) const { return id() + "/" + std::to_string(stage); }
    const TournamentConfigItem::DivisionStageConfig& stage(int index) const {
        return tournament->division(division)->stages.at(std::size_t(index));
    }
};

// Gives each hole the par of its course. Throws when there are none, or an unknown one.
void takePars(std::vector<TournamentConfigItem::HoleInfo>& holes, const GlobalGameData& data);

class TournamentPlans {
public:
    explicit TournamentPlans(GameServer& server);

    TournamentPointer find(const std::string& id);  // none if the host has called it off
    TournamentPointer findCalledOff(const std::string& id);
    // Who is in it gets back what that has cost: it was called off, their division or its course has left the game, or it
    // has ended while nobody knew its course.
    bool isLost(const std::string& id, DivisionType division);
    // Called when a round begins. If the host mends a mistake in the tournament, all rounds stay on the same holes, and none
    // loses its division.
    void keepDivisions(const Tournament& tournament);
    // The tournaments that players see now or within a minute, by their start.
    std::vector<TournamentPointer> shown(Instant when);
    static constexpr Duration inProfiles = std::chrono::days(7);             // after its end; of residents, that is
    std::vector<TournamentPointer> over(Instant when, std::size_t howMany);  // the latest of these, by their end
    struct Change {
        EventChange what;
        TournamentPointer tournament;
        int stage;  // the one that begins, or has ended
    };
    // A stage is told to have ended when it is closed, not before.
    void whenChanged(std::function<void(const Change&)> hearer);
    void whenWritten(std::function<void()> hearer) { written = std::move(hearer); }  // by the host, anew
    void catchUp() { calendar.catchUp(); }

private:
    using Run = Calendar<TournamentPlan>::Run;
    TournamentPointer made(const Run& run);  // none if it follows one that was called off, or nothing is left of it

    GameServer& server;
    Calendar<TournamentPlan> calendar;
    Duration longestOpen{}, longestClose{};
    std::map<std::string, TournamentPointer> known;
    std::function<void()> written;
};

}
