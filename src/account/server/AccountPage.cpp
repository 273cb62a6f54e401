/*
 * Answers for accounts on the server: it finds or makes the player behind a login, issues tokens,
 * and handles the login and network commands. A client gets a token through the requests that need
 * no player; on later calls playerOf() turns its proven login into a player id, and commands then
 * run with that player. Logins lead to accounts through NetworkLogin records, with the accounts'
 * own lists as a second source. Guests also stand in Newcomers, which can name one of them to be
 * ended when another guest arrives.
 */
#include "account/server/AccountPage.h"

#include "account/UserCommands.h"
#include "account/server/Newcomers.h"
#include "account/service/AuthCommands.h"
#include "account/service/BootService.h"
#include "core/text/Guid.h"
#include "features/equipment/PlayersGear.h"
#include "features/store/MysteryBoxUserData.h"
#include "features/store/server/Rewards.h"
#include "net/services/server/Maintenance.h"
#include "server/GameDataPage.h"
#include "server/Testers.h"

namespace Game {

void Account::describe(Fields<Account>& f) {
    f("phoneNumber", &Account::phoneNumber), f("logins", &Account::logins);
    f("deletionTime", &Account::deletionTime);
}

// Builds the address with the host that the client itself named, so that it suits the way by which
// the client reached the server. An empty path stays empty, which keeps "no picture" recognizable.
std::string pictureAddress(const ServerCall& call, const std::string& path) {
    const std::string* host = call.client.find("host");
    return path.empty() ? path : "http://" + (host ? *host : "127.0.0.1") + path;
}

namespace {

constexpr std::int64_t firstCoins = 1000, firstGems = 50;

// Shared by the whole server and raised for each new account; makeAccount() derives the ids from
// it.
struct AccountCount {
    int made = 0;
    static void describe(Fields<AccountCount>& f) { f("made", &AccountCount::made); }
};

User newUser(GameServer& server, const std::string& id) {
    static constexpr const char* names[] = {"Heron",   "Linnet", "Plover", "Curlew", "Siskin",
                                            "Kestrel", "Rowan",  "Alder",  "Hazel",  "Juniper"};
    // lastLoggedIn stays unset here, and logIn() recognizes a new user by that.
    User user;
    user.id = id;
    // The upper bound has to be exclusive: between(0, 10) must give an index from 0 to 9. The
    // number after the name then has three digits, 100 to 999.
    user.username = names[server.random.between(0, int(std::size(names)))] + std::string(" ") +
                    std::to_string(server.random.between(100, 1000));
    auto& pictures = gameDataOf(server).stockUserLogos;
    // Without stock pictures there is nothing to pick from, and the address stays empty. Otherwise
    // only a path is stored; logIn() puts the host in front for each client.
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
    // Comes first, so an account with a number counts as verified even while a code is on its way.
    if (!player.get<Account>().phoneNumber.empty()) return AccountVerificationCode::VERIFIED;
    // A code is valid only before its expiry: at exactly expireTime it already counts as expired.
    if (sent.purpose == PhoneCode::Purpose::None || sent.expireTime <= now)
        return AccountVerificationCode::NOT_VERIFIED;
    return sent.purpose == PhoneCode::Purpose::Recovery ? AccountVerificationCode::ACCOUNT_RECOVERY_IN_PROGRESS
                                                        : AccountVerificationCode::IN_PROGRESS;
}

// Makes accounts, signs players in, and links their accounts with networks.
class AccountPage : public ServerPage {
public:
    explicit AccountPage(GameServer& gameServer) : server(gameServer) {
        // Gives the server its way from a client's headers to a player id; without a proven login
        // there is no id.
        server.identify = [this](const HttpHeaders& client) { return playerOf(client); };
        server.announce = [](ServerPlayer& player, std::shared_ptr<SidebandData> changes) {
            UserStateUpdatedMessage message;
            message.sideband = std::move(changes);
            player.push<UserTopic>(message);
        };
        // Saved apart from the login itself, so that known players can also sign in when the disk is full.
        server.when(PlayerMoment::LoggedIn,
                    [this](ServerPlayer& player) { player.change<User>().lastLoggedIn = server.now(); });
        // A guest who is still listed as a newcomer gets no kept place. The listing ends when the
        // account is linked with a network or the player is gone.
        server.when(PlayerMoment::Came, [this](ServerPlayer& player) {
            if (!Newcomers::contain(server, player.id)) player.keepPlace();
        });
        server.when(PlayerMoment::Gone, [this](ServerPlayer& player) { Newcomers::remove(server, player.id); });
        answerRequests();
        takeCommands();
    }

private:
    // Before anybody has signed in.
    void answerRequests() {
        server.answer<BootConfigRequest>([this](const Empty&) {
            constexpr const char* picture = "images/login.png";  // the host's own, behind the login
            return BootConfig{.authConfig = AuthConfig(), .customBootScreen = addressOfPresentPicture(server, picture)};
        });
        server.answer<UpgradeTokenRequest>([this](const AuthCredentials& sent) {
            // The user id in the issued token is the one that networkUserOf() found for the
            // network's token. Without such a user no token is issued.
            auto user = networkUserOf(server, sent.networkId, sent.token);
            if (!user) throw ServerRefusal("AUTH_FAILURE");
            return issueToken(server, {sent.networkId, *user});
        });
        server.answer<GenerateTestJwtRequest>([this](const NetworkIdentity& anybody) {
            // Below this line a token is issued for whatever identity was sent, without asking a
            // network, so the switch must be checked first.
            if (!server.faults.givesTestLogins) throw ServerRefusal("AUTH_FAILURE", "only for tests");
            return issueToken(server, anybody);
        });
        server.answer<GameStatesRequest>([this](const GameStatesRequest::Params& params) {
            GameStatesRequest::Result result;
            // Identities without an account are skipped, so the result can be shorter than the
            // request. Each state carries its identity, by which the client can match them.
            for (auto& identity : params.networkIdentities)
                if (ServerPlayer* player = playerWith(identity))
                    result.userGameStates.push_back(gameStateOf(*player, identity));
            return result;
        });
    }

