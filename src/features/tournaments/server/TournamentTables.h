#pragma once
#include "features/tournaments/TournamentLeaderboard.h"
#include "features/tournaments/server/ResidentRounds.h"

// The tables of tournaments. Each division of a tournament has a field of residents, so the table of any moment can be
// worked out when somebody asks, even after days of sleep. Only the players' own rows are kept, and the final tables of
// stages in which players took part.
namespace Game {

class TournamentTables {
public:
    using Row = TournamentLeaderboard::Entry;
    using Rows = std::vector<Row>;

    TournamentTables(GameServer& server, TournamentPlans& plans) : server(server), plans(plans), golf(server) {}

    // None when the tournament or the division is gone.
    std::optional<TournamentGroup> findGroup(const std::string& id);
    // The table as it stands now. Without a stage, each golfer's row is from their last one, with all before it.
    Rows table(const TournamentGroup& group, std::optional<int> stage);

    // A player has a row for the round under way, and one for the best finished round.
    struct Played {
        std::optional<Row> best, running;
        static void describe(auto& f) { f("best", &Played::best), f("running", &Played::running); }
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
    // Removes what is kept of groups that nobody can open any more. Each takes a call of its own, soon.
    void forgetOldOnes();

    const ResidentRound* residentRound(const TournamentGroup& group, int stage, const std::string& userId);  // or none
    // The resident on the course who will play longest from then on; none when nobody is there.
    const ResidentRound* onCourse(const TournamentGroup& group, int stage, Instant when);

private:
    bool isAskedFor(const std::string& groupId, const std::vector<std::string>& stages);
    const std::vector<ResidentRound>& fieldOf(const TournamentGroup& group, int stage);
    Rows ofStage(const TournamentGroup& group, int stage);
    Rows ofAllStages(const TournamentGroup& group);
    Rows workedOut(const TournamentGroup& group, int stage, Instant when);

    GameServer& server;
    TournamentPlans& plans;
    // By group and stage. Before a tournament begins, another plan may come.
    std::map<std::pair<std::string, const TournamentPlan*>, std::vector<ResidentRound>> fields;
    ResidentRounds golf;
};

// Counts the holes that are completed.
TournamentLeaderboard::Entry rowOfCard(const std::string& userId, const std::vector<MatchScorecard::HoleScore>& holes,
                                       const TournamentConfigItem::DivisionStageConfig& stage);

}
