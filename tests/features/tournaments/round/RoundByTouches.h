#pragma once
#include "Phone.h"
#include "core/services/ServiceLocator.h"
#include "features/leaderboards/LeagueUserData.h"
#include "features/tournaments/ChallengeServiceApi.h"
#include "features/tournaments/TournamentServiceApi.h"
#include "features/tournaments/TournamentUtils.h"
#include "features/tournaments/TournamentWindows.h"
#include "features/tournaments/round/TournamentGameModeController.h"
#include "features/tournaments/server/RoundReferee.h"
#include "models/User.h"
#include "play/Finger.h"
#include "play/input/SwingEvents.h"
#include "play/modes/GameModeManager.h"
#include "ui/views/FlowManager.h"

namespace Game {

// Plays today's tournament on a phone, over the real server. Keeps a tally of its own: a stroke counts from the moment
// in which its flight has been computed.
class RoundByTouches {
public:
    explicit RoundByTouches(Phone& phone, std::string series = "heron-nine") : phone(phone), series(std::move(series)) {
        listen();
    }

    // As the tournament's screen does it: begins a round, or goes on with the one that waits. False when the server or
    // the mode says no.
    bool enter() {
        const auto info = running();
        if (!info) return false;
        constexpr int rookie = 2;  // players who have come further may not play among amateurs
        phone.onServer().change<User>().leagueUserData->maxDivisionIdReached = rookie;
        auto& service = getService<TournamentServiceApi>();
        const auto entry = service.getActiveUserTournamentEntry(info->id);
        const bool isOn = entry && entry->activeMatch;
        const auto* begun = entry ? entry->stages.get(0) : nullptr;
        const auto asked = isOn ? service.resumeEvent(info->id, entry->division, entry->activeMatch->stageIndex)
                                : service.playEvent(info->id, DivisionType::Amateur, begun ? begun->roundsStarted : 0,
                                                    CurrencyType::Virtual, 0, false, false);
        asked.ifPossible();
        if (!phone.runUntil([&] { return !asked.isPending(); }) || !asked.isResolved()) return false;
        if (!isOn) earlier.push_back(std::exchange(tally, {}));
        FlowManager::instance()->loadGameMode(tournamentGameMode, info->forRound());
        return phone.runUntil([&] { return mode(); });
    }
    bool enterChallenge(const std::string& id) {
        const auto unlocked = getService<ChallengeServiceApi>().getUnlockedChallenges();
        if (!phone.runUntil([&] { return unlocked.isResolved(); }, 10)) return false;
        const auto challenge = unlocked.value()->at(id);
        FlowManager::instance()->startChallenge(TournamentUtils::getTournamentOf(challenge),
                                                challenge->getNonTicketEntryFee());
        return phone.runUntil([&] { return mode(); });
    }
    TournamentInfoPointer running() {
        TournamentInfoPointer last;
        Object listener;
        EventHub::instance()->subscribe<TournamentScheduleUpdatedEvent>(
            &listener, [&](const TournamentScheduleUpdatedEvent& event) {
                if (event.scheduledTournaments)
                    for (auto& info : *event.scheduledTournaments)
                        if (info->id.starts_with(series) && info->config->isPlayable()) last = info;
            });
        phone.runUntil([&] { return last != nullptr; }, 10);
        return last;
    }

    TournamentGameModeController* mode() {
        return dynamic_cast<TournamentGameModeController*>(GameModeManager::getCurrentGameMode());
    }
    bool isTurn() { return mode() && (finger->canAim() || finger->canSwing() || finger->canPutt()); }
    // Also leads on from a hole's card.
    bool waitForTurn(double atMost = 90) {
        return phone.runUntil(
                   [&] {
                       if (mode() && phone.canTap("continueButton")) phone.tap("continueButton", 0.5);
                       return isTurn() || !mode();
                   },
                   atMost) &&
               isTurn();
    }
    void hit() {
        if (finger->canPutt()) return void(finger->putt());
        if (finger->canAim()) finger->shoot();
        for (int i = 0; i < 600 && mode() && !finger->canSwing(); ++i) finger->wait(1);
        if (finger->canSwing()) finger->swing();
    }

    // The round as the server keeps it; none once it is over and read.
    std::optional<TournamentRound> onServer() {
        for (auto& id : phone.onServer().names<TournamentRound>())
            if (auto& round = phone.onServer().get<TournamentRound>(id); !round.end) return round;
        return std::nullopt;
    }
    static std::vector<int> strokesOn(const std::vector<MatchScorecard::HoleScore>& card) {
        std::vector<int> strokes;
        for (auto& hole : card) strokes.push_back(hole.strokes);
        return strokes;
    }
    static std::vector<int> strokesOn(const MatchPlayer& onServer) {  // with the present hole
        auto card = onServer.holes;
        card.push_back(onServer.presentScore());
        return strokesOn(card);
    }
    std::vector<int> cardHere() {
        const auto session = getService<TournamentServiceApi>().getCurrentMatchSession();
        const auto* card = session && session->log.scorecard
                               ? session->log.scorecard->playerScorecards.get(session->localUserId)
                               : nullptr;
        return card ? strokesOn(card->holeScores) : std::vector<int>();
    }
    TournamentLeaderboard table() {
        auto& service = getService<TournamentServiceApi>();
        const std::string id = running()->id;
        const auto entry = service.getUserTournamentEntry(id);
        if (!entry) return {};
        service.invalidateLeaderboardCaches(entry->tournamentInstanceId, 0);
        const auto asked = service.getTournamentLeaderboard(id, 0);
        phone.runUntil([&] { return !asked.isPending(); }, 20);
        return asked.isResolved() && asked.value() ? *asked.value() : TournamentLeaderboard();
    }
    std::vector<TournamentLeaderboard::Entry> rows() {  // the player's own
        auto rows = table().entries;
        std::erase_if(rows, [&](auto& row) { return row.userId != phone.user()->id; });
        return rows;
    }

    // Also after the process was killed.
    void listen() {
        finger.emplace(phone.world, [this] {
            phone.frame();
            if (inEachFrame) inEachFrame();
        });
        eventBus().Subscribe<GolfersBallSimCompleteEvent>(&listener, [this](const GolfersBallSimCompleteEvent&) {
            if (!mode() || mode()->isPractice()) return;
            tally.resize(std::size_t(mode()->getCurrentHoleIndex()) + 1);
            ++tally.back();
            countedAt = phone.world.time.real;
            const Ball& ball = *mode()->getGolfer()->ball;
            next =
                GolfGameModeBaseDriver::getBallPositionForNextShot(ball, ball.shotRecorder->replay->results).position;
        });
    }

    Phone& phone;
    const std::string series;
    std::vector<int> tally;  // by hole
    double countedAt = -1;   // when its last stroke was computed, in seconds of the world
    // The strokes of the rounds before.
    std::vector<std::vector<int>> earlier;
    Vec3 next;  // where the last ball came to rest, or goes back to
    std::optional<Finger> finger;
    std::function<void()> inEachFrame;  // while the finger plays

private:
    Object listener;
};

}
