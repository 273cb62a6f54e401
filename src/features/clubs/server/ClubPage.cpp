/*
 * Turns commands from clients, moments in a player's visit and news from other features into calls
 * on the club objects, all of which one page object owns. A command passes through `obey`, which
 * brings the clubs' life up to date, runs the action and turns a thrown ClubRefusal into a code in
 * the answer. Timers do what no player asks for: they let time pass in the clubs, tell of new
 * points and prepare the clubs. The constructor first builds the parts, then registers the
 * handlers, which all work on the same `clubs`.
 */
#include "features/clubs/server/ChatPage.h"
#include "features/clubs/server/ClubDeeds.h"
#include "features/clubs/server/ClubEntry.h"
#include "features/clubs/server/ClubOffice.h"
#include "features/clubs/server/ClubPoints.h"
#include "features/clubs/server/ClubViews.h"
#include "features/clubs/server/ResidentClubs.h"
#include "net/services/server/RemoteConfiguration.h"
#include "server/CommandAsked.h"
#include "server/Testers.h"

namespace Game {

namespace {

// A change of points can wait this long before `ClubPoints::tell` looks at it, on top of the rest
// that `tell` keeps between two messages.
constexpr Duration lookAgain = 2s;  // for what happens by itself

// Takes the clients' commands about clubs, and keeps their life going.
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
          entry(server, clubs, members, life, settings),
          office(server, clubs, members, life, settings) {
        (void)residentClubs(server);  // mistakes in their names are told now
        // Life goes first, so that `tell` compares totals that already hold whatever catching up
        // has changed.
        server.every(lookAgain, [this] {
            life.catchUp();
            points.tell();
        });
        // Skipped while nobody is connected. After the first player comes, the work starts again
        // within about a second.
        server.every(1s, [this] {
            if (!server.connectedPlayers().empty()) clubs.prepare();
        });
        // Catching up comes before the player's own expired entries are dropped, and those are
        // dropped only for ids that `isPlayer` accepts.
        server.when(PlayerMoment::Came, [this](ServerPlayer& player) {
            life.catchUp();
            if (members.isPlayer(player.id)) members.forgetExpired(player.id, server.now());
        });
        server.when(PlayerMoment::LoggedIn, [this](ServerPlayer& player) { life.came(player.id); });
        server.when(PlayerMoment::Returned, [this](ServerPlayer& player) {  // the club may have changed meanwhile
            // An empty id means that the player has no club, and then nothing is sent.
            if (const std::string clubId = clubs.clubOf(player.id); !clubId.empty()) tellOfClub(player, clubId);
        });
        server.when(PlayerMoment::Gone, [this](ServerPlayer& player) { members.forget(player.id); });
        showHonours(server, clubs);
        answerQuestions();
        obeyPlayers();
        followChats();
        // A resident has no client that waits for an answer, so this goes straight to `members`
        // and not through `obey` and `entry.apply`, as a player's application does.
        server.hear<ResidentApplies>([this](ServerCall&, const ResidentApplies& applies) {
            members.apply(applies.clubId, applies.residentId, server.now());
        });
    }

private:
    // Handles a command. A refusal is an ordinary answer and undoes nothing: all checks come before the first change.
    template <class Command, class F>
    void obey(F action) {
        // The action fills `result` by reference, and whatever it has set before a refusal stays
        // in the answer. Catching up comes first, so that the checks judge the clubs as they are
        // now. Only ClubRefusal is caught here; any other exception leaves the handler.
        server.on<Command>([this, action](ServerCall& call, const typename Command::Params& params) {
            typename Command::Result result;
            life.catchUp();
            try {
                action(call, params, result);
            } catch (const ClubRefusal& refusal) {
                // Not every Result has an `exception` field. For one without it this line compiles
                // to nothing, and the client gets the result as it stands, without a code.
                if constexpr (requires { result.exception; })
                    result.exception = ServiceException{"", refusal.code, "guild"};
            }
            return result;
        });
    }
    // Throws ClubRefusal for an unknown id, so call it only inside an action given to `obey`. The
    // reference points into `clubs.seasons`.
    const ClubSeason& season(const std::string& seasonId) {
        const ClubSeason* found = clubs.seasons.find(seasonId);
        if (!found) throw ClubRefusal("UNKNOWN_SEASON");
        return *found;
    }

