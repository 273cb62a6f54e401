#include "features/h2h/results/MatchupRows.h"

#include "core/events/Hear.h"
#include "core/text/Translation.h"
#include "features/h2h/H2HEvents.h"
#include "play/modes/GolfGameModeBaseDriver.h"
#include "play/ui/GolfTextUtil.h"

namespace Game {

static const ComponentClass<MatchupRows> matchupRowsClass("MatchupRows");

void MatchupRows::describe(Fields<MatchupRows>& f) {
    f("user", &MatchupRows::user), f("opponent", &MatchupRows::opponent);
    f("userBubbles", &MatchupRows::userBubbles), f("opponentBubbles", &MatchupRows::opponentBubbles);
    f("userShots", &MatchupRows::userShots), f("opponentShots", &MatchupRows::opponentShots);
}

std::string MatchupRows::shotsOf(const H2HMatchSession& session, const std::string& userId) {
    if (userId == session.forfeitUserId()) return translate("game", "shots.forfeit");
    const auto hole = session.log.lastHoleCompleteEvent();
    if (!hole) return {};
    const auto entry = std::ranges::find(hole->results, userId, &MatchHoleLeaderboardEntry::userId);
    if (entry == hole->results.end()) return {};
    if (!session.isInTieBreaker() || entry->holeCompleted) {
        const std::string strokes = translate("game", "shots.number", {{"value", std::to_string(entry->score)}});
        const std::string word =
            GolfTextUtil::getHoleResultText(GolfGameModeBaseDriver::determineHoleResult(entry->score));
        return entry->holeCompleted && !word.empty() ? word : strokes;
    }
    const auto distance = entry->distanceToOuterLip();
    return distance && entry->wasShotTaken() ? GolfTextUtil::getFormattedDistance(*distance, true)
                                             : translate("game", "shots.none");
}

Promise<> MatchupRows::show(const H2HMatchSession& session) {
    auto trophiesOf = [&session](const std::string& userId) {
        const auto* player = session.matchInfo->getPlayer(userId);
        return player ? player->getTotalTrophies() : 0;
    };
    for (auto& bubble : userBubbles) bubble->setUserId(session.localUserId);
    for (auto& bubble : opponentBubbles) bubble->setUserId(session.opponentUserId);
    hear<H2HChatMessagesUpdatedEvent>(this, [this](const auto& event) {
        for (auto* bubbles : {&userBubbles, &opponentBubbles})
            for (auto& bubble : *bubbles) bubble->showNewMessageInList(event.chatMessages, "");
    });
    userShots->setText(shotsOf(session, session.localUserId));
    opponentShots->setText(shotsOf(session, session.opponentUserId));
    const Promise<> other = opponent->show(session.opponentUserId, trophiesOf(session.opponentUserId));
    return user->show(session.localUserId, trophiesOf(session.localUserId)).then(this, [other] { return other; });
}

}
