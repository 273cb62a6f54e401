#include "features/clubs/server/ClubLife.h"

#include "engine/math/ContentHash.h"
#include "features/leaderboards/server/QSchoolPage.h"
#include "features/social/server/ResidentFriends.h"
#include "features/store/server/Rewards.h"

namespace Game {

namespace {

constexpr Duration minute = std::chrono::minutes(1), hour = std::chrono::hours(1);
constexpr std::size_t enoughMembers = 12;  // then no more residents come to a player's club by themselves
constexpr std::size_t mostWaiting = 3;     // residents who have asked to come in, and have no answer yet
constexpr std::size_t seasonsKept = 52;    // of a club, and in a player's record of it
constexpr Duration chatterForgotten = std::chrono::days(3);  // nobody reads older talk

struct ClubClock {
    int lastSeason = -1;  // that was settled, or was over before the server began
    static void describe(Fields<ClubClock>& f) { f("lastSeason", &ClubClock::lastSeason); }
};

struct InvitedByResidents {  // a player
    std::optional<Instant> last;
    std::set<std::string> clubs;  // none of them asks twice
    static void describe(Fields<InvitedByResidents>& f) {
        f("last", &InvitedByResidents::last), f("clubs", &InvitedByResidents::clubs);
    }
};

}

Random ClubLife::chanceOf(const std::string& clubId, std::string_view what, Instant when) const {
    return Random(ContentHash().add(clubId).add(what).add(toText(when)).value());
}
static Duration between(Random& chance, Duration from, Duration to) {
    return from + std::chrono::duration_cast<Duration>((to - from) * double(chance.unit()));
}

// --- in the order of time

void ClubLife::catchUp() {
    const Instant now = server.now();
    const ClubSeason* present = clubs.seasons.at(now);
    if (!present) return;
    if (server.shared().get<ClubClock>().lastSeason < 0)
        server.shared().change<ClubClock>().lastSeason = present->number - 1;
    for (;;) {
        const int last = server.shared().get<ClubClock>().lastSeason;
        const ClubSeason* season = last + 1 < present->number ? clubs.seasons.number(last + 1) : nullptr;
        std::string clubId;
        std::optional<StoredClub::Plan> next;
        for (auto& name : clubs.stored())
            for (auto& plan : server.shared().get<StoredClub>(name).plans)
                if (plan.when <= now && (!next || plan.when < next->when)) next = plan, clubId = name;
        if (season && (!next || season->end() <= next->when)) {
            endSeason(*season);
        } else if (next) {
            auto& plans = clubs.change(clubId).plans;
            plans.erase(std::ranges::find_if(plans, [&](auto& plan) {
                return plan.what == next->what && plan.when == next->when && plan.userId == next->userId;
            }));
            apart(toText(next->when), clubId + " " + next->userId, [&] { carryOut(clubId, *next); });
        } else {
            return;
        }
    }
}

void ClubLife::carryOut(const std::string& clubId, const StoredClub::Plan& plan) {
    const StoredClub& club = *clubs.find(clubId);
    const Instant when = plan.when;
    switch (plan.what) {
        case What::Arrival: return bringResident(clubId, when);
        case What::AnswerApplication:
            if (!members.closeApplication(clubId, plan.userId) || !members.isPlayer(plan.userId)) return;
            if (members.refusalOf(club, plan.userId, when)) return;
            members.enter(clubId, plan.userId, ClubMembers::Way::Accepted, when);
            return entered(clubId, plan.userId, when);
        case What::AnswerInvitation: {
            if (!members.closeInvitation(clubId, plan.userId)) return;
            Random chance = chanceOf(plan.userId, clubId, when);
            if (!members.refusalOf(club, plan.userId, when) && chance.unit() < 0.85f)
                return members.enter(clubId, plan.userId, ClubMembers::Way::Accepted, when);
            return;
        }
        case What::ApproveLogo: {
            StoredClub& changed = clubs.change(clubId);
            if (!changed.pendingLogo.empty()) changed.logo = std::exchange(changed.pendingLogo, {});
            return members.tell(clubId);
        }
        case What::Invite: {
            const bool isStillMeant = club.member(plan.text) && members.isPlayer(plan.userId) &&
                                      members.takesInvitations(plan.userId) &&
                                      !members.refusalOf(club, plan.userId, when);
            if (isStillMeant) members.invite(clubId, plan.userId, plan.text, when);
            return;
        }
        case What::Welcome: return talk.welcome(clubId, plan.userId, when);
        case What::Answer: return talk.answer(clubId, plan.text, plan.userId, when);
        case What::Chatter: {
            const Instant oldest = server.now() - chatterForgotten;
            const bool hasPlayers =
                std::ranges::any_of(club.members, [this](auto& member) { return members.isPlayer(member.userId); });
            if (when >= oldest && hasPlayers) talk.chatter(clubId, when);
            Random chance = chanceOf(clubId, "chatter", when);
            clubs.change(clubId).plan(What::Chatter, std::max(when, oldest) + between(chance, 5 * hour, 10 * hour));
            return;
        }
    }
}

// --- residents come

const Resident* ClubLife::newcomer(const StoredClub& club, Instant when) {
    auto fits = [&](const Resident& resident, const Resident::Standing& then) {
        return then.division >= club.minimumDivisionId && resident.joined <= when &&
               clubs.clubOf(resident.id).empty() && !std::ranges::count(club.kickedMembers, resident.id) &&
               !std::ranges::count(club.applications, resident.id, &StoredClub::Request::userId);
    };
    const std::string occasion = club.id + " " + std::to_string(club.arrivals);
    auto found = residents(server, occasion, when, 1, [&](const Resident& resident, const Resident::Standing& then) {
        return resident.language == club.language && fits(resident, then);
    });
    if (found.empty()) found = residents(server, occasion, when, 1, fits);
    return found.empty() ? nullptr : found.front();
}

void ClubLife::bringResident(const std::string& clubId, Instant when) {
    StoredClub& club = clubs.change(clubId);
    Random chance = chanceOf(clubId, "arrival", when);
    club.plan(What::Arrival, when + between(chance, 4 * hour, 8 * hour));
    if (club.joinMode == GuildJoinMode::CLOSED || club.members.size() >= enoughMembers || club.members.empty()) return;
    std::size_t waiting = 0;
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
    if ((before.last && now - *before.last < pause) || !members.takesInvitations(playerId) ||
        !hasSchoolOpened(server, user, QSchoolUnlock::CountryClubs) ||
        (user.guildUserData && user.guildUserData->invitations.size() >= mostUnanswered))
        return;
    for (auto& residentId : residentsMet(player)) {
        const StoredClub* club = clubs.find(clubs.clubOf(residentId));
        if (!club || !GuildInfo::GuildMember{residentId, club->member(residentId)->role}.canInviteMembers() ||
            before.clubs.contains(club->id) || std::ranges::count(club->kickedMembers, playerId) ||
            members.refusalOf(*club, playerId, now))
            continue;
        Random chance = chanceOf(club->id, playerId, now);
        InvitedByResidents& invited = player.change<InvitedByResidents>();
        invited.last = now, invited.clubs.insert(club->id);
        return clubs.change(club->id).plan(What::Invite, now + between(chance, minute, 4 * minute), playerId,
                                           residentId);
    }
}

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
    if (!std::ranges::count(club.plans, What::Chatter, &StoredClub::Plan::what))
        club.plan(What::Chatter, when + between(chance, 1 * hour, 6 * hour));
}

