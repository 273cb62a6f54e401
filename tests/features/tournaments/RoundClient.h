/*
 * Signs a player in, keeps the schedule that the event hub brings, and plays rounds by sending
 * match actions. Calls to the services go through speaks() or a World::Scope, so that they act for
 * this player's world. A test begins with play(), resume() or playChallenge(), which wait for the
 * answer, and then lets playUntil() call playOn() until its condition holds. playOn() answers the
 * match log's events with a ready action and then a shot, and remembers in readyFor and shotAt
 * what it has sent.
 */
#pragma once
#include "../h2h/SentShot.h"
#include "account/UserServiceApi.h"
#include "features/matches/MatchServiceApi.h"
#include "features/tournaments/ChallengeServiceApi.h"
#include "features/tournaments/TournamentServiceApi.h"
#include "features/tournaments/TournamentUtils.h"
#include "features/tournaments/server/RoundReferee.h"
#include "models/GameDataServiceApi.h"
#include "net/LocalGame.h"

// A client without screens that plays rounds of tournaments. It sends what the game mode sends after touches.
struct RoundClient : LocalGame {
    explicit RoundClient(const std::string& name, Options options = {}) : LocalGame(std::move(options)) {
        signInAs(name);
        enter();
        // Without a schedule running() finds nothing, so the constructor returns only after
        // waiting for one.
        runUntil([&] { return schedule != nullptr; });
    }
    void enter() {
        // The subscriptions come before the login, so that no schedule or shot that follows from
        // it is missed. Global game data is asked for only after the login has succeeded, and a
        // failure of either step lands in failures.
        speaks([&] {
            Game::eventBus().Subscribe<Game::GameUserMatchActionEvent>(
                &listener, [this](const Game::GameUserMatchActionEvent& event) {
                    if (auto* shot =
                            dynamic_cast<const Game::UserShotTakenAction*>(event.userMatchActionEvent->action.get()))
                        seen.push_back(shot->userId + " " + std::to_string(shot->stageIndex) + "." +
                                       std::to_string(shot->shotIndex));
                });
            Game::EventHub::instance()->subscribe<Game::TournamentScheduleUpdatedEvent>(
                &listener,
                [this](const Game::TournamentScheduleUpdatedEvent& event) { schedule = event.scheduledTournaments; });
            Game::getService<Game::UserServiceApi>()
                .loginUser({})
                .then(&listener, [] { return Game::getService<Game::GameDataServiceApi>().getGlobalGameData(false); })
                .catchError(&listener, [this] {
                    failures.push_back(
                        std::make_shared<Game::RequestException>(Game::RequestErrorCode::BACKEND_UNAVAILABLE));
                });
        });
    }
    // Starts the game anew, as after a fatal message or when the process was killed.
    void startAnew() {
        // What the last start left must go first, or the wait at the end would be over at once
        // with the old schedule or an old failure.
        failures.clear();
        schedule = nullptr;
        // A stroke that was sent but never arrived may be asked for again. With the old marks
        // playOn() would take it for done and send nothing.
        readyFor = shotAt = std::nullopt;
        link->weather().isDown = false;
        start();
        enter();
        // A refused login brings no schedule, so a failure ends the wait too.
        runUntil([&] { return schedule != nullptr || !failures.empty(); });
    }

