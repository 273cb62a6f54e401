#include "net/commands/CommandQueue.h"

#include "engine/async/Background.h"
#include "engine/files/Preferences.h"
#include "net/commands/GameServerProxy.h"
#include "net/services/SignIn.h"

namespace Game {

namespace {

// Saves are written on other threads and may not finish in the order in which they began. That is also true after a
// soft restart, which makes a new queue. So saves are numbered for the whole run, and one is only written if it is
// newer than the stored one.
struct ResendListSaves {
    int lastBegun = 0;
    std::map<std::string, int> lastStored;  // by the list's key

    void store(World& world, const std::string& key, int number, std::optional<std::string> text) {
        if (number <= lastStored[key]) return;
        lastStored[key] = number;
        auto& preferences = world.part<Preferences>();
        if (text)
            preferences.set(key, std::move(*text));
        else
            preferences.remove(key);
        preferences.save();
    }
};

// Each account has a list of its own: what one has left counts for no other, and waits until it is back on this device.
std::string keyOfList(World& world) {
    return std::string(CommandQueue::RESEND_COMMANDS_KEY) + "." + world.part<SignIn>().accountKey();
}

}

CommandQueue::CommandQueue(GameServerProxy& serverProxy) : world(World::current()), serverProxy(serverProxy) {
    // Only the sign-in tells whose list it is.
    world.part<SignIn>().updated.subscribe(this, [this] {
        world.part<SignIn>().updated.unsubscribe(this);  // another account begins with another queue
        loadPersistentCommands();
        processQueue();
    });
}

// If one entry of the list cannot be read, the whole list is dropped.
void CommandQueue::loadPersistentCommands() {
    auto& preferences = world.part<Preferences>();
    const std::string key = keyOfList(world);
    if (preferences.has(RESEND_COMMANDS_KEY)) {  // from before accounts had lists of their own
        preferences.set(key, preferences.text(RESEND_COMMANDS_KEY));
        preferences.remove(RESEND_COMMANDS_KEY);
    }
    const auto loaded = preferences.record<std::vector<CommandPointer>>(key);
    if (!loaded) return preferences.remove(key);
    persistentCommands.insert(persistentCommands.begin(), loaded->begin(), loaded->end());
    std::vector<CommandNode> earlier;  // than all that this run has queued: the login's answer tells what came of them
    for (auto& command : *loaded) earlier.push_back({command, {}});
    pendingCommands.insert(pendingCommands.begin(), earlier.begin(), earlier.end());
}

Promise<ClientCommandResponse> CommandQueue::queueCommand(CommandPointer command) {
    Promise<ClientCommandResponse> response;
    pendingCommands.push_back({command, response});
    if (command->isPersistent() && std::ranges::find(persistentCommands, command) == persistentCommands.end()) {
        persistentCommands.push_back(command);
        savePersistentCommands().done(this, [this] { processQueue(); });
    } else {
        processQueue();
    }
    return response;
}

Promise<> CommandQueue::savePersistentCommands() {
    auto& saves = world.part<ResendListSaves>();
    int number = ++saves.lastBegun;
    const std::string key = keyOfList(world);
    if (persistentCommands.empty()) {
        saves.store(world, key, number, std::nullopt);
        return Promise<>::resolved();
    }
    return inBackground(world, [commands = persistentCommands] { return writeJson(commands); })
        .then(detached(
            [&world = world, &saves, key, number](const std::string& text) { saves.store(world, key, number, text); }));
}

void CommandQueue::processQueue() {
    if (world.part<SignIn>().isAwaited) return;  // what an earlier run has left goes first
    for (std::size_t i = 0; i < pendingCommands.size() && activeCommands.size() < MAX_ACTIVE_COMMANDS;) {
        if (!canRunCommand(*pendingCommands[i].command)) {
            ++i;
            continue;
        }
        CommandNode node = std::move(pendingCommands[i]);
        pendingCommands.erase(pendingCommands.begin() + std::ptrdiff_t(i));
        ClientCommandRequest request;
        request.command = node.command;
        activeCommands[serverProxy.sendApplicationMessage(std::move(request))] = std::move(node);
    }
}

static bool isInLine(const SerializableClientCommand& command) {
    return command.kind() == ClientCommand::Deed && !command.goesAtOnce();
}

bool CommandQueue::canRunCommand(const SerializableClientCommand& command) const {
    return !isInLine(command) ||
           std::ranges::none_of(activeCommands, [](auto& active) { return isInLine(*active.second.command); });
}

bool CommandQueue::handleApplicationMessage(const ApplicationMessage& message) {
    auto* response = dynamic_cast<const ClientCommandResponse*>(&message);
    if (!response) return false;
    CommandNode* active = activeCommands.get(response->commandMessageId);
    if (!active) return true;
    CommandNode node = *active;
    node.responsePromise.resolve(*response);  // first, so that its handlers still find the command in its place
    activeCommands.erase(response->commandMessageId);
    if (std::erase(persistentCommands, node.command))
        savePersistentCommands().done(this, [this] { processQueue(); });
    else
        processQueue();
    return true;
}
}