    void takeCommands() {
        server.on<UserLoginCommand>([this](ServerCall& call, const UserLoginCommand::Params& params) {
            // Stands before the first change, so a call that is turned away here has written
            // nothing.
            checkEntry(call);
            if (!call.player.has<User>()) call.player.change<User>() = newUser(server, call.player.id);
            if (params.referralCode) server.tell(call, CameByInvitation{*params.referralCode});
            return logIn(call);
        });
        server.on<UpdateClientSettingsCommand>([](ServerCall& call, const UpdateClientSettingsCommand::Params& params) {
            // The settings are replaced as a whole, not merged; a command without settings changes
            // nothing.
            if (params.settings) call.player.change<User>().clientSettings = params.settings;
            return Empty();
        });
        server.on<CheckNetworkIdentityCommand>([this](ServerCall&, const CheckNetworkIdentityCommand::Params& asked) {
            // True means that no account has this identity yet.
            return CheckNetworkIdentityCommand::Result{!playerWith({asked.networkId, asked.networkUserId})};
        });
        server.on<ConnectToNetworkCommand>([this](ServerCall& call, const ConnectToNetworkCommand::Params& params) {
            const AuthCredentials& credentials = params.connectCredentials;
            auto user = networkUserOf(server, credentials.networkId, credentials.token);
            auto refused = [](const char* why) {
                // The refusal travels inside a normal result instead of being thrown, so the
                // client receives it as the answer to this command.
                return ConnectToNetworkCommand::Result{ServiceException{why, "AUTH_FAILURE", ""}};
            };
            if (!user) return refused("The network does not know this token");
            ServerPlayer* owner = playerWith({credentials.networkId, *user});
            // An identity that already belongs to the calling player is no conflict: the command
            // then succeeds without adding the login again.
            if (owner && owner != &call.player) return refused("Another account has this identity");
            if (!owner) addLogin(server, call.player, loginName(credentials.networkId, *user));
            // A linked account no longer counts as a passing guest, also when the login had been
            // there before.
            Newcomers::remove(server, call.player.id);
            return ConnectToNetworkCommand::Result();
        });
    }

    // Ends with an account for every proven login. A first guest login makes, say, player-1 with a
    // fresh User; the next call with the same login finds player-1 through ownerOf() and makes
    // nothing new.
    std::optional<std::string> playerOf(const HttpHeaders& client) {
        const auto login = provenLogin(server, client);
        if (!login) return std::nullopt;
        std::string id = ownerOf(*login);
        // A due deletion is carried out when the owner comes back. The emptied id then lets the
        // same login begin a new account below.
        if (!id.empty() && endAccountIfDue(server, server.addPlayer(id))) id.clear();
        // The text of a login begins with its network, which tells a guest's device from the
        // others.
        if (id.empty()) id = makeAccount(login->starts_with(enumText(SNID::ANONYMOUS_DEVICE)));
        ServerPlayer& player = server.addPlayer(id);
        addLogin(server, player, *login);
        if (!player.has<User>()) player.change<User>() = newUser(server, id);
        return id;
    }

