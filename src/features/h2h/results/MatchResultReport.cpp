/*
 * Builds the analytics event for a finished match and plays the sounds that announce its result.
 * The event gathers facts from the session, its log and the gains, and is posted under one of two
 * names, depending on whether a tie-breaker decided the match. The sounds need neither, only the
 * placement and a screen to which the delayed part is tied.
 */
#include "features/h2h/results/MatchResultReport.h"

#include "core/AnalyticsServiceApi.h"
#include "engine/tween/Tween.h"
#include "features/matches/MatchAnalytics.h"
#include "presentation/audio/GameSoundManager.h"

namespace Game {

// The result is -1 when no hole was completed, the user isn't among its results, or the entry has
// no distance.
static double distanceOf(const H2HMatchSession& session, const std::string& userId) {
    const auto hole = session.log.lastHoleCompleteEvent();
    if (!hole) return -1;
    const auto entry = std::ranges::find(hole->results, userId, &MatchHoleLeaderboardEntry::userId);
    return entry == hole->results.end() ? -1 : double(entry->distanceToOuterLip().value_or(-1));
}

static const char* resultOf(const h2HRewardsDefn* reward) {
    if (!reward) return "null";
    return entryFor(reward->placementType, {"won", "lost", "tied"});
}

void tellMatchResult(const H2HMatchSession& session, const MatchGains& gains) {
    Json::Object told = MatchAnalytics::joined(
        MatchAnalytics::hole(), {{"BOT_OPPONENT", session.isOpponentABot},
                                 {"MODE", "h2h"},
                                 {"PLAYER_RESULT", resultOf(gains.reward.get())},
                                 {"LOCAL_DISTANCE_TO_HOLE", distanceOf(session, session.localUserId)},
                                 {"OPPONENT_DISTANCE_TO_HOLE", distanceOf(session, session.opponentUserId)},
                                 {"FRIEND", session.isFriendMatch()},
                                 {"OPPONENT_FORFEIT", session.forfeitUserId() == session.opponentUserId},
                                 {"EVENT_NAME", session.eventName()}});
    const auto complete = session.log.last<StrokePlayMatchCompleteEvent>();
    // A match without a completion event is reported as a tie-breaker, too. So strokesOf below
    // runs only when `complete` is set and can be dereferenced.
    const bool isTieBreaker = !complete || session.isInTieBreaker();
    if (complete) {
        told["TROPHY_FLOW"] = gains.trophies;
        // Whoever got less than the opponent is reported with the difference: 0 against 500 gives
        // -500. Otherwise the player's own coins count: 500 against 0 gives 500, and 250 each
        // gives 250.
        told["COIN_FLOW"] = gains.coins < gains.opponentCoins ? gains.coins - gains.opponentCoins : gains.coins;
    }
    if (!isTieBreaker) {
        auto strokesOf = [&](const std::string& userId) {
            const auto entry = std::ranges::find(complete->results, userId, &MatchLeaderboardEntry::userId);
            return entry == complete->results.end() ? -1 : entry->score;
        };
        told["PLAYER_STROKES"] = strokesOf(session.localUserId);
        told["OPPONENT_STROKES"] = strokesOf(session.opponentUserId);
    }
    told[isTieBreaker ? "TIEBREAKER_DURATION" : "REGULATION_DURATION"] =
        MatchAnalytics::durationOf(session, isTieBreaker ? 1 : 0);
    MatchAnalytics::postWithDivision(isTieBreaker ? "tiebreaker-results" : "regulation-results", told,
                                     session.isOpponentABot ? "" : session.opponentUserId);
}

void playResult(engine::Object* screen, h2HRewardsDefn::PlacementType result) {
    using enum SoundClipTypes;
    using Result = h2HRewardsDefn::PlacementType;
    constexpr Seconds suspense{0.6};
    const bool hasWon = result == Result::WON, isTie = result == Result::TIED;
    GameSoundManager::play(isTie ? PG_TieTransition : hasWon ? PG_WinTransition : PG_LoseTransition);
    // The second sound follows 0.6 seconds later, in real time.
    callLater(screen, suspense, [hasWon, isTie] {
        GameSoundManager::play(isTie ? PG_Tie : hasWon ? PG_Winner : PG_Loser);
        if (isTie) GameSoundManager::play(GP_CrowdPositiveLow);
    }).onRealTime();
}

}
