#pragma once
#include <optional>

#include "features/social/FlaggedContentServiceApi.h"
#include "ui/views/Window.h"

namespace Game {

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
