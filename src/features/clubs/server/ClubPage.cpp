#include "core/text/PlayerText.h"
#include "engine/text/PlainText.h"
#include "features/clubs/server/ChatPage.h"
#include "features/clubs/server/ClubBoards.h"
#include "features/clubs/server/ClubDeeds.h"
#include "features/clubs/server/ClubHonours.h"
#include "features/clubs/server/ClubPoints.h"
#include "features/clubs/server/ClubSettings.h"
#include "features/clubs/server/ResidentClubs.h"
#include "features/clubs/service/ClubNotices.h"
#include "features/store/server/Rewards.h"
#include "net/services/server/RemoteConfiguration.h"
#include "server/GameDataPage.h"
#include "server/Once.h"
#include "server/Testers.h"
#include "ui/localization/server/PlayerLanguage.h"

namespace Game {

namespace {

constexpr int longestMessage = 500;  // units
constexpr std::size_t mostMessages = 40, topOfBoard = 25, neighbours = 5;
constexpr Duration lookAgain = 2s;  // for what happens by itself

// Answers what clients ask about clubs, and does what players may do in them.
class ClubPage : public ServerPage {
public:
    explicit ClubPage(GameServer& gameServer)
        : server(gameServer),
          clubs(server),
          members(server, clubs),
          talk(server, clubs, members),
          life(server, clubs, members, talk),
          points(server, clubs, members, life),
          boards(server, clubs, members),
          settings(server, clubs),
          honours(server, clubs) {
        (void)residentClubs(server);  // mistakes in their names are told now
        server.every(lookAgain, [this] {
            life.catchUp();
            points.tell();
        });
        server.every(1s, [this] {
            if (!server.connectedPlayers().empty()) clubs.prepare();
        });
        server.when(PlayerMoment::Came, [this](ServerPlayer& player) {
            life.catchUp();
            if (members.isPlayer(player.id)) members.forgetExpired(player.id, server.now());
        });
        server.when(PlayerMoment::LoggedIn, [this](ServerPlayer& player) { life.came(player.id); });
        server.when(PlayerMoment::Gone, [this](ServerPlayer& player) { members.forget(player.id); });
        answerQuestions();
        obeyPlayers();
        obeyOfficers();
        server.hear<ChatEntered>([this](ServerCall& call, const ChatEntered& entry) {
            const std::string club = clubOfChannel(entry.channelId);
            entry.isAllowed |= !club.empty() && clubs.clubOf(call.player.id) == club;
            if (!club.empty()) entry.kind = SwitchedOff::clubChats;
        });
        server.hear<ChatSpoken>([this](ServerCall& call, const ChatSpoken& said) {
            if (const std::string club = clubOfChannel(said.channelId); !club.empty())
                life.spoken(club, call.player.id, said.text);
        });
        server.hear<ResidentSpeaks>([this](ServerCall&, const ResidentSpeaks& said) {
            talk.say(said.clubId, said.residentId, said.text, server.now());
        });
        server.hear<ResidentApplies>([this](ServerCall&, const ResidentApplies& applies) {
            members.apply(applies.clubId, applies.residentId, server.now());
        });
    }

private:
    using Answer = GuildCommand::Result;

    // Handles a command. A refusal is an ordinary answer and undoes nothing: all checks come before the first change.
    template <class Command, class F>
    void obey(F action) {
        server.on<Command>([this, action](ServerCall& call, const typename Command::Params& params) {
            typename Command::Result result;
            life.catchUp();
            try {
                action(call, params, result);
            } catch (const ClubRefusal& refusal) {
                if constexpr (requires { result.exception; })
                    result.exception = ServiceException{"", refusal.code, "guild"};
            }
            return result;
        });
    }
    const StoredClub& known(const std::string& clubId) {
        const StoredClub* club = clubs.find(clubId);
        if (!club) throw ClubRefusal("UNKNOWN_GUILD");
        return *club;
    }
    const ClubSeason& season(const std::string& seasonId) {
        const ClubSeason* found = clubs.seasons.find(seasonId);
        if (!found) throw ClubRefusal("UNKNOWN_SEASON");
        return *found;
    }
    std::string clubOf(const ServerCall& call) {
        const std::string club = clubs.clubOf(call.player.id);
        if (club.empty()) throw ClubRefusal("USER_NOT_IN_GUILD");
        return club;
    }
    GuildInfo::GuildMember rightsOf(const ServerCall& call, const std::string& clubId) {
        const StoredClub::Member* member = known(clubId).member(call.player.id);
        if (!member) throw ClubRefusal("PERMISSION_DENIED");
        return {member->userId, member->role};
    }