    void answerQuestions() {
        // The player's present club goes along, so that the members of a club are not refused its
        // own name. For a player without a club that id is empty.
        obey<CheckGuildNameCommand>([this](ServerCall& call, const auto& params, auto&) {
            settings.checkName(params.guildName, clubs.clubOf(call.player.id));
        });
        obey<GetOpenGuildsCommand>([this](ServerCall& call, const auto& params, auto& result) {
            result.guilds = boards.search(call, params.terms);
        });
        obey<GetGuildInfoCommand>([this](ServerCall& call, const auto& params, auto& result) {
            result.guildInfo = infoFor(call, clubs, knownClub(clubs, params.guildId));
        });
        // An unknown id is left out, so one vanished club does not spoil the answer for the
        // others. GetGuildInfoCommand refuses in the same case.
        obey<GetGuildSummariesCommand>([this](ServerCall& call, const auto& params, auto& result) {
            for (auto& id : once(params.guildIds))
                if (const StoredClub* club = clubs.find(id)) result.guildSummaries[id] = summaryFor(call, clubs, *club);
        });
        // The answer gets a copy of the rules, apart from those that the season keeps using.
        obey<GetGuildSeasonConfigCommand>([this](ServerCall&, const auto& params, auto& result) {
            result.guildSeasonConfig = std::make_shared<GuildSeasonConfig>(*season(params.guildSeasonId).config);
        });
        // Between two seasons the id stays unset, and that is no refusal.
        obey<GetGuildSeasonIdCommand>([this](ServerCall&, const Empty&, auto& result) {
            if (const ClubSeason* present = clubs.seasons.at(server.now())) result.guildSeasonId = present->id;
        });
        // Each row sets the division again, so the last one stands. A cohort without rows gives an
        // answer without clubs, while a row whose club is unknown refuses the whole question.
        obey<GetGuildSeasonCohortInfoCommand>([this](ServerCall&, const auto& params, auto& result) {
            for (auto& row : boards.cohort(params.guildSeasonCohortId)) {
                result.division = row.cohortDivision;
                result.guilds[row.clubId].createdTime = knownClub(clubs, row.clubId).founded;
            }
        });
        obey<GetGuildSeasonCohortLeaderboardCommand>([this](ServerCall&, const auto& params, auto& result) {
            result.leaderboard = boards.cohortTable(params.guildSeasonCohortId, params.stage);
        });
        obey<GetGuildLeaderboardCommand>(
            [this](ServerCall&, const auto& params, auto& result) { result = boards.leaders(params); });
        // The whole board is fetched even for one club, because `totalEntries` counts all its
        // rows: with 200 rows and two wanted clubs among them, the answer says 200 and holds two
        // entries. They keep the order of the board, and clubs that are not on it are missing.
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

    void obeyPlayers() {
        obey<CreateGuildCommand>([this](ServerCall& call, const auto& params, auto& result) {
            result.guildId = entry.found(call, params.guildSettings);
        });
        // The club named must be the one that the player is in now. A late or repeated command for
        // an earlier club changes nothing and is answered without a refusal.
        obey<LeaveGuildCommand>([this](ServerCall& call, const auto& params, auto&) {
            if (clubs.clubOf(call.player.id) == params.guildId)
                members.leave(params.guildId, call.player.id, server.now());
        });
        // The info is made after joining, so that it shows the club with its new member. When
        // `join` refuses, it is not made at all.
        obey<JoinGuildCommand>([this](ServerCall& call, const auto& params, auto& result) {
            entry.join(call, params.guildId);
            result.guildInfo = infoFor(call, clubs, knownClub(clubs, params.guildId));
        });
        obey<SubmitGuildApplicationCommand>(
            [this](ServerCall& call, const auto& params, auto&) { entry.apply(call, params.guildId); });
        obey<InviteToGuildCommand>(
            [this](ServerCall& call, const auto& params, auto&) { entry.invite(call, params.userId); });
        obey<ResolveGuildInvitationCommand>([this](ServerCall& call, const auto& params, auto&) {
            entry.answerInvitation(call, params.guildId, params.accepted);
        });
        obey<ResolveGuildApplicationCommand>([this](ServerCall& call, const auto& params, auto&) {
            entry.answerApplication(call, params.userId, params.accepted);
        });
        obey<KickGuildMemberCommand>(
            [this](ServerCall& call, const auto& params, auto&) { office.sendAway(call, params.userId); });
        obey<UpdateGuildMemberRoleCommand>([this](ServerCall& call, const auto& params, auto&) {
            office.giveRole(call, params.targetUserId, params.newRole);
        });
        obey<ModifyGuildSettingsCommand>([this](ServerCall& call, const auto& params, auto&) {
            office.changeSettings(call, params.guildId, params.guildSettings);
        });
        obey<SendGuildMessageCommand>(
            [this](ServerCall& call, const auto& params, auto&) { office.write(call, params.messageBody); });
        obey<DismissGuildMessageCommand>(
            [this](ServerCall& call, const auto& params, auto&) { office.dismiss(call, params.messageId); });
        // Points of zero or less are ignored by `add`, so this command cannot take any away.
        obey<AddGuildPointsDebugCommand>([this](ServerCall& call, const auto& params, auto&) {
            if (!isTester(call)) throw ClubRefusal("PERMISSION_DENIED");
            const auto category = enumValue<GuildPointsCategory>(params.eventType);
            if (!category) throw ClubRefusal("INVALID_DATA");
            points.add(call.player.id, *category, params.points);
        });
    }

    void followChats() {
        // Several listeners may answer through the same news: `|=` can grant entry but leaves a
        // permission given by another one in place. Channels that belong to no club are left
        // untouched.
        server.hear<ChatEntered>([this](ServerCall& call, const ChatEntered& entered) {
            const std::string club = clubOfChannel(entered.channelId);
            if (club.empty()) return;
            entered.isAllowed |= clubs.clubOf(call.player.id) == club;
            entered.kind = SwitchedOff::clubChats;
        });
        server.hear<ChatSpoken>([this](ServerCall& call, const ChatSpoken& said) {
            if (const std::string club = clubOfChannel(said.channelId); !club.empty())
                life.spoken(club, call.player.id, said.text);
        });
        // The words of a resident are posted through `members.say`, while those of a player reach
        // `life.spoken`.
        server.hear<ResidentSpeaks>([this](ServerCall&, const ResidentSpeaks& said) {
            members.say(said.clubId, said.residentId, ChatMessage(said.text), server.now());
        });
    }

    // Members are built in the order of these lines, whatever the constructor's list says, and
    // destroyed in reverse. Each part takes references to parts above it, such as `office` to
    // `settings`, so keep a new one below all that it uses.
    GameServer& server;
    Clubs clubs;
    ClubMembers members;
    ClubTalk talk;
    ClubLife life;
    ClubPoints points;
    ClubBoards boards;
    ClubSettings settings;
    ClubEntry entry;
    ClubOffice office;
};
// The class has no name outside this unnamed namespace, so this object is what makes the page
// known to the server.
const ServerPageClass<ClubPage> clubPage;

}

}
