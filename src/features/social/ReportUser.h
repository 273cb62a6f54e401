#pragma once
#include <optional>

#include "features/social/FlaggedContentServiceApi.h"

namespace Game {

// What a report says of a message in a chat.
struct ReportUserContext {
    std::string message;
    std::string timestamp;  // "2024-03-05T07:09:11Z"; empty without one
    std::int64_t id = 0;
    static void describe(Fields<ReportUserContext>& f) {
        f("message", &ReportUserContext::message), f("timestamp", &ReportUserContext::timestamp);
        f("id", &ReportUserContext::id);
    }
};

// What the window for reports is opened with: Blueprints/Modals/InappropriateContentModal, among the popups.
struct ReportUserLoadData {
    std::string flaggedUserId;
    std::vector<ReportedArea> defaultSelectedReportedAreas{};
    std::optional<ReportUserContext> chatData{};  // the message that it is about
};

}
