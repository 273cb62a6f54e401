#pragma once
#include "features/social/FlaggedContentServiceApi.h"
#include "net/commands/ClientCommand.h"

namespace Game {

struct AddFlaggedContentCommand : ClientCommand {
    static constexpr Kind kind = ClientCommand::Report;
    struct Report {
        std::string flaggedUserId;
        std::vector<ReportedArea> reasons;
        std::optional<std::string> notes, context;
        static void describe(auto& f) {
            f("flaggedUserId", &Report::flaggedUserId), f("reasons", &Report::reasons);
            f("notes", &Report::notes), f("context", &Report::context);
        }
    };
    struct Params {
        Report flaggedContentParams;
        static void describe(auto& f) { f("flaggedContentParams", &Params::flaggedContentParams); }
    };
    using Result = FlaggedContentResult;
};

class FlaggedContentService final : public FlaggedContentServiceApi {
public:
    Promise<FlaggedContentResult> reportUserContent(const std::string& flaggedUserId,
                                                    const std::vector<ReportedArea>& selectedReportAreas,
                                                    const std::optional<std::string>& infoMessage,
                                                    const std::optional<std::string>& context) override;
};

}
