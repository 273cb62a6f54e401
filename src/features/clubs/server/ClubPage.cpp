#include "core/tasks/ZipUtils.h"
#include "core/text/NameUtil.h"
#include "engine/text/PlainText.h"
#include "features/clubs/BattleBonus.h"
#include "features/clubs/chat/ChatText.h"
#include "features/clubs/server/ChatPage.h"
#include "features/clubs/server/ClubDeeds.h"
#include "features/clubs/server/ClubLife.h"
#include "features/clubs/server/ResidentClubs.h"
#include "features/clubs/service/ClubNotices.h"
#include "features/clubs/service/GuildCommands.h"
#include "features/clubs/service/GuildSeasonRules.h"
#include "features/leaderboards/HighestDivision.h"
#include "features/progression/Deeds.h"
#include "features/social/server/SocialPage.h"
#include "features/store/server/Rewards.h"
#include "server/GameDataPage.h"
#include "ui/localization/server/PlayerLanguage.h"

namespace Game {

namespace {

constexpr std::size_t largestLogo = 1 << 20;  // bytes
constexpr std::string_view pngBeginning = "\x89PNG\r\n\x1a\n", uploadedLogos = "/images/clubs/";
constexpr int longestDescription = 200, longestMessage = 500;  // units
constexpr std::size_t mostMessages = 40, mostFound = 40, topOfBoard = 25, neighbours = 5;
constexpr Duration lookAgain = 2s;                        // for what comes to pass by itself
constexpr Duration pointsRest = std::chrono::minutes(1);  // clients hear of new points no more often

struct UploadedLogo {
    std::string base64;
    static void describe(Fields<UploadedLogo>& f) { f("png", &UploadedLogo::base64); }
};

// What a player can cause, answered by its code.
struct Refused {
    const char* code;
};

class ClubPage : public ServerPage {
public:
    explicit ClubPage(GameServer& server)
        : server(server),
          clubs(server),
          members(server, clubs),
          talk(server, clubs, members),
          life(server, clubs, members, talk) {
        server.every(lookAgain, [this] {
            life.catchUp();
            tellPoints();
        });
        server.when(PlayerMoment::Came, [this](ServerPlayer& player) {
            life.catchUp();
            if (members.isPlayer(player.id)) members.forgetExpired(player.id, this->server.now());
        });
        server.when(PlayerMoment::Gone, [this](ServerPlayer& player) { forget(player); });
        answerQuestions();
        obeyPlayers();
        obeyOfficers();
        countPoints();
        showClubs();
        server.hear<ChatEntered>([this](ServerCall& call, const ChatEntered& entry) {
            const std::string club = clubOfChannel(entry.channelId);
            entry.isAllowed |= !club.empty() && clubs.clubOf(call.player.id) == club;
        });
        server.hear<ChatSpoken>([this](ServerCall& call, const ChatSpoken& said) {
            if (const std::string club = clubOfChannel(said.channelId); !club.empty())
                life.spoken(club, call.player.id, said.text);
        });
        server.hear<ResidentSpeaks>([this](ServerCall&, const ResidentSpeaks& said) {
            talk.say(said.clubId, said.residentId, said.text, this->server.now());
        });
        server.hear<ResidentApplies>([this](ServerCall&, const ResidentApplies& applies) {
            members.apply(applies.clubId, applies.residentId, this->server.now());
        });
        server.hear<ResidentScores>([this](ServerCall&, const ResidentScores& scores) {
            addPoints(scores.residentId, scores.category, scores.points);
        });
        server.serve(std::string(uploadedLogos), [this](const HttpRequest& request) {
            std::string name = request.url.substr(uploadedLogos.size());
            name = name.substr(0, name.find('.'));
            auto& logo = this->server.shared().get<UploadedLogo>(name).base64;
            if (logo.empty()) return HttpResponse{.status = 404};
            return HttpResponse{
                .status = 200, .headers = {{"Content-Type", "image/png"}}, .body = ZipUtils::decodeStringToBytes(logo)};
        });
    }

private:
    using Answer = GuildCommand::Result;

