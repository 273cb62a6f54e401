#pragma once
#include "engine/async/Promise.h"
#include "engine/object/OrderedMap.h"
#include "net/commands/ClientCommand.h"

namespace Game {

class GameServerProxy;

// Every command passes here: few are under way at a time, user transactions one by one, and persistent ones lie in the
// preferences until they are answered, so that a later run of the game sends them again.
class CommandQueue final : public Object {
public:
    static constexpr std::size_t MAX_ACTIVE_COMMANDS = 8;
    static constexpr const char* RESEND_COMMANDS_KEY = "RESEND_COMMANDS";

    // Queues at once what an earlier run left. Nobody waits for those answers.
    explicit CommandQueue(GameServerProxy& serverProxy);

    // Resolves with the reply, whatever it says; never rejected.
    Promise<ClientCommandResponse> queueCommand(CommandPointer command);
    bool handleApplicationMessage(const ApplicationMessage& message);  // true for any reply to a command

private:
    struct CommandNode {
        CommandPointer command;
        Promise<ClientCommandResponse> responsePromise;
    };
    void loadPersistentCommands();
    Promise<> savePersistentCommands();  // resolves once the command may go out
    void processQueue();
    bool canRunCommand(const SerializableClientCommand& command) const;

    World& world;
    GameServerProxy& serverProxy;
    std::vector<CommandNode> pendingCommands;             // not yet sent
    OrderedMap<std::string, CommandNode> activeCommands;  // by the id of their request
    std::vector<CommandPointer> persistentCommands;       // not yet answered
};

}
