#include "account/server/AccountPage.h"

#include "account/ResetUser.h"
#include "account/UserCommands.h"
#include "account/server/Newcomers.h"
#include "account/server/ReplacedPictures.h"
#include "account/service/AuthCommands.h"
#include "account/service/BootService.h"
#include "account/service/DeletionService.h"
#include "core/text/Guid.h"
#include "engine/text/Digest.h"
#include "engine/text/PlainText.h"
#include "features/equipment/DefaultInventory.h"
#include "features/store/MysteryBoxUserData.h"
#include "features/store/server/Rewards.h"
#include "net/services/server/Maintenance.h"
#include "server/GameDataPage.h"
#include "server/OneByOne.h"
#include "server/Testers.h"

namespace Game {

void Account::describe(Fields<Account>& f) {
    f("phoneNumber", &Account::phoneNumber), f("logins", &Account::logins);
    f("deletionTime", &Account::deletionTime);
}
void NetworkLogin::describe(Fields<NetworkLogin>& f) { f("playerId", &NetworkLogin::playerId); }
void NetworkTokens::describe(Fields<NetworkTokens>& f) { f("userIds", &NetworkTokens::userIds); }

std::string loginName(SNID network, const std::string& networkUserId) {
    return std::string(enumText(network)) + " " + networkUserId;
}
std::string guestLoginName(const std::string& token) { return loginName(SNID::ANONYMOUS_DEVICE, sha256(token)); }

void addLogin(GameServer& server, ServerPlayer& player, const std::string& loginName) {
    server.shared().change<NetworkLogin>(loginName).playerId = player.id;
    auto& logins = player.change<Account>().logins;
    if (!std::ranges::count(logins, loginName)) logins.push_back(loginName);
}

namespace {

// A token that this server has issued to a network's user. Its record is named by the hash of the token.
struct IssuedToken {
    std::string networkUserId;
    static void describe(Fields<IssuedToken>& f) { f("networkUserId", &IssuedToken::networkUserId); }
};

constexpr std::size_t mostTokens = 20;  // for each user of a network: their devices, and lost ones
struct TokensOfUser {                   // names of the token records, the oldest first
    std::vector<std::string> names;
    static void describe(Fields<TokensOfUser>& f) { f("names", &TokensOfUser::names); }
};

// The network's user to whom a token belongs. The token is the network's own, or one that this server issued for it.
std::optional<std::string> networkUserOf(GameServer& server, SNID network, const std::string& token) {
    const std::string& issued = server.shared().get<IssuedToken>(loginName(network, sha256(token))).networkUserId;
    if (!issued.empty()) return issued;
    const std::string* user = server.shared().get<NetworkTokens>().userIds.get(token);
    return user ? std::optional(*user) : std::nullopt;
}

// The name of the login that a client proves by its token. Other ids that the client sends do not count.
std::optional<std::string> provenLogin(GameServer& server, const HttpHeaders& client) {
    const std::string *network = client.find("network-id"), *token = client.find("authorization");
    const auto snid = network ? enumValue<SNID>(*network) : std::nullopt;
    if (!snid || !token || token->empty()) return std::nullopt;
    if (*snid == SNID::ANONYMOUS_DEVICE) return guestLoginName(*token);
    const auto user = networkUserOf(server, *snid, *token);
    return user ? std::optional(loginName(*snid, *user)) : std::nullopt;
}

}

ServerPlayer* signedInPlayer(GameServer& server, const HttpHeaders& client) {
    const auto login = provenLogin(server, client);
    return login ? server.findPlayer(server.shared().get<NetworkLogin>(*login).playerId) : nullptr;
}

std::string pictureAddress(const ServerCall& call, const std::string& path) {
    const std::string* host = call.client.find("host");
    return path.empty() ? path : "http://" + (host ? *host : "127.0.0.1") + path;
}

namespace {

constexpr Duration timeToChangeOnesMind = std::chrono::days(30);
constexpr std::int64_t firstCoins = 1000, firstGems = 50;

struct AccountCount {
    int made = 0;
    static void describe(Fields<AccountCount>& f) { f("made", &AccountCount::made); }
};

// What the host wants accepted before anybody plays, as the game data's `termsToAccept` names it: another name asks
// everybody again.
struct AcceptedTerms {
    std::string name;
    std::string asked;  // at the last sign-in; empty when they were accepted before
    static void describe(Fields<AcceptedTerms>& f) {
        f("name", &AcceptedTerms::name), f("asked", &AcceptedTerms::asked);
    }
};
std::string termsToAccept(GameServer& server) { return gameDataOf(server).getSetting("termsToAccept").value_or(""); }

// The host says which law holds for advertising that is chosen for a player. By the usual one they are asked before;
// by the CCPA they can refuse it in the settings.
void followLaw(ServerCall& call) {
    const bool isCcpa = isSameWord(gameDataOf(call.server).getSetting("advertisingLaw").value_or(""), "CCPA");
    const auto& known = call.player.get<User>().targetedAdsConsentState;
    if (known && (isCcpa ? known->requiresCCPAPolicy : known->requiresGDPRPolicy)) return;
    auto& consent = call.player.change<User>().targetedAdsConsentState;
    if (!consent) consent = std::make_shared<TargetedAdsConsentState>();
    consent->requiresCCPAPolicy = isCcpa, consent->requiresGDPRPolicy = !isCcpa;
    consent->requiresGDPRModal = !isCcpa && !consent->allow;
}

// When accounts are due to be deleted, by player.
struct DueAccounts {
    Map<std::string, Instant> times;
    static void describe(Fields<DueAccounts>& f) { f("times", &DueAccounts::times); }
};

User newUser(GameServer& server, const std::string& id) {
    static constexpr const char* names[] = {"Heron",   "Linnet", "Plover", "Curlew", "Siskin",
                                            "Kestrel", "Rowan",  "Alder",  "Hazel",  "Juniper"};
    User user;
    user.id = id;
    user.username = names[server.random.between(0, int(std::size(names)))] + std::string(" ") +
                    std::to_string(server.random.between(100, 1000));
    auto& pictures = gameDataOf(server).stockUserLogos;
    if (!pictures.empty())
        user.profilePicURL = "/images/STOCK_USER_" +
                             (pictures.begin() + server.random.between(0, int(pictures.size())))->second.baseUrl +
                             ".png";
    user.dateJoined = server.now();
    user.globalProgress = std::make_shared<GlobalProgress>();
    user.globalProgress->virtualCoins = firstCoins;
    user.globalProgress->premium = firstGems;
    user.clientSettings = std::make_shared<GlobalSettings>();
    user.rewards = std::make_shared<Rewards>();
    user.store = std::make_shared<Store>();
    user.inventory = beginnersInventory();
    user.h2hUserData = std::make_shared<H2HUserData>();
    user.h2hUserData->getTourEntry(1);
    user.targetedAdsConsentState = std::make_shared<TargetedAdsConsentState>();
    user.mysteryBoxUserData = std::make_shared<MysteryBoxUserData>();
    user.mysteryBoxUserData->bronzeBag = firstFreeBag(server);
    return user;
}

AccountVerificationCode verificationOf(ServerPlayer& player, Instant now) {
    const PhoneCode& sent = player.get<PhoneCode>();
    if (!player.get<Account>().phoneNumber.empty()) return AccountVerificationCode::VERIFIED;
    if (sent.purpose == PhoneCode::Purpose::None || sent.expireTime <= now)
        return AccountVerificationCode::NOT_VERIFIED;
    return sent.purpose == PhoneCode::Purpose::Recovery ? AccountVerificationCode::ACCOUNT_RECOVERY_IN_PROGRESS
                                                        : AccountVerificationCode::IN_PROGRESS;
}

// Signs players in, and manages their accounts.
class AccountPage : public ServerPage {
public:
    explicit AccountPage(GameServer& gameServer) : server(gameServer) {
        server.identify = [this](const HttpHeaders& client) { return playerOf(client); };
        server.announce = [](ServerPlayer& player, std::shared_ptr<SidebandData> changes) {
            UserStateUpdatedMessage message;
            message.sideband = std::move(changes);
            player.push<UserTopic>(message);
        };
        server.later({}, [this] { endDueAccounts(); });
        server.every(std::chrono::days(1), [this] { endDueAccounts(); });
        // Saved apart from the login itself, so that known players can also sign in when the disk is full.
        server.when(PlayerMoment::LoggedIn,
                    [this](ServerPlayer& player) { player.change<User>().lastLoggedIn = server.now(); });
        server.when(PlayerMoment::Came, [this](ServerPlayer& player) {
            if (!Newcomers::contain(server, player.id)) player.keepPlace();
        });
        server.when(PlayerMoment::Gone, [this](ServerPlayer& player) { Newcomers::remove(server, player.id); });
        server.answer<BootConfigRequest>([this](const Empty&) {
            constexpr const char* picture = "images/login.png";  // the host's own, behind the login
            return BootConfig{.authConfig = AuthConfig(), .customBootScreen = addressOfPresentPicture(server, picture)};
        });
        server.answer<UpgradeTokenRequest>([this](const AuthCredentials& sent) {
            auto user = networkUserOf(server, sent.networkId, sent.token);
            if (!user) throw ServerRefusal("AUTH_FAILURE");
            return issueToken({sent.networkId, *user});
        });
        server.answer<GenerateTestJwtRequest>([this](const NetworkIdentity& anybody) {
            if (!server.faults.givesTestLogins) throw ServerRefusal("AUTH_FAILURE", "only for tests");
            return issueToken(anybody);
        });
        server.answer<GameStatesRequest>([this](const GameStatesRequest::Params& params) {
            GameStatesRequest::Result result;
            for (auto& identity : params.networkIdentities)
                if (ServerPlayer* player = playerWith(identity))
                    result.userGameStates.push_back(gameStateOf(*player, identity));
            return result;
        });
        server.on<UserLoginCommand>([this](ServerCall& call, const UserLoginCommand::Params& params) {
            checkEntry(call);
            if (!call.player.has<User>()) call.player.change<User>() = newUser(server, call.player.id);
            if (params.referralCode) server.tell(call, CameByInvitation{*params.referralCode});
            return logIn(call);
        });
        takeCommands();
    }

private:
    void takeCommands() {
        server.on<ResetUserCommand>([this](ServerCall& call, const Empty&) {
            if (isTester(call)) endSoon(call.player);
            return Empty();
        });
        server.on<UpdateClientSettingsCommand>([](ServerCall& call, const UpdateClientSettingsCommand::Params& params) {
            if (params.settings) call.player.change<User>().clientSettings = params.settings;
            return Empty();
        });
        server.on<UpdateTargetedAdsConsentStateCommand>(
            [](ServerCall& call, const UpdateTargetedAdsConsentStateCommand::Params& params) {
                if (!call.player.get<AcceptedTerms>().asked.empty()) {  // before that the player can do nothing else
                    auto& terms = call.player.change<AcceptedTerms>();
                    terms.name = std::exchange(terms.asked, "");
                }
                auto& consent = call.player.change<User>().targetedAdsConsentState;
                if (!consent) consent = std::make_shared<TargetedAdsConsentState>();
                consent->allow = params.allow;
                if (params.hasSeenGDPRModal) consent->requiresGDPRModal = false;
                call.sideband().targetedAdsConsentState = std::make_shared<TargetedAdsConsentState>(*consent);
                return Empty();
            });
        server.on<RequestAccountDeletionCommand>(
            [this](ServerCall& call, const RequestAccountDeletionCommand::Params& params) {
                auto& time = call.player.change<Account>().deletionTime;
                if (!params.doDeletion)
                    time.reset();
                else if (!time)
                    time = server.now() + timeToChangeOnesMind;
                auto& due = server.shared().change<DueAccounts>().times;
                time ? void(due[call.player.id] = *time) : void(due.erase(call.player.id));
                return Empty();
            });
        server.on<GetAccountDeletionStatusCommand>([](ServerCall& call, const Empty&) {
            auto& time = call.player.get<Account>().deletionTime;
            return GetAccountDeletionStatusCommand::Result{{time ? DeletionState::PENDING : DeletionState::NONE, time}};
        });
        server.on<CheckNetworkIdentityCommand>([this](ServerCall&, const CheckNetworkIdentityCommand::Params& asked) {
            return CheckNetworkIdentityCommand::Result{!playerWith({asked.networkId, asked.networkUserId})};
        });
        server.on<ConnectToNetworkCommand>([this](ServerCall& call, const ConnectToNetworkCommand::Params& params) {
            const AuthCredentials& credentials = params.connectCredentials;
            auto user = networkUserOf(server, credentials.networkId, credentials.token);
            auto refused = [](const char* why) {
                return ConnectToNetworkCommand::Result{ServiceException{why, "AUTH_FAILURE", ""}};
            };
            if (!user) return refused("The network does not know this token");
            ServerPlayer* owner = playerWith({credentials.networkId, *user});
            if (owner && owner != &call.player) return refused("Another account has this identity");
            if (!owner) addLogin(server, call.player, loginName(credentials.networkId, *user));
            Newcomers::remove(server, call.player.id);
            return ConnectToNetworkCommand::Result();
        });
    }

