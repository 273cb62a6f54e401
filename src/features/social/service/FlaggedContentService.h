/*
 * Defines the command that reports another user's content and the service that sends it. The
 * service packs its arguments into a Report, nests that in Params and returns the promise of
 * runCommand, so it keeps no state of its own.
 */
#pragma once
#include "core/services/ServiceLocator.h"
#include "features/social/ReportUser.h"
#include "net/services/ConnectionServiceApi.h"

namespace Game {

struct AddFlaggedContentCommand : ClientCommand {
    static constexpr Kind kind = ClientCommand::Report;
    /* The service fills this by position, so the order of the fields matters: infoMessage lands in
       notes. Swapping notes and context would still compile, as both have the same type. */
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
                                                    const std::optional<std::string>& context) override {
        return getService<ConnectionServiceApi>().runCommand<AddFlaggedContentCommand>(
            {{flaggedUserId, selectedReportAreas, infoMessage, context}});
    }
};

}
