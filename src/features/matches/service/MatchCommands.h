#pragma once
#include "features/matches/MatchInvites.h"
#include "net/commands/ClientCommand.h"

// What client and server say to each other about matches of any kind.
namespace Game {

struct MatchCommand : ClientCommand {
    struct Params {
        std::string matchId;
        static void describe(auto& f) { f("matchId", &Params::matchId); }
    };
};
struct MatchSubscriptionCommand : MatchCommand {
    static constexpr Kind kind = Report;
    struct Result {
        bool processed = false;
        static void describe(auto& f) { f("processed", &Result::processed); }
    };
};
struct StartMatchSubscriptionCommand : MatchSubscriptionCommand {};  // events come from here on, the earlier ones first
struct StopMatchSubscriptionCommand : MatchSubscriptionCommand {};
struct GetMatchInfoCommand : MatchCommand {
    static constexpr Kind kind = Question;
    using Result = MatchInfo;
};

struct ProcessUserMatchActionCommand : ClientCommand {
    struct Params {
        std::shared_ptr<UserMatchAction> action;
        static void describe(auto& f) { f("action", &Params::action); }
    };
    static bool isPersistent(const Params& params) { return params.action && params.action->isPersistent(); }
};

struct MatchEventsMessage : ApplicationMessage {
    std::vector<std::shared_ptr<MatchEvent>> events;  // of any matches that the player listens to
    static void describe(Fields<MatchEventsMessage>& f) {
        f.inherit<ApplicationMessage>();
        f("events", &MatchEventsMessage::events);
    }
};
}
