#pragma once
#include "core/Failures.h"
#include "engine/async/Promise.h"

namespace Game {

enum class ReportedArea { PLAYER_PICTURE, PLAYER_NAME, GUILD_PICTURE, GUILD_NAME, CHAT };

struct FlaggedContentResult {
    bool success = false;
    std::optional<ServiceException> exception;
    static void describe(auto& f) {
        f("success", &FlaggedContentResult::success), f("exception", &FlaggedContentResult::exception);
    }
};

// Reports what a player finds offensive.
class FlaggedContentServiceApi {
public:
    virtual ~FlaggedContentServiceApi() = default;
    // `context` says more, such as the message in question. When the server refuses a report, the result says why.
    virtual Promise<FlaggedContentResult> reportUserContent(const std::string& flaggedUserId,
                                                            const std::vector<ReportedArea>& selectedReportAreas,
                                                            const std::optional<std::string>& infoMessage,
                                                            const std::optional<std::string>& context) = 0;
};

}
