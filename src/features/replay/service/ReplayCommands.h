#pragma once
#include "features/replay/record/ReplayCatalog.h"
#include "net/commands/ClientCommand.h"

// What client and server say to each other about kept shots. Whole records travel as text: they are written and read on
// other threads, and the server keeps them as they come.
namespace Game {

struct GetReplayShotCatalogCommand : ClientCommand {
    static constexpr Kind kind = Question;
    struct Params {
        int clientServiceVersion = 0;  // the newest format that this client can play
        static void describe(auto& f) { f("serviceVersion", &Params::clientServiceVersion); }
    };
    struct Result {
        std::shared_ptr<ReplayCatalog> replayCatalog;
        static void describe(auto& f) { f("replayCatalog", &Result::replayCatalog); }
    };
};

struct ReplayIdParams {
    std::string replayId;
    static void describe(auto& f) { f("replayId", &ReplayIdParams::replayId); }
};

struct GetReplayShotCommand : ClientCommand {
    static constexpr Kind kind = Question;
    using Params = ReplayIdParams;
    struct Result {
        JsonText replayShotData;  // a ReplayShotData; none for an unknown id
        static void describe(auto& f) { f("replayShotData", &Result::replayShotData); }
    };
};

struct SaveReplayShotCommand : ClientCommand {
    static constexpr Kind kind = Report;
    struct Params {
        JsonText replayShotData;
        static void describe(auto& f) { f("replayShotData", &Params::replayShotData); }
    };
    struct Result {
        std::string replayId;  // none when there is no room, or the record is not whole
        static void describe(auto& f) { f("replayId", &Result::replayId); }
    };
};

struct SaveReplayShotToVaultCommand : ClientCommand {
    static constexpr Kind kind = Report;
    using Params = ReplayIdParams;
    struct Result {
        std::string vaultReplayId;
        static void describe(auto& f) { f("vaultReplayId", &Result::vaultReplayId); }
    };
};

// --- whole rounds, which the server does not keep yet, and the shots of others: for tools
struct GetReplayGameCommand : ClientCommand {
    static constexpr Kind kind = Question;
    using Params = ReplayIdParams;
    struct Result {
        JsonText replayGameData;  // a ReplayGameData; none for an unknown id
        static void describe(auto& f) { f("replayGameData", &Result::replayGameData); }
    };
};
struct SaveReplayGameToVaultCommand : ClientCommand {
    static constexpr Kind kind = Report;
    struct Params {
        JsonText replayGameData;
        static void describe(auto& f) { f("replayGameData", &Params::replayGameData); }
    };
    struct Result {
        std::string replayId;
        static void describe(auto& f) { f("replayId", &Result::replayId); }
    };
};
struct CopyUserReplayCatalogCommand : ClientCommand {  // what the other one has kept, as far as there is room
    static constexpr Kind kind = Report;
    struct Params {
        std::string otherUserId;
        static void describe(auto& f) { f("otherUserId", &Params::otherUserId); }
    };
};

struct DeleteReplayShotCommand : ClientCommand {
    static constexpr Kind kind = Report;
    using Params = ReplayIdParams;
};

struct RenameReplayShotCommand : ClientCommand {
    static constexpr Kind kind = Report;
    struct Params {
        std::string replayId, replayShotName;
        static void describe(auto& f) {
            f("replayId", &Params::replayId), f("replayShotName", &Params::replayShotName);
        }
    };
};

struct SetFavoriteReplayShotCommand : ClientCommand {
    static constexpr Kind kind = Report;
    struct Params {
        std::string replayId;
        bool isFavorite = false;
        static void describe(auto& f) { f("replayId", &Params::replayId), f("isFavorite", &Params::isFavorite); }
    };
};

}
