#include "features/social/server/ReportPage.h"

#include "core/text/NameUtil.h"
#include "features/social/server/SocialPage.h"

namespace Game {

namespace {

constexpr int longestNote = 500, longestContext = 2000;  // units
constexpr int mostADay = 20;                             // of one player

struct ContentReports {
    int count = 0;
    static void describe(Fields<ContentReports>& f) { f("count", &ContentReports::count); }
};
struct OwnReports {
    std::vector<Instant> times;  // of the last day
    static void describe(Fields<OwnReports>& f) { f("times", &OwnReports::times); }
};

class ReportPage : public ServerPage {
public:
    explicit ReportPage(GameServer& server) {
        server.on<AddFlaggedContentCommand>(
            [&server](ServerCall& call, const AddFlaggedContentCommand::Params& params) {
                auto refused = [](const char* code) {
                    return FlaggedContentResult{.exception = ServiceException{"", code, "report"}};
                };
                ContentReport report{call.player.id, server.now(), params.flaggedContentParams};
                if (report.report.reasons.empty()) return refused("INVALID_DATA");
                if (!socialInfoOf(call, report.report.flaggedUserId)) return refused("UNKNOWN_USER");
                auto& times = call.player.change<OwnReports>().times;
                std::erase_if(times, [&](Instant when) { return server.now() - when > std::chrono::days(1); });
                if (int(times.size()) >= mostADay) return refused("TOO_MANY_REPORTS");
                times.push_back(server.now());
                auto cut = [](std::optional<std::string>& text, int longest) {
                    if (text) text = firstUnits(*text, longest);
                };
                cut(report.report.notes, longestNote), cut(report.report.context, longestContext);
                const int number = ++server.shared().change<ContentReports>().count;
                server.shared().change<ContentReport>(std::to_string(number)) = std::move(report);
                return FlaggedContentResult{.success = true};
            });
    }
};
const ServerPageClass<ReportPage> reportPage;

}

}