    // --- questions

    void answerQuestions() {
        obey<CheckGuildNameCommand>([this](ServerCall&, const CheckGuildNameCommand::Params& params, Answer&) {
            settings.checkName(params.guildName, "");
        });
        obey<GetOpenGuildsCommand>([this](ServerCall& call, const auto& params, auto& result) {
            result.guilds = boards.search(call, params.terms);
        });
        obey<GetGuildInfoCommand>([this](ServerCall& call, const auto& params, auto& result) {
            result.guildInfo = clubs.info(call, known(params.guildId));
        });
        obey<GetGuildSummariesCommand>([this](ServerCall& call, const auto& params, auto& result) {
            for (auto& id : once(params.guildIds))
                if (const StoredClub* club = clubs.find(id)) result.guildSummaries[id] = clubs.summary(call, *club);
        });
        obey<GetGuildSeasonConfigCommand>([this](ServerCall&, const auto& params, auto& result) {
            result.guildSeasonConfig = std::make_shared<GuildSeasonConfig>(*season(params.guildSeasonId).config);
        });
        obey<GetGuildSeasonIdCommand>([this](ServerCall&, const Empty&, auto& result) {
            if (const ClubSeason* present = clubs.seasons.at(server.now())) result.guildSeasonId = present->id;
        });
        obey<GetGuildSeasonCohortInfoCommand>([this](ServerCall&, const auto& params, auto& result) {
            for (auto& row : boards.cohort(params.guildSeasonCohortId)) {
                result.division = row.cohortDivision;
                result.guilds[row.clubId].createdTime = known(row.clubId).founded;
            }
        });
        obey<GetGuildSeasonCohortLeaderboardCommand>([this](ServerCall&, const auto& params, auto& result) {
            result.leaderboard = boards.cohortTable(params.guildSeasonCohortId, params.stage);
        });
        obey<GetGuildLeaderboardCommand>([this](ServerCall&, const auto& params, auto& result) {
            const auto rows = boards.board(params.scope, params.guildSeasonId, params.division);
            result.totalEntries = int(rows.size());
            const auto own =
                std::size_t(std::ranges::find(rows, params.guildId, &GuildLeaderboardEntry::guildId) - rows.begin());
            for (std::size_t i = 0; i < rows.size(); ++i) {
                if (i < topOfBoard) result.topEntries.push_back(rows[i]);
                if (own < rows.size() && i + neighbours >= own && i <= own + neighbours)
                    result.userLocalEntries.push_back(rows[i]);
            }
        });
        obey<GetGuildLeaderboardEntryCommand>([this](ServerCall&, const auto& params, auto& result) {
            const auto rows = boards.board(params.scope, params.seasonId, {});
            result.totalEntries = int(rows.size());
            const auto wanted = once(params.guildIds);
            for (auto& row : rows)
                if (std::ranges::count(wanted, row.guildId)) result.entries.push_back(row);
        });
        obey<GetAverageGuildSeasonPointsCommand>([this](ServerCall&, const auto& params, auto& result) {
            result.averageScoreSnapshots = clubs.averages(season(params.guildSeasonId), server.now());
        });
    }

    // --- what anybody may do

