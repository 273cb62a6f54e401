/*
 * Lets residents befriend and challenge a player by way of plans that are stored with the player.
 * Meetings, the player's own requests and the player's arrival add plans with a time in the near
 * future; nothing happens at that moment. Later catchUpWithResidents takes the plans that are due,
 * the earliest first, and carries each out. All of it shares ResidentsKnown, whose times of the
 * last request, challenge and club visit limit how often something is planned.
 */
#include "features/social/server/ResidentFriends.h"

#include "features/clubs/server/Club.h"
#include "features/social/server/Friends.h"
#include "server/Chances.h"

namespace Game {

namespace {

constexpr Duration minute = std::chrono::minutes(1), wholeDay = std::chrono::hours(24);
constexpr int meetingsToAsk = 2;
constexpr std::size_t mostKnown = 40;               // residents that are remembered for a player
constexpr std::size_t mostUnanswered = 3;           // requests; more would only fill the player's list
constexpr float challengesOnADay = 0.5f;            // the chance, on each day on which one is possible
constexpr Duration soonest = 20s, latest = minute;  // from the plan to the challenge

struct ResidentsKnown {  // of a player
    struct Plan {
        enum class What { Ask, Answer, Challenge };
        What what{};
        std::string residentId;
        Instant when{};
        static void describe(Fields<Plan>& f) {
            f("what", &Plan::what), f("resident", &Plan::residentId), f("when", &Plan::when);
        }
    };
    Map<std::string, int> met;      // how often, by resident; the latest one stands last
    std::set<std::string> refused;  // by the player
    // The last time of each.
    std::optional<Instant> asked, challenged, clubVisited;
    // In no particular order; catchUpWithResidents looks for the earliest one each time.
    std::vector<Plan> plans;
    static void describe(Fields<ResidentsKnown>& f) {
        using K = ResidentsKnown;
        f("met", &K::met), f("refused", &K::refused), f("asked", &K::asked), f("challenged", &K::challenged);
        f("clubVisited", &K::clubVisited), f("plans", &K::plans);
    }
};
using Plan = ResidentsKnown::Plan;

// Needed besides the times of the last deeds: a request sets its time only when it is carried out,
// so until then just the plan shows that one is on its way.
bool isPlanned(const ResidentsKnown& known, Plan::What what) {
    return std::ranges::count(known.plans, what, &Plan::what) > 0;
}
// Within 24 hours, not on the same calendar day. Without abs, a time far ahead would give a
// negative difference and count as today until the clock had passed it by a day.
bool wasToday(const std::optional<Instant>& last, Instant now) {
    return last && std::chrono::abs(now - *last) < wholeDay;  // it lies ahead if a clock was wrong
}

// Plans a friend request by the resident whom the player has met most often; one a day.
void planToAsk(ServerCall& call, int meetings = meetingsToAsk) {
    const ResidentsKnown& known = call.player.get<ResidentsKnown>();
    const FriendData& data = call.player.get<FriendData>();
    if (wasToday(known.asked, call.server.now()) || isPlanned(known, Plan::What::Ask)) return;
    // Only requests from residents count; those from other players do not keep residents from
    // asking.
    const auto unanswered = std::ranges::count_if(data.receivedFriendRequestMessages(), [&](auto& message) {
        return findResident(call.server, message->userId) != nullptr;
    });
    if (std::size_t(unanswered) >= mostUnanswered) return;
    const auto hasHistory = [&](const std::string& id) {  // friendship, request or refusal
        return data.isFriend(id) || data.hasReceivedFriendRequest(id) || data.hasSentFriendRequest(id) ||
               data.isBlocked(id) || known.refused.contains(id);
    };
    const std::string* asks = nullptr;
    // One less than needed, as the loop looks for more than this. With meetings at 2 and residents
    // met 1, 3 and 3 times, the first of the two with 3 is chosen, the one whose last meeting is
    // longer ago.
    int most = meetings - 1;
    for (auto& [id, times] : known.met)
        if (times > most && !hasHistory(id)) asks = &id, most = times;
    if (!asks) return;
    Random chance = chanceOf(call.player.id, *asks, call.server.now());
    const Plan plan{Plan::What::Ask, *asks, call.server.now() + between(chance, minute, 4 * minute)};
    call.player.change<ResidentsKnown>().plans.push_back(plan);
}

// Once a day, the player gets to know a resident of their club, as if the two had talked.
void visitClub(ServerCall& call) {
    const auto& membership = call.player.get<User>().guildUserData;
    if (!membership || membership->activeGuild.empty()) return;
    if (wasToday(call.player.get<ResidentsKnown>().clubVisited, call.server.now())) return;
    std::vector<std::string> mates;
    for (auto& member : call.server.shared().get<StoredClub>(membership->activeGuild).members)
        if (findResident(call.server, member.userId)) mates.push_back(member.userId);
    // The visit is noted only after this, so a club without residents does not use up the day's
    // visit.
    if (mates.empty()) return;
    call.player.change<ResidentsKnown>().clubVisited = call.server.now();
    Random chance = chanceOf(call.player.id, "club", call.server.now());
    metResident(call, mates[std::size_t(chance.between(0, int(mates.size())))]);
}

void planChallenge(ServerCall& call) {
    const ResidentsKnown& known = call.player.get<ResidentsKnown>();
    const Instant now = call.server.now();
    if (wasToday(known.challenged, now) || isPlanned(known, Plan::What::Challenge)) return;
    std::vector<std::string> there;
    for (auto& [id, each] : call.player.get<FriendData>().friends) {
        const Resident* resident = findResident(call.server, id);
        // The challenge will come at some time between soonest and latest. These are 40 seconds
        // apart and a round lasts 3 minutes, so a resident who is free at both ends is free in
        // between as well.
        if (resident && presenceOf(call.server, id).connected && !inTournamentUntil(*resident, now + soonest) &&
            !inTournamentUntil(*resident, now + latest))
            there.push_back(id);
    }
    if (there.empty()) return;
    Random chance = chanceOf(call.player.id, "challenge", call.server.now());
    ResidentsKnown& changed = call.player.change<ResidentsKnown>();
    // Set before the chance is drawn, so that there is one draw a day. Otherwise each further
    // arrival would draw again, and a challenge would become almost certain. If no friend was
    // available, the day's draw is still open.
    changed.challenged = now;
    if (chance.unit() > challengesOnADay) return;  // not today
    const std::string& who = there[std::size_t(chance.between(0, int(there.size())))];
    changed.plans.push_back({Plan::What::Challenge, who, now + between(chance, soonest, latest)});
}

// Time may have passed since the plan was made, so an answer needs a request that is still open,
// and a challenge needs a friendship that still exists.
void carryOut(ServerCall& call, const Plan& plan) {
    constexpr Duration stillMeant = 2 * minute;  // a player who comes later has missed the challenge
    switch (plan.what) {
        case Plan::What::Ask:
            // The planned time, not the present one: if the player returns three days later, the
            // request counts as three days old and the next one may be planned at once.
            call.player.change<ResidentsKnown>().asked = plan.when;
            return hearRequest(call, plan.residentId, plan.when);
        case Plan::What::Answer:
            if (call.player.get<FriendData>().hasSentFriendRequest(plan.residentId))
                makeFriends(call, plan.residentId, Friend::Source::Invited, plan.when);
            return;
        case Plan::What::Challenge:
            if (call.server.now() - plan.when < stillMeant && areFriends(call.server, call.player.id, plan.residentId))
                call.server.tell(call, ResidentChallenges{plan.residentId});
            return;
    }
}

}

// Ids that belong to no resident are ignored, so any opponent's id may be passed.
void metResident(ServerCall& call, const std::string& residentId) {
    if (!findResident(call.server, residentId)) return;
    auto& met = call.player.change<ResidentsKnown>().met;
    const int* before = met.get(residentId);
    const int times = before ? *before + 1 : 1;
    // Erased and added again to move the resident to the end, which keeps the order from the
    // longest ago to the latest.
    met.erase(residentId);
    met[residentId] = times;
    // The first entry is the one met longest ago; its count is lost, and a new meeting starts at
    // 1. The key is copied because erasing destroys the entry that holds it.
    if (met.size() > mostKnown) met.erase(std::string(met.begin()->first));
    planToAsk(call);
}

// Asking undoes an earlier refusal by the player. An older answer by the same resident is
// replaced, so there is one answer, timed from the latest request. The id is not checked here and
// must be a resident's.
void residentAsked(ServerCall& call, const std::string& residentId) {
    Random chance = chanceOf(call.player.id, residentId, call.server.now());
    ResidentsKnown& known = call.player.change<ResidentsKnown>();
    known.refused.erase(residentId);
    std::erase_if(known.plans,
                  [&](auto& plan) { return plan.what == Plan::What::Answer && plan.residentId == residentId; });
    known.plans.push_back({Plan::What::Answer, residentId, call.server.now() + between(chance, 20s, 3 * minute)});
}

void residentRefused(ServerCall& call, const std::string& residentId) {
    if (findResident(call.server, residentId)) call.player.change<ResidentsKnown>().refused.insert(residentId);
}

// The club visit comes first so that its resident already counts. For a player whom no resident
// has asked yet, one meeting is enough: a first visit to the club can lead to a request within
// minutes.
void welcomeByResidents(ServerCall& call) {
    visitClub(call);
    planToAsk(call, call.player.get<ResidentsKnown>().asked ? meetingsToAsk : 1);  // the first one soon
    planChallenge(call);
}

bool isResidentDue(ServerPlayer& player, Instant now) {
    return std::ranges::any_of(player.get<ResidentsKnown>().plans, [now](auto& plan) { return plan.when <= now; });
}

void catchUpWithResidents(ServerCall& call) {
    while (isResidentDue(call.player, call.server.now())) {
        // The list is not empty here, since a plan is due, and the earliest plan is then due too.
        // It is copied and removed before it is carried out, so whatever that calls finds the list
        // without it.
        const Plan plan = std::ranges::min(call.player.get<ResidentsKnown>().plans, {}, &Plan::when);
        auto& left = call.player.change<ResidentsKnown>().plans;
        left.erase(std::ranges::find_if(left, [&](auto& each) {
            return each.what == plan.what && each.residentId == plan.residentId && each.when == plan.when;
        }));
        carryOut(call, plan);
    }
}

std::vector<std::string> residentsMet(ServerPlayer& player) {
    const ResidentsKnown& known = player.get<ResidentsKnown>();
    std::vector<std::string> ids;
    for (auto& [id, times] : known.met)
        if (!known.refused.contains(id)) ids.push_back(id);
    std::ranges::reverse(ids);
    return ids;
}

// Nothing is stored: the same resident and round give the same answer at each call. Rounds are
// shifted by the resident's number in seconds. For number 50 at 1000 s since the epoch, (1000 +
// 50) % 180 is 150, so the round began at 850 s and ends at 1030 s.
std::optional<Instant> inTournamentUntil(const Resident& resident, Instant when) {
    constexpr Duration round = 3 * minute;
    constexpr float share = 0.25f;
    const Duration apart = resident.number * 1s;  // they do not all begin at once
    const Instant begin = when - (when.time_since_epoch() + apart) % round;
    if (resident.chance("round " + toText(begin)).unit() >= share) return std::nullopt;
    return begin + round;
}

bool hasRefusedResident(ServerPlayer& player, const std::string& residentId) {
    return player.get<ResidentsKnown>().refused.contains(residentId);
}

// Refusals and open plans go as well, so nothing planned before is carried out.
void forgetResidents(ServerPlayer& player) { player.remove<ResidentsKnown>(); }

}
