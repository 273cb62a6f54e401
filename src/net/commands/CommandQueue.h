#pragma once
#include "engine/async/Promise.h"
#include "engine/object/OrderedMap.h"
#include "net/commands/ClientCommand.h"

namespace Game {

class GameServerProxy;

// The queue that every command goes through. It sends a few commands at a time, and deeds one by one.
// Persistent commands are stored in the preferences until they are answered, so that a later run of the game can send
// them again.
class CommandQueue final : public Object {
public:
    static constexpr std::size_t MAX_ACTIVE_COMMANDS = 8;
    static constexpr const char* RESEND_COMMANDS_KEY = "RESEND_COMMANDS";

    // The sign-in queues the commands that an earlier run of this account has left. Nobody waits for their answers.
    explicit CommandQueue(GameServerProxy& serverProxy);

    // Resolves with the reply, even if that reports a failure. Never rejected.
    Promise<ClientCommandResponse> queueCommand(CommandPointer command);
    bool handleApplicationMessage(const ApplicationMessage& message);  // true for any reply to a command

private:
    struct CommandNode {
        CommandPointer command;
        Promise<ClientCommandResponse> responsePromise;
    };
    void loadPersistentCommands();
    Promise<> savePersistentCommands();  // resolves once the command may be sent
    void processQueue();
    bool canRunCommand(const SerializableClientCommand& command) const;

    World& world;
    GameServerProxy& serverProxy;
    std::vector<CommandNode> pendingCommands;             // not yet sent
    OrderedMap<std::string, CommandNode> activeCommands;  // by message id
    std::vector<CommandPointer> persistentCommands;       // not yet answered
};

}
