/*
 * Connects the game to the social network's library on the device: signing in and out, profiles,
 * pictures, friends, invitations and the consent to tracking. A sign-in ends in finishLogin, which
 * trades the network's token for a second one through AuthServiceApi and returns both. Profiles,
 * pictures and friends are fetched by the load functions, each behind a cache that is keyed by the
 * user's id. The library starts on its own time, so sdkStarted catches up on what had to wait. Who
 * is signed in is asked of the library each time and not stored here.
 */
#include "account/networks/DeviceFacebookService.h"

#include "account/AuthServiceApi.h"
#include "core/AnalyticsServiceApi.h"
#include "core/Log.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "debug/DebugServiceApi.h"
#include "engine/files/Preferences.h"
#include "engine/text/PlainText.h"
#include "features/social/FriendServiceApi.h"

namespace Game {

// These limits hold for each of the three caches separately.
static constexpr auto profileLifetime = std::chrono::minutes(60);
static constexpr int mostProfiles = 100;
static const std::vector<std::string> FACEBOOK_READ_PERMISSIONS{"public_profile", "user_friends"};

namespace {

// Offers the friends on this network to the friends feature. It holds only a Ref to the service,
// so once the service has gone it reports itself as disabled.
class FacebookFriendsProvider final : public Object, public FriendsProvider {
public:
    explicit FacebookFriendsProvider(Ref<DeviceFacebookService> service) : facebookService(service) {}
    SNID getSocialNetwork() const override { return SNID::FACEBOOK; }
    bool isEnabled() const override { return facebookService && facebookService->isLoggedIn({}); }
    Promise<std::vector<SocialNetworkFriendInfo>> getSocialNetworkFriends() override {
        using Friends = std::vector<SocialNetworkFriendInfo>;
        // A player who is not signed in simply has no friends here. getUserFriends would reject
        // instead.
        if (!isEnabled()) return Promise<Friends>::resolved();
        return facebookService->getUserFriends().then(this, [](const std::vector<FacebookSocialUser>& users) {
            Friends friends;
            for (auto& user : users) friends.push_back({{SNID::FACEBOOK, user.socialId}, user.fullName, user.imageUrl});
            return friends;
        });
    }

private:
    Ref<DeviceFacebookService> facebookService;
};

}

// Builds a cache that calls the given member function for an id it does not have. That function
// must settle the promise it receives. The loader holds a plain `this`, so the cache must not
// outlive the service.
template <class T>
DeviceFacebookService::Cache<T> DeviceFacebookService::cacheOf(void (DeviceFacebookService::*load)(const std::string&,
                                                                                                   Promise<T>)) {
    return CacheBuilder<std::string, T>()
        .setValueLoader([this, load](const std::string& id, Promise<T> promise) { (this->*load)(id, promise); })
        .setMaxTimeToLive(profileLifetime)
        .setEvictionPolicy(LRU_POLICY<std::string, T>(mostProfiles))
        .retryFailures()
        .build();
}

DeviceFacebookService::DeviceFacebookService(std::shared_ptr<SocialNetworkSdk> library)
    : sdk(std::move(library)),
      socialUserCache(cacheOf(&DeviceFacebookService::loadSocialUser)),
      imageUrlCache(cacheOf(&DeviceFacebookService::loadImageUrl)),
      userFriendsCache(cacheOf(&DeviceFacebookService::loadUserFriends)) {
    // Subscribes before the library is started, so that an answer given during the start is not
    // missed.
    sdk->consentAnswered.subscribe(this, [this](SocialNetworkSdk::TrackingConsent consent) { takeConsent(consent); });
    if (auto* friends = serviceIfAny<FriendServiceApi>())
        friends->registerProvider(std::make_shared<FacebookFriendsProvider>(this));
    // The library may already be running when this service is created. Then there is no start to
    // wait for.
    if (sdk->isInitialized())
        sdkStarted();
    else
        sdk->initialize([self = Ref<DeviceFacebookService>(this)] {
            if (self) self->sdkStarted();
        });
}

// Runs when the start is over, whether it worked or not. isSdkReady is resolved in both cases, so
// code that waits for it does not hang after a failure and still has to check isInitialized.
void DeviceFacebookService::sdkStarted() {
    if (sdk->isInitialized()) {
        sdk->activateApp();
        appEventActivatedApp();
    } else {
        LOG_WARNING("The social network's library failed to start");
    }
    if (waitingConsent) takeConsent(*waitingConsent);
    isSdkReady.resolveIfPending();
}

// The player may answer before the library has started. The answer then waits for it.
void DeviceFacebookService::takeConsent(SocialNetworkSdk::TrackingConsent consent) {
    using enum SocialNetworkSdk::TrackingConsent;
    LOG_INFO("tracking consent: " + std::string(enumText(consent)) +
             (sdk->isInitialized() ? "" : ", for when the social network's library has started"));
    waitingConsent = consent;
    // Only a clear yes or no is passed on; anything else stays in waitingConsent. If Authorized
    // arrives before the start, it is kept here, and sdkStarted calls this function again, which
    // then sets the tracking to true and clears the waiting answer.
    if (!sdk->isInitialized() || (consent != Denied && consent != Authorized)) return;
    sdk->setAdvertiserTracking(consent == Authorized);
    waitingConsent.reset();
}

bool DeviceFacebookService::isLoggedIn(const std::optional<std::string>& facebookUserId) const {
    const auto user = sdk->signedInUser();
    // Without an id, any signed-in user will do. With one, it must be the same user.
    return user && (!facebookUserId || user->userId == *facebookUserId);
}

std::optional<FBAuthInfo> DeviceFacebookService::getLoggedInUser() {
    const auto user = sdk->signedInUser();
    if (!user) return std::nullopt;
    // Splits the expiry into its day and the time since that day began. The text puts the day
    // before the month: 7:08:09 on 5 March 2030 becomes "05/03/2030 07:08:09".
    const auto day = std::chrono::floor<std::chrono::days>(user->expiry);
    const std::chrono::year_month_day date(day);
    const std::chrono::hh_mm_ss time(std::chrono::floor<std::chrono::seconds>(user->expiry - day));
    return FBAuthInfo{
        .userId = user->userId,
        .authToken = user->text,
        .expirationTimeStamp =
            formatted("%02u/%02u/%04d %02d:%02d:%02d", unsigned(date.day()), unsigned(date.month()), int(date.year()),
                      int(time.hours().count()), int(time.minutes().count()), int(time.seconds().count())),
        .secondaryToken = secondaryToken};
}

// An old sign-in may have expired. Asking for the profile shows whether it has.
Promise<FBAuthInfo> DeviceFacebookService::login() {
    const auto user = sdk->signedInUser();
    if (!user) return signInAnew();
    Promise<FBAuthInfo> result;
    getSocialUser(user->userId)
        .then(this, [this, result](const FacebookSocialUser&) { result.follow(finishLogin()); })
        .catchError(this, [this, result] { result.follow(signInAnew()); });
    return result;
}

Promise<FBAuthInfo> DeviceFacebookService::signInAnew() {
    Promise<FBAuthInfo> result;
    sdk->signIn(FACEBOOK_READ_PERMISSIONS, [self = Ref<DeviceFacebookService>(this),
                                            result](const SocialNetworkSdk::SignInAnswer& answer) {
        if (!self) return;
        // Cancelling is the player's choice, so it is rejected with the milder kind of exception.
        if (answer.isCancelled) return result.reject(NonFatalException("User cancelled"));
        // The error text is only logged. Whether the sign-in worked is decided by finishLogin,
        // which looks for a signed-in user.
        if (auto* debug = serviceIfAny<DebugServiceApi>(); debug && !answer.error.empty())
            debug->serverLog("connectToFacebook exception:  login failed: result.Error = '" + answer.error + "'");
        result.follow(self->finishLogin());
    });
    return result;
}

// The sign-in also counts if the server gives no token of its own.
Promise<FBAuthInfo> DeviceFacebookService::finishLogin() {
    const auto user = getLoggedInUser();
    if (!user)
        return Promise<FBAuthInfo>::rejected(std::runtime_error("FacebookService:finishLogin - failed (unknown)"));
    const AuthCredentials credentials{SNID::FACEBOOK, user->userId, user->authToken};
    Promise<FBAuthInfo> result;
    // The order of the chain matters: catchError stands before the last step, so that step runs
    // after a success and after a failure. After a failure, secondaryToken keeps the value it had.
    getService<AuthServiceApi>()
        .upgradeAuthCredentials(credentials)
        .then(this, [this](const AuthCredentials& upgraded) { secondaryToken = upgraded.token; })
        .catchError(this, [] { LOG_WARNING("FacebookService:finishLogin - failed upgrading credentials"); })
        .then(this, [this, result] {
            // Asked again, because the player may have signed out during the request, and because
            // the result should contain the new secondaryToken.
            const auto signedIn = getLoggedInUser();
            if (signedIn)
                result.resolve(*signedIn);
            else
                result.reject(std::runtime_error("The player signed out of the social network meanwhile"));
        });
    return result;
}

Promise<> DeviceFacebookService::logout() {
    auto& store = World::current().part<CredentialStore>();
    // Empties the stored entries of a sign-in, and writes only where there is something to empty.
    for (const char* key : {"FBaccessToken", "FBtokenExpiry", "FBuserId"})
        if (!store.get(key).empty()) store.set(key, "");
    if (sdk->signedInUser()) sdk->signOut();
    // Otherwise the next user's FBAuthInfo could carry this user's token if their own upgrade
    // failed.
    secondaryToken.reset();
    return Promise<>::resolved();
}

// Takes two steps: for the id "42" it queries "/42" for the name and then gets the picture's
// address through getImageUrl. The profile is resolved only when both are there, so a failure of
// the picture fails the whole profile.
void DeviceFacebookService::loadSocialUser(const std::string& id, Promise<FacebookSocialUser> promise) {
    if (id.empty()) return promise.reject(std::runtime_error("FacebookService: Invalid facebook id"));
    auto answer = [self = Ref<DeviceFacebookService>(this), id, promise](const std::string& error, const Json& result) {
        if (!self) return;
        if (!error.empty())
            return promise.reject(
                std::runtime_error("Failed to get social details from facebook for " + id + " error = " + error));
        // A profile without a name is still usable and gets a substitute.
        const std::string name = result["name"].asText(UNKNOWN_NAME);
        self->getImageUrl(id)
            .then(self.get(),
                  [id, name, promise](const std::string& url) {
                      promise.resolve(FacebookSocialUser{id, name, url});
                  })
            .catchError(self.get(), [promise](const Failure& failure) {
                LOG_ERROR("error trying to get social info from FB. ex = " + failure.message());
                promise.reject(failure);
            });
    };
    sdk->query("/" + id, {}, std::move(answer));
}

void DeviceFacebookService::loadImageUrl(const std::string& id, Promise<std::string> promise) {
    if (id.empty()) return promise.reject(std::runtime_error("FacebookService: Invalid facebook id"));
    // With redirect set to false, the network answers with JSON that contains the picture's
    // address. Otherwise it would redirect to the picture itself.
    sdk->query("/" + id + "/picture", {{"width", "256"}, {"height", "256"}, {"redirect", "false"}},
               [promise](const std::string& error, const Json& result) {
                   if (error.empty())
                       promise.resolve(result["data"]["url"].asText());
                   else
                       promise.reject(std::runtime_error("Failed to get image from facebook. error = " + error));
               });
}

// The network always answers for the user who is signed in. The id only keeps the answers apart.
void DeviceFacebookService::loadUserFriends(const std::string& id, Promise<std::vector<FacebookSocialUser>> promise) {
    auto answer = [id, promise](const std::string& error, const Json& result) {
        if (!error.empty())
            return promise.reject(
                std::runtime_error("Failed to get user friends from facebook for user: " + id + " error = " + error));
        // Each entry already brings its picture, so no further query per friend is needed.
        std::vector<FacebookSocialUser> friends;
        const Json& people = result["data"];
        for (std::size_t i = 0; i < people.size(); ++i)
            friends.push_back(
                {people[i]["id"].asText(), people[i]["name"].asText(), people[i]["picture"]["data"]["url"].asText()});
        LOG_INFO("friends on the social network: " + std::to_string(friends.size()));
        promise.resolve(std::move(friends));
    };
    // One query has to bring the whole list: no further pages are requested, so MAX_FRIENDS is
    // also the most that can be returned.
    sdk->query("/me/friends?fields=name,id,picture&limit=" + std::to_string(MAX_FRIENDS), {}, std::move(answer));
}

Promise<std::vector<FacebookSocialUser>> DeviceFacebookService::getUserFriends() {
    const auto user = sdk->signedInUser();
    // The signed-in user's id is the key, so after a change of user the former user's friends are
    // not returned from the cache.
    if (user) return userFriendsCache->get(user->userId);
    return Promise<std::vector<FacebookSocialUser>>::rejected(std::runtime_error("Not connected to Facebook"));
}

Promise<std::vector<std::string>> DeviceFacebookService::inviteFriends(
    const std::optional<std::vector<FacebookSocialUser>>& users) {
    AnalyticsUtils::post("click-invite-friends");
    SocialNetworkSdk::AppRequest request{.message = translate("social", "fb-invite-friends-body"),
                                         .title = translate("social", "fb-invite-friends-title"),
                                         .data = users ? "invitereward" : "sentReferralReward"};
    // With a list, the request goes to exactly these people. Without one, the dialog offers people
    // who do not have the app yet. An empty list counts as given, so it sets neither recipients
    // nor a filter.
    if (users)
        for (auto& user : *users) request.recipients.push_back(user.socialId);
    else
        request.filters = {"app_non_users"};

    Promise<std::vector<std::string>> invited;
    sdk->openAppRequest(request, [invited](const Json& result) {
        std::vector<std::string> ids;
        const Json& to = result["to"];
        // The ids come either as a JSON list or as one text with commas. The loop over `to`
        // handles the list and the one after it the text.
        const bool isList = to.as<Json::List>() != nullptr;
        for (std::size_t i = 0; i < to.size(); ++i) ids.push_back(to[i].asText());
        std::string text = isList ? "" : to.asText();
        // Cuts off one id per round. "12,34" gives "12" and leaves "34"; then no comma is found,
        // so "34" is taken whole and the empty text ends the loop.
        for (std::size_t end; !text.empty(); text = end == text.npos ? "" : text.substr(end + 1))
            ids.push_back(text.substr(0, end = text.find(',')));
        // No ids in either form means that the player closed the dialog without inviting anyone.
        if (ids.empty()) return invited.reject(NonFatalException("User Cancelled"));
        // If the ids come as a single text, the dialog has already told the network about them.
        if (auto* referrals = serviceIfAny<ReferralServiceApi>(); referrals && isList) referrals->sendReferUsers(ids);
        AnalyticsUtils::post("social-flow",
                             {{"CONTEXT", "invite"}, {"FLOW_DIRECTION", "sent"}, {"ITEM_COUNT", ids.size()}});
        // Comes last, because moving the ids empties the list that the lines above still count and
        // send.
        invited.resolve(std::move(ids));
    });
    return invited;
}

}