    std::optional<std::string> playerOf(const HttpHeaders& client) {
        const auto login = provenLogin(server, client);
        if (!login) return std::nullopt;
        std::string id = ownerOf(*login);
        if (!id.empty() && endIfDue(server.addPlayer(id))) id.clear();
        if (id.empty()) id = makeAccount(login->starts_with(enumText(SNID::ANONYMOUS_DEVICE)));
        ServerPlayer& player = server.addPlayer(id);
        addLogin(server, player, *login);
        if (!player.has<User>()) player.change<User>() = newUser(server, id);
        return id;
    }

    std::string makeAccount(bool isGuest) {
        if (const std::string leaving = isGuest ? Newcomers::leaving(server) : ""; !leaving.empty())
            end(server.addPlayer(leaving));
        std::string id;
        do {
            id = "player-" + std::to_string(++server.shared().change<AccountCount>().made);
        } while (server.findPlayer(id));  // the saved count may have been lost
        if (isGuest) Newcomers::add(server, id);
        return id;
    }

    // The player to whom a login belongs, or an empty text. If the login's own record was lost, it is found through the
    // accounts, which list their logins.
    std::string ownerOf(const std::string& login) {
        if (auto& known = server.shared().get<NetworkLogin>(login).playerId; !known.empty()) return known;
        if (!listed) {
            listed.emplace();
            for (auto& id : server.playerIds())
                for (auto& each : server.player(id).get<Account>().logins) (*listed)[each] = id;
        }
        auto found = listed->find(login);
        ServerPlayer* player = found == listed->end() ? nullptr : server.findPlayer(found->second);
        return player && std::ranges::count(player->get<Account>().logins, login) ? player->id : "";
    }

