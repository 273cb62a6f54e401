#pragma once
#include "engine/describe/Fields.h"
#include "engine/describe/Json.h"
#include "models/SidebandData.h"
#include "net/commands/RequestException.h"
#include "net/transport/TransportMessages.h"

namespace Game {

// The base of every command to the server. A command is a small type that says which data go out and which come back.
// It is sent under the name of its class.
//     struct ClaimStageCommand : ClientCommand {
//         struct Params { std::string stageId;  static void describe(Fields<Params>&); };
//         struct Result { RewardGrant::List grants;  static void describe(Fields<Result>&); };
//         static constexpr bool isPersistent = true;
//     };
// `isPersistent` may also be a function of the parameters: static bool isPersistent(const Params&).
struct ClientCommand {
    using Params = Empty;
    using Result = Empty;

    // What a command is about, and so what it costs if the server fails. Whatever failed has changed nothing there.
    enum Kind {
        // Changes nothing. A failure rejects the promise, and the game goes on.
        Question,
        // Tells what costs and earns the player nothing: a line in a chat, a setting, what to hear of. It fails as a
        // question does.
        Report,
        // A user transaction: changes what the player owns or has reached. Deeds are sent one at a time, in order. After
        // a failure the game starts anew, since it may show what isn't so.
        Deed
    };
    static constexpr Kind kind = Deed;
    static constexpr bool isPersistent = false;  // stored on the device until answered; a later run sends it again
    // A deed that goes out at once and holds up no other: the server tells by itself where it belongs.
    static constexpr bool goesAtOnce = false;
};

// A command of any class that is being sent. It never changes, because other threads write it.
class SerializableClientCommand {
public:
    static constexpr auto unknownType = UnknownType::Fails;
    virtual ~SerializableClientCommand() = default;
    virtual std::string_view name() const = 0;
    virtual ClientCommand::Kind kind() const = 0;
    virtual bool isPersistent() const = 0;
    virtual bool goesAtOnce() const = 0;
    static void describe(Fields<SerializableClientCommand>&) {}
};
using CommandPointer = std::shared_ptr<SerializableClientCommand>;

template <class C>
class CommandOf final : public SerializableClientCommand {
public:
    CommandOf() = default;
    // Makes a copy that shares nothing, because the caller's records may change before they are written.
    explicit CommandOf(const typename C::Params& parameters) : parameters(deepCopy(parameters)) {}

    std::string_view name() const override { return typeName<C>(); }
    ClientCommand::Kind kind() const override { return C::kind; }
    bool isPersistent() const override {
        if constexpr (requires { C::isPersistent(parameters); })
            return C::isPersistent(parameters);
        else
            return C::isPersistent;
    }
    bool goesAtOnce() const override { return C::goesAtOnce; }
    static void describe(auto& f) { f("params", &CommandOf::parameters); }

    typename C::Params parameters;
};

// Lets a command be read by its name. This happens by itself for every command that is run or answered somewhere.
template <class C>
struct RegisteredCommand {
    static inline const SubtypeOf<SerializableClientCommand, CommandOf<C>> entry{std::string(typeName<C>())};
};
template <class C>
void registerCommand() {
    (void)&RegisteredCommand<C>::entry;
}

template <class C>
CommandPointer makeCommand(const typename C::Params& parameters = {}) {
    registerCommand<C>();
    return std::make_shared<CommandOf<C>>(parameters);
}

struct ClientCommandRequest : ApplicationMessage {
    CommandPointer command;
    static void describe(auto& f) {
        ApplicationMessage::describe(f);
        f("command", &ClientCommandRequest::command);
    }
};

struct ClientCommandResponse : ApplicationMessage {
    std::string commandMessageId;  // the id of the command's message
    OOSCode oosCode{};             // only stored; what counts are the next members
    JsonText result;               // read by code that knows its type; without a result the command has failed
    std::optional<ServiceException> exception;
    std::shared_ptr<SidebandData> sideband;
    static void describe(auto& f) {
        ApplicationMessage::describe(f);
        f("commandMessageId", &ClientCommandResponse::commandMessageId);
        f("OOSCode", &ClientCommandResponse::oosCode);
        f("result", &ClientCommandResponse::result);
        f("exception", &ClientCommandResponse::exception);
        f("sideband", &ClientCommandResponse::sideband);
    }
};
}
