#pragma once
#include <map>
#include <optional>
#include <set>
#include <string>

#include "core/Failures.h"

namespace Game {

// Lets a test make the server misbehave. A counter that reaches 0 ends its fault.
struct ServerFaults {
    enum class Cut { BeforeAcknowledging, AfterAcknowledging };
    struct CutAt {
        int frame;
        Cut when;
    };

    std::optional<CutAt> cutAt;   // closes the socket, once it has dealt with this frame of a client
    std::string cutAfterCommand;  // closes it when a command of this name was applied, before the reply
    int notReadyAnswers = 0;      // to the next openings
    bool knowsNoSession = false;  // refuses every session that a client offers
    bool holdsPongs = false;
    bool givesTestLogins = false;        // to any account, for anybody who asks
    std::set<std::string> heldCommands;  // applied, but only answered by GameServer::releaseCommands
    std::map<std::string, ServiceException> refusedCommands;  // not applied at all

    struct {
        int count = 0, status = 503;
    } httpErrors;                          // for the next requests
    std::optional<std::size_t> cutBodyAt;  // bytes; then the connection breaks
    bool ignoresRanges = false;
    int wrongSize = 0;  // how many bytes (zeros) too many, or too few
};

}
