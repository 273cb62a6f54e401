/*
 * Sends a player's report about another user's content as one command and hands back the server's
 * answer.
 */
#include "features/social/service/FlaggedContentService.h"

#include "core/services/ServiceLocator.h"
#include "net/services/ConnectionServiceApi.h"

namespace Game {

Promise<FlaggedContentResult> FlaggedContentService::reportUserContent(
    const std::string& flaggedUserId, const std::vector<ReportedArea>& selectedReportAreas,
    const std::optional<std::string>& infoMessage, const std::optional<std::string>& context) {
    // The inner braces fill Report in its declared order, the outer ones fill Params.
    return getService<ConnectionServiceApi>().runCommand<AddFlaggedContentCommand>(
        {{flaggedUserId, selectedReportAreas, infoMessage, context}});
}

}
