/*
 * Works out which battles a player sees, in which state and with which start, and pushes the list
 * when it differs from what the player last got. State and start are derived anew at each question
 * from the calendar, the lobbies, the matches and a tester's arrangement, so nothing has to be
 * switched when time passes. What is kept here is told, the texts that stand for what each client
 * knows. begin has to come first for a player, because tellAll passes over those without an entry
 * there.
 */
#include "features/battles/server/BattleSchedule.h"

#include "features/battles/service/BattleCommands.h"
#include "server/OneByOne.h"

namespace Game {

namespace {

// The loop in upcoming counts from 0 up to and including this, so the open battle and ten more can
// be listed.
constexpr int mostAhead = 10;  // shown before they can be entered, however early the host shows them
// withStars looks back this far for battles that still run; one that began earlier is no longer
// found there.
constexpr Duration longestBattle = 10min;
constexpr Duration furthestAhead = std::chrono::hours(24);  // that a tester may put one off

// In the shared state: a battle that a tester has brought forward or put off.
struct ArrangedBattle {
    std::string battleId;
    // The default lies in the past, which counts as nothing arranged.
    Instant start{};
    static void describe(Fields<ArrangedBattle>& f) {
        f("battle", &ArrangedBattle::battleId), f("start", &ArrangedBattle::start);
    }
};

}

// --- which battles there are

BattlePointer BattleSchedule::openBattle() {
    // An arrangement ends by itself, when its start has passed or its battle has begun. It need
    // not be cleared, and the calendar then decides again.
    const ArrangedBattle& arranged = server.shared().get<ArrangedBattle>();
    if (server.now() < arranged.start)
        if (const auto battle = plans.find(arranged.battleId); battle && !lobbyOf(*battle).hasBegun) return battle;
    return plans.nextToBegin();
}

std::optional<Instant> BattleSchedule::arrangedStart(const Battle& battle) {
    const ArrangedBattle& arranged = server.shared().get<ArrangedBattle>();
    const bool isArranged = arranged.battleId == battle.id && server.now() < arranged.start;
    return isArranged ? std::optional(arranged.start) : std::nullopt;
}
Instant BattleSchedule::startOf(const Battle& battle) {
    // The arrangement goes before the lobby's own start, and that before the calendar. An
    // Instant() in the lobby means that none has been set.
    if (const auto arranged = arrangedStart(battle)) return *arranged;
    const BattleLobby& lobby = lobbyOf(battle);
    return lobby.startsAt == Instant() ? battle.config->startTime : lobby.startsAt;
}

void BattleSchedule::arrange(Duration wait) {
    const auto battle = openBattle();
    if (!battle) return;
    // A wait of 1 s becomes 5 s, and one of three days becomes 24 hours.
    const Instant start = server.now() + std::clamp(wait, leastInLobby, furthestAhead);
    server.shared().change<ArrangedBattle>() = {battle->id, start};
    // The arrangement is void once its start has come, so a lobby with people in it needs the
    // start written down for itself. An empty one is left alone and falls back to the calendar.
    if (!lobbyOf(*battle).entrants.empty()) server.shared().change<BattleLobby>(battle->id).startsAt = start;
    tellAll();
}

BattleState BattleSchedule::stateOf(const Battle& battle) {
    // What has happened in the lobby goes before any clock: a battle that has begun or has
    // somebody in it keeps its state even if its planned time says otherwise.
    const BattleLobby& lobby = lobbyOf(battle);
    if (lobby.hasBegun) return isOver(battle) ? BattleState::COMPLETED : BattleState::ACTIVE;
    if (!lobby.entrants.empty()) return BattleState::FILLING;
    const Instant start = battle.config->startTime;
    if (battle.plan->isWithStars) {
        if (server.now() < start - battle.config->joinDuration) return BattleState::PENDING;
        // With a start at 12:00:00, this one can be entered until 12:00:30 and then counts as
        // missed.
        return server.now() < start + latestStart ? BattleState::FILLING : BattleState::COMPLETED;
    }
    // A battle without stars can be entered when it is the open one, however far off its start is.
    // One that is not open and whose time has passed has been missed.
    const auto open = openBattle();
    if (open && open->id == battle.id) return BattleState::FILLING;
    return start > server.now() ? BattleState::PENDING : BattleState::COMPLETED;
}
bool BattleSchedule::isOver(const Battle& battle) {
    // A division without a match does not count as running, so a battle that has not begun looks
    // over as well. stateOf therefore asks this after hasBegun.
    return std::ranges::none_of(battle.config->divisions, [&](auto& division) {
        const std::string id = BattleReferee::idOf(battle.id, division.divisionType);
        return server.shared().has<BattleMatch>(id) && !server.shared().get<BattleMatch>(id).isOver;
    });
}

bool BattleSchedule::isInList(const Battle& battle) {
    return stateOf(battle) != BattleState::PENDING || startOf(battle) <= server.now() + battle.config->openDuration;
}

std::vector<BattleSchedule::Shown> BattleSchedule::upcoming() {
    std::vector<Shown> all;
    BattlePointer next = openBattle();
    for (int i = 0; next && i <= mostAhead && isInList(*next); ++i) {
        all.push_back(shown(next));
        if (i == 0)  // beside the one that can always be entered
            for (auto& battle : withStars()) all.push_back(shown(battle));
        // Goes on from the calendar's start and not from startOf, so that a battle that was put
        // off does not make the list skip those in between.
        next = plans.nextAfter(next->config->startTime);
    }
    return all;
}
// The battles with stars that run, and the next one.
std::vector<BattlePointer> BattleSchedule::withStars() {
    std::vector<BattlePointer> all;
    auto battle = plans.nextWithStars(server.now() - longestBattle);
    for (; battle; battle = plans.nextWithStars(battle->config->startTime)) {
        const BattleState state = stateOf(*battle);
        if (state != BattleState::COMPLETED && isInList(*battle)) all.push_back(battle);
        // Ends at the first battle that has not begun, whether it was listed or not, so at most
        // one of these is in the result.
        if (state == BattleState::PENDING || state == BattleState::FILLING) break;
    }
    return all;
}

// --- what players are told

std::string BattleSchedule::whatChanges(const Battle& battle) {
    // Of the plan, its address is taken and not its content: a plan changed in place would go
    // unnoticed. The text means something within this run of the server alone, like told, which it
    // is compared with.
    return toText(startOf(battle)) + " " + std::to_string(std::hash<const BattlePlan*>()(battle.plan)) + " " +
           std::to_string(battle.ground.manifestId) + " ";
}
BattleSchedule::Shown BattleSchedule::shown(const BattlePointer& battle) {
    // The state is in the signature but not in whatChanges, so a new state sends the list again
    // without the configuration.
    return {battle, battle->id + whatChanges(*battle) + std::string(enumText(stateOf(*battle))) + "\n"};
}

std::shared_ptr<BattleInfo> BattleSchedule::asSeenBy(ServerPlayer& player, const BattlePointer& battle) {
    auto info = std::make_shared<BattleInfo>();
    info->id = battle->id;
    info->state = stateOf(*battle);
    info->playerCount = golfersWaiting(server, *battle);
    if (battle->config->chatEnabled) info->chatChannelId = std::string(chatBegins) + battle->id;
    // Copied, since the start, the rewards and the stars are changed below for this one player,
    // and the battle's own configuration must stay as it is.
    info->config = std::make_shared<BattleConfig>(*battle->config);
    info->config->startTime = startOf(*battle);
    for (auto& division : info->config->divisions) division.rewardPreview.reset();
    const auto view = stars.seenBy(player, *battle);
    info->config->featuredUserIds = view.featured;
    if (view.isSpectator) info->config->spectatorUserIds = {player.id};
    return info;
}

// Those in which the player was, for as long as their results are shown.
std::vector<BattlePointer> BattleSchedule::latelyOver(ServerPlayer& player) {
    constexpr std::ptrdiff_t most = 3;
    std::vector<BattlePointer> all;
    const auto& data = player.get<User>().battleUserData;
    if (!data) return all;
    const auto& entries = data->completedEntries;
    // Begins at the last three entries: with five of them at index 2, and with two at index 0,
    // where the minimum keeps it from going before the beginning.
    for (auto entry = entries.end() - std::min(most, std::ssize(entries)); entry != entries.end(); ++entry) {
        const auto battle = plans.find(entry->battleId);
        const std::string id = BattleReferee::idOf(entry->battleId, entry->division);
        if (!battle || battle->config->closeDuration <= Duration() || !server.shared().has<BattleMatch>(id)) continue;
        const auto& end = server.shared().get<BattleMatch>(id).resultsAt;
        if (end && server.now() < *end + battle->config->closeDuration) all.push_back(battle);
    }
    return all;
}

void BattleSchedule::begin(ServerPlayer& player) {
    // With its entry gone, the client counts as knowing nothing, and the list goes out with all
    // configurations.
    told.erase(player.id);
    tell(player, upcoming());
}

// Clients keep the configurations of battles. The start and the featured players change in them, and all of it when the
// host writes another one, or changes the hole, for a battle that nobody has entered.
void BattleSchedule::tell(ServerPlayer& player, const std::vector<Shown>& toCome) {
    std::vector<Shown> all;
    if (const auto& data = player.get<User>().battleUserData)
        for (auto& [id, entry] : data->activeEntries)
            if (const auto battle = plans.find(id)) all.push_back(shown(battle));
    all.insert(all.end(), toCome.begin(), toCome.end());
    for (auto& battle : latelyOver(player)) all.push_back(shown(battle));
    std::string signature;
    // Star views are added for each player, as they differ between players while the rest of the
    // upcoming list is shared.
    for (auto& one : all) signature += one.signature + stars.seenBy(player, *one.battle).text();
    Told& before = told[player.id];
    if (signature == before.signature) return;
    before.signature = std::move(signature);
    BattleScheduleUpdatedMessage schedule;
    std::map<std::string, std::string> changing;
    for (auto& [battle, its] : all) {
        const std::string now = whatChanges(*battle) + stars.seenBy(player, *battle).text();
        // A battle that the player has entered can also be among those to come. The first one
        // wins, and emplace returning false drops the others.
        if (!changing.emplace(battle->id, now).second) continue;
        auto info = asSeenBy(player, battle);
        const auto known = before.changing.find(battle->id);
        // The client has this configuration already and gets the rest without it.
        if (known != before.changing.end() && known->second == now) info->config = nullptr;
        schedule.scheduledBattles.push_back(std::move(info));
    }
    // Replaces the old texts as a whole: a battle that has left the list is forgotten, and its
    // configuration is sent again if it comes back.
    before.changing = std::move(changing);
    player.push<BattleTopic>(std::move(schedule));
}

void BattleSchedule::tellAll() {
    if (told.empty()) return;
    // Worked out once for everybody and shared, so the list lives as long as the function that
    // uses it.
    const auto toCome = std::make_shared<const std::vector<Shown>>(upcoming());
    eachConnected(server, [this, toCome](ServerPlayer& player) {
        if (told.contains(player.id)) tell(player, *toCome);
    });
}

}