// Only a club that a resident leads answers by itself. Where a player is president, the player decides.
void ClubLife::applied(const std::string& clubId, const std::string& playerId) {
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
    std::erase_if(club.plans, [](auto& plan) { return plan.what == What::ApproveLogo; });
    club.plan(What::ApproveLogo, server.now() + minute);
}

void ClubLife::spoken(const std::string& clubId, const std::string& playerId, const std::string& text) {
    const auto occasion = talk.heard(text);
    const StoredClub* club = clubs.find(clubId);
    if (!occasion || !club || std::ranges::count(club->plans, What::Answer, &StoredClub::Plan::what)) return;
    Random chance = chanceOf(clubId, playerId, server.now());
    clubs.change(clubId).plan(What::Answer, server.now() + between(chance, 5s, 18s), playerId, *occasion);
}

// --- Sunday night

void ClubLife::endSeason(const ClubSeason& season) {
    // First all results, as they stand; then what follows from them.
    std::map<std::string, Clubs::Season> results;
    for (auto& name : clubs.stored())
        if (const StoredClub& club = server.shared().get<StoredClub>(name); club.founded < season.end())
            apart(season.id, name,
                  [&] { results[name] = clubs.seasonOf(club, season, season.end(), Clubs::Detail::Short); });
    server.shared().change<ClubClock>().lastSeason = season.number;
    for (auto& [name, result] : results) apart(season.id, name, [&] { endSeason(season, name, result); });
}

void ClubLife::endSeason(const ClubSeason& season, const std::string& clubId, const Clubs::Season& result) {
    StoredClub& club = clubs.change(clubId);
    club.completedSeasons[season.id] = result;
    if (club.completedSeasons.size() > seasonsKept) club.completedSeasons.erase(club.completedSeasons.begin()->first);
    club.season = season.number + 1;
    club.scores.clear(), club.firsts.clear(), club.formerMembers.clear();
    auto isOver = [&](auto& request) { return request.expiresAt <= season.end(); };
    std::erase_if(club.applications, isOver), std::erase_if(club.invitations, isOver);
    std::erase_if(club.messages, [&](auto& message) { return message->expiresAt <= season.end(); });
    promote(club, result, season.end());
    for (auto& member : std::vector(club.members))
        if (members.isPlayer(member.userId) && member.since < season.end())
            apart(season.id, member.userId, [&] { reward(member.userId, club, season, result); });
    members.tell(clubId);
}