    // A refusal is an answer, and undoes nothing: all checks come before the first change.
    template <class Command, class F>
    void obey(F action) {
        server.on<Command>([this, action](ServerCall& call, const typename Command::Params& params) {
            typename Command::Result result;
            life.catchUp();
            try {
                action(call, params, result);
            } catch (const Refused& refused) {
                if constexpr (requires { result.exception; })
                    result.exception = ServiceException{"", refused.code, "guild"};
            }
            return result;
        });
    }
    const StoredClub& known(const std::string& clubId) {
        const StoredClub* club = clubs.find(clubId);
        if (!club) throw Refused("UNKNOWN_GUILD");
        return *club;
    }
    const ClubSeason& season(const std::string& seasonId) {
        const ClubSeason* found = clubs.seasons.find(seasonId);
        if (!found) throw Refused("UNKNOWN_SEASON");
        return *found;
    }
    std::string clubOf(const ServerCall& call) {
        const std::string club = clubs.clubOf(call.player.id);
        if (club.empty()) throw Refused("USER_NOT_IN_GUILD");
        return club;
    }
    GuildInfo::GuildMember rightsOf(const ServerCall& call, const std::string& clubId) {
        const StoredClub::Member* member = known(clubId).member(call.player.id);
        if (!member) throw Refused("PERMISSION_DENIED");
        return {member->userId, member->role};
    }

    // --- for who looks around

    void answerQuestions() {
        obey<CheckGuildNameCommand>([this](ServerCall&, const CheckGuildNameCommand::Params& params, Answer&) {
            checkName(params.guildName, "");
        });
        obey<GetOpenGuildsCommand>(
            [this](ServerCall& call, const auto& params, auto& result) { result.guilds = search(call, params.terms); });
        obey<GetGuildInfoCommand>([this](ServerCall& call, const auto& params, auto& result) {
            result.guildInfo = clubs.info(call, known(params.guildId));
        });
        obey<GetGuildSummariesCommand>([this](ServerCall& call, const auto& params, auto& result) {
            for (auto& id : params.guildIds)
                if (const StoredClub* club = clubs.find(id)) result.guildSummaries[id] = clubs.summary(call, *club);
        });
        obey<GetGuildSeasonConfigCommand>([this](ServerCall&, const auto& params, auto& result) {
            result.guildSeasonConfig = std::make_shared<GuildSeasonConfig>(*season(params.guildSeasonId).config);
        });
        obey<GetGuildSeasonIdCommand>([this](ServerCall&, const Empty&, auto& result) {
            if (const ClubSeason* present = clubs.seasons.at(server.now())) result.guildSeasonId = present->id;
        });
        obey<GetGuildSeasonCohortInfoCommand>([this](ServerCall&, const auto& params, auto& result) {
            for (auto& row : cohort(params.guildSeasonCohortId)) {
                result.division = row.cohortDivision;
                result.guilds[row.clubId].createdTime = known(row.clubId).founded;
            }
        });
        obey<GetGuildSeasonCohortLeaderboardCommand>([this](ServerCall&, const auto& params, auto& result) {
            const bool isFinal = params.stage == GuildSeasonStage::FINALS;
            for (auto& row : cohort(params.guildSeasonCohortId))
                if (const int rank = isFinal ? row.finalsRank : row.playoffRank)
                    result.leaderboard.push_back({row.clubId, row.points[isFinal ? 2 : 1], rank});
            std::ranges::sort(result.leaderboard, {}, &GuildSeasonCohort::LeaderboardEntry::rank);
        });
        obey<GetGuildLeaderboardCommand>([this](ServerCall&, const auto& params, auto& result) {
            const auto rows = board(params.scope, params.guildSeasonId, params.division);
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
            const auto rows = board(params.scope, params.seasonId, {});
            result.totalEntries = int(rows.size());
            for (auto& row : rows)
                if (std::ranges::count(params.guildIds, row.guildId)) result.entries.push_back(row);
        });
        obey<GetAverageGuildSeasonPointsCommand>([this](ServerCall&, const auto& params, auto& result) {
            result.averageScoreSnapshots = clubs.averages(season(params.guildSeasonId), server.now());
        });
    }

