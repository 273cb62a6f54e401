#pragma once
#include "engine/describe/Json.h"
#include "engine/describe/RegisterByUse.h"
#include "models/SidebandData.h"
#include "net/commands/RequestException.h"
#include "net/proxy/ApplicationMessage.h"

namespace Game {

struct Empty {
    static void describe(Fields<Empty>&) {}
};

// Base of every command: one small type that says what goes out and what comes back. Its class name is its name on the
// wire.
//     struct ClaimStageCommand : ClientCommand {
//         struct Params { std::string stageId;  static void describe(Fields<Params>&); };
//         struct Result { RewardGrant::List grants;  static void describe(Fields<Result>&); };
//         static constexpr bool isPersistent = true;
//     };
// `isPersistent` may also be a function of the parameters: static bool isPersistent(const Params&).
struct ClientCommand {
    using Params = Empty;
    using Result = Empty;
    // Only one of them is under way; false for what only reads or reports.
    static constexpr bool isUserTransaction = true;
    static constexpr bool isPersistent = false;  // kept on the device until answered, and sent again by a later run
};

// A command on its way, whatever its class. It never changes: other threads write it.
class SerializableClientCommand {
public:
    static constexpr auto unknownType = UnknownType::Fails;
    virtual ~SerializableClientCommand() = default;
    virtual std::string_view name() const = 0;
    virtual bool isUserTransaction() const = 0;
    virtual bool isPersistent() const = 0;
    static void describe(Fields<SerializableClientCommand>&) {}
};
using CommandPointer = std::shared_ptr<SerializableClientCommand>;

template <class C>
class CommandOf final : public SerializableClientCommand {
public:
    CommandOf() = default;
    // A copy that shares nothing: the caller's records may change before they are written.
    explicit CommandOf(const typename C::Params& parameters) : parameters(deepCopy(parameters)) {}

    std::string_view name() const override { return typeName<C>(); }
    bool isUserTransaction() const override { return C::isUserTransaction; }
    bool isPersistent() const override {
        if constexpr (requires { C::isPersistent(parameters); })
            return C::isPersistent(parameters);
        else
            return C::isPersistent;
    }
    static void describe(Fields<CommandOf>& f) { f("params", &CommandOf::parameters); }

    typename C::Params parameters;
};

// Makes a command readable under its name; wherever a command is run or answered, that happens by itself.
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
    static void describe(Fields<ClientCommandRequest>& f) {
        f.inherit<ApplicationMessage>();
        f("command", &ClientCommandRequest::command);
    }
};

struct ClientCommandResponse : ApplicationMessage {
    std::string commandMessageId;  // the id of the request
    OOSCode oosCode{};             // kept, but what counts is below
    JsonText result;               // read by who knows its type; none is a failure
    std::optional<ServiceException> exception;
    std::shared_ptr<SidebandData> sideband;
    static void describe(Fields<ClientCommandResponse>& f) {
        f.inherit<ApplicationMessage>();
        f("commandMessageId", &ClientCommandResponse::commandMessageId);
        f("OOSCode", &ClientCommandResponse::oosCode);
        f("result", &ClientCommandResponse::result);
        f("exception", &ClientCommandResponse::exception);
        f("sideband", &ClientCommandResponse::sideband);
    }
};
}