    AuthCredentials issueToken(const NetworkIdentity& identity) {
        const std::string token = newSecret();
        const SNID network = identity.socialNetworkId;
        const std::string name = loginName(network, sha256(token));
        server.shared().change<IssuedToken>(name).networkUserId = identity.socialNetworkUserId;
        auto& tokens = server.shared().change<TokensOfUser>(loginName(network, identity.socialNetworkUserId)).names;
        tokens.push_back(name);
        for (; tokens.size() > mostTokens; tokens.erase(tokens.begin()))
            server.shared().remove<IssuedToken>(tokens.front());
        return {network, identity.socialNetworkUserId, token};
    }
    ServerPlayer* playerWith(const NetworkIdentity& identity) {
        const std::string id = ownerOf(loginName(identity.socialNetworkId, identity.socialNetworkUserId));
        return id.empty() ? nullptr : server.findPlayer(id);
    }

    // Deletes the accounts whose day has come, even if their owners don't sign in.
    void endDueAccounts() {
        if (!server.shared().has<DueAccounts>()) {  // the saved state is older than this list
            auto& due = server.shared().change<DueAccounts>().times;
            for (auto& id : server.playerIds())
                if (auto time = server.player(id).get<Account>().deletionTime) due[id] = *time;
        }
        for (auto& [id, time] : server.shared().get<DueAccounts>().times)
            if (time <= server.now())  // each account in a call of its own
                laterFor(server, id, [this](ServerPlayer& player) { endIfDue(player); });
    }