    void obeyPlayers() {
        obey<CreateGuildCommand>([this](ServerCall& call, const auto& params, auto& result) {
            if (!clubs.clubOf(call.player.id).empty()) throw ClubRefusal("USER_ALREADY_IN_GUILD");
            settings.check(params.guildSettings, "");
            const int price =
                readNumber<int>(gameDataOf(server).getSetting("guildCreateCostPC").value_or("")).value_or(35);
            if (!pay(call, {float(price), CurrencyType::Premium})) throw ClubRefusal("NOT_ENOUGH_CURRENCY");
            StoredClub club;
            club.founded = club.lastActivity = server.now();
            club.language = languageOf(call);
            if (club.language.empty()) club.language = "en";
            const auto& logos = gameDataOf(server).stockClubLogos;
            if (!logos.empty()) club.logo = "/images/STOCK_LOGO_" + logos.begin()->second.baseUrl + ".png";
            settings.apply(club, params.guildSettings);
            result.guildId = clubs.add(std::move(club)).id;
            members.enter(result.guildId, call.player.id, ClubMembers::Way::Founded, server.now());
            if (settings.takeLogo(result.guildId, params.guildSettings)) life.logoSent(result.guildId);
            life.founded(result.guildId);
        });
        obey<LeaveGuildCommand>([this](ServerCall& call, const auto& params, Empty&) {
            if (clubs.clubOf(call.player.id) == params.guildId)
                members.leave(params.guildId, call.player.id, server.now());
        });
        obey<JoinGuildCommand>([this](ServerCall& call, const auto& params, auto& result) {
            const StoredClub& club = known(params.guildId);
            checkEntry(call, club);
            if (club.joinMode != GuildJoinMode::PUBLIC) throw ClubRefusal("CANNOT_JOIN_GUILD_NOT_PUBLIC");
            members.enter(params.guildId, call.player.id, ClubMembers::Way::Joined, server.now());
            life.entered(params.guildId, call.player.id, server.now());
            result.guildInfo = clubs.info(call, known(params.guildId));
        });
        obey<SubmitGuildApplicationCommand>([this](ServerCall& call, const auto& params, Answer&) {
            members.forgetExpired(call.player.id, server.now());
            const StoredClub& club = known(params.guildId);
            checkEntry(call, club);
            if (club.joinMode == GuildJoinMode::CLOSED) throw ClubRefusal("CANNOT_JOIN_GUILD_NOT_PUBLIC");
            if (std::ranges::count(club.applications, call.player.id, &StoredClub::Request::userId)) return;
            if (members.dataOf(call.player.id).applications.size() >= ClubMembers::mostApplications)
                throw ClubRefusal("USER_AT_MAX_APPLICATIONS");
            members.apply(params.guildId, call.player.id, server.now());
            life.applied(params.guildId, call.player.id);
        });
        obey<ResolveGuildInvitationCommand>([this](ServerCall& call, const auto& params, Answer&) {
            const StoredClub& club = known(params.guildId);
            const auto invitation = std::ranges::find(club.invitations, call.player.id, &StoredClub::Request::userId);
            const bool isOpen = invitation != club.invitations.end() && server.now() < invitation->expiresAt;
            if (params.accepted) {
                if (!isOpen) throw ClubRefusal("NO_INVITATION");
                if (const char* why = members.refusalOf(club, call.player.id, server.now())) throw ClubRefusal(why);
                members.enter(params.guildId, call.player.id, ClubMembers::Way::Accepted, server.now());
                life.entered(params.guildId, call.player.id, server.now());
                return;
            }
            members.closeInvitation(params.guildId, call.player.id);
            if (isOpen)
                members.notice(params.guildId, call.player.id, std::make_shared<GuildUserDeclinedChatItem>(),
                               server.now());
        });
        obey<DismissGuildMessageCommand>([this](ServerCall& call, const auto& params, Answer&) {
            GuildUserData& membership = members.dataOf(call.player.id);
            if (std::erase_if(membership.messages, [&](auto& message) { return message->id == params.messageId; }))
                return;
            const StoredClub* club = clubs.find(membership.activeGuild);
            auto isThere = [&](const std::string& id) {
                return club && std::ranges::any_of(club->messages, [&](auto& message) { return message->id == id; });
            };
            std::erase_if(membership.dismissedMessages, [&](auto& id) { return !isThere(id); });
            if (isThere(params.messageId)) membership.dismissedMessages.insert(params.messageId);
        });
    }
    static std::string languageOf(const ServerCall& call) { return call.player.get<PlayerLanguage>().language; }
    void checkEntry(ServerCall& call, const StoredClub& club) {
        if (const char* why = members.refusalOf(club, call.player.id, server.now())) throw ClubRefusal(why);
        if (std::ranges::count(club.kickedMembers, call.player.id)) throw ClubRefusal("CANNOT_JOIN_GUILD_KICKED");
    }

    // --- what needs a role