    Game::TournamentServiceApi& tournaments() {
        engine::World::Scope asThisPlayer(world);
        return Game::getService<Game::TournamentServiceApi>();
    }
    Game::User& user() {
        return *speaks([] { return Game::getService<Game::UserServiceApi>().getUser(); });
    }
    Game::TournamentInfoPointer running(const std::string& series = "heron-nine") {  // the one that began last, or none
        return speaks([&] {
            Game::TournamentInfoPointer last;
            if (!schedule) return last;
            // Later matches replace earlier ones, so the result is the last playable one in the
            // order of the schedule, and null when none fits.
            for (auto& info : *schedule)
                if (info->id.starts_with(series) && info->config->isPlayable()) last = info;
            return last;
        });
    }
    std::optional<Game::TournamentEntry> entry(const std::string& id) {
        return speaks([&] { return tournaments().getUserTournamentEntry(id); });
    }
    Game::TournamentMatchSessionPointer session() { return tournaments().getCurrentMatchSession(); }
    bool isPlaying() { return session() && !session()->log.matchCompleteEvent(); }
    std::optional<Game::FinalMatchStatus> end() {
        // Empty without a session, while the round still runs, and when it ended with another kind
        // of event than that of stroke play.
        const auto* complete =
            session()
                ? dynamic_cast<const Game::StrokePlayMatchCompleteEvent*>(session()->log.matchCompleteEvent().get())
                : nullptr;
        return complete ? std::optional(complete->finalStatus) : std::nullopt;
    }
    const std::vector<Game::MatchScorecard::HoleScore>& card() {
        // Needs a session whose scorecard knows this player: at() throws otherwise.
        return session()->log.scorecard->playerScorecards.at(user().id).holeScores;
    }

    // Begins a round. Returns the failure's text when the server, or already the client, says no.
    std::string play(const std::string& id, Game::DivisionType division = {}, int stage = 0,
                     Game::CurrencyType currency = Game::CurrencyType::Virtual) {
        // The request names how many rounds of the stage this client believes were started: 0
        // without an entry or without that stage, 1 after the first round.
        const auto known = entry(id);
        const auto stages = known ? known->stages : decltype(known->stages)();
        const auto* begun = stages.get(stage);
        return settled(speaks([&] {
            return tournaments()
                .playEvent(id, division, begun ? begun->roundsStarted : 0, currency, stage, false, usesCoursePin)
                .then([](const Game::PlayTournamentResult&) {});
        }));
    }
    std::string resume(const std::string& id) {
        // Without an entry or a waiting match it still asks, with the default division and stage
        // 0, so that a test can see the refusal.
        const auto known = entry(id);
        return settled(speaks([&] {
            return tournaments()
                .resumeEvent(id, known ? known->division : Game::DivisionType(),
                             known && known->activeMatch ? known->activeMatch->stageIndex : 0)
                .then([](const Game::PlayTournamentResult&) {});
        }));
    }
    std::optional<Game::ChallengeEntry> tryAt(const std::string& challenge) {
        return speaks(
            [&] { return Game::getService<Game::ChallengeServiceApi>().getActiveUserChallengeEntry(challenge); });
    }
    // Begins another try at a challenge, or goes on with the one that waits.
    std::string playChallenge(const std::string& id) {
        const auto tried = tryAt(id);
        return settled(speaks([&] {
            const auto gameData = Game::getService<Game::GameDataServiceApi>().getCachedGlobalGameData();
            const auto event = Game::TournamentUtils::getTournamentOf(gameData->challenges.at(id));
            const Game::DivisionOf<Game::TournamentConfigItem> division(event->config,
                                                                        event->config->divisions.front().divisionType);
            // A waiting match is resumed. Otherwise the challenge service is asked for a new one,
            // and the match it returns is handed to the tournament service, which plays it.
            if (tried && tried->activeMatch) return tournaments().resumeChallenge(*tried, division);
            return Game::getService<Game::ChallengeServiceApi>()
                .playChallenge(id, Game::CurrencyType::Virtual)
                .then(&listener, [this, division](const std::shared_ptr<const Game::MatchInfo>& match) {
                    tournaments().playChallenge(match, division);
                });
        }));
    }
    std::string settled(const engine::Promise<>& asked) {
        // This text stays if no answer comes before the wait below runs out. Success empties it,
        // and a failure puts its own message there, so an empty string means yes.
        std::string why = "it waits for ever";
        speaks([&] {
            asked.then(&listener, [&why] { why.clear(); })
                .catchError(&listener, [&why](const engine::Failure& failure) { why = failure.message(); });
        });
        runUntil([&] { return !asked.isPending(); }, 20);
        run(0.2);
        return why;
    }
    std::vector<Game::TournamentLeaderboard::Entry> table(const std::string& id, std::optional<int> stage = 0) {
        // Needs an entry, as value() throws without one.
        const auto instance = entry(id).value().tournamentInstanceId;
        const auto asked = speaks([&] {
            // The caches are dropped first, so that the table is not one from an earlier call.
            tournaments().invalidateLeaderboardCaches(instance, stage);
            return tournaments().getTournamentLeaderboard(id, stage);
        });
        runUntil([&] { return !asked.isPending(); }, 20);
        // A table that failed, came too late or is null gives an empty list, which a test can't
        // tell from a table without players.
        return asked.isResolved() && asked.value() ? asked.value()->entries : decltype(table(id))();
    }