    // Those in the player's language first, and among them those with the most points.
    std::vector<GuildSummary> search(ServerCall& call, const GuildSearchParams& terms) {
        const std::string name = inLowerCase(terms.name), language = call.player.get<PlayerLanguage>().language;
        const ClubSeason* present = clubs.seasons.at(server.now());
        std::vector<std::tuple<bool, int, std::string, const StoredClub*>> found;
        for (const StoredClub* club : clubs.all()) {
            if (club->members.empty() || inLowerCase(club->name).find(name) == std::string::npos) continue;
            if (!terms.location.empty() && club->location != terms.location) continue;
            if (!terms.includeFull && int(club->members.size()) >= clubs.mostMembers()) continue;
            if (!terms.inviteOnly && club->joinMode == GuildJoinMode::CLOSED) continue;
            if (terms.checkQualifications && !members.meetsDivision(*club, call.player.id, server.now())) continue;
            if (terms.minimumLastSeasonDivision > GuildSeasonDivision::TIN &&
                Clubs::lastDivision(clubs.completedSeasons(*club, server.now())) < terms.minimumLastSeasonDivision)
                continue;
            const ClubStanding* standing = present ? clubs.standing(*present, server.now(), club->id) : nullptr;
            found.emplace_back(club->language != language, standing ? -standing->total() : 0, club->id, club);
        }
        std::ranges::sort(found);
        std::vector<GuildSummary> summaries;
        for (auto& each : found)
            if (summaries.size() < mostFound) summaries.push_back(clubs.summary(call, *std::get<3>(each)));
        return summaries;
    }

    std::vector<ClubStanding> cohort(const std::string& cohortId) {
        const ClubSeason* its = clubs.seasons.find(cohortId.substr(0, cohortId.find(':')));
        std::vector<ClubStanding> rows;
        if (its)
            for (auto& row : clubs.standings(*its, server.now()))
                if (row.cohortId == cohortId) rows.push_back(row);
        return rows;
    }

    // A week is a season.
    std::vector<GuildLeaderboardEntry> board(LeaderboardScope scope, const std::string& seasonId,
                                             std::optional<GuildSeasonDivision> division) {
        const ClubSeason* its = seasonId.empty() || scope != LeaderboardScope::SEASON ? clubs.seasons.at(server.now())
                                                                                      : clubs.seasons.find(seasonId);
        std::vector<std::pair<int, std::string>> points;
        if (its)
            for (auto& row : clubs.standings(*its, server.now())) {
                if (division && row.division != *division) continue;
                int sum = row.total();
                if (scope == LeaderboardScope::ALL_TIME)
                    for (auto& [id, season] : clubs.completedSeasons(known(row.clubId), server.now()))
                        sum += season.getTotalClubPoints();
                points.emplace_back(-sum, row.clubId);
            }
        std::ranges::sort(points);
        std::vector<GuildLeaderboardEntry> rows;
        for (auto& [sum, id] : points) rows.push_back({int(rows.size()) + 1, id, {-sum}});
        if (division && its) {  // places are counted through all divisions
            int better = 0;
            for (auto& row : clubs.standings(*its, server.now())) better += row.division > *division;
            for (auto& row : rows) row.rank += better;
        }
        return rows;
    }

    // --- names and pictures

    void checkName(const std::string& name, const std::string& ownClub) {
        if (const char* why = refusalOfName(name)) throw Refused(why);
        for (const StoredClub* club : clubs.all())
            if (club->id != ownClub && isSameWord(club->name, trimmed(name))) throw Refused("GUILD_NAME_TAKEN");
    }
    static std::string trimmed(const std::string& name) { return withoutBlanksAround(name); }

