/*
 * Registers the battle chat and the club chat as components, and gives the battle chat its own
 * invitation text and its record of steps.
 */
#include "features/clubs/LiveChatView.h"

#include "core/CrashManager.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "debug/DebugServiceApi.h"
#include "features/clubs/chat/ClubChatView.h"

namespace Game {

static const ComponentClass<ClubChatView> clubChatViewClass("ClubChatView");
static const ComponentClass<LiveChatView> liveChatViewClass("LiveChatView");

void LiveChatView::describe(Fields<LiveChatView>& f) {
    f.inherit<ChatView>();
    f.optional("verbose", &LiveChatView::verbose);
}

std::string LiveChatView::invitation() const { return translate("common", "chat-instructions_orig"); }

void LiveChatView::trace(std::string_view step, const std::string& details) const {
    // The breadcrumb carries the step alone. The details, which may hold what was written, go to
    // the server's log only when `verbose` is set.
    CrashManager::leaveBreadcrumb("LiveChatView " + std::string(step));
    auto* services = ServiceLocator::instance();
    if (verbose && services)
        services->getService<DebugServiceApi>()
            .serverLog("LiveChatView: " + std::string(step) + ": channelId=" + channel() + ", " + details)
            .ifPossible();
}

}