void ClubLife::promote(StoredClub& club, const Clubs::Season& result, Instant when) {
    const StoredClub::Member* president = club.president();
    if (!president || !findResident(server, president->userId)) return;
    const auto officers =
        std::ranges::count_if(club.members, [](auto& member) { return member.role > GuildRole::MEMBER; });
    std::pair<int, std::string> most{0, ""};
    for (auto& member : club.members)
        most = std::max(most, std::pair(result.getClubPointsForUser(member.userId), member.userId));
    const StoredClub::Member* best = club.member(most.second);
    if (best && best->role == GuildRole::MEMBER && std::size_t(officers) * 2 <= club.members.size())
        members.changeRole(club.id, most.second, GuildRole::VICE_CAPTAIN, when);
}

// The season in the player's own document.
static GuildUserData::SeasonRecord recordOf(const std::string& playerId, const ClubSeason& season,
                                            const Clubs::Season& result) {
    GuildUserData::SeasonRecord record;
    record.id = season.id;
    record.stagesProcessedThrough = GuildSeasonStage::FINALS;
    for (auto& [title, isTheirs] : result.getTitlesForUser(playerId))
        if (isTheirs) record.titles.push_back(title);
    record.completedSeasonWithGuild = true;
    record.seasonDivision = result.division;
    if (const auto& playoffs = result.cohortData) {
        const int* finals = playoffs->stageRanks.get(GuildSeasonStage::FINALS);
        record.playoffsDivision = playoffs->division;
        record.rank = finals ? *finals : playoffs->stageRanks.at(GuildSeasonStage::PLAYOFFS);
    }
    return record;
}

// Puts the prize into the grant, as the client shows it, and returns what it pays.
static Reward fill(GuildSeasonRewardGrant& grant, const GuildSeasonConfig::GuildSeasonRewardItem& prize) {
    GuildSeasonRewardDefn& won = grant.guildSeasonRewardDefn;
    won.virtualCurrency = prize.virtualCnt, won.clubTier = prize.clubTier;
    won.balls = prize.balls, won.ballPackIds = prize.ballPackIds;
    if (prize.clubTier > 0) won.clubBagType = prize.clubBagType;
    grant.rewardItem.virtualCoins = prize.virtualCnt, grant.rewardItem.premium = prize.premium;
    grant.rewardItem.ballPackIds = prize.ballPackIds;
    if (won.clubBagType)
        grant.rewardItem.clubPackIds = {"clubPack.tier-" + std::to_string(prize.clubTier) + "." +
                                        std::string(enumText(*won.clubBagType))};
    Reward pays(won);
    pays.things.premium += prize.premium;
    return pays;
}

// More gems for a while, for all members of a club that was good enough.
static void giveBonus(ServerCall& call, const ClubSeason& season, const Clubs::Season& result) {
    const auto* lasting = season.config->passiveRewardConfigs.get(result.division);
    if (!lasting || lasting->passivePCBonusPct < 1 || !lasting->passiveBonusDuration) return;
    const auto* bracket = season.config->bracketConfigs.brackets.get(result.division);
    if (bracket && result.getTotalClubPoints() < bracket->passiveRewardScore) return;
    auto& rewards = call.player.change<User>().rewards;
    rewards->passiveBonuses = {{PassiveBonus::BonusType::PREMIUM, lasting->passivePCBonusPct,
                                season.end() + lasting->passiveBonusDuration->duration()}};
    call.sideband().passiveBonuses = rewards->passiveBonuses;
}

// Writes the season's record and its grant together, because the client does not show one without the other.
void ClubLife::reward(const std::string& playerId, const StoredClub& club, const ClubSeason& season,
                      const Clubs::Season& result) {
    ServerCall& call = server.callOf(server.player(playerId));
    const GuildUserData::SeasonRecord record = recordOf(playerId, season, result);
    auto& records = members.dataOf(playerId).guildRecords[club.id].seasonRecords;
    records[season.id] = record;
    if (records.size() > seasonsKept) records.erase(records.begin()->first);

    auto grant = std::make_shared<GuildSeasonRewardGrant>();
    GuildSeasonRewardType type = GuildSeasonRewardType::SEASON_FINISH;
    grant->reason = GrantReason::guildSeasonComplete;
    if (result.cohortData) {
        const bool inFinals = result.cohortData->stageRanks.contains(GuildSeasonStage::FINALS);
        type = inFinals ? GuildSeasonRewardType::FINALS : GuildSeasonRewardType::PLAYOFFS;
        grant->reason = inFinals ? GrantReason::guildSeasonFinalsComplete : GrantReason::guildSeasonPlayoffsComplete;
    }
    GuildSeasonRewardDefn& won = grant->guildSeasonRewardDefn;
    won.guildId = club.id, won.guildSeasonId = season.id, won.place = record.rank;
    won.afterRead();
    const auto& config = *season.config;
    const auto* types =
        config.activeRewardConfigs.get(result.cohortData ? record.playoffsDivision : record.seasonDivision);
    const auto* places = types ? types->get(type) : nullptr;
    const auto* item = places ? places->get(record.rank) : nullptr;
    const bool hasHelped = result.getClubPointsForUser(playerId) >= config.activityThreshold;
    addGrant(call, grant, item && hasHelped ? fill(*grant, *item) : Reward());
    giveBonus(call, season, result);
}

}