    bool endIfDue(ServerPlayer& player) {
        const auto& time = player.get<Account>().deletionTime;
        if (!time || *time > server.now()) return false;
        end(player);
        return true;
    }
    void end(ServerPlayer& player) {
        const Account account = player.get<Account>();
        server.removePlayer(player);
        server.shared().change<DueAccounts>().times.erase(player.id);
        for (auto& login : account.logins) server.shared().remove<NetworkLogin>(login);
        if (!account.phoneNumber.empty()) server.shared().remove<PhoneNumber>(account.phoneNumber);
    }

    // Deletes an account once the player has received the answer. Anybody who signs in with its logins before that
    // already gets a new account.
    void endSoon(ServerPlayer& player) {
        constexpr Duration answerTakes = 3s;
        Account& account = player.change<Account>();
        for (auto& login : std::exchange(account.logins, {})) server.shared().remove<NetworkLogin>(login);
        account.deletionTime = server.shared().change<DueAccounts>().times[player.id] = server.now();
        laterFor(
            server, player.id, [this](ServerPlayer& present) { endIfDue(present); }, answerTakes);
    }

    // A tester's client says so at each sign-in. Only a server that was started for testers takes notice.
    static void keepPermission(ServerCall& call) {
        const bool isTester = call.server.shared().get<TesterServer>().isOne && call.client.find("client-tester");
        if (call.player.get<User>().permissions.contains(UserPermission::SUPERUSER) == isTester) return;
        auto& permissions = call.player.change<User>().permissions;
        isTester ? void(permissions.insert(UserPermission::SUPERUSER))
                 : void(permissions.erase(UserPermission::SUPERUSER));
    }