    void check(const GuildSettings& settings, const std::string& ownClub) {
        checkName(settings.name, ownClub);
        if (!settings.logoBytes.empty() &&
            (settings.logoBytes.size() > largestLogo || !settings.logoBytes.starts_with(pngBeginning)))
            throw Refused("INVALID_IMAGE");
        const auto& data = gameDataOf(server);
        if (settings.logoBytes.empty() && !settings.stockLogoId.empty() &&
            !data.stockClubLogos.get(settings.stockLogoId))
            throw Refused("INVALID_IMAGE");
    }
    void apply(StoredClub& club, const GuildSettings& settings) {
        club.name = trimmed(settings.name);
        club.description = oneLine(settings.description, longestDescription);
        club.location = oneLine(settings.location, 20);
        club.joinMode = settings.joinMode;
        club.minimumDivisionId =
            std::clamp(settings.minimumJoinDivisionId, 1, std::max(1, int(gameDataOf(server).leagueDivisions.size())));
        if (const auto* stock = gameDataOf(server).stockClubLogos.get(settings.stockLogoId);
            stock && settings.logoBytes.empty()) {
            removeLogo(club.logo), removeLogo(std::exchange(club.pendingLogo, {}));
            club.logo = "/images/STOCK_LOGO_" + stock->baseUrl + ".png";
        }
    }
    void applyLogo(const std::string& clubId, const GuildSettings& settings) {
        if (settings.logoBytes.empty()) return;
        StoredClub& club = clubs.change(clubId);
        removeLogo(club.pendingLogo);
        const std::string name = club.id + "-" + std::to_string(server.random.next());
        server.shared().change<UploadedLogo>(name).base64 = ZipUtils::encodeBytesToString(settings.logoBytes);
        club.pendingLogo = std::string(uploadedLogos) + name + ".png";
        life.logoSent(clubId);
    }
    void removeLogo(const std::string& path) {
        if (!path.starts_with(uploadedLogos)) return;
        const std::string name = path.substr(uploadedLogos.size());
        server.shared().remove<UploadedLogo>(name.substr(0, name.find('.')));
    }

    // --- what anybody may do

