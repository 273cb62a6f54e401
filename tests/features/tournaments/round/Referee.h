/*
 * Plays the server's part for one player in stroke play, in memory: it answers the mode's actions
 * with events that it puts into the session's log. `startHole` opens the first shot, `take` counts
 * a stroke and opens the next or calls `endHole`, and that begins another hole or ends the round.
 * Events that answer an action go through `later`, so a test can hold them with `isHolding`; what
 * a test calls itself, such as `startHole`, is told at once. The constructor calls `begin`, but
 * the first hole waits for `startHole`.
 */
#pragma once
#include "core/time/TimeUtil.h"
#include "features/matches/MatchServiceApi.h"
#include "features/tournaments/NoTournaments.h"

namespace Game {

// Takes the place of service and server: leads one player through a round, as the server does it, and counts their
// strokes. What a test holds back comes when it says so.
class Referee : public engine::Object, public NoTournaments, public MatchServiceApi {
public:
    Referee(std::vector<TournamentConfigItem::HoleInfo> holes, std::string userId) {
        info.id = "open";
        info.config = std::make_shared<TournamentConfigItem>();
        auto& config = *info.config;
        config.name = "The Open";
        config.practicePinsEnabled = true;
        config.tiebreakerPoints = TournamentConfigItem::TiebreakerPoints{10, 100, 150, 300};
        // The stage began an hour ago and ends in 20 hours, so it is running during the test.
        config.stages = {{TimeUtil::now() - std::chrono::hours(1), TimeUtil::now() + std::chrono::hours(20)}};
        config.divisions.emplace_back().stages.emplace_back().holeInfo = std::move(holes);
        entry.tournamentId = info.id;
        entry.activeMatch = TournamentUserData::ActiveMatchData{};
        begin(std::move(userId));
    }
    void begin(std::string userId) {
        session = std::make_shared<TournamentMatchSession>();
        auto match = std::make_shared<MatchInfo>();
        match->id = "round-" + std::to_string(++rounds);
        match->players.emplace_back().userId = userId;
        for (auto& hole : stage().holeInfo)
            match->matchCourseInfo.holes.push_back(
                {.course = hole.course, .hole = hole.hole, .wind = {{4, 90}, {8, 180}}});
        session->matchInfo = matchInfo = match;
        match->maxAllowedShots = 12;
        session->localUserId = userId;
        session->division = {info.config, DivisionType::Amateur};
        session->log.scorecard = std::make_shared<MatchScorecard>();
        // Creates the empty card that `card` later looks up with `at`, which would throw without
        // it.
        session->log.scorecard->playerScorecards[userId];
    }

    // --- what the server tells
    void startHole(int hole, int attempt = 0, bool isPractice = false) {
        auto started = of<HoleStartedEvent>(hole, attempt);
        started->practice = isPractice;
        auto& own = started->playerStates[session->localUserId];
        // On the resumed hole play goes on after the last shot: with `shotIndex` 2 there, shot 3
        // is opened below; otherwise shot 0.
        if (hole == resumedHole) own.lastShotInfo = resumedShot;
        auto& scores = card().holeScores;
        // Grown to reach this hole, never shrunk: hole 2 on an empty card makes three entries.
        if (int(scores.size()) <= hole) scores.resize(std::size_t(hole) + 1);
        tell(started);
        if (opensShots) openShot(hole, attempt, own.lastShotInfo ? own.lastShotInfo->shotIndex + 1 : 0);
    }
    void openShot(int hole, int attempt, int shot) { tell(ofShot<ShotInputStartedEvent>(hole, attempt, shot)); }
    void endHole(bool isPractice) {
        // A copy, as the log takes more events before its values are used for the next start. A
        // hole must have been started.
        const auto hole = *session->log.lastHoleStartedEvent();
        auto ended = of<HoleCompleteEvent>(hole.holeIndex, hole.holeAttempt);
        if (!isPractice) {
            auto& score = card().holeScores.at(std::size_t(hole.holeIndex));
            score.strokes = strokes, score.holeCompleted = true;
            ended->scores[session->localUserId] = score;
        }
        tell(ended);
        strokes = 0;
        // Practice leaves no score and gives the same hole again as the next attempt: attempt 0 is
        // followed by 1.
        if (isPractice) return startHole(hole.holeIndex, hole.holeAttempt + 1);
        if (hole.holeIndex + 1 < stage().numHoles()) return startHole(hole.holeIndex + 1);
        end(FinalMatchStatus::COMPLETE);
    }
    void end(FinalMatchStatus status) {
        auto over = std::make_shared<StrokePlayMatchCompleteEvent>();
        over->finalStatus = status;
        // Set before the event goes out, so actions sent in answer to it get no more events.
        isOver = true;
        tell(over);
    }

    bool isHolding = false;  // then nothing more is told until `letGo`
    void letGo() {
        isHolding = false;
        // The list is emptied before its entries run, so one that is held anew during this goes
        // into a fresh list and not into the one being walked.
        for (auto& each : std::exchange(held, {})) each();
    }

