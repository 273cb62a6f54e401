/*
 * Runs what clubs do without being asked. Deeds of players, such as founding a club, applying or
 * speaking, put plans with a due time into the stored club. catchUp takes them out again and
 * carries them out, earliest first, with season ends fitted in between. Arrivals and chatter plan
 * their own next time, so a club goes on living once founded has started it. Delays and choices
 * are drawn from ids and times, and steps run by catchUp get the time of the plan, which may lie
 * well before now.
 */
#include "features/clubs/server/ClubLife.h"

#include "features/clubs/server/ClubOffice.h"
#include "features/leaderboards/server/QSchoolPage.h"
#include "features/social/server/ResidentFriends.h"
#include "server/Chances.h"

namespace Game {

namespace {

constexpr Duration minute = std::chrono::minutes(1), hour = std::chrono::hours(1);
constexpr std::size_t enoughMembers = 12;  // then no more residents come to a player's club by themselves
constexpr std::size_t mostWaiting = 3;     // residents who have asked to come in, and have no answer yet
constexpr float residentsAccept = 0.85f;   // the share of invitations
constexpr Duration chatterForgotten = std::chrono::days(3);  // nobody reads older talk

// Shared by the whole server, and stored so that seasons which ended while it was down are still
// settled at the next catchUp.
struct ClubClock {
    std::optional<int> lastSeason;  // that was settled, or was over before the server began
    static void describe(Fields<ClubClock>& f) { f("lastSeason", &ClubClock::lastSeason); }
};

// Written when an invitation is planned, not when it arrives, so a plan that is dropped later
// still counts as having asked.
struct InvitedByResidents {  // a player
    std::optional<Instant> last;
    std::set<std::string> clubs;  // none of them asks twice
    static void describe(Fields<InvitedByResidents>& f) {
        f("last", &InvitedByResidents::last), f("clubs", &InvitedByResidents::clubs);
    }
};

}

// --- in the order of time

std::optional<ClubLife::Due> ClubLife::nextDue() const {
    // Only an earlier time replaces the one found, so ties go to the plan met first. The result is
    // a copy, which stays valid when catchUp erases the plan from its club.
    std::optional<Due> next;
    for (auto& clubId : clubs.stored())
        for (auto& plan : server.shared().get<StoredClub>(clubId).plans)
            if (plan.when <= server.now() && (!next || plan.when < next->plan.when)) next = {clubId, plan};
    return next;
}

// Each round does one thing and then looks afresh, because what was done may have planned
// something that is also due by now. Whatever carryOut plans must lie later than the plan it
// follows, or the loop would not end.
void ClubLife::catchUp() {
    // With no number stored yet, value_or makes the test below true, and the season before the
    // present one counts as settled: a new server does not settle old seasons. A stored 7 while
    // season 5 runs goes back to 4 in the same way.
    const ClubSeason* present = clubs.seasons.at(server.now());  // none in a week that was called off
    // The clock was ahead at an earlier start: the present one has yet to end.
    if (present && server.shared().get<ClubClock>().lastSeason.value_or(present->number) >= present->number)
        server.shared().change<ClubClock>().lastSeason = present->number - 1;
    // For example, with 3 settled last and 6 running, 4 is settled, 5 was called off and is only
    // marked, and 6 has not ended, so the seasons stop there.
    for (;;) {
        const int number = server.shared().get<ClubClock>().lastSeason.value_or(-1) + 1;
        const ClubSeason* next = clubs.seasons.number(number);
        // A missing number counts as called off only when a later season is running. Otherwise it
        // may be one that is still to come.
        const bool hasEnded = next && next->end() <= server.now(),
                   isCalledOff = !next && present && number < present->number;
        const auto due = nextDue();
        if (!hasEnded && !isCalledOff && !due) break;
        // A season that ends at the very moment of a plan goes first.
        if (isCalledOff || (hasEnded && (!due || next->end() <= due->plan.when))) {
            server.shared().change<ClubClock>().lastSeason = number;  // first: what follows from it may come back here
            if (next) seasonEnd.settle(*next);
            continue;
        }
        const StoredClub::Plan& plan = due->plan;
        auto& plans = clubs.change(due->clubId).plans;
        // The plan leaves the club before it is carried out, or it would be found due again. It is
        // sure to be there, as nothing has changed since nextDue. An equal twin stays and has its
        // own turn.
        plans.erase(std::ranges::find_if(plans, [&](auto& each) {
            return each.what == plan.what && each.when == plan.when && each.userId == plan.userId;
        }));
        apart(toText(plan.when), due->clubId + " " + plan.userId, [&] { carryOut(due->clubId, plan); });
    }
    if (!present) return;
    for (auto& name : clubs.stored())  // one that had another season, with another clock, goes on with its points
        if (const int known = server.shared().get<StoredClub>(name).season; known >= 0 && known != present->number)
            clubs.change(name).beginSeason(present->number);
}

// Things may have changed since the plan was made, so the answers and the invitation ask again
// whether they still make sense, and are dropped quietly if not.
void ClubLife::carryOut(const std::string& clubId, const StoredClub::Plan& plan) {
    const StoredClub& club = *clubs.find(clubId);
    const Instant when = plan.when;
    switch (plan.what) {
        case What::Arrival: return bringResident(clubId, when);
        case What::AnswerApplication:
            // False means that the application was withdrawn or answered meanwhile. It is closed
            // even if the player turns out to be refused, so no request is left waiting.
            if (!members.closeApplication(clubId, plan.userId) || !members.isPlayer(plan.userId)) return;
            if (members.refusalOf(club, plan.userId, when)) return;
            members.enter(clubId, plan.userId, ClubMembers::Way::Accepted, when);
            // enter plans nothing by itself; the player's welcome comes from here.
            return entered(clubId, plan.userId, when);
        case What::AnswerInvitation: {
            if (!members.closeInvitation(clubId, plan.userId) || members.refusalOf(club, plan.userId, when)) return;
            // A draw of 0.80 accepts and one of 0.90 declines. Declining posts no notice, but the
            // invitation is already closed.
            const bool accepts = chanceOf(plan.userId, clubId, when).unit() < residentsAccept;
            if (accepts) members.enter(clubId, plan.userId, ClubMembers::Way::Accepted, when);
            return;
        }
        case What::ApproveLogo: approveLogo(server, clubs.change(clubId)); return members.tell(clubId);
        case What::Invite: {
            // plan.text holds the resident who asks. leave drops plans by userId, which is the
            // invited player here, so an inviter who has left is noticed only by this check.
            const bool isStillMeant = club.member(plan.text) && members.isPlayer(plan.userId) &&
                                      members.takesInvitations(plan.userId) &&
                                      !members.refusalOf(club, plan.userId, when);
            if (isStillMeant) members.invite(clubId, plan.userId, plan.text, when);
            return;
        }
        case What::Welcome: return talk.welcome(clubId, plan.userId, when);
        case What::Answer: return talk.answer(clubId, plan.text, plan.userId, when);
        case What::Chatter: return chatter(clubId, when);
    }
}

// Says something, unless nobody would read it, and plans the next time.
void ClubLife::chatter(const std::string& clubId, Instant when) {
    const Instant oldest = server.now() - chatterForgotten;
    const bool hasPlayers = std::ranges::any_of(clubs.find(clubId)->members,
                                                [this](auto& member) { return members.isPlayer(member.userId); });
    if (when >= oldest && hasPlayers) talk.chatter(clubId, when);
    Random chance = chanceOf(clubId, "chatter", when);
    // Plans again even when nothing was said, otherwise the club would fall silent for good. After
    // ten days of standstill the next time lies 5 to 10 hours after the point three days ago, so
    // the older talk is skipped.
    clubs.change(clubId).plan(What::Chatter, std::max(when, oldest) + between(chance, 5 * hour, 10 * hour));
}

// --- residents come

const Resident* ClubLife::newcomer(const StoredClub& club, Instant when) {
    // Someone who was kicked does not come back by themselves, and nobody who has already applied
    // is picked again.
    auto fits = [&](const Resident& resident, const Resident::Standing& then) {
        return then.division >= club.minimumDivisionId && resident.joined <= when &&
               clubs.clubOf(resident.id).empty() && !std::ranges::count(club.kickedMembers, resident.id) &&
               !club.hasApplied(resident.id);
    };
    // bringResident raises arrivals with each resident, so the next search gets another occasion,
    // such as "c7 4" after "c7 3".
    const std::string occasion = club.id + " " + std::to_string(club.arrivals);
    auto found = residents(server, occasion, when, 1, [&](const Resident& resident, const Resident::Standing& then) {
        return resident.language == club.language && fits(resident, then);
    });
    // Language is a wish, not a condition: only when nobody suits does the search run again
    // without it.
    if (found.empty()) found = residents(server, occasion, when, 1, fits);
    return found.empty() ? nullptr : found.front();
}

void ClubLife::bringResident(const std::string& clubId, Instant when) {
    StoredClub& club = clubs.change(clubId);
    Random chance = chanceOf(clubId, "arrival", when);
    // Planned before the early returns, so that a club which is full or closed now is looked at
    // again in 4 to 8 hours.
    club.plan(What::Arrival, when + between(chance, 4 * hour, 8 * hour));
    // Players count as members too: at 11 one more resident may come, at 12 none.
    if (club.joinMode == GuildJoinMode::CLOSED || club.members.size() >= enoughMembers || club.members.empty()) return;
    std::size_t waiting = 0;
    // Only residents' requests still open at `when` count. A player's application takes none of
    // the places.
    for (auto& request : club.applications) waiting += findResident(server, request.userId) && when < request.expiresAt;
    if (club.joinMode == GuildJoinMode::PRIVATE && waiting >= mostWaiting) return;
    const Resident* resident = newcomer(club, when);
    if (!resident) return;
    ++club.arrivals;
    if (club.joinMode == GuildJoinMode::PUBLIC)
        members.enter(clubId, resident->id, ClubMembers::Way::Joined, when);
    else
        members.apply(clubId, resident->id, when);
}

// --- what follows from a player's deed

// Now and then, a resident whom the player knows from the course asks them into the club.
void ClubLife::came(const std::string& playerId) {
    constexpr Duration pause = std::chrono::days(3);
    constexpr std::size_t mostUnanswered = 2;  // more would only fill the player's list
    ServerPlayer& player = server.player(playerId);
    const User& user = player.get<User>();
    const InvitedByResidents& before = player.get<InvitedByResidents>();
    const Instant now = server.now();
    // The distance is taken without its sign, so a `last` that a fast clock left ten days in the
    // future does not block.
    const bool isTooSoon = before.last && std::chrono::abs(now - *before.last) < pause;
    const bool hasUnanswered = user.guildUserData && user.guildUserData->invitations.size() >= mostUnanswered;
    if (isTooSoon || hasUnanswered || !members.takesInvitations(playerId) ||
        !hasSchoolOpened(server, user, QSchoolUnlock::CountryClubs))
        return;
    // The first resident whose club may ask ends the search, so one visit plans at most one
    // invitation.
    for (auto& residentId : residentsMet(player)) {
        const StoredClub* club = clubs.find(clubs.clubOf(residentId));
        if (!club || before.clubs.contains(club->id) || !canAskIn(*club, residentId, playerId)) continue;
        Random chance = chanceOf(club->id, playerId, now);
        InvitedByResidents& invited = player.change<InvitedByResidents>();
        invited.last = now, invited.clubs.insert(club->id);
        return clubs.change(club->id).plan(What::Invite, now + between(chance, minute, 4 * minute), playerId,
                                           residentId);
    }
}

// The resident must be a member of this club, as their role is read without a check; came finds
// the club through them. refusalOf does not look at kicks, so kicked players are ruled out here.
bool ClubLife::canAskIn(const StoredClub& club, const std::string& residentId, const std::string& playerId) {
    const GuildInfo::GuildMember asks{residentId, club.member(residentId)->role};
    return asks.canInviteMembers() && !std::ranges::count(club.kickedMembers, playerId) &&
           !members.refusalOf(club, playerId, server.now());
}

// Starts the two chains that renew themselves: the first arrival comes after 30 to 110 seconds,
// the first talk after 5 to 10 hours.
void ClubLife::founded(const std::string& clubId) {
    Random chance = chanceOf(clubId, "founded", server.now());
    StoredClub& club = clubs.change(clubId);
    club.plan(What::Arrival, server.now() + between(chance, minute / 2, 2 * minute - 10s));
    club.plan(What::Chatter, server.now() + between(chance, 5 * hour, 10 * hour));
}

void ClubLife::entered(const std::string& clubId, const std::string& playerId, Instant when) {
    Random chance = chanceOf(clubId, playerId, when);
    StoredClub& club = clubs.change(clubId);
    club.plan(What::Welcome, when + between(chance, 5s, 20s), playerId);
    // A second chatter plan would renew itself as well and double the talk from then on.
    if (!std::ranges::count(club.plans, What::Chatter, &StoredClub::Plan::what))
        club.plan(What::Chatter, when + between(chance, 1 * hour, 6 * hour));
}

// Only a club that a resident leads answers by itself. Where a player is president, the player decides.
void ClubLife::applied(const std::string& clubId, const std::string& playerId) {
    // The application must be stored before the answer falls due, or closeApplication finds
    // nothing to answer.
    StoredClub& club = clubs.change(clubId);
    const StoredClub::Member* president = club.president();
    if (!president || !findResident(server, president->userId)) return;
    Random chance = chanceOf(clubId, playerId, server.now());
    club.plan(What::AnswerApplication, server.now() + between(chance, 20s, 2 * minute - 10s), playerId);
}

void ClubLife::invited(const std::string& clubId, const std::string& userId) {
    if (!findResident(server, userId)) return;
    Random chance = chanceOf(clubId, userId, server.now());
    clubs.change(clubId).plan(What::AnswerInvitation, server.now() + between(chance, 20s, 2 * minute - 10s), userId);
}

void ClubLife::logoSent(const std::string& clubId) {
    StoredClub& club = clubs.change(clubId);
    // A newer picture starts the minute anew: pictures sent at 0 and 40 seconds lead to one
    // approval, at 100 seconds.
    std::erase_if(club.plans, [](auto& plan) { return plan.what == What::ApproveLogo; });
    club.plan(What::ApproveLogo, server.now() + minute);
}

void ClubLife::spoken(const std::string& clubId, const std::string& playerId, const std::string& text) {
    const auto occasion = talk.heard(text);
    const StoredClub* club = clubs.find(clubId);
    // One answer at a time: what is said while one is planned gets none of its own. The plan
    // carries the occasion that was heard, not the player's words.
    if (!occasion || !club || std::ranges::count(club->plans, What::Answer, &StoredClub::Plan::what)) return;
    Random chance = chanceOf(clubId, playerId, server.now());
    clubs.change(clubId).plan(What::Answer, server.now() + between(chance, 5s, 18s), playerId, *occasion);
}

}
