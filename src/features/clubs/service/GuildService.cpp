/*
 * Carries club requests to the server and keeps answers for a while, so that screens can ask
 * repeatedly. Most requests go through ask, which turns a refusal into a failed promise; joining
 * and inviting read the raw answer because they treat refusals in their own way. Clubs, summaries,
 * season configs, average scores and pictures sit in caches that load on demand. Pushes from the
 * server and the player's own actions drop entries that have gone stale, and this happens before
 * listeners are told, so that what they ask for next is loaded anew.
 */
#include "features/clubs/service/GuildService.h"

#include "account/UserServiceApi.h"
#include "assets/AssetManager.h"
#include "assets/WebImage.h"
#include "core/ContentHost.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "engine/files/Preferences.h"
#include "features/clubs/service/GuildCommands.h"
#include "features/social/SocialUserServiceApi.h"
#include "models/GlobalGameData.h"
#include "ui/modals/TellFailure.h"
#include "ui/views/UIManager.h"

namespace Game {

static constexpr float summaryDelay = 0.2f;  // seconds in which summaries are asked for together
static constexpr int mostSummariesAtOnce = 16;
static const std::string snapshotKey = "guildSnapshot";

// --- asking

// Asks the server. From here on, a refusal is a failure.
template <class Command>
Promise<typename Command::Result> GuildService::ask(const typename Command::Params& params) {
    // The requires test lets answers without an exception member through the same code; a plain
    // access would not compile for them.
    return connection.runCommand<Command>(params).then(this, [](const typename Command::Result& result) {
        if constexpr (requires { result.exception; })
            if (result.exception) throw ServiceApiException(*result.exception);
        return result;
    });
}
// Takes a single member out of the answer, for callers that need nothing else. Refusals have
// already been thrown by the other overload.
template <class Command, class Value>
Promise<Value> GuildService::ask(const typename Command::Params& params, Value Command::Result::*value) {
    return ask<Command>(params).then(this, [value](auto& result) { return result.*value; });
}

// Builds a cache whose key is the only parameter of the command. When it holds mostEntries, the
// least recently used one makes room. Without a lifetime, entries leave only by that rule or by
// being invalidated.
template <class Command, class Value>
std::unique_ptr<ICache<std::string, Value>> GuildService::cacheOf(Value Command::Result::*value, int mostEntries,
                                                                  std::optional<Duration> lifetime) {
    auto builder = CacheBuilder<std::string, Value>();
    builder.setValueLoader(
        [this, value](const std::string& id, Promise<Value> loaded) { loaded.follow(ask<Command>({id}, value)); });
    builder.setEvictionPolicy(LRU_POLICY<std::string, Value>(mostEntries)).retryFailures();
    if (lifetime) builder.setMaxTimeToLive(*lifetime);
    return builder.build();
}

// Gathers the ids asked for within summaryDelay into one request of at most mostSummariesAtOnce. A
// list of clubs on the screen thus costs a few requests instead of one per row.
std::unique_ptr<ICache<std::string, GuildSummary>> GuildService::summaries() {
    using Loader = BatchLoader<std::string, GuildSummary>;
    auto fetch = [this](const Loader::Keys& ids, Promise<Loader::Values> values) {
        GetGuildSummariesCommand::Params asked;
        for (auto& id : ids) asked.guildIds.push_back(id);
        values.follow(ask<GetGuildSummariesCommand>(asked, &GetGuildSummariesCommand::Result::guildSummaries));
    };
    return CacheBuilder<std::string, GuildSummary>()
        .setBatchLoader(std::move(fetch), summaryDelay, mostSummariesAtOnce)
        .setMaxTimeToLive(std::chrono::minutes(5))
        .setEvictionPolicy(LRU_POLICY<std::string, GuildSummary>(128))
        .retryFailures()
        .build();
}

// The file name is the prefix followed by the text of the kind, so a kind whose text is GOLD with
// the prefix GUILD_TROPHY_ loads GUILD_TROPHY_GOLD.png. The loader keeps the bare pointer to
// prefix, which therefore has to outlive the cache, as a string literal does.
template <class Kind>
std::unique_ptr<ICache<Kind, SpritePointer>> GuildService::picturesOf(const char* prefix) {
    return CacheBuilder<Kind, SpritePointer>()
        .setValueLoader([this, prefix](const Kind& kind, Promise<SpritePointer> loaded) {
            const auto address = imageHost() + "/" + prefix + std::string(enumText(kind)) + ".png";
            loaded.follow(AssetManager::instance()->loadTexture(address).then(this, [](const Texture2D& texture) {
                // The sprite manager is created by the first picture that needs it; later ones
                // find the instance.
                if (!SpriteLoadManager::instance()) Node::create("SpriteLoadManager").add<SpriteLoadManager>();
                return SpriteLoadManager::instance()->createSpriteAsync(texture);
            }));
        })
        .setMaxTimeToLive(std::chrono::hours(1))
        .retryFailures()
        .build();
}

// Lifetimes follow how quickly the data ages: average scores stay for 30 seconds and clubs for 15
// minutes, while season configs get no limit and make room only when there are more than 14.
GuildService::GuildService()
    : connection(getService<ConnectionServiceApi>()),
      userService(getService<UserServiceApi>()),
      socialUserService(getService<SocialUserServiceApi>()),
      guildInfoCache(
          cacheOf<GetGuildInfoCommand>(&GetGuildInfoCommand::Result::guildInfo, 16, std::chrono::minutes(15))),
      guildSummaryCache(summaries()),
      guildSeasonConfigCache(
          cacheOf<GetGuildSeasonConfigCommand>(&GetGuildSeasonConfigCommand::Result::guildSeasonConfig, 14, {})),
      guildSeasonAverageScoresCache(cacheOf<GetAverageGuildSeasonPointsCommand>(
          &GetAverageGuildSeasonPointsCommand::Result::averageScoreSnapshots, 4, std::chrono::seconds(30))),
      guildTitleSpriteCache(picturesOf<GuildSeasonTitle>("GUILD_CHALLENGE_")),
      guildTrophySpriteCache(picturesOf<GuildSeasonDivision>("GUILD_TROPHY_")),
      guildBannerSpriteCache(picturesOf<GuildSeasonDivision>("GUILD_BANNER_")) {
    // The push holds just an id, which is enough to drop the kept copies and tell the listeners.
    connection.serverProxy()->topic<GuildTopic>().subscribe<GuildUpdatedMessage>(
        this, [this](const GuildUpdatedMessage& push) { handleUpdatedGuildData({push.guildId}); });
    EventHub::instance()->subscribe<SidebandDataUpdatedEvent>(
        this, [this](const SidebandDataUpdatedEvent& event) { handleSidebandData(event); });
    EventHub::instance()->subscribe<GlobalGameDataEvent>(
        this, [this](const GlobalGameDataEvent& event) { handleGlobalGameDataEvent(event); });
}

// --- what the server tells by itself

void GuildService::handleGlobalGameDataEvent(const GlobalGameDataEvent& event) {
    // An event without data changes nothing, so the settings stay open for a later one.
    if (!event.globalGameData) return;
    auto take = [&](std::optional<int>& setting, const char* key, int otherwise) {
        // The first value stays: once a setting is filled, later events do not alter it, even if
        // it was filled with the fallback.
        if (!setting) setting = numberSetting(*event.globalGameData, key, otherwise);
    };
    take(guildMaxMembers, "guildMaxMembers", 25);
    take(guildCreateCost, "guildCreateCostPC", 35);
    take(guildBenchWarmerThreshold, "guildBenchWarmerThreshold", 50);
}

// Takes over the player's new club data. Without data or without a user there is nothing to
// update, and listeners are not told.
void GuildService::handleSidebandData(const SidebandDataUpdatedEvent& event) {
    const auto& changed = event.sidebandData->guildUserData;
    const auto user = userService.getUser();
    if (!changed || !user) return;
    // This has to come before the exchange, since activeGuild() still reads the old data here.
    // Afterwards both ids would be the same and a change of club would go unnoticed.
    if (changed->activeGuild.empty() || changed->activeGuild != activeGuild()) forgetMyself();
    // The user already holds the new data when the event goes out, and the old data travels along
    // so that listeners can compare.
    const auto previous = std::exchange(user->guildUserData, changed);
    guildUserDataUpdated.publish({.guildUserData = changed, .previousGuildUserData = previous});
}

// Drops both kept forms of the club first, so a listener that asks again in answer to the event
// does not get the old one. The general event goes out for any club, the second only for the
// player's own.
void GuildService::handleUpdatedGuildData(const GuildData& guild) {
    guildInfoCache->invalidate(guild.guildId);
    guildSummaryCache->invalidate(guild.guildId);
    GuildUpdatedEvent updated;
    updated.guildId = guild.guildId;
    eventBus().Publish(updated);
    if (isUserInGuild() && activeGuild() == guild.guildId) userGuildUpdated.publish({.guildData = guild});
}

// An empty string means no user or no club; callers below test for it before asking the server.
std::string GuildService::activeGuild() const {
    const auto user = userService.getUser();
    return user ? user->guildUserData->activeGuild : "";
}
void GuildService::forgetMyself() {
    if (const auto id = userService.getUserId()) forgetPlayer(*id);
}

// --- to found, join, leave

Promise<> GuildService::checkGuildName(const std::string& name) {
    return ask<CheckGuildNameCommand>({name}).then([] {});
}
Promise<std::string> GuildService::createGuild(const GuildSettings& settings) {
    return ask<CreateGuildCommand>({settings}, &CreateGuildCommand::Result::guildId);
}
Promise<> GuildService::leaveGuild(const std::string& guildId) {
    return ask<LeaveGuildCommand>({guildId}).then([] {});
}
Promise<std::vector<GuildSummary>> GuildService::getOpenGuilds(const GuildSearchParams& terms) {
    return ask<GetOpenGuildsCommand>({terms}, &GetOpenGuildsCommand::Result::guilds);
}
Promise<GuildInfoPointer> GuildService::joinGuild(const std::string& guildId) {
    // Uses the connection directly, so a refusal is thrown with the bare error code as its text
    // and not as a ServiceApiException.
    return connection.runCommand<JoinGuildCommand>({guildId}).then(this, [this](auto& result) -> GuildInfoPointer {
        if (result.exception) throw std::runtime_error(result.exception->errorCode);
        // The answer already contains the club, so it is kept for later calls. They can use it
        // once the club is the active one; until then getGuildInfo drops it and loads again.
        guildInfoCache->set(result.guildInfo->id, result.guildInfo);
        return result.guildInfo;
    });
}
Promise<> GuildService::submitGuildApplication(const std::string& guildId) {
    return ask<SubmitGuildApplicationCommand>({guildId}).then([] {});
}

// --- kept for a while

// The server tells of each change in the player's own club, but of none in others.
Promise<GuildInfoPointer> GuildService::getGuildInfo(const std::string& guildId) {
    if (guildId.empty())
        return Promise<GuildInfoPointer>::rejected(NonFatalException("Can't retrieve GuildInfo for null guildId"));
    // For another club the get below thus has to load again, so its data is fresh but costs a
    // request per call. The player's own club is answered from the cache.
    if (guildId != activeGuild()) guildInfoCache->invalidate(guildId);
    return guildInfoCache->get(guildId).then(this, [](const std::shared_ptr<GuildInfo>& guild) -> GuildInfoPointer {
        // A loaded null is no club; throwing here spares callers of getGuildInfo a check of their
        // own.
        if (!guild) throw NonFatalException("there is no club", RequestFailure("the server has sent none"));
        return guild;
    });
}
Promise<GuildSummary> GuildService::getGuildSummary(const std::string& guildId) {
    if (guildId.empty())
        return Promise<GuildSummary>::rejected(NonFatalException("Can't retrieve GuildSummary for null guildId"));
    return guildSummaryCache->get(guildId);
}
Promise<GuildService::SeasonConfig> GuildService::getGuildSeasonConfigWithGuildSeasonId(const std::string& seasonId) {
    if (seasonId.empty())
        return Promise<SeasonConfig>::rejected(
            NonFatalException("Can't retrieve GuildSeasonConfig for null guildSeasonId"));
    // Configs are looked up by season id, so clubs playing in the same season share one entry.
    return guildSeasonConfigCache->get(seasonId).then(this, [](auto& config) -> SeasonConfig {
        if (!config) throw NonFatalException("there is no season", RequestFailure("the server has sent none"));
        return config;
    });
}
// Goes from the club to its active season and from there to the config. It is rejected if there is
// no club id, no active season or no season id, and also when one of the two lookups fails.
Promise<GuildService::SeasonConfig> GuildService::getGuildSeasonConfigWithGuildId(const std::string& guildId) {
    if (guildId.empty()) return Promise<SeasonConfig>::rejected(NonFatalException("No active guild"));
    return getGuildInfo(guildId).then(this, [this](const GuildInfoPointer& guild) {
        if (!guild->activeSeason || guild->activeSeason->guildSeasonId.empty())
            return Promise<SeasonConfig>::rejected(NonFatalException("No active season"));
        return getGuildSeasonConfigWithGuildSeasonId(guild->activeSeason->guildSeasonId);
    });
}
Promise<std::optional<UserGuildSummary>> GuildService::getUserGuildSummary(const std::string& userId) {
    return userService.getUserSummary(userId).then([](auto& summary) { return summary.userGuildSummary; });
}

// --- in a club

Promise<> GuildService::updateGuildMemberRole(const std::string& userId, GuildRole newRole) {
    // The role is part of what is kept about the club and the member, so both copies are dropped
    // after the server has agreed. A refusal skips this block and leaves them in place.
    return ask<UpdateGuildMemberRoleCommand>({userId, newRole}).then(this, [this, userId] {
        // The player may have left the club while the request was under way; then there is no
        // active club to drop.
        if (!isUserInGuild()) return;
        guildInfoCache->invalidate(activeGuild());
        socialUserService.invalidateSocialUserInfo(userId);
    });
}
Promise<> GuildService::kickGuildMember(const std::string& userId) {
    return ask<KickGuildMemberCommand>({userId}).then(this, [this, userId] {
        if (!isUserInGuild()) return;
        guildInfoCache->invalidate(activeGuild());
        forgetPlayer(userId);
    });
}

// Turns an error code into the ending of a text key. A code that InviteErrorCode does not know
// gives the general "failed", so a new code on the server still leads to a message.
static const char* reasonOf(const std::string& errorCode) {
    using enum GuildService::InviteErrorCode;
    const auto code = enumValue<GuildService::InviteErrorCode>(errorCode);
    if (!code) return "failed";
    switch (*code) {
        case GUILD_FULL: return "unable-full";
        case GUILD_AT_MAX_INVITATIONS: return "unable-limit-reached";
        case PERMISSION_DENIED: return "unable-rank";
        case USER_DISABLED_INVITATIONS: return "unable-disabled";
        case USER_DOES_NOT_MEET_GUILD_DIVISION_REQUIREMENT: return "unable-level";
    }
    return "failed";
}

// Tells the player the outcome itself and resolves to true only if the invitation went out. A
// refusal or a failed request ends as false, not as a rejected promise, so callers need no message
// of their own.
Promise<bool> GuildService::inviteToGuild(const std::string& userId) {
    Promise<bool> invited;
    connection.runCommand<InviteToGuildCommand>({userId})
        .then(this,
              [this, invited](const GuildCommand::Result& result) {
                  // The full key is "message-invite-" and this ending: GUILD_FULL gives
                  // "message-invite-unable-full", and no exception gives "message-invite-success".
                  const std::string outcome = result.exception ? reasonOf(result.exception->errorCode) : "success";
                  // The caller's promise waits until the popup is finished. The outcome is copied
                  // into the last lambda because the server's answer need not exist by then.
                  UIManager::instance()
                      ->openGenericPopup(translate("guilds", "message-invite-pop-title"),
                                         translate("guilds", "message-invite-" + outcome), false)
                      .finally(this, [invited, isDone = !result.exception] { invited.resolve(isDone); });
              })
        .catchError(this, [invited](const Failure& failure) {
            tellFailure(failure);
            invited.resolve(false);
        });
    return invited;
}

Promise<> GuildService::resolveGuildInvitation(const std::string& guildId, bool accepted) {
    // Declining changes nothing that is kept. Accepting changes both the player and the club, so
    // both are forgotten.
    return ask<ResolveGuildInvitationCommand>({guildId, accepted}).then(this, [this, guildId, accepted] {
        if (!accepted) return;
        forgetMyself();
        guildInfoCache->invalidate(guildId);
    });
}
Promise<> GuildService::resolveGuildApplication(const std::string& userId, bool accepted) {
    return ask<ResolveGuildApplicationCommand>({userId, accepted}).then(this, [this, userId, accepted] {
        // Only the applicant is forgotten here; the kept copy of the club is left to the server's
        // push.
        if (accepted) forgetPlayer(userId);
    });
}
Promise<> GuildService::modifyGuildSettings(const GuildSettings& settings) {
    // The command needs a club id, which a player without a club cannot supply, so this is
    // rejected before a request is made.
    if (!isUserInGuild()) return Promise<>::rejected(NonFatalException("User is not in a guild."));
    return ask<ModifyGuildSettingsCommand>({activeGuild(), settings}).then([] {});
}
Promise<> GuildService::sendGuildMessage(const std::string& text) {
    return ask<SendGuildMessageCommand>({text}).then([] {});
}
Promise<> GuildService::dismissGuildMessage(const std::string& messageId) {
    return ask<DismissGuildMessageCommand>({messageId}).then([] {});
}

// --- the last visit

void GuildService::saveGuildSnapshot(const GuildInfo* guild) {
    auto& preferences = World::current().part<Preferences>();
    if (!guild || !guild->activeSeason) {
        preferences.remove(snapshotKey);
    } else {
        const Season& season = *guild->activeSeason;
        GuildSnapshot snapshot{season.guildSeasonId, guild->id, season.division, {}};
        for (auto& member : guild->members)
            snapshot.members.push_back({member.userId, season.getClubPointsForUser(member.userId)});
        // Sorted upwards and then reversed, which puts the most points first and turns equal
        // members round: A 5, B 9, C 5 become B 9, C 5, A 5.
        std::ranges::stable_sort(snapshot.members, {}, &GuildSnapshot::SnapshotMember::points);
        std::ranges::reverse(snapshot.members);
        preferences.set(snapshotKey, writeJson(snapshot));
    }
    // Needed after removing as well as after setting, so it stands behind both branches.
    preferences.save();
}
std::optional<GuildSnapshot> GuildService::getGuildSnapshot() const {
    return World::current().part<Preferences>().record<GuildSnapshot>(snapshotKey);
}

// --- boards

Promise<std::string> GuildService::getGuildSeasonId() {
    return ask<GetGuildSeasonIdCommand>({}, &GetGuildSeasonIdCommand::Result::guildSeasonId);
}
Promise<std::vector<GuildSeasonCohort::LeaderboardEntry>> GuildService::getGuildSeasonCohortLeaderboard(
    const std::string& cohortId, GuildSeasonStage stage) {
    return ask<GetGuildSeasonCohortLeaderboardCommand>({cohortId, stage},
                                                       &GetGuildSeasonCohortLeaderboardCommand::Result::leaderboard);
}
Promise<GuildSeasonCohortInfo> GuildService::getGuildSeasonCohortInfo(const std::string& cohortId) {
    return ask<GetGuildSeasonCohortInfoCommand>({cohortId}).then([](auto& result) {
        return GuildSeasonCohortInfo{result.division, result.guilds};
    });
}
Promise<std::vector<GuildLeaderboardEntry>> GuildService::getGuildLeaderboardEntries(
    LeaderboardScope scope, const std::string& seasonId, const std::vector<std::string>& guildIds) {
    return ask<GetGuildLeaderboardEntryCommand>({scope, seasonId, guildIds},
                                                &GetGuildLeaderboardEntryCommand::Result::entries);
}
Promise<GuildLeaderboardResult> GuildService::getGuildLeaderboard(LeaderboardScope scope, const std::string& seasonId,
                                                                  const std::string& guildId) {
    // The empty division asks for a board that is not limited to one.
    return runGetGuildLeaderboardCommand(scope, seasonId, {}, guildId);
}
Promise<GuildLeaderboardResult> GuildService::getGuildDivisionLeaderboard(const std::string& seasonId,
                                                                          GuildSeasonDivision division,
                                                                          const std::string& guildId) {
    // A division's board exists here only for a season, so the scope is fixed and not left to the
    // caller.
    return runGetGuildLeaderboardCommand(LeaderboardScope::SEASON, seasonId, division, guildId);
}
Promise<GuildLeaderboardResult> GuildService::runGetGuildLeaderboardCommand(LeaderboardScope scope,
                                                                            const std::string& seasonId,
                                                                            std::optional<GuildSeasonDivision> division,
                                                                            const std::string& guildId) {
    // The braces follow the order of members in Params. Both ids are strings, so exchanging them
    // would compile and ask for the wrong board.
    return ask<GetGuildLeaderboardCommand>({scope, seasonId, division, guildId}).then([](auto& result) {
        return GuildLeaderboardResult{result.topEntries, result.userLocalEntries, result.totalEntries};
    });
}

}
