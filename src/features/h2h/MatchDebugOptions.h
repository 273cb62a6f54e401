/*
 * Carries a tester's wishes for the computer golfer to the server and brings back whether slow
 * play is now on.
 */
#pragma once
#include "core/Failures.h"
#include "net/commands/ClientCommand.h"

namespace Game {

// Lets testers decide how the computer golfer of a match goes on. From others, the server refuses it.
struct SetH2HMatchDebugOptionsCommand : ClientCommand {
    static constexpr Kind kind = Report;
    struct Params {
        std::string matchId;
        // Slow play is toggled, not set, so sending the same request twice flips it back.
        bool forceCpuHoleOut = false, toggleSlowPlay = false;
        static void describe(auto& f) {
            // The name sent differs from the member's name here and in the next line.
            f("matchId", &Params::matchId), f("forceCpuHoleOutNextShot", &Params::forceCpuHoleOut);
            f("toggleEnableCpuSlowPlay", &Params::toggleSlowPlay);
        }
        // Both setters work on a temporary and return a reference to it, so use the chain within
        // the same expression.
        Params&& forceCpuHoleOutNextShot() && { return forceCpuHoleOut = true, std::move(*this); }
        Params&& toggleEnableCpuSlowPlay() && { return toggleSlowPlay = true, std::move(*this); }
    };
    struct Result {
        bool cpuSlowPlayEnabled = false;
        // Look here first: when it is set, the flag above may be just its default false.
        std::optional<ServiceException> exception;
        static void describe(auto& f) {
            f("cpuSlowPlayEnabled", &Result::cpuSlowPlayEnabled), f("exception", &Result::exception);
        }
    };
};

}