    std::string makeAccount(bool isGuest) {
        // Only a new guest can bring another account to its end, and only when Newcomers names
        // one. An empty text means that nobody has to leave.
        if (const std::string leaving = isGuest ? Newcomers::leaving(server) : ""; !leaving.empty())
            endAccount(server, server.addPlayer(leaving));
        std::string id;
        do {
            // Raised before use, so the first id is player-1. If the count was lost while player-1
            // and player-2 exist, the loop passes over both and arrives at player-3.
            id = "player-" + std::to_string(++server.shared().change<AccountCount>().made);
        } while (server.findPlayer(id));  // the saved count may have been lost
        if (isGuest) Newcomers::add(server, id);
        return id;
    }

    // The player to whom a login belongs, or an empty text. If the login's own record was lost, it is found through the
    // accounts, which list their logins.
    std::string ownerOf(const std::string& login) {
        // The usual way, which needs no search through the accounts.
        if (auto& known = server.shared().get<NetworkLogin>(login).playerId; !known.empty()) return known;
        // Reading all accounts is costly, so it is done once, when a login without a record first
        // turns up. If two accounts list the same login, the one read last is taken.
        if (!listed) {
            listed.emplace();
            for (auto& id : server.playerIds())
                for (auto& each : server.player(id).get<Account>().logins) (*listed)[each] = id;
        }
        auto found = listed->find(login);
        ServerPlayer* player = found == listed->end() ? nullptr : server.findPlayer(found->second);
        // The list is not renewed after it was built, so its answer is checked against the
        // account. If it names player-7 but that account is gone or no longer lists the login, the
        // login belongs to nobody.
        return player && std::ranges::count(player->get<Account>().logins, login) ? player->id : "";
    }

    ServerPlayer* playerWith(const NetworkIdentity& identity) {
        const std::string id = ownerOf(loginName(identity.socialNetworkId, identity.socialNetworkUserId));
        return id.empty() ? nullptr : server.findPlayer(id);
    }

    // A tester's client says so at each sign-in. Only a server that was started for testers takes notice.
    static void keepPermission(ServerCall& call) {
        const bool isTester = call.server.shared().get<TesterServer>().isOne && call.client.find("client-tester");
        // Leaves early when the permission is already as it should be, so that change() is called
        // only for a real difference. The permission is also taken away again when the client no
        // longer says that it is a tester's.
        if (call.player.get<User>().permissions.contains(UserPermission::SUPERUSER) == isTester) return;
        auto& permissions = call.player.change<User>().permissions;
        if (isTester)
            permissions.insert(UserPermission::SUPERUSER);
        else
            permissions.erase(UserPermission::SUPERUSER);
    }

    UserLoginCommand::Result logIn(ServerCall& call) {
        call.isLogin = true;
        keepPermission(call);
        // Comes before the document is copied, so that whatever the listeners change in it is part
        // of the reply.
        server.tell(call, DocumentAsked());
        const User& document = call.player.get<User>();
        UserLoginCommand::Result result;
        // A copy, since the session id and the full picture address are meant for this client. The
        // stored user keeps the bare path.
        result.user = std::make_shared<User>(document);
        result.user->activeSessionId = newGuid();  // a broken link that returns keeps it
        result.user->profilePicURL = pictureAddress(call, document.profilePicURL);
        result.userNotificationData = std::make_shared<UserNotificationData>(call.player.get<UserNotificationData>());
        // Relies on lastLoggedIn still being that of the previous login. The LoggedIn handler in
        // the constructor sets it, so that moment must come after this result has been made.
        result.isNewUser = !document.lastLoggedIn;
        // Without an earlier login the time is the latest possible one, and no replacement can
        // come after it: a new player has no old pictures to drop.
        result.resetCache = werePicturesReplaced(server, document.lastLoggedIn.value_or(Instant::max()));
        result.maintenanceWindowId = server.shared().get<Maintenance>().begun;
        if (askForTerms(call)) result.targetedAdsConsentCode = TargetedAdsConsentCode::Basic;
        result.accountVerificationStatus = verificationOf(call.player, server.now());
        return result;
    }

    // Whoever knows an account's id on a network can ask for this, so it leaves out what the account owns.
    static UserGameState gameStateOf(ServerPlayer& player, const NetworkIdentity& identity) {
        const User& user = player.get<User>();
        // Missing dates become a default Instant in createTime and lastLoginTime, while dateJoined
        // stays empty if it is unknown.
        UserGameState state{.userId = player.id,
                            .socialInfo = {.userId = player.id, .name = user.username},
                            .networkIdentity = identity,
                            .createTime = user.dateJoined.value_or(Instant()),
                            .lastLoginTime = user.lastLoggedIn.value_or(Instant()),
                            .dateJoined = user.dateJoined};
        if (user.h2hUserData) {
            state.trophies = user.h2hUserData->getTotalTrophies();
            // Takes the highest tour for which there is an entry: entries for the tours 1 and 3
            // give 3.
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
