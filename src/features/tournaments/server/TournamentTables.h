#pragma once
#include "features/social/server/Residents.h"
#include "features/tournaments/TournamentLeaderboard.h"
#include "features/tournaments/server/TournamentPlans.h"
#include "server/RecordedGolf.h"

// The tables of tournaments. Each division of a tournament has a field of residents. What they play depends only on the
// tournament and the resident, so the table of any moment can be worked out when somebody asks, even after days of
// sleep. Only the players' own rows are kept, and the final tables of stages in which players took part.
namespace Game {

struct TournamentGroup {  // a division of a tournament: those who are ranked together
    TournamentPointer tournament;
    DivisionType division{};

    std::string id() const { return tournament->id + "." + std::string(enumText(division)); }
    const TournamentConfigItem::DivisionStageConfig& stage(int index) const {
        return tournament->division(division)->stages.at(std::size_t(index));
    }
};

class TournamentTables {
public:
    using Row = TournamentLeaderboard::Entry;
    using Rows = std::vector<Row>;

    TournamentTables(GameServer& server, TournamentPlans& plans) : server(server), plans(plans) {}

    // None when the tournament or the division is gone.
    std::optional<TournamentGroup> findGroup(const std::string& id);
    // The table as it stands now. Without a stage, each golfer's row is from their last one, with all before it.
    Rows table(const TournamentGroup& group, std::optional<int> stage);

    // A player has a row for the round under way, and one for the best finished round.
    struct Played {
        std::optional<Row> best, running;
        static void describe(Fields<Played>& f);
    };
    const Map<std::string, Played>& players(const TournamentGroup& group, int stage);
    void setRunning(const TournamentGroup& group, int stage, const std::string& userId, std::optional<Row> row);
    void addFinished(const TournamentGroup& group, int stage, const Row& row);

    int golfers(const TournamentGroup& group);  // with all residents, also those who have not begun

    // The golfers who go on from a closed stage to the next. `letIn` adds one who does so in spite of a missed cut.
    std::set<std::string> through(const TournamentGroup& group, int stage);
    void forget(const TournamentGroup& group, const std::string& userId);  // the player has never been in it
    void letIn(const TournamentGroup& group, int stage, const std::string& userId);
    // Closes a stage. If players took part in it, its table stays as it is from now on.
    void close(const TournamentGroup& group, int stage);

    struct ResidentRound {
        const Resident* golfer;
        Instant teeTime;
        std::vector<MatchScorecard::HoleScore> holes;
        std::vector<Instant> doneAt;  // each of them
        bool isOn(Instant when) const { return when >= teeTime && when < doneAt.back(); }
    };
    const ResidentRound* residentRound(const TournamentGroup& group, int stage, const std::string& userId);  // or none
    // The resident on the course who will play longest from then on; none when nobody is there.
    const ResidentRound* onCourse(const TournamentGroup& group, int stage, Instant when);

private:
    const std::vector<ResidentRound>& fieldOf(const TournamentGroup& group, int stage);
    ResidentRound roundOf(const Resident& golfer, const TournamentGroup& group, int stage);
    std::vector<Resident::Score> bestRound(const Resident& golfer, const TournamentGroup& group, int stage);
    Resident::Score scoreOf(const Resident& golfer, const TournamentGroup& group, int stage, std::size_t hole,
                            const std::string& occasion);
    Rows ofStage(const TournamentGroup& group, int stage);
    Rows ofAllStages(const TournamentGroup& group);
    Rows workedOut(const TournamentGroup& group, int stage, Instant when);

    GameServer& server;
    TournamentPlans& plans;
    // By group and stage. Before a tournament begins, another plan may come.
    std::map<std::pair<std::string, const TournamentPlan*>, std::vector<ResidentRound>> fields;
    std::map<std::string, RecordedGolf> golf;  // by folder, course and hole, once they were needed
};

// Counts the holes that are completed.
TournamentLeaderboard::Entry rowOfCard(const std::string& userId, const std::vector<MatchScorecard::HoleScore>& holes,
                                       const TournamentConfigItem::DivisionStageConfig& stage);

}
