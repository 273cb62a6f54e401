#pragma once
#include <optional>

#include "core/Failures.h"
#include "engine/async/Promise.h"
#include "ui/views/Window.h"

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

// What a report says about a chat message.
struct ReportUserContext {
    std::string message;
    std::string timestamp;  // "2024-03-05T07:09:11Z"; empty without one
    std::int64_t id = 0;
    static void describe(auto& f) {
        f("message", &ReportUserContext::message), f("timestamp", &ReportUserContext::timestamp);
        f("id", &ReportUserContext::id);
    }
};

// The data for the report window: Blueprints/Modals/InappropriateContentModal, which opens among the popups.
struct ReportUserLoadData {
    std::string flaggedUserId;
    std::vector<ReportedArea> defaultSelectedReportedAreas{};
    std::optional<ReportUserContext> chatData{};  // the reported message
};
inline constexpr Window<ReportUserLoadData> reportUserModal{"Blueprints/Modals/InappropriateContentModal"};

}
