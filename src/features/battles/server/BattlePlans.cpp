/*
 * Turns the runs of the calendar into battles that can be played. An id names a series, a number
 * and how many battles before it began early; find() takes it apart and idOf() puts it together.
 * All ways lead to made(), which builds the config or returns the one it knows; battle() first
 * swaps in the run as it stood when the lobby's plan was kept. The searches for the next battle
 * differ in whether featured players take part and whether early starts are counted.
 */
#include "features/battles/server/BattlePlans.h"

#include "engine/math/ContentHash.h"
#include "engine/text/PlainText.h"
#include "features/battles/server/BattleEntries.h"
#include "features/battles/server/BattleGround.h"
#include "features/matches/MatchInfo.h"
#include "features/store/server/EventMoney.h"
#include "server/GameDataPage.h"

namespace Game {

// Once more than this many are known, all are dropped together. Battles in use live on through
// their shared pointers, and the others are made again when asked for.
static constexpr std::size_t mostKnown = 64;
static constexpr std::size_t mostStages = 4;  // the standings have a tab for each
static constexpr char beforeEarlyOnes = '.';
static std::string groundOfBattle(const std::string& battleId) { return "battle " + battleId; }

// The seventh run of a series "cup" is "cup-7"; after two early starts in its time it is
// "cup-7.2". find() relies on this form, and lobbies are stored under it, so a change would lose
// them.
static std::string idOf(const EventRun& run, int earlyOnes) {
    return run.id() + (earlyOnes ? beforeEarlyOnes + std::to_string(earlyOnes) : "");
}

void BattlePlan::describe(Fields<BattlePlan>& f) {
    f("name", &BattlePlan::name), f("holes", &BattlePlan::holes), f("cutLines", &BattlePlan::cutLines);
    f("prizes", &BattlePlan::prizes), f("purses", &BattlePlan::purses), f("isWithStars", &BattlePlan::isWithStars);
    f("config", &BattlePlan::config);
}

// Points into `config`, so the result must not outlive the battle.
const BattleConfig::DivisionConfig* Battle::division(DivisionType type) const {
    const auto found = std::ranges::find(config->divisions, type, &BattleConfig::DivisionConfig::divisionType);
    return found == config->divisions.end() ? nullptr : &*found;
}

// Makes each run that the calendar hands over, because configOf() throws on a plan that makes no
// sense: a mistake shows here and not first when somebody asks for the battle.
BattlePlans::BattlePlans(GameServer& server) : server(server), calendar(server, "battles.json") {
    calendar.tryAll([this](const Calendar<BattlePlan>::Run& run) { made(run, 0); });
}

// Once the lobby has a `keptSince`, the plan of that moment counts and later changes to the file
// do not. If the calendar finds no such run, the given one is used.
BattlePointer BattlePlans::battle(Calendar<BattlePlan>::Run run, int earlyOnes) {
    const Instant since = server.shared().get<BattleLobby>(idOf(run, earlyOnes)).keptSince;
    if (since != Instant())
        if (const auto kept = calendar.find(run.series, run.number, since)) run = *kept;
    return made(run, earlyOnes);
}

// Throws where the plan makes no sense. Another plan may say what is won.
static std::shared_ptr<BattleConfig> configOf(GameServer& server, const BattlePlan& plan, const BattlePlan& prizes,
                                              const std::string& id, const Ground& ground) {
    auto config = std::make_shared<BattleConfig>(plan.config);
    if (config->divisions.empty()) throw std::runtime_error("the battle is for no division");
    if (config->stages.empty()) throw std::runtime_error("the battle has no stages");
    if (config->stages.size() > mostStages) throw std::runtime_error("the battle has more than four stages");
    if (plan.holes.size() < config->stages.size()) throw std::runtime_error("the battle has more stages than holes");
    config->id = id;
    if (!plan.name.empty()) config->name = writeJson(plan.name);
    // Covers prizes and purses, so the hash changes when either of them does.
    config->rewardTableHash = ContentHash().add(writeJson(prizes.prizes)).add(writeJson(prizes.purses)).text();
    for (auto& division : config->divisions) {
        // Seeded by id and division: a battle made again has the same winds, while another
        // division has its own. One generator serves all holes in turn, so their order matters
        // too.
        Random wind(ContentHash().add(id).add(enumText(division.divisionType)).value());
        division.rewardPreview.emplace().rewards = prizesFrom(prizes.purses.get(division.divisionType), prizes.prizes);
        for (std::size_t stage = 0; stage < plan.holes.size(); ++stage) {
            const auto& hole = plan.holes[stage];
            const auto* course = gameDataOf(server).courseConfig.get(hole.course);
            if (!course) throw std::runtime_error("there is no course " + hole.course);
            const auto& places = BattleGround::of(ground.made, (*course)->asset, hole.hole).places();
            division.stages.push_back(
                {.holeInfo = hole,
                 .cutLine = plan.cutLines.at(stage),
                 .shotDefns = places,
                 .wind = windsBetween(wind, division.windMin, division.windMax, int(places.size()))});
        }
    }
    return config;
}

BattlePointer BattlePlans::made(const Calendar<BattlePlan>::Run& run, int earlyOnes) {
    const std::string id = idOf(run, earlyOnes);
    // `plan` is the current one and says what is won; the rules come from the run as it had begun,
    // further below.
    const BattlePlan& plan = calendar.entryAfter(run, earlyOnes);
    if (known.size() > mostKnown) known.clear();
    const Ground ground = groundOf(server, groundOfBattle(id));
    const auto found = known.find(id);
    // A known battle is reused only while both its plan and its ground are the same; otherwise it
    // is built again and replaces the old one under its id.
    if (found != known.end() && found->second->plan == &plan && found->second->ground == ground) return found->second;
    // If the host mends a mistake after somebody has entered, the battle goes on as it is, and pays by the mended plan.
    const auto config = configOf(server, calendar.entryAfter(calendar.asBegun(run), earlyOnes), plan, id, ground);
    // The start comes from the run, whatever the plan's config says.
    config->startTime = run.start();
    return known[id] = std::make_shared<const Battle>(Battle{id, config, &plan, ground});
}

// Holds the ground until a day after the start.
void BattlePlans::keepGround(const Battle& battle) {
    Game::keepGround(server, groundOfBattle(battle.id), battle.config->startTime + 24h);
}

BattlePointer BattlePlans::find(const std::string& id) {
    const auto dash = id.rfind('-');  // a series may have dashes and dots in its name
    if (dash == std::string::npos) return nullptr;
    // Searched from the dash on, so dots in the series do no harm: "cup.a-7.2" gives series
    // "cup.a", number 7 and 2 early ones. Without a dot there are none.
    const auto dot = id.find(beforeEarlyOnes, dash);
    const auto number = readNumber<int>(id.substr(dash + 1, dot == id.npos ? dot : dot - dash - 1));
    const auto earlyOnes = dot == id.npos ? std::optional(0) : readNumber<int>(id.substr(dot + 1));
    // Ids come from clients too, so a malformed or negative number gives no battle instead of an
    // error.
    if (!number || !earlyOnes || *number < 0 || *earlyOnes < 0) return nullptr;
    const auto run = calendar.find(id.substr(0, dash), *number);
    return run ? battle(*run, *earlyOnes) : nullptr;
}

// Of battles that begin at the same time, calendar.next() names only one. So this looks at all of that time.
std::optional<Calendar<BattlePlan>::Run> BattlePlans::next(Instant after, Stars stars) const {
    constexpr int most = 300;  // battles of the other kind to skip: there may be none of this kind
    // Each round takes one starting time and looks at all runs that begin then, so the limit
    // counts times, not battles.
    auto first = calendar.next(after);
    for (int i = 0; first && i < most; ++i) {
        const Instant start = first->start();
        for (auto& run : calendar.on(start))
            if (run.start() == start && run.entry->isWithStars == (stars == Stars::Featured)) return run;
        first = calendar.next(start);
    }
    return std::nullopt;
}

BattlePointer BattlePlans::nextAfter(Instant when) {
    const auto run = next(when, Stars::None);
    return run ? battle(*run, 0) : nullptr;
}
// Counts past lobbies that have begun: with "cup-7" and "cup-7.1" under way, the next to enter is
// "cup-7.2".
BattlePointer BattlePlans::nextToBegin() {
    const auto run = next(server.now(), Stars::None);
    int earlyOnes = 0;
    while (run && server.shared().get<BattleLobby>(idOf(*run, earlyOnes)).hasBegun) ++earlyOnes;
    return run ? battle(*run, earlyOnes) : nullptr;
}
// Uses no count of early starts, so once such a battle has begun, the same id is still returned
// for its time.
BattlePointer BattlePlans::nextWithStars(Instant after) {
    const auto run = next(after, Stars::Featured);
    return run ? battle(*run, 0) : nullptr;
}

}