    // --- what the mode asks
    Promise<> sendUserMatchAction(std::shared_ptr<UserMatchAction> action) override {
        // A pointer cast tests for a shot; the reference cast below throws for an action that is
        // neither kind.
        if (auto* shot = dynamic_cast<const StrokePlayUserShotTakenAction*>(action.get())) return take(*shot);
        const auto& ready = dynamic_cast<const UserShotReadyAction&>(*action);
        ++readyActions;
        if (isOver) return Promise<>::resolved();
        later([this, hole = ready.stageIndex, attempt = ready.holeAttempt, shot = ready.shotIndex] {
            tell(ofShot<ShotTimerStartedEvent>(hole, attempt, shot));
        });
        return Promise<>::resolved();
    }
    Promise<> take(const StrokePlayUserShotTakenAction& action) {
        const int hole = action.stageIndex, attempt = action.holeAttempt, shot = action.shotIndex;
        // Noted at once, even when the answer is held or the round is over, so tests see what the
        // mode sent.
        taken.push_back({hole, attempt, shot, action.tiebreakerScore, action.gir});
        Promise<> received;
        if (isOver) return Promise<>::resolved();
        later([this, hole, attempt, shot, isHoled = action.ballInHole, received] {
            received.resolve();
            // The index counts from 0, so shot 11 is the twelfth stroke and, with 12 allowed, ends
            // the hole even if the ball isn't in.
            strokes = shot + 1;
            auto counted = ofShot<ShotInputCompleteEvent>(hole, attempt, shot);
            counted->receivedShot = true;
            tell(counted);
            const bool isOut = strokes >= session->matchInfo->maxAllowedShots;
            if (isHoled || isOut)
                endHole(isPractice);
            else
                openShot(hole, attempt, shot + 1);
            // Cleared after `endHole` has read it, so the attempt that follows practice counts.
            if (isHoled || isOut) isPractice = false;
        });
        return received;
    }
    Promise<> sendPracticePinAction(bool active) override {
        practiceActions.push_back(active);
        isPractice = active;
        // Turning practice off after a stroke ends the attempt without a score; with no stroke
        // played, the hole just goes on.
        if (!active && strokes > 0) later([this] { endHole(true); });
        return Promise<>::resolved();
    }

    // --- the rest of the services
    Promise<std::shared_ptr<MatchInfo>> getMatchInfoByToken(const std::string&) override { return {}; }
    Promise<> rejectMatchInvite(const std::string&) override { return {}; }
    void acceptMatchInvite(const std::string&) override {}
    void deferMatchInvite(const std::string&, const std::string&) override {}
    std::optional<std::string> getMatchIdByToken(const std::string&) const override { return {}; }
    void follow(std::shared_ptr<MatchSession>, std::function<void(const MatchEvents&)>) override {}
    void askAgain() override { ++timesAsked; }
    void stopFollowing() override {}
    bool isFollowing(const MatchSession*) const override { return true; }
    MatchSessionPointer getFollowed() const override { return session; }
    void holdEvents(bool) override {}
    void addMatchEventsSubscriber(const std::string&, Object*, std::function<void(const MatchEvents&)>,
                                  MatchChannel) override {}
    void removeMatchEventsSubscriber(const std::string&, const Object*) override {}
    std::shared_ptr<const UserLobby> getInviteFromFriend(const std::string&) const override { return {}; }
    bool isDeclined(const std::string&) const override { return false; }
    TournamentMatchSessionPointer getCurrentMatchSession() const override { return session; }
    // One tournament is all there is, so the id asked for isn't looked at.
    Promise<Config> getTournamentConfig(const std::string&) override { return Promise<Config>::resolved(info.config); }
    std::optional<Entry> getActiveUserTournamentEntry(const std::string&) const override { return entry; }
    std::optional<Entry> getUserTournamentEntry(const std::string&) const override { return entry; }

    struct Taken {
        int hole, attempt, shot, points;
        GreenInRegulationType gir;
    };
    TournamentInfo info;
    Entry entry;
    std::shared_ptr<TournamentMatchSession> session;
    std::shared_ptr<MatchInfo> matchInfo;  // its own
    std::vector<Taken> taken;
    std::vector<bool> practiceActions;
    int readyActions = 0, strokes = 0, rounds = 0, timesAsked = 0;
    bool isPractice = false, isOver = false;
    bool opensShots = true;  // with the hole
    // -1 matches no hole, so nothing is resumed unless a test sets it.
    int resumedHole = -1;
    ShotInfo resumedShot;

    TournamentConfigItem::DivisionStageConfig& stage() { return info.config->divisions[0].stages[0]; }
    MatchScorecard::PlayerScorecard& card() {
        return session->log.scorecard->playerScorecards.at(session->localUserId);
    }

private:
    void later(std::function<void()> what) {
        // Kept in the order of arrival for `letGo`; without holding, it runs inside the call that
        // asked, before that call returns.
        if (isHolding)
            held.push_back(std::move(what));
        else
            what();
    }
    template <class E>
    std::shared_ptr<E> of(int hole, int attempt) {
        auto event = std::make_shared<E>();
        event->holeIndex = hole, event->holeAttempt = attempt;
        event->timestamp = TimeUtil::now();
        return event;
    }
    template <class E>
    std::shared_ptr<E> ofShot(int hole, int attempt, int shot) {
        auto event = of<E>(hole, attempt);
        event->shotIndex = shot, event->userId = session->localUserId;
        return event;
    }
    void tell(const std::shared_ptr<MatchEvent>& event) {
        event->matchId = session->matchInfo->id;
        session->log.take(event);
    }

    std::vector<std::function<void()>> held;
};

}
