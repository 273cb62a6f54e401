#include "net/commands/CommandQueue.h"

#include "engine/async/Background.h"
#include "engine/files/Preferences.h"
#include "net/commands/GameServerProxy.h"

namespace Game {

namespace {

// Saves are written on other threads and may finish in another order than they began, also after a soft restart with
// its new queue: so they are numbered for the whole run, and only what is newer than what is stored gets written.
struct ResendListSaves {
    int lastBegun = 0, lastStored = 0;

    void store(World& world, int number, std::optional<std::string> text) {
        if (number <= lastStored) return;
        lastStored = number;
        auto& preferences = world.part<Preferences>();
        if (text)
            preferences.set(CommandQueue::RESEND_COMMANDS_KEY, std::move(*text));
        else
            preferences.remove(CommandQueue::RESEND_COMMANDS_KEY);
        preferences.save();
    }
};

}

CommandQueue::CommandQueue(GameServerProxy& serverProxy) : world(World::current()), serverProxy(serverProxy) {
    loadPersistentCommands();
}

// The whole list counts as one: with an unreadable entry all of it is dropped.
void CommandQueue::loadPersistentCommands() {
    std::string text = world.part<Preferences>().text(RESEND_COMMANDS_KEY);
    if (text.empty()) return;
    try {
        persistentCommands = readJson<std::vector<CommandPointer>>(text);
    } catch (const JsonError&) {
        persistentCommands.clear();
        savePersistentCommands();
        return;
    }
    auto loaded = persistentCommands;
    for (auto& command : loaded) queueCommand(command);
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
    if (persistentCommands.empty()) {
        saves.store(world, number, std::nullopt);
        return Promise<>::resolved();
    }
    return inBackground(world, [commands = persistentCommands] { return writeJson(commands); })
        .then(
            detached([&world = world, &saves, number](const std::string& text) { saves.store(world, number, text); }));
}

void CommandQueue::processQueue() {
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

bool CommandQueue::canRunCommand(const SerializableClientCommand& command) const {
    return !command.isUserTransaction() || std::ranges::none_of(activeCommands, [](auto& active) {
        return active.second.command->isUserTransaction();
    });
}

bool CommandQueue::handleApplicationMessage(const ApplicationMessage& message) {
    auto* response = dynamic_cast<const ClientCommandResponse*>(&message);
    if (!response) return false;
    CommandNode* active = activeCommands.get(response->commandMessageId);
    if (!active) return true;
    CommandNode node = *active;
    node.responsePromise.resolve(*response);  // its handlers still find the command's place taken
    activeCommands.erase(response->commandMessageId);
    if (std::erase(persistentCommands, node.command))
        savePersistentCommands().done(this, [this] { processQueue(); });
    else
        processQueue();
    return true;
}
}
