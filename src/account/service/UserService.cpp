/*
 * Signs the player in and keeps the player's data current afterwards. A login runs in two steps,
 * the command and then the social profile, and both report to one shared promise. Later changes
 * arrive as sideband data, are applied to currentUser in place, and are then announced to
 * subscribers. Currency changes also go to analytics, for which the balance must be read before a
 * change is applied. Summaries of users come from a cache that gathers requests into batches.
 */
#include "account/service/UserService.h"

#include "account/AuthServiceApi.h"
#include "account/UserCommands.h"
#include "analytics/AnalyticsUtils.h"
#include "assets/AssetManager.h"
#include "core/CrashManager.h"
#include "core/Log.h"
#include "core/services/ServiceLocator.h"
#include "core/time/TimeUtil.h"
#include "features/progression/RewardSeasonServiceApi.h"
#include "features/social/SocialUserServiceApi.h"
#include "models/GameDataServiceApi.h"
#include "models/PlayerFacts.h"

namespace Game {

static constexpr auto summaryLifetime = std::chrono::minutes(5);
// The first limits how many summaries stay in memory, the second how many ids go into one command.
static constexpr int mostSummaries = 100, mostInBatch = 8;
static constexpr float batchDelay = 0.2f;  // seconds

UserService::UserService() : connection(getService<ConnectionServiceApi>()) {
    eventBus().Subscribe<ServerTimeOffsetUpdatedEvent>(this, [](const ServerTimeOffsetUpdatedEvent& event) {
        TimeUtil::setCurrentServerTimeOffsetAndLatency(event.serverTimeOffset, event.roundTripLatency);
    });
    EventHub::instance()->subscribe<SidebandDataUpdatedEvent>(this, [this](const SidebandDataUpdatedEvent& event) {
        // Before the login there is no document to apply a change to, so such data is dropped.
        if (event.sidebandData && currentUser) handleSidebandData(*event.sidebandData);
    });
    // Pushes from the server are handed on as sideband data, as the login does with its
    // notification data, so that changes are not applied here in a second way.
    connection.serverProxy()->topic<UserTopic>().subscribe<UserStateUpdatedMessage>(
        this,
        [this](const UserStateUpdatedMessage& push) { connection.serverProxy()->publishSidebandData(push.sideband); });
}

// Builds the cache while this object is still being constructed. The loader only captures this and
// uses the connection later, when summaries are asked for.
std::unique_ptr<ICache<std::string, UserSummary>> UserService::summaryCache() {
    using Loader = BatchLoader<std::string, UserSummary>;
    auto fetch = [this](const Loader::Keys& ids, Promise<Loader::Values> values) {
        UserSummaryCommand::Params asked;
        for (auto& id : ids) asked.userIds.push_back(id);
        connection.runCommand<UserSummaryCommand>(asked)
            .then(this, [values](const UserSummaryCommand::Result& result) { values.resolve(result.userSummaries); })
            .catchError(this, [values](const Failure& failure) { values.reject(failure); });
    };
    return CacheBuilder<std::string, UserSummary>()
        .setBatchLoader(std::move(fetch), batchDelay, mostInBatch)
        .setMaxTimeToLive(summaryLifetime)
        .setEvictionPolicy(LRU_POLICY<std::string, UserSummary>(mostSummaries))
        .retryFailures()
        .build();
}

// --- login

Promise<UserLoginData> UserService::loginUser(const std::optional<std::string>& referralCode) {
    // A login that is running or has succeeded is shared by all callers. Only a rejected one is
    // replaced by a new attempt.
    if (userPromise && !userPromise->isRejected()) return *userPromise;
    // The promise has to exist before login is called, because both callbacks below settle it.
    userPromise.emplace("login");
    login(referralCode)
        .then(this, [this](const UserLoginData& data) { userPromise->resolve(data); })
        .catchError(this, [this](const Failure& failure) { handleLoginFailure(failure); });
    return *userPromise;
}

// The shared reply carries the result of the command over to the second step, which needs the
// verification code and the maintenance window from it.
Promise<UserLoginData> UserService::login(const std::optional<std::string>& referralCode) {
    using Reply = UserLoginCommand::Result;
    auto reply = std::make_shared<Reply>();
    return connection.runCommand<UserLoginCommand>({referralCode})
        .then(this,
              [this, reply](const Reply& result) {
                  *reply = result;
                  // Exceptions in either step end in handleLoginFailure, through catchError in
                  // loginUser.
                  if (!result.user) throw std::runtime_error("The login brought no player");
                  // From here on getUser returns the player, although the login promise is still
                  // open until the profile has arrived.
                  User& user = *(currentUser = result.user);
                  user.isNewUser = result.isNewUser;
                  user.forcingFtueMatchId = result.forcingFtueMatchId;
                  user.makeMissingRecords();
                  World::current().part<TargetedAdsConsentCode>() = result.targetedAdsConsentCode;
                  if (result.resetCache && AssetManager::instance()) AssetManager::instance()->deleteDownloadedAssets();
                  SidebandData reminders;
                  reminders.notificationData = result.userNotificationData;
                  // Published after currentUser is set, since sideband data without a player is
                  // ignored.
                  connection.serverProxy()->publishSidebandData(std::make_shared<SidebandData>(std::move(reminders)));
                  // The name is not known yet. The placeholder marks crashes that happen before
                  // the second step replaces it.
                  CrashManager::setUsername(user.id, "**retrieving**");
                  CrashManager::leaveBreadcrumb("user logged in '" + user.id + "'");
                  return getService<SocialUserServiceApi>().getMySocialUserInfo();
              })
        .then(this, [this, reply](const Pair<std::optional<SocialUserInfo>, NetworkIdentity>& info) {
            // A profile without a name fails the whole login, even though the command itself has
            // succeeded.
            if (!info.first || info.first->name.empty()) throw std::runtime_error("Social user info not found");
            User& user = *reply->user;
            user.username = info.first->name;
            user.profilePicURL = info.first->imageUrl;
            CrashManager::setUsername(user.id, user.username);
            connection.setMaintenanceWindowId(reply->maintenanceWindowId);
            // Gives the auth service the id and the server's code, from which it rebuilds the
            // state of a phone verification.
            getService<AuthServiceApi>().setUserAccountVerificationStatus(user.id, reply->accountVerificationStatus);
            return UserLoginData{reply->user};
        });
}

// For these errors a fatal message is shown. The player stays signed in, because the account itself has not failed.
static bool isToldElsewhere(const RequestException* failure) {
    using enum RequestErrorCode;
    // There is no RequestException if the failure is of another kind, such as the missing name
    // above.
    if (!failure) return false;
    switch (failure->errorCode) {
        case BACKEND_UNAVAILABLE:
        case USER_SUSPENDED:
        case MAINTENANCE_MODE:
        case TOTAL_USER_LIMIT_EXCEEDED:
        case UPGRADE_REQUIRED:
        case VERSION_NOT_SUPPORTED: return true;
        default: return false;
    }
}

// Separates three cases. Errors that are told elsewhere only set the flag, SERVICE_ERROR changes
// nothing, and the rest, a missing profile for example, sign the player out.
void UserService::handleLoginFailure(const Failure& failure) {
    LOG_ERROR("handleLoginFailure. ex: " + failure.message());
    const auto* refused = failure.as<RequestException>();
    const bool isServersFault = refused && refused->errorCode == RequestErrorCode::SERVICE_ERROR;
    if (isToldElsewhere(refused))
        handlingLoginError = true;
    else if (!isServersFault)  // the account has not failed: a new start signs in again
        getService<AuthServiceApi>().logout(AfterLogout::StayHere);
    // Rejecting comes last, so that whoever reacts to it finds the flag set or the logout already
    // asked for. It also lets loginUser try again.
    userPromise->reject(failure);
}

// The login does not call this itself. The flag is set before publishing, because loggedIn tells
// its state only once the flag is true.
void UserService::finalizeLogin() {
    isLoginFinal = true;
    loggedIn.publish({.user = currentUser});
    consentStateUpdated.publishState();
}

// --- changes to the document

void UserService::handleSidebandData(const SidebandData& sideband) {
    // A copy of the balances, taken first because applySideband changes the document in place.
    const Wallet before = wallet();
    applySideband(*currentUser, sideband);
    if (sideband.globalProgress) walletChanged(before);
    if (sideband.pinsEarned) pinsEarnedUpdated.publishState();
    if (sideband.targetedAdsConsentState) consentStateUpdated.publishState();
    // The cached summary of this player may show values from before the change.
    invalidateUserSummaryCache(currentUser->id);
}

// Wraps the progress as sideband data, so that it is applied by the same code as a change from the
// server.
void UserService::handleGlobalProgressSidebandData(const GlobalProgress& globalProgress) {
    if (!currentUser) return;
    const Wallet before = wallet();
    SidebandData change;
    change.globalProgress = std::make_shared<GlobalProgress>(globalProgress);
    applySideband(*currentUser, change);
    walletChanged(before);
}

// Needs a player; callers check currentUser first.
UserService::Wallet UserService::wallet() const {
    return {currentUser->globalProgress->premium, currentUser->globalProgress->virtualCoins};
}

// Subscribers are told of each new progress, but analytics only of a changed balance. Premium
// going from 50 to 30 posts a flow of -20 and, being a drop, also the event for spending.
void UserService::walletChanged(const Wallet& before) {
    globalProgressUpdated.publishState();
    const Wallet now = wallet();
    if (now.premium == before.premium && now.virtualCoins == before.virtualCoins) return;
    AnalyticsUtils::post("currency-flow-client", {{"PREMIUM_CURRENCY_FLOW", now.premium - before.premium},
                                                  {"VIRTUAL_CURRENCY_FLOW", now.virtualCoins - before.virtualCoins},
                                                  {"WALLET_PC", now.premium},
                                                  {"WALLET_VC", now.virtualCoins}});
    if (now.premium < before.premium) AnalyticsUtils::sendOneTimeEventIfNecessary("spent-premium-currency-1");
}

// Gives 0 both without a player and for a currency that has no balance in the progress.
std::int64_t UserService::getCurrency(CurrencyType currency) const {
    if (!currentUser) return 0;
    const std::int64_t* balance = findBalance(*currentUser->globalProgress, currency);
    return balance ? *balance : 0;
}

// --- the season pass

bool UserService::hasSeasonPass() const { return currentUser && Game::hasSeasonPass(*currentUser); }

// Takes the getter as a pointer to a member, so that both perks share the check for a missing
// service. The multiplier is then 1.
static float perkMultiplier(float (RewardSeasonServiceApi::*of)() const) {
    const auto* season = serviceIfAny<RewardSeasonServiceApi>();
    return season ? (season->*of)() : 1;
}

int UserService::getPinsRequired() const {
    const int required = getService<GameDataServiceApi>().getCachedGlobalGameData()->pinsEarnedRequired();
    return hasSeasonPass() ? pinsWithPass(required, perkMultiplier(&RewardSeasonServiceApi::getPinPerkMult)) : required;
}

Duration UserService::getDurationToOpenBag(Duration standard) const {
    if (!hasSeasonPass()) return standard;
    return bagWaitWithPass(standard, perkMultiplier(&RewardSeasonServiceApi::getOpenBagPerkMult));
}

// --- requests

void UserGameState::describe(Fields<UserGameState>& f) {
    using S = UserGameState;
    f("userId", &S::userId), f("socialInfo", &S::socialInfo), f("networkIdentity", &S::networkIdentity);
    f("trophies", &S::trophies), f("coins", &S::coins), f("premium", &S::premium), f("maxTour", &S::maxTour);
    f("createTime", &S::createTime), f("lastLoginTime", &S::lastLoginTime), f("dateJoined", &S::dateJoined);
}

Promise<std::vector<UserGameState>> UserService::getUserGameStates(const std::vector<NetworkIdentity>& identities) {
    return getService<RequestServiceApi>()
        .sendRequest<GameStatesRequest>({identities})
        .then(this, [](const GameStatesRequest::Result& result) { return result.userGameStates; });
}

Promise<bool> UserService::updateClientSettings(std::shared_ptr<GlobalSettings> settings) {
    return connection.runCommand<UpdateClientSettingsCommand>({settings}).then(this, [this, settings] {
        // Subscribers hear of the settings only after the server has answered, and get the same
        // object that the caller passed in.
        globalSettingsUpdated.publish({.globalSettings = settings});
        return true;
    });
}

Promise<> UserService::updateTargetedAdsConsentState(bool allow, SeenConsentQuestion seen) {
    return connection.runCommand<UpdateTargetedAdsConsentStateCommand>({allow, seen == SeenConsentQuestion::Yes})
        .then(this, [this, allow] {
            // The player may be missing when the reply comes, so the document is changed only if
            // there is one.
            if (currentUser) currentUser->targetedAdsConsentState->allow = allow;
            // Clears the code that the login reply has put there, now that the player has
            // answered.
            World::current().part<TargetedAdsConsentCode>() = {};
        });
}

}
