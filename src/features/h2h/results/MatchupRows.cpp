/*
 * Fills the two player rows of the results and words what each player did on the last hole. First
 * show() sets the texts, balls and chat bubbles and starts loading both players. Later count()
 * adds what the match has brought, so the rows start from the trophies held in the match data. The
 * wording comes from the session's log alone, and whatever is missing there gives an empty text
 * instead of an error.
 */
#include "features/h2h/results/MatchupRows.h"

#include "account/UserServiceApi.h"
#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "features/clubs/GuildServiceApi.h"
#include "features/h2h/H2HServiceApi.h"
#include "models/User.h"
#include "play/modes/GolfGameModeBaseDriver.h"
#include "play/ui/GolfTextUtil.h"

namespace Game {

static const ComponentClass<MatchupRows> matchupRowsClass("MatchupRows");

// The match of somebody who lets one clock after the other run out ends as if they had given up.
static bool isOutOfTime(const MatchLog& log, const std::string& userId) {
    // A shot that was received sets the count back. Missed, missed gives 2 and true; missed,
    // received, missed ends at 1 and gives false. So only the latest run of missed shots matters.
    int missed = 0;  // in a row
    for (const auto& event : log.events())
        if (const auto* shot = dynamic_cast<const ShotInputCompleteEvent*>(event.get()); shot && shot->userId == userId)
            missed = shot->receivedShot ? 0 : missed + 1;
    return missed > 1;
}

// The cases are tried in a fixed order: giving up comes before anything on the hole, then a ball
// that is in, then no shot, and last the distance. Without a completed hole or an entry for the
// user, the text is empty.
std::string MatchupRows::shotsOf(const H2HMatchSession& session, const std::string& userId) {
    if (userId == session.forfeitUserId())
        return isOutOfTime(session.log, userId) ? translate("common", "label-times-up")
                                                : translate("game", "shots.forfeit");
    const auto hole = session.log.lastHoleCompleteEvent();
    if (!hole) return {};
    const auto entry = std::ranges::find(hole->results, userId, &MatchHoleLeaderboardEntry::userId);
    if (entry == hole->results.end()) return {};
    if (entry->holeCompleted) {
        const auto* card = hole->scores.get(userId);
        const std::string word =
            GolfTextUtil::getHoleResultText(GolfGameModeBaseDriver::determineHoleResult(entry->score));
        const int strokes = card ? card->strokes : entry->score;
        // Results that have no word of their own are told as a number of strokes.
        return word.empty() ? translate("game", "shots.number", {{"value", std::to_string(strokes)}}) : word;
    }
    const auto distance = entry->distanceToOuterLip();
    if (!distance || !entry->wasShotTaken()) return translate("game", "shots.none");
    if (session.isInTieBreaker()) {  // the nearer ball wins, by however little; two that are back on the tee are equal
        // Finds the first other player whose distance differs. Equal distances leave nothing to
        // tell apart, so then no second distance is handed to the formatter.
        const auto other = std::ranges::find_if(hole->results, [&](const MatchHoleLeaderboardEntry& each) {
            return each.userId != userId && each.distanceToHole != entry->distanceToHole;
        });
        return GolfTextUtil::getPuttingFormattedDistance(
            *distance, true, other == hole->results.end() ? std::nullopt : other->distanceToOuterLip());
    }
    constexpr float putts = 60;  // feet: up to there, players think in feet
    // A ball at 59.9 is given as a putt, one at exactly 60 already as a longer distance.
    const bool isNear = *distance < putts;
    return translate("game", "shots.not-in",
                     {{"distance", isNear ? GolfTextUtil::getPuttingFormattedDistance(*distance, true)
                                          : GolfTextUtil::getFormattedDistance(*distance, true)}});
}

std::string MatchupRows::holeOf(const H2HMatchSession& session, MatchHoleType type) {
    const bool isTieBreaker = type == MatchHoleType::TIEBREAKER;
    const auto& course = isTieBreaker ? session.tieBreakerCourseConfig : session.courseConfig;
    const auto& holes = session.matchInfo->matchCourseInfo.holes;
    // The regulation hole is entry 0 and the tie-breaker's is entry 1, so the list needs one or
    // two entries. With a single hole, asking for the tie-breaker compares 1 <= 1 and gives an
    // empty text.
    if (!course || holes.size() <= std::size_t(isTieBreaker)) return {};
    const int number = holes[std::size_t(isTieBreaker)].hole;
    const auto* hole = course->getHoleInfo(number);
    // Par 3 is assumed when the course doesn't know the hole.
    const std::string place = translate(
        "game", "hole-par", {{"hole", std::to_string(number)}, {"par", std::to_string(hole ? hole->par : 3)}});
    return translate("game", "match.hole", {{"course", course->getName()}, {"hole", place}});
}

// The player's own coins are shown below the rows.
void MatchupRows::count(const MatchGains& gains) {
    user->gain(gains.trophies, 0);
    opponent->gain(gains.opponentTrophies, gains.opponentCoins);
    user->gainForClub(gains.clubPoints + gains.clubPointsOfPropPins);
    opponent->gainForClub(gains.opponentClubPoints);
    using enum h2HRewardsDefn::GuildPointEligibility;
    // Without a reward there is no reason to give, so the player counts as eligible and neither of
    // the next two messages appears.
    const auto eligibility = gains.reward ? gains.reward->guildPointEligibility : ELIGIBLE;
    if (eligibility == EVENT_INELIGIBLE) user->tellInsteadOfClub(translate("game", "match.stake-only"));
    // Somebody without a club has no points to miss and isn't told about them.
    if (eligibility == USER_INELIGIBLE && getService<GuildServiceApi>().isUserInGuild())
        user->tellInsteadOfClub(translate("game", "match.tour-below-club"));
    if (gains.hasFilledTour) user->tellInsteadOfClub(translate("game", "match.tour-full"));
}

// Trophies are taken from the match data, and a player who isn't in it is shown with 0.
Promise<> MatchupRows::show(const H2HMatchSession& session) {
    auto trophiesOf = [&session](const std::string& userId) {
        const auto* player = session.matchInfo->getPlayer(userId);
        return player ? player->getTotalTrophies() : 0;
    };
    for (auto& bubble : userBubbles) bubble->setUserId(session.localUserId);
    for (auto& bubble : opponentBubbles) bubble->setUserId(session.opponentUserId);
    // Bound to this component. Both lists get every update, and each bubble was given its user id
    // above to go by.
    hear<H2HChatMessagesUpdatedEvent>(this, [this](const auto& event) {
        for (auto* bubbles : {&userBubbles, &opponentBubbles})
            for (auto& bubble : *bubbles) bubble->showNewMessageInList(event.chatMessages, "");
    });
    userShots->setText(shotsOf(session, session.localUserId));
    opponentShots->setText(shotsOf(session, session.opponentUserId));
    // The player may have changed the ball since the match began.
    const auto* other = session.matchInfo->getPlayer(session.opponentUserId);
    user->showBall(player().inventory);
    opponent->showBall(other ? other->inventory : nullptr);
    // The opponent's row is started before the player's own is waited for, so the two load side by
    // side. Returning this promise from the continuation makes the result wait for both.
    const Promise<> isOtherThere = opponent->show(session.opponentUserId, trophiesOf(session.opponentUserId));
    return user->show(session.localUserId, trophiesOf(session.localUserId)).then(this, [isOtherThere] {
        return isOtherThere;
    });
}

}
