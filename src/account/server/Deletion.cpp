#include "account/UserCommands.h"
#include "account/server/AccountPage.h"
#include "account/service/DeletionService.h"
#include "server/OneByOne.h"
#include "server/Testers.h"

namespace Game {

namespace {

constexpr Duration timeToChangeOnesMind = std::chrono::days(30);

// When accounts are due to be deleted, by player.
struct DueAccounts {
    Map<std::string, Instant> times;
    static void describe(Fields<DueAccounts>& f) { f("times", &DueAccounts::times); }
};

// Deletes accounts some time after their players have asked for it, even if they don't sign in any more.
class DeletionPage : public ServerPage {
public:
    explicit DeletionPage(GameServer& gameServer) : server(gameServer) {
        server.later({}, [this] { endDueAccounts(); });
        server.every(std::chrono::days(1), [this] { endDueAccounts(); });
        server.on<RequestAccountDeletionCommand>(
            [this](ServerCall& call, const RequestAccountDeletionCommand::Params& params) {
                auto& time = call.player.change<Account>().deletionTime;
                auto& due = server.shared().change<DueAccounts>().times;
                if (!params.doDeletion) {
                    time.reset();
                    due.erase(call.player.id);
                } else if (!time) {
                    time = due[call.player.id] = server.now() + timeToChangeOnesMind;
                }
                return Empty();
            });
        server.on<GetAccountDeletionStatusCommand>([](ServerCall& call, const Empty&) {
            auto& time = call.player.get<Account>().deletionTime;
            return GetAccountDeletionStatusCommand::Result{{time ? DeletionState::PENDING : DeletionState::NONE, time}};
        });
        server.on<ResetUserCommand>([this](ServerCall& call, const Empty&) {
            if (isTester(call)) endSoon(call.player);
            return Empty();
        });
    }

private:
    void endDueAccounts() {
        if (!server.shared().has<DueAccounts>()) {  // the saved state is older than this list
            auto& due = server.shared().change<DueAccounts>().times;
            for (auto& id : server.playerIds())
                if (auto time = server.player(id).get<Account>().deletionTime) due[id] = *time;
        }
        for (auto& [id, time] : server.shared().get<DueAccounts>().times)
            if (time <= server.now())  // each account in a call of its own
                laterFor(server, id, [this](ServerPlayer& player) { endAccountIfDue(server, player); });
    }

    // Deletes an account once the player has received the answer. Anybody who signs in with its logins before that
    // already gets a new account.
    void endSoon(ServerPlayer& player) {
        constexpr Duration answerTakes = 3s;
        Account& account = player.change<Account>();
        for (auto& login : std::exchange(account.logins, {})) server.shared().remove<NetworkLogin>(login);
        account.deletionTime = server.shared().change<DueAccounts>().times[player.id] = server.now();
        laterFor(
            server, player.id, [this](ServerPlayer& present) { endAccountIfDue(server, present); }, answerTakes);
    }

    GameServer& server;
};
const ServerPageClass<DeletionPage> deletionPage;

}

void endAccount(GameServer& server, ServerPlayer& player) {
    const Account account = player.get<Account>();
    server.removePlayer(player);
    server.shared().change<DueAccounts>().times.erase(player.id);
    for (auto& login : account.logins) server.shared().remove<NetworkLogin>(login);
    if (!account.phoneNumber.empty()) server.shared().remove<PhoneNumber>(account.phoneNumber);
}

bool endAccountIfDue(GameServer& server, ServerPlayer& player) {
    const auto& time = player.get<Account>().deletionTime;
    if (!time || *time > server.now()) return false;
    endAccount(server, player);
    return true;
}

}
