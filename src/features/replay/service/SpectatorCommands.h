/*
 * Describes what travels between the game and the server about watched rounds: commands that begin
 * or stop watching, and messages on one topic that carry the packets. The commands share one
 * result type, so a single handler can treat their answers alike. The describe functions tie the
 * members to their field names.
 */
#pragma once
#include "features/replay/record/ReplayGameData.h"
#include "net/commands/ClientCommand.h"

namespace Game {

struct SpectatorStreamResult {
    std::string streamId;
    std::optional<ServiceException> exception;
    static void describe(auto& f) {
        f("streamId", &SpectatorStreamResult::streamId), f("exception", &SpectatorStreamResult::exception);
    }
};
struct SubscribeBattleSpectatorStreamCommand : ClientCommand {
    static constexpr Kind kind = Report;
    struct Params {
        // The service fills this by position, as `{battleId, userId}`. Both are strings, so a
        // changed order would still compile and send the ids swapped.
        std::string battleId, userId;
        static void describe(auto& f) { f("battleId", &Params::battleId), f("userId", &Params::userId); }
    };
    using Result = SpectatorStreamResult;
};
struct SubscribeTournamentSpectatorStreamCommand : ClientCommand {
    static constexpr Kind kind = Report;
    struct Params {
        std::string tournamentId, userId;
        static void describe(auto& f) { f("tournamentId", &Params::tournamentId), f("userId", &Params::userId); }
    };
    using Result = SpectatorStreamResult;
};
// Declares no Params of its own: `Command::Params` then means the one from the base, and the
// service passes `{}`.
struct UnsubscribeSpectatorStreamCommand : ClientCommand {
    static constexpr Kind kind = Report;
    using Result = SpectatorStreamResult;
};

struct SpectatorTopic {
    static constexpr std::string_view id = "spectator";
};
// Goes both ways: from the player with one packet, to those who watch with any number of them.
struct SpectatorStreamMessage : ApplicationMessage {
    // Stays unset in what sendSpectatorStreamPacket sends.
    std::optional<std::string> streamId;  // only from the server
    SpectatorStreamPackets packets;
    static void describe(Fields<SpectatorStreamMessage>& f) {
        f.inherit<ApplicationMessage>();
        f("streamId", &SpectatorStreamMessage::streamId), f("packets", &SpectatorStreamMessage::packets);
    }
};
struct SpectatorStreamResetMessage : ApplicationMessage {
    std::string streamId;
    static void describe(Fields<SpectatorStreamResetMessage>& f) {
        f.inherit<ApplicationMessage>();
        f("streamId", &SpectatorStreamResetMessage::streamId);
    }
};

}
