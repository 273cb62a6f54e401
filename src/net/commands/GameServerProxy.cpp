#include "net/commands/GameServerProxy.h"

#include "core/Log.h"

namespace Game {

namespace {

// The deeds that have no answer yet. Players may go on without waiting, and ask for the same thing once
// more. That is still one wish: it is sent once, and both get its answer. A choice, such as that of a ball, is none of
// these: it goes at once, and whoever makes it again may have made another one in between.
struct Wishes {
    struct Wish {
        CommandPointer command;
        Promise<JsonText> result;
        double since;  // in real time
    };
    // Nobody asks twice within this time, except code that means two of it. Seconds.
    static constexpr double patience = 2;

    const Wish* sameBefore(const CommandPointer& command, double now) const {
        const auto found = std::ranges::find_if(open, [&](const Wish& wish) {
            return now - wish.since > patience && wish.command->name() == command->name() &&
                   writeJson(wish.command) == writeJson(command);
        });
        return found == open.end() ? nullptr : &*found;
    }
    std::vector<Wish> open;
};

}

GameServerProxy::GameServerProxy(Callbacks wanted)
    : ServerProxy(wanted.urlSupplier, wanted.requestDecorator), callbacks(std::move(wanted)), commandQueue(*this) {
    world.part<Wishes>().open.clear();  // those of the game before a soft restart get no answer any more
    registerByUse<ApplicationMessage, ClientCommandResponse>();
    for (std::string_view id : topicNames()) addTopic(id);
}

Promise<JsonText> GameServerProxy::run(CommandPointer command) {
    World::Scope scope(world);
    auto& wishes = world.part<Wishes>();
    if (const auto* same = wishes.sameBefore(command, world.time.real)) return same->result;
    Promise<JsonText> result;
    const bool isDeed = command->kind() == ClientCommand::Deed;
    if (isDeed && !command->goesAtOnce()) wishes.open.push_back({command, result, world.time.real});
    commandQueue.queueCommand(command).done(this, [=, this](const ClientCommandResponse& response) {
        std::erase_if(world.part<Wishes>().open, [&](auto& wish) { return wish.command == command; });
        if (response.exception || response.result.text.empty()) {
            const auto failure = createRequestException(response.exception);
            // The game goes on without an answer; who asked for the player tells them.
            if (!isDeed && failure->errorCode == RequestErrorCode::SERVICE_ERROR) return result.reject(*failure);
            return handleRequestException(failure);
        }
        if (!response.sideband) return result.resolve(response.result);
        SidebandDataUpdatedEvent event{.sidebandData = response.sideband};
        event.dispatchCompleted().done(this, [result, text = response.result] { result.resolve(text); });
        callbacks.publishSideband(std::move(event));
    });
    return result;
}

void GameServerProxy::traceParseError([[maybe_unused]] std::string_view command,
                                      [[maybe_unused]] const JsonError& error) {
    LOG_ERROR("unreadable result of " + std::string(command) + ": " + error.what());
}

}