    void send(std::shared_ptr<Game::UserMatchAction> action) {
        speaks([&] { Game::getService<Game::MatchServiceApi>().sendUserMatchAction(std::move(action)); });
    }
    struct Shot {
        int hole, attempt, number;
        friend bool operator==(const Shot&, const Shot&) = default;
    };
    // Short flights, so that nobody has to wait for them.
    std::shared_ptr<Game::StrokePlayUserShotTakenAction> shot(const Shot& which, Stroke stroke) {
        // A flight of 3 becomes 0.5, and one of 0.2 stays as it is.
        constexpr float quick = 0.5f;
        stroke.flight = std::min(stroke.flight, quick);
        const Game::MatchInfo& match = *session()->matchInfo;
        const auto& round = player().get<Game::TournamentRound>(match.id);
        return speaks([&] {
            return sentShot(session()->localUserId, match, which.hole, which.attempt, which.number, stroke, &round);
        });
    }
    // What the mode does each frame.
    void playOn() {
        const auto match = session();
        if (!match || match->log.matchCompleteEvent()) return;
        const auto& mine = match->ownEvents();
        const auto asked = mine.shotInputStartedEvent;
        const auto hole = match->log.lastHoleStartedEvent();
        // The request for a stroke must belong to the hole and attempt that began last. Just after
        // a change of hole the log can still hold the request of the hole before.
        if (!asked || !hole || asked->holeIndex != hole->holeIndex || asked->holeAttempt != hole->holeAttempt) return;
        // The next stroke waits until the last ball has come to rest.
        if (clock->monotonic() < ballRests) return;
        const Shot next{asked->holeIndex, asked->holeAttempt, asked->shotIndex};
        auto isOf = [&](auto& event) {
            return event && Shot{event->holeIndex, event->holeAttempt, event->shotIndex} == next;
        };
        // The request stays in the log after the answer, so without this the same stroke would go
        // out again on each frame.
        if (shotAt == next) return;
        const std::string& id = match->matchInfo->id;
        // Each stroke takes two steps. The first frame sends the ready action, the following ones
        // wait, and only when the log has the timer's start for this very stroke does the shot go
        // out.
        if (!isOf(mine.shotTimerStartedEvent)) {
            if (readyFor == next) return;
            readyFor = next;
            return send(speaks([&] {
                return std::make_shared<Game::UserShotReadyAction>(match->localUserId, id, next.hole, next.attempt,
                                                                   next.number);
            }));
        }
        shotAt = next;
        const auto taken = shot(next, strokes(next.hole, next.number));
        // Measured from the moment of sending, with the flight time that the action itself
        // carries.
        ballRests = clock->monotonic() + taken->ballShotTime;
        send(taken);
    }
    bool playUntil(const std::function<bool()>& isSo, double atMost = 300) {
        // playOn() runs before each check, so a stroke may still go out in the frame in which the
        // condition comes true.
        return runUntil([&] { return playOn(), isSo(); }, atMost);
    }

    // By default the stroke with shot index 3 is holed, whatever the hole. A test replaces this to
    // play better or worse.
    std::function<Stroke(int hole, int shot)> strokes = [](int, int shot) { return Stroke{.isHoled = shot == 3}; };
    bool usesCoursePin = false;
    // Empty ones equal no stroke, so the first one is sent.
    std::optional<Shot> readyFor, shotAt;
    double ballRests = 0;  // by this client's clock
    std::shared_ptr<const Game::TournamentScheduleUpdatedEvent::Schedule> schedule;
    std::vector<std::string> seen;  // others' shots, as "player hole.shot"
};