    void obeyPlayers() {
        obey<CreateGuildCommand>([this](ServerCall& call, const auto& params, auto& result) {
            if (!clubs.clubOf(call.player.id).empty()) throw Refused("USER_ALREADY_IN_GUILD");
            check(params.guildSettings, "");
            const int price =
                readNumber<int>(gameDataOf(server).getSetting("guildCreateCostPC").value_or("")).value_or(35);
            if (!pay(call, {float(price), CurrencyType::Premium})) throw Refused("NOT_ENOUGH_CURRENCY");
            StoredClub club;
            club.founded = club.lastActivity = server.now();
            club.language = languageOf(call);
            if (club.language.empty()) club.language = "en";
            const auto& logos = gameDataOf(server).stockClubLogos;
            if (!logos.empty()) club.logo = "/images/STOCK_LOGO_" + logos.begin()->second.baseUrl + ".png";
            apply(club, params.guildSettings);
            result.guildId = clubs.add(std::move(club)).id;
            members.enter(result.guildId, call.player.id, ClubMembers::Way::Founded, server.now());
            applyLogo(result.guildId, params.guildSettings);
            life.founded(result.guildId);
        });
        obey<LeaveGuildCommand>([this](ServerCall& call, const auto& params, Empty&) {
            if (clubs.clubOf(call.player.id) == params.guildId)
                members.leave(params.guildId, call.player.id, server.now());
        });
        obey<JoinGuildCommand>([this](ServerCall& call, const auto& params, auto& result) {
            const StoredClub& club = known(params.guildId);
            checkEntry(call, club);
            if (club.joinMode != GuildJoinMode::PUBLIC) throw Refused("CANNOT_JOIN_GUILD_NOT_PUBLIC");
            members.enter(params.guildId, call.player.id, ClubMembers::Way::Joined, server.now());
            life.entered(params.guildId, call.player.id, server.now());
            result.guildInfo = clubs.info(call, known(params.guildId));
        });
        obey<SubmitGuildApplicationCommand>([this](ServerCall& call, const auto& params, Answer&) {
            members.forgetExpired(call.player.id, server.now());
            const StoredClub& club = known(params.guildId);
            checkEntry(call, club);
            if (club.joinMode == GuildJoinMode::CLOSED) throw Refused("CANNOT_JOIN_GUILD_NOT_PUBLIC");
            if (std::ranges::count(club.applications, call.player.id, &StoredClub::Request::userId)) return;
            if (members.dataOf(call.player.id).applications.size() >= ClubMembers::mostApplications)
                throw Refused("USER_AT_MAX_APPLICATIONS");
            members.apply(params.guildId, call.player.id, server.now());
            life.applied(params.guildId, call.player.id);
        });
        obey<ResolveGuildInvitationCommand>([this](ServerCall& call, const auto& params, Answer&) {
            const StoredClub& club = known(params.guildId);
            const auto invitation = std::ranges::find(club.invitations, call.player.id, &StoredClub::Request::userId);
            const bool isOpen = invitation != club.invitations.end() && server.now() < invitation->expiresAt;
            if (params.accepted) {
                if (!isOpen) throw Refused("NO_INVITATION");
                if (const char* why = members.refusalOf(club, call.player.id, server.now())) throw Refused(why);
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
            GuildUserData& his = members.dataOf(call.player.id);
            if (std::erase_if(his.messages, [&](auto& message) { return message->id == params.messageId; })) return;
            const StoredClub* club = clubs.find(his.activeGuild);
            auto isThere = [&](const std::string& id) {
                return club && std::ranges::any_of(club->messages, [&](auto& message) { return message->id == id; });
            };
            std::erase_if(his.dismissedMessages, [&](auto& id) { return !isThere(id); });
            if (isThere(params.messageId)) his.dismissedMessages.insert(params.messageId);
        });
    }
    static std::string languageOf(const ServerCall& call) { return call.player.get<PlayerLanguage>().language; }
    void checkEntry(ServerCall& call, const StoredClub& club) {
        if (const char* why = members.refusalOf(club, call.player.id, server.now())) throw Refused(why);
        if (std::ranges::count(club.kickedMembers, call.player.id)) throw Refused("CANNOT_JOIN_GUILD_KICKED");
    }

    // --- what takes a role

    bool takesInvitations(const std::string& playerId) {
        const auto settings = server.player(playerId).get<User>().clientSettings;
        return !settings || settings->allowGuildInvitations;
    }

    void obeyOfficers() {
        obey<InviteToGuildCommand>([this](ServerCall& call, const auto& params, Answer&) {
            const std::string clubId = clubOf(call);
            const StoredClub& club = known(clubId);
            if (!rightsOf(call, clubId).canInviteMembers()) throw Refused("PERMISSION_DENIED");
            const Resident* resident = findResident(server, params.userId);
            if (!resident && !members.isPlayer(params.userId)) throw Refused("UNKNOWN_USER");
            if (int(club.members.size()) >= clubs.mostMembers()) throw Refused("GUILD_FULL");
            if (club.member(params.userId)) throw Refused("USER_ALREADY_IN_GUILD");
            const auto open =
                std::ranges::count_if(club.invitations, [&](auto& each) { return server.now() < each.expiresAt; });
            if (std::size_t(open) >= ClubMembers::mostInvitations) throw Refused("GUILD_AT_MAX_INVITATIONS");
            if (!resident && !takesInvitations(params.userId)) throw Refused("USER_DISABLED_INVITATIONS");
            if (!members.meetsDivision(club, params.userId, server.now()))
                throw Refused("USER_DOES_NOT_MEET_GUILD_DIVISION_REQUIREMENT");
            members.invite(clubId, params.userId, call.player.id, server.now());
            life.invited(clubId, params.userId);
        });
        obey<ResolveGuildApplicationCommand>([this](ServerCall& call, const auto& params, Answer&) {
            const std::string clubId = clubOf(call);
            const StoredClub& club = known(clubId);
            if (!rightsOf(call, clubId).canAcceptJoinRequests()) throw Refused("PERMISSION_DENIED");
            const auto request = std::ranges::find(club.applications, params.userId, &StoredClub::Request::userId);
            if (request == club.applications.end() || server.now() >= request->expiresAt)
                throw Refused("NO_APPLICATION");
            if (!params.accepted) return void(members.closeApplication(clubId, params.userId));
            if (const char* why = members.refusalOf(club, params.userId, server.now())) throw Refused(why);
            members.enter(clubId, params.userId, ClubMembers::Way::Accepted, server.now());
            life.entered(clubId, params.userId, server.now());
        });
        obey<KickGuildMemberCommand>([this](ServerCall& call, const auto& params, Answer&) {
            const std::string clubId = clubOf(call);
            const auto rights = rightsOf(call, clubId);
            const StoredClub::Member* target = known(clubId).member(params.userId);
            if (!target) throw Refused("USER_NOT_IN_GUILD");
            if (!rights.canKickMember() || target->role >= rights.role) throw Refused("PERMISSION_DENIED");
            members.leave(clubId, params.userId, server.now(), call.player.id);
        });
        obey<UpdateGuildMemberRoleCommand>([this](ServerCall& call, const auto& params, Answer&) {
            const std::string clubId = clubOf(call);
            const auto rights = rightsOf(call, clubId);
            const StoredClub::Member* target = known(clubId).member(params.targetUserId);
            if (!target) throw Refused("USER_NOT_IN_GUILD");
            const bool handsOver = params.newRole == GuildRole::PRESIDENT && rights.role == GuildRole::PRESIDENT;
            if (!rights.canChangeMemberRole() || target->role >= rights.role ||
                (params.newRole >= rights.role && !handsOver))
                throw Refused("PERMISSION_DENIED");
            members.changeRole(clubId, params.targetUserId, params.newRole, server.now());
            if (handsOver) members.changeRole(clubId, call.player.id, GuildRole::CAPTAIN, server.now());
        });
        obey<ModifyGuildSettingsCommand>([this](ServerCall& call, const auto& params, Answer&) {
            if (!rightsOf(call, params.guildId).canEditClubSettings()) throw Refused("PERMISSION_DENIED");
            check(params.guildSettings, params.guildId);
            apply(clubs.change(params.guildId), params.guildSettings);
            applyLogo(params.guildId, params.guildSettings);
            members.tell(params.guildId);
        });
        obey<SendGuildMessageCommand>([this](ServerCall& call, const auto& params, Answer&) {
            const std::string clubId = clubOf(call), text = trimmed(oneLine(params.messageBody, longestMessage));
            if (!rightsOf(call, clubId).canSendClubMessages()) throw Refused("PERMISSION_DENIED");
            if (text.empty()) throw Refused("INVALID_MESSAGE");
            StoredClub& club = clubs.change(clubId);
            auto message = std::make_shared<GuildMessage>();
            message->id = clubId + "-" + std::to_string(++club.lastMessage);
            message->sendTime = server.now(), message->expiresAt = server.now() + ClubMembers::messagesLast;
            message->senderId = call.player.id, message->messageBody = text;
            club.messages.push_back(std::move(message));
            if (club.messages.size() > mostMessages) club.messages.erase(club.messages.begin());
            members.tell(clubId);
        });
    }

    // --- points

    void countPoints() {
        using enum GuildPointsCategory;
        server.hear<MatchPlayed>([this](ServerCall& call, const MatchPlayed& match) {
            const ClubSeason* present = clubs.seasons.at(server.now());
            if (match.on.mode != PlayedIn::Match || !present) return;
            if (highestTourOf(call) - match.tour > present->config->maxH2HToursOver) return;
            const auto* worth = present->config->pointsConfig.h2hPoints.get(match.tour);
            if (!worth) return;
            const bool isTied = match.isTiebreakerPlayed || match.end == MatchPlayed::End::Tied;
            const bool hasWon = match.end == MatchPlayed::End::Won;
            if (!hasWon && !match.isPlayedToTheEnd) return;  // nobody earns points by giving up
            const int points = isTied ? (hasWon ? worth->tieWin : worth->tieLoss) : hasWon ? worth->win : worth->loss;
            addPoints(call.player.id, H2H, GuildSeasonRules::withBoosts(points, clubBoosts(match.boosts)));
        });
        server.hear<EventEnded>([this](ServerCall& call, const EventEnded& event) {
            const ClubSeason* present = clubs.seasons.at(server.now());
            const bool isTournament = event.on.mode == PlayedIn::Tournament;
            if (!present || !event.bringsClubPoints || (!isTournament && event.on.mode != PlayedIn::Battle)) return;
            const GameType type = isTournament ? GameType::TOURNAMENT : GameType::BATTLE;
            const DivisionType highest =
                highestDivision(call.player.get<User>().leagueUserData, gameDataOf(server).leagueDivisions);
            if (GuildSeasonRules::isOutsideDivisions(*present->config, event.division, type, highest)) return;
            // Of a tournament nine holes count once, of a battle each stage.
            const int measures = isTournament ? GuildSeasonRules::measuresOf(event.holes) : event.holes;
            addPoints(call.player.id, isTournament ? TOURNAMENT : BATTLE,
                      GuildSeasonRules::clubPoints(*present->config, event.rank, event.division, type, measures,
                                                   clubBoosts(event.boosts)));
        });
        server.hear<ClubPlacedInBattle>([this](ServerCall& call, const ClubPlacedInBattle& placed) {
            if (const ClubSeason* present = clubs.seasons.at(server.now()))
                addPoints(call.player.id, BATTLE, battleBonusOf(present->config->pointsConfig, placed.rank));
        });
        server.hear<MissionDone>([this](ServerCall& call, const MissionDone& mission) {
            if (const ClubSeason* present = clubs.seasons.at(server.now()))
                addPoints(
                    call.player.id, MISSION,
                    present->config->pointsConfig.getAchievementPoints(mission.group, mission.trophies).value_or(0));
        });
        server.hear<ThingsWon>([this](ServerCall& call, const ThingsWon& won) {  // pins add these
            addPoints(call.player.id, MISSION, won.things.clubSeasonPoints);
        });
        obey<AddGuildPointsDebugCommand>([this](ServerCall& call, const auto& params, Answer&) {
            if (!isDeveloper(call)) throw Refused("PERMISSION_DENIED");
            const auto category = enumValue<GuildPointsCategory>(params.eventType);
            if (!category) throw Refused("INVALID_DATA");
            addPoints(call.player.id, *category, params.points);
        });
    }
    static bool isDeveloper(const ServerCall& call) {
        return call.player.get<User>().hasPermission(UserPermission::SUPERUSER);
    }
    static std::vector<RewardBoost> clubBoosts(std::vector<RewardBoost> boosts) {
        std::erase_if(boosts, [](auto& boost) { return boost.rewardType != RewardBoost::RewardTypes::GuildPoints; });
        return boosts;
    }

    void addPoints(const std::string& userId, GuildPointsCategory category, int points) {
        const std::string clubId = clubs.clubOf(userId);
        const ClubSeason* present = clubs.seasons.at(server.now());
        if (points <= 0 || clubId.empty() || !present) return;
        life.catchUp();
        StoredClub& club = clubs.change(clubId);
        if (club.season != present->number) club.season = present->number, club.scores.clear(), club.firsts.clear();
        club.scores.resize(present->windows.size());
        club.scores[std::size_t(present->windowAt(server.now()))][userId][category] += points;
        club.lastActivity = server.now();
        auto& [known, when] = told[clubId];
        known = -1;  // his players hear of it with the next look, unless they have just heard of others
        if (when == Instant()) when = server.now() - pointsRest;
        for (GuildSeasonTitle title : allGuildSeasonTitles) {
            const int needed = present->config->getRequiredPointsForTitle(title);
            if (needed < 0 || categoryOf(title) != category || club.firsts.contains(title)) continue;
            int sum = 0;
            for (auto& window : club.scores)
                if (const auto* his = window.get(userId))
                    if (const int* earned = his->get(category)) sum += *earned;
            if (sum >= needed) club.firsts[title] = {server.now(), userId};
        }
    }

    // Whoever is in the game hears when the points of his club have changed, his own or another's.
    void tellPoints() {
        const ClubSeason* present = clubs.seasons.at(server.now());
        if (!present) return;
        std::set<std::string> shown;
        for (ServerPlayer* player : server.connectedPlayers())
            if (player->has<User>())
                if (const auto his = player->get<User>().guildUserData; his && !his->activeGuild.empty())
                    shown.insert(his->activeGuild);
        std::erase_if(told, [&](auto& each) { return !shown.contains(each.first); });
        for (auto& clubId : shown) {
            auto& [points, when] = told[clubId];
            if (when != Instant() && server.now() - when < pointsRest) continue;
            const ClubStanding* standing = clubs.standing(*present, server.now(), clubId);
            const int now = standing ? standing->total() : 0;
            if (std::exchange(points, now) == now) continue;
            if (std::exchange(when, server.now()) != Instant()) members.tell(clubId);
        }
    }

    // --- what others see of a golfer

    void showClubs() {
        server.hear<SocialInfoAsked>([this](ServerCall&, const SocialInfoAsked& asked) {
            if (asked.resident) asked.info.guildId = clubs.clubOf(asked.resident->id);
        });
        server.hear<SummaryAsked>([this](ServerCall&, const SummaryAsked& asked) {
            const std::string id = asked.resident ? asked.resident->id : asked.player->id;
            asked.summary.guildId = clubs.clubOf(id);
            UserGuildSummary& shown = asked.summary.userGuildSummary.emplace();
            auto add = [&](const std::string& clubId, const Clubs::Season& season) {
                GuildSeasonRecord record;
                record.id = season.guildSeasonId, record.guildId = clubId;
                record.stagesProcessedThrough = GuildSeasonStage::FINALS;
                for (auto& [title, isHis] : season.getTitlesForUser(id))
                    if (isHis) record.titles.insert(title);
                record.seasonDivision = season.division;
                record.completedSeasonWithGuild = true;
                if (season.cohortData) {
                    const auto& cohort = *season.cohortData;
                    record.playoffsDivision = cohort.division, record.maxTrophyRank = cohort.maxTrophyRank;
                    const int* finals = cohort.stageRanks.get(GuildSeasonStage::FINALS);
                    record.rank = finals ? *finals : cohort.stageRanks.at(GuildSeasonStage::PLAYOFFS);
                }
                record.seasonEnd = season.seasonEnd.value_or(Instant());
                shown.seasonRecords.push_back(record);
            };
            if (asked.resident) {
                if (const StoredClub* club = clubs.find(asked.summary.guildId))
                    for (auto& [seasonId, season] : clubs.completedSeasons(*club, server.now())) add(club->id, season);
                return;
            }
            const auto his = asked.player->get<User>().guildUserData;
            if (!his) return;
            for (auto& [clubId, records] : his->guildRecords)
                for (auto& [seasonId, record] : records.seasonRecords)
                    if (const StoredClub* club = clubs.find(clubId))
                        if (const auto* season = club->completedSeasons.get(seasonId)) add(clubId, *season);
        });
    }

    // His points stay with the club, his name does not.
    void forget(ServerPlayer& player) {
        const std::string clubId = clubs.clubOf(player.id);
        if (!clubId.empty()) members.leave(clubId, player.id, server.now());
        for (auto& name : clubs.stored()) {
            const auto text = writeJson(server.shared().get<StoredClub>(name));
            if (text.find("\"" + player.id + "\"") == text.npos) continue;
            StoredClub& club = clubs.change(name);
            auto rename = [&](auto& windows) {
                for (auto& window : windows)
                    if (const auto* his = window.get(player.id)) {
                        const auto points = *his;
                        window.erase(player.id);
                        for (auto& [category, sum] : points) window[gone][category] += sum;
                    }
            };
            rename(club.scores);
            for (auto& [id, season] : club.completedSeasons) {
                for (auto& [stage, windows] : season.seasonScores)
                    for (auto& window : windows) {
                        std::vector<Map<std::string, StoredClub::Points>> one{window.userScores};
                        rename(one);
                        window.userScores = one.front();
                    }
                season.titles.eraseIf([&](auto& title) { return title.second.userId == player.id; });
            }
            club.firsts.eraseIf([&](auto& title) { return title.second.userId == player.id; });
            auto isHis = [&](auto& each) { return each.userId == player.id; };
            std::erase_if(club.formerMembers, isHis), std::erase_if(club.applications, isHis);
            std::erase_if(club.invitations, isHis), std::erase_if(club.plans, isHis);
            std::erase(club.kickedMembers, player.id);
            std::erase_if(club.messages, [&](auto& message) {
                auto* written = dynamic_cast<const GuildMessage*>(message.get());
                auto* asked = dynamic_cast<const GuildApplicationMessage*>(message.get());
                return (written && written->senderId == player.id) || (asked && asked->applicantId == player.id);
            });
        }
    }
    static constexpr const char* gone = "gone";  // in place of who has ended his account

    GameServer& server;
    Clubs clubs;
    ClubMembers members;
    ClubTalk talk;
    ClubLife life;
    std::map<std::string, std::pair<int, Instant>> told;  // points of each club, as its players know them
};
const ServerPageClass<ClubPage> clubPage;

}

}
