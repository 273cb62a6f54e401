#pragma once
#include <map>
#include <optional>
#include <set>
#include <string>

#include "core/Failures.h"

namespace Game {

// How a test makes the server misbehave. What counts down to 0 is over then.
struct ServerFaults {
    enum class Cut { BeforeAcknowledging, AfterAcknowledging };
    struct CutAt {
        int frame;
        Cut when;
    };

    std::optional<CutAt> cutAt;   // the socket, once this frame of a client has been dealt with
    std::string cutAfterCommand;  // likewise, once a command of this name has been applied, before its reply
    int notReadyAnswers = 0;      // to the next openings
    bool knowsNoSession = false;  // every one that is offered
    bool holdsPongs = false;
    bool givesTestLogins = false;        // to any account, for who asks
    std::set<std::string> heldCommands;  // applied, but answered only by GameServer::releaseCommands
    std::map<std::string, ServiceException> refusedCommands;  // not applied

    struct {
        int count = 0, status = 503;
    } httpErrors;                          // for the next requests
    std::optional<std::size_t> cutBodyAt;  // bytes; the connection breaks
    bool ignoresRanges = false;
    int wrongSize = 0;  // bytes more (noughts) or fewer than there should be
};

}