    void obeyOfficers() {
        obey<InviteToGuildCommand>([this](ServerCall& call, const auto& params, Answer&) {
            const std::string clubId = clubOf(call);
            const StoredClub& club = known(clubId);
            if (!rightsOf(call, clubId).canInviteMembers()) throw ClubRefusal("PERMISSION_DENIED");
            const Resident* resident = findResident(server, params.userId);
            if (!resident && !members.isPlayer(params.userId)) throw ClubRefusal("UNKNOWN_USER");
            if (int(club.members.size()) >= clubs.mostMembers()) throw ClubRefusal("GUILD_FULL");
            if (club.member(params.userId)) throw ClubRefusal("USER_ALREADY_IN_GUILD");
            const auto open =
                std::ranges::count_if(club.invitations, [&](auto& each) { return server.now() < each.expiresAt; });
            if (std::size_t(open) >= ClubMembers::mostInvitations) throw ClubRefusal("GUILD_AT_MAX_INVITATIONS");
            if (!resident && !members.takesInvitations(params.userId)) throw ClubRefusal("USER_DISABLED_INVITATIONS");
            if (!members.meetsDivision(club, params.userId, server.now()))
                throw ClubRefusal("USER_DOES_NOT_MEET_GUILD_DIVISION_REQUIREMENT");
            members.invite(clubId, params.userId, call.player.id, server.now());
            life.invited(clubId, params.userId);
        });
        obey<ResolveGuildApplicationCommand>([this](ServerCall& call, const auto& params, Answer&) {
            const std::string clubId = clubOf(call);
            const StoredClub& club = known(clubId);
            if (!rightsOf(call, clubId).canAcceptJoinRequests()) throw ClubRefusal("PERMISSION_DENIED");
            const auto request = std::ranges::find(club.applications, params.userId, &StoredClub::Request::userId);
            if (request == club.applications.end() || server.now() >= request->expiresAt)
                throw ClubRefusal("NO_APPLICATION");
            if (!params.accepted) return void(members.closeApplication(clubId, params.userId));
            if (const char* why = members.refusalOf(club, params.userId, server.now())) throw ClubRefusal(why);
            members.enter(clubId, params.userId, ClubMembers::Way::Accepted, server.now());
            life.entered(clubId, params.userId, server.now());
        });
        obey<KickGuildMemberCommand>([this](ServerCall& call, const auto& params, Answer&) {
            const std::string clubId = clubOf(call);
            const auto rights = rightsOf(call, clubId);
            const StoredClub::Member* target = known(clubId).member(params.userId);
            if (!target) throw ClubRefusal("USER_NOT_IN_GUILD");
            if (!rights.mayKick({.role = target->role})) throw ClubRefusal("PERMISSION_DENIED");
            members.leave(clubId, params.userId, server.now(), call.player.id);
        });
        obey<UpdateGuildMemberRoleCommand>([this](ServerCall& call, const auto& params, Answer&) {
            const std::string clubId = clubOf(call);
            const auto rights = rightsOf(call, clubId);
            const StoredClub::Member* target = known(clubId).member(params.targetUserId);
            if (!target) throw ClubRefusal("USER_NOT_IN_GUILD");
            if (!rights.mayGive(params.newRole, {.role = target->role})) throw ClubRefusal("PERMISSION_DENIED");
            members.changeRole(clubId, params.targetUserId, params.newRole, server.now());
            if (params.newRole == GuildRole::PRESIDENT)
                members.changeRole(clubId, call.player.id, GuildRole::CAPTAIN, server.now());
        });
        obey<ModifyGuildSettingsCommand>([this](ServerCall& call, const auto& params, Answer&) {
            if (!rightsOf(call, params.guildId).canEditClubSettings()) throw ClubRefusal("PERMISSION_DENIED");
            settings.check(params.guildSettings, params.guildId);
            settings.apply(clubs.change(params.guildId), params.guildSettings);
            if (settings.takeLogo(params.guildId, params.guildSettings)) life.logoSent(params.guildId);
            members.tell(params.guildId);
        });
        obey<SendGuildMessageCommand>([this](ServerCall& call, const auto& params, Answer&) {
            const std::string clubId = clubOf(call),
                              text = withoutBlanksAround(oneLine(params.messageBody, longestMessage));
            if (!rightsOf(call, clubId).canSendClubMessages()) throw ClubRefusal("PERMISSION_DENIED");
            if (text.empty()) throw ClubRefusal("INVALID_MESSAGE");
            StoredClub& club = clubs.change(clubId);
            auto message = std::make_shared<GuildMessage>();
            message->id = clubId + "-" + std::to_string(++club.lastMessage);
            message->sendTime = server.now(), message->expiresAt = server.now() + ClubMembers::messagesLast;
            message->senderId = call.player.id, message->messageBody = text;
            club.messages.push_back(std::move(message));
            if (club.messages.size() > mostMessages) club.messages.erase(club.messages.begin());
            members.tell(clubId);
        });
        obey<AddGuildPointsDebugCommand>([this](ServerCall& call, const auto& params, Answer&) {
            if (!isTester(call)) throw ClubRefusal("PERMISSION_DENIED");
            const auto category = enumValue<GuildPointsCategory>(params.eventType);
            if (!category) throw ClubRefusal("INVALID_DATA");
            points.add(call.player.id, *category, params.points);
        });
    }

    GameServer& server;
    Clubs clubs;
    ClubMembers members;
    ClubTalk talk;
    ClubLife life;
    ClubPoints points;
    ClubBoards boards;
    ClubSettings settings;
    ClubHonours honours;
};
const ServerPageClass<ClubPage> clubPage;

}

}