    UserLoginCommand::Result logIn(ServerCall& call) {
        call.isLogin = true;
        keepPermission(call);
        followLaw(call);
        server.tell(call, DocumentAsked());
        call.player.change<User>().activeSessionId = newGuid();  // a broken link that returns keeps it
        const User& document = call.player.get<User>();
        UserLoginCommand::Result result;
        result.user = std::make_shared<User>(document);
        result.user->profilePicURL = pictureAddress(call, document.profilePicURL);
        result.userNotificationData = std::make_shared<UserNotificationData>(call.player.get<UserNotificationData>());
        result.isNewUser = !document.lastLoggedIn;
        result.resetCache = werePicturesReplaced(server, document.lastLoggedIn.value_or(Instant::max()));
        result.maintenanceWindowId = server.shared().get<Maintenance>().begun;
        if (const std::string terms = termsToAccept(server);
            !terms.empty() && terms != call.player.get<AcceptedTerms>().name) {
            call.player.change<AcceptedTerms>().asked = terms;
            result.targetedAdsConsentCode = TargetedAdsConsentCode::Basic;
        }
        result.accountVerificationStatus = verificationOf(call.player, server.now());
        return result;
    }

    // Whoever knows an account's id on a network can ask for this, so it leaves out what the account owns.
    static UserGameState gameStateOf(ServerPlayer& player, const NetworkIdentity& identity) {
        const User& user = player.get<User>();
        UserGameState state{.userId = player.id,
                            .socialInfo = {.userId = player.id, .name = user.username},
                            .networkIdentity = identity,
                            .createTime = user.dateJoined.value_or(Instant()),
                            .lastLoginTime = user.lastLoggedIn.value_or(Instant()),
                            .dateJoined = user.dateJoined};
        if (user.h2hUserData) {
            state.trophies = user.h2hUserData->getTotalTrophies();
            for (auto& [tour, entry] : user.h2hUserData->entries) state.maxTour = std::max(state.maxTour, tour);
        }
        return state;
    }

    GameServer& server;
    std::optional<std::unordered_map<std::string, std::string>> listed;  // player by login, read at first use
};
const ServerPageClass<AccountPage> accountPage;

}

}
