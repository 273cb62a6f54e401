/*
 * Builds the tournaments that the server plays from the runs that the calendar finds for
 * tournaments.json. Lookups by id or by time, and the changes that the calendar tells, go through
 * made(), which copies the plan's config, fills in conditions, stage times, divisions and holes,
 * and keeps the result by its id. When a round begins in a run with mistakes, keepDivisions()
 * stores the divisions in the shared state, and made() then prefers their holes to those of the
 * plan. A null pointer means that there is no such tournament to play.
 */
#include "features/tournaments/server/TournamentPlans.h"

#include "engine/math/ContentHash.h"
#include "features/store/server/EventMoney.h"
#include "features/tournaments/server/TournamentFees.h"
#include "server/GameDataPage.h"
#include "server/WrittenContent.h"

namespace Game {

namespace {

using Division = TournamentConfigItem::DivisionConfig;

// In the shared state, by the id of a tournament of which a mistake was told when somebody began to play.
struct DivisionsInPlay {
    std::vector<Division> all;  // with their holes
    static void describe(Fields<DivisionsInPlay>& f) { f("all", &DivisionsInPlay::all); }
};

// Points into the given vector, so the result lasts only while that vector stays unchanged.
const Division* divisionIn(const std::vector<Division>& all, DivisionType type) {
    const auto found = std::ranges::find(all, type, &Division::divisionType);
    return found == all.end() ? nullptr : &*found;
}

// Beyond this, made() drops all it has kept. Whoever holds a TournamentPointer keeps that
// tournament alive.
constexpr std::size_t mostKnown = 64;
// Longer than closesAfter, so a stage is closed before the next begins: an end at 12:00:00 closes
// at 12:00:05, and the next stage starts at 12:00:10.
constexpr Duration drawsCutLine = 10s;  // between two stages
constexpr Duration longestInList = std::chrono::days(365);
constexpr int mostInList = 100;  // of a series, since players get all of them

std::string asText(const Map<std::string, std::string>& byLanguage) {
    return byLanguage.empty() ? "" : writeJson(byLanguage);
}
}

const Division* Tournament::division(DivisionType type) const { return divisionIn(config->divisions, type); }
bool Tournament::isOn(int stage, Instant when) const {
    if (stage < 0 || stage >= stages()) return false;
    const auto& its = config->stages[std::size_t(stage)];
    return when >= its.startTime && when < its.endTime;
}
// None before the first stage, after the last, and in the pause between two.
std::optional<int> Tournament::stageOn(Instant when) const {
    for (int stage = 0; stage < stages(); ++stage)
        if (isOn(stage, when)) return stage;
    return std::nullopt;
}
bool Tournament::isClosed(int stage, Instant when) const {
    return when >= config->stages.at(std::size_t(stage)).endTime + closesAfter;
}

TournamentPlans::TournamentPlans(GameServer& gameServer) : server(gameServer), calendar(server, "tournaments.json") {
    calendar.tryAll([this](const Calendar<TournamentPlan>::Run& run) {
        const Duration inList = run.entry->config.openDuration + run.entry->config.closeDuration,
                       interval = calendar.intervalOf(run);
        // An interval of zero skips the second test, which would divide by it. A daily series that
        // is open for 60 days and closes for 41 gives 101 and is refused.
        if (inList > longestInList || (interval > Duration() && inList / interval > mostInList))
            throw std::runtime_error("openDuration and closeDuration: a year at most, and 100 times the interval");
        // Built now, so that unknown holes, a missing series or a condition nobody can meet throw
        // here and not when players ask.
        made(run);
        expectPlayers(server, run.entry->players);
    });
    const auto seeLengths = [this] {
        calendar.eachEntry([this](const TournamentPlan& plan) {
            // These only grow. A length that is too long merely makes shown() look at more runs,
            // while one too short would make it miss some.
            longestOpen = std::max(longestOpen, plan.config.openDuration);
            longestClose = std::max(longestClose, plan.config.closeDuration);
        });
    };
    seeLengths();
    calendar.follow([this, seeLengths] {
        seeLengths();
        if (written) written();
    });
}

static void addConditions(TournamentConfigItem& config, const TournamentPlan& plan,
                          const std::optional<Calendar<TournamentPlan>::Run>& before) {
    for (auto& requirement : config.entryRequirements)
        if (!canBeWritten(*requirement)) throw std::runtime_error("nobody can meet one of its entryRequirements");
    if (!plan.players.empty())
        config.entryRequirements.push_back(std::make_shared<TournamentConfigItem::UserListRule>());
    if (!before) return;
    // One finish in exactly that tournament is asked for: its id is the only one in the list, and
    // the times are its own.
    auto rule = std::make_shared<TournamentConfigItem::TournamentFinishesRule>();
    rule->quantity = 1;
    rule->maxFinalRank = plan.follows->maxFinalRank;
    rule->startTime = before->start(), rule->endTime = before->end();
    rule->tournamentIds = {before->id()};
    config.entryRequirements.push_back(std::move(rule));
}

static const auto* knownHole(const TournamentConfigItem::HoleInfo& hole, const GlobalGameData& data) {  // or none
    const auto* course = data.courseConfig.get(hole.course);
    return course ? (*course)->getHoleInfo(hole.hole) : nullptr;
}
void takePars(std::vector<TournamentConfigItem::HoleInfo>& holes, const GlobalGameData& data) {
    if (holes.empty()) throw std::runtime_error("it has no holes");
    for (auto& hole : holes) {
        const auto* played = knownHole(hole, data);
        if (!played) throw std::runtime_error("it leads to an unknown hole");
        hole.par = played->par;
    }
}
static bool hasLostHoles(const Division& division, const GlobalGameData& data) {
    return std::ranges::any_of(division.stages, [&](auto& stage) {
        return std::ranges::any_of(stage.holeInfo, [&](auto& hole) { return !knownHole(hole, data); });
    });
}

TournamentPointer TournamentPlans::made(const Run& run) {
    const std::string id = run.id();
    const TournamentPlan& plan = *run.entry;
    const auto before = plan.follows ? calendar.find(plan.follows->series, run.number) : std::nullopt;
    // A series that does not exist is a mistake and throws; a missing run of an existing series
    // only gives none.
    if (plan.follows && !calendar.has(plan.follows->series))
        throw std::runtime_error("there is no series " + plan.follows->series + " to follow");
    if (plan.follows && !before) return nullptr;  // nobody can get into it
    if (known.size() > mostKnown) known.clear();
    // The address of the plan is compared as well, so a tournament that came from another plan
    // object is built anew under the same id.
    if (const auto found = known.find(id); found != known.end() && found->second->plan == &plan) return found->second;

    auto config = std::make_shared<TournamentConfigItem>(plan.config);
    if (config->name.empty()) config->name = run.series;
    addConditions(*config, plan, before);
    config->displayName = asText(plan.name);
    config->rules = asText(plan.rules);
    // The times are borders: three of them, A, B and C, make two stages, from A to B and from B
    // plus 10 s to C.
    for (std::size_t stage = 0; stage + 1 < run.times.size(); ++stage)
        config->stages.push_back({run.times[stage] + (stage ? drawsCutLine : Duration()), run.times[stage + 1]});
    config->rewardTableHash = ContentHash().add(writeJson(plan.prizes)).add(writeJson(plan.purses)).text();
    const auto& inPlay = server.shared().get<DivisionsInPlay>(id).all;
    // A division that is being played stays, even if the plan no longer has it.
    for (auto& division : inPlay)
        if (!divisionIn(config->divisions, division.divisionType)) config->divisions.push_back(division);
    // Only divisions in play can be lost in this way. For others an unknown hole makes takePars()
    // throw below.
    const auto isLost = [&](const Division& division) {
        const auto* played = divisionIn(inPlay, division.divisionType);
        return played && hasLostHoles(*played, gameDataOf(server));
    };
    if (std::erase_if(config->divisions, isLost) > 0 && config->divisions.empty()) return nullptr;
    for (auto& division : config->divisions) {
        const auto* played = divisionIn(inPlay, division.divisionType);
        const auto* purse = plan.purses.get(division.divisionType);
        // A purse overrides a preview written for the division; without a purse, such a preview
        // stays.
        if (purse || !division.rewardPreview) division.rewardPreview.emplace().rewards = prizesFrom(purse, plan.prizes);
        division.stages.resize(config->stages.size());
        for (std::size_t stage = 0; stage < division.stages.size(); ++stage) {
            auto& its = division.stages[stage];
            its.practiceWindVaryMin = -plan.practiceWind.percent, its.practiceWindVaryMax = plan.practiceWind.percent;
            its.practiceWindVaryAngleMin = 0, its.practiceWindVaryAngleMax = plan.practiceWind.degrees;
            // Holes in play come first, then the division's own, then those of the plan for all
            // divisions. The last step throws if the plan has too few stages.
            if (played && stage < played->stages.size()) its.holeInfo = played->stages[stage].holeInfo;
            if (its.holeInfo.empty()) its.holeInfo = plan.holes.at(stage);
            takePars(its.holeInfo, gameDataOf(server));
        }
    }
    return known[id] = std::make_shared<Tournament>(id, std::move(config), &plan);
}

TournamentPointer TournamentPlans::find(const std::string& id) {
    const auto [series, number] = EventRun::partsOf(id);
    const auto run = calendar.find(series, number);
    return run ? made(*run) : nullptr;
}
TournamentPointer TournamentPlans::findCalledOff(const std::string& id) {
    const auto [series, number] = EventRun::partsOf(id);
    const auto run = calendar.findCalledOff(series, number);
    return run ? made(*run) : nullptr;
}
bool TournamentPlans::isLost(const std::string& id, DivisionType division) {
    const auto [series, number] = EventRun::partsOf(id);
    if (calendar.isCalledOff(series, number)) return true;
    // Whoever was in it when its end was told is no longer in it.
    if (calendar.isOver(series, number, server.now() - Tournament::closesAfter)) return true;
    // This is also none while every division has lost its holes; the answer is then false until
    // the end has passed.
    const auto tournament = find(id);
    return tournament && !tournament->division(division);
}

void TournamentPlans::keepDivisions(const Tournament& tournament) {
    const auto [series, number] = EventRun::partsOf(tournament.id);
    const auto run = calendar.find(series, number);
    const auto& divisions = tournament.config->divisions;
    // Stored once, and again only when divisions have been added: with two stored and three now,
    // the first two keep their holes, as made() takes those from the store.
    if (run && run->mistakes > 0 && server.shared().get<DivisionsInPlay>(tournament.id).all.size() < divisions.size())
        server.shared().change<DivisionsInPlay>(tournament.id).all = divisions;
}

std::vector<TournamentPointer> TournamentPlans::shown(Instant when) {
    const Instant soon = when + std::chrono::minutes(1);
    std::vector<TournamentPointer> shown;
    // The longest lengths of all series widen the search; each run is then tested by its own.
    for (auto& run : calendar.between(when - longestClose, soon + longestOpen)) {
        const TournamentConfigItem& config = run.entry->config;
        if (soon >= run.start() - config.openDuration && when < run.end() + config.closeDuration)
            if (auto tournament = made(run)) shown.push_back(std::move(tournament));
    }
    return shown;
}

std::vector<TournamentPointer> TournamentPlans::over(Instant when, std::size_t howMany) {
    auto runs = calendar.between(when - inProfiles, when);
    // Leaves out those that have ended but are not closed, as late shots may still count there.
    std::erase_if(runs, [when](auto& run) { return run.end() + Tournament::closesAfter >= when; });
    std::ranges::stable_sort(runs, {}, [](auto& run) { return run.end(); });
    std::vector<TournamentPointer> over;
    for (auto& run : runs)
        if (auto tournament = made(run)) over.push_back(std::move(tournament));
    // Cut after made(), so runs that give no tournament do not count. The oldest go, from the
    // front.
    if (over.size() > howMany) over.erase(over.begin(), over.end() - std::ptrdiff_t(howMany));
    return over;
}

void TournamentPlans::whenChanged(std::function<void(const Change&)> hearer) {
    calendar.whenChanged(
        [this, hearer = std::move(hearer)](const Calendar<TournamentPlan>::Change& change) {
            // Changes of runs that give no tournament are not told.
            if (const auto tournament = made(change.run)) hearer({change.what, tournament, change.stage});
        },
        Tournament::closesAfter);
}

}
