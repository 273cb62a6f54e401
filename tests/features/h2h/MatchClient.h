/*
 * Runs a game client that signs in, joins matches and plays them without any screen. On each frame
 * playOn() reads the event log of the session, reports that the player is ready, waits for the
 * shot clock and sends the shot that strokes supplies. Services belong to a world, so they are
 * looked up through speaks() or a scope to get this player's own. playUntil() lets several clients
 * act on each frame until a condition holds, and a test shapes their play through the public
 * fields.
 */
#pragma once
#include "SentShot.h"
#include "account/SkipTutorial.h"
#include "account/UserServiceApi.h"
#include "core/time/TimeUtil.h"
#include "features/h2h/H2HServiceApi.h"
#include "features/h2h/server/H2HReferee.h"
#include "features/matches/MatchServiceApi.h"
#include "features/store/server/Rewards.h"
#include "models/GameDataServiceApi.h"
#include "net/LocalGame.h"

// A client without screens that plays matches. It sends what the game mode sends after touches.
struct MatchClient : LocalGame {
    using Stroke = ::Stroke;
    // Compared as a whole, so that a test can hold the end one client knows against another's or
    // an expected one.
    struct End {
        std::string winner, forfeiter;
        std::map<std::string, int> scores;
        friend bool operator==(const End&, const End&) = default;
    };

    // Waits until the player is in, so a test can use user() and h2h() right after making a
    // client.
    explicit MatchClient(const std::string& name, Options options = {}) : LocalGame(std::move(options)) {
        skipTutorial(server);
        signInAs(name);
        enter();
        runUntil([&] { return isIn(); });
    }
    // Does what the game does when it starts, up to the match that the player has left, if there is one.
    void enter() {
        speaks([&] {
            Game::eventBus().Subscribe<Game::GameUserMatchActionEvent>(
                &listener, [this](const Game::GameUserMatchActionEvent& event) { see(*event.userMatchActionEvent); });
            // Each step waits for the one before: resuming reads the user that the login brings. A
            // failed login or data request is only noted in failures, while a match that cannot be
            // resumed fails the test.
            Game::getService<Game::UserServiceApi>()
                .loginUser({})
                .then(&listener, [] { return Game::getService<Game::GameDataServiceApi>().getGlobalGameData(false); })
                .then(&listener,
                      [this] {
                          // With isPlays off, a match left behind is not taken up again.
                          if (isPlays && user().h2hUserData->activeMatch)
                              h2h().resumeMatch().catchError(&listener, [](const engine::Failure& failure) {
                                  ADD_FAILURE() << "cannot resume: " << failure.message();
                              });
                      })
                .catchError(&listener, [this] {  // without a link: the player hears of it, and starts anew
                    failures.push_back(
                        std::make_shared<Game::RequestException>(Game::RequestErrorCode::BACKEND_UNAVAILABLE));
                });
        });
    }
    // Starts the game anew, as after a fatal message or when the process was killed.
    void startAnew() {
        failures.clear();
        // What a killed game would forget: ready may be reported again, and the resident's shots
        // worked out again. shotAt stays, so a stroke already sent is not sent twice.
        readyFor = std::nullopt;
        residentOn = {};
        link->weather().isDown = false;
        start();
        enter();
    }
    bool isIn() {
        return speaks([] {
            return Game::getService<Game::UserServiceApi>().getUser() &&
                   Game::getService<Game::H2HServiceApi>().isValid();
        });
    }

    // The scope covers only the lookup. What is called on the service afterwards runs in the
    // caller's world, hence the speaks() around join().
    Game::H2HServiceApi& h2h() {
        engine::World::Scope asThisPlayer(world);
        return Game::getService<Game::H2HServiceApi>();
    }
    Game::User& user() {
        return *speaks([] { return Game::getService<Game::UserServiceApi>().getUser(); });
    }
    std::int64_t coins() { return user().globalProgress->virtualCoins; }
    std::shared_ptr<const Game::H2HConfigItem> tour(int number = 1) {
        return speaks([&] {
            return Game::getService<Game::GameDataServiceApi>().getCachedGlobalGameData()->h2hConfig.at(number);
        });
    }
    Game::H2HMatchSessionPointer session() { return h2h().getCurrentMatchSession(); }
    // A session can outlast its match, so having one is not enough: the complete event must still
    // be missing.
    bool isPlaying() { return session() && !session()->log.matchCompleteEvent(); }
    auto join(int number = 1) {
        return speaks([&] { return h2h().joinMatch(tour(number), Game::CurrencyType::Virtual, usesCoursePin); });
    }

    // Empty without a session, and as long as the match has no complete event.
    std::optional<End> end() {
        const auto match = session();
        const auto complete = match ? match->log.last<Game::StrokePlayMatchCompleteEvent>() : nullptr;
        if (!complete) return std::nullopt;
        End end{match->winningUserId(), match->forfeitUserId(), {}};
        for (auto& entry : complete->results) end.scores[entry.userId] = entry.score;
        return end;
    }

    void send(std::shared_ptr<Game::UserMatchAction> action) {
        speaks([&] { Game::getService<Game::MatchServiceApi>().sendUserMatchAction(std::move(action)); });
    }
    // Only builds the action and leaves the sending to the caller. It serves both sides, as the
    // client also works out a resident's shots, but only the player's own shot gets the side from
    // the server; otherwise sentShot receives null.
    std::shared_ptr<Game::StrokePlayUserShotTakenAction> shot(const std::string& who, int hole, int number,
                                                              const Stroke& stroke) {
        const Game::MatchInfo& match = *session()->matchInfo;
        const bool isTheirs = who == session()->localUserId;
        auto& sides = server.shared().get<Game::H2HMatch>(match.id).sides;
        const auto side = std::ranges::find(sides, who, &Game::H2HSide::userId);
        return speaks([&] {
            return sentShot(who, match, hole, 0, number, stroke, isTheirs && side != sides.end() ? &*side : nullptr);
        });
    }

    // What the mode does each frame. If the opponent is a resident, that includes working out their shots.
    void playOn() {
        const auto match = session();
        if (!isPlays || !match || match->log.matchCompleteEvent()) return;
        if (match->isOpponentABot) playResident(*match);
        auto& mine = match->ownEvents();
        const auto asked = mine.shotInputStartedEvent;
        const auto hole = match->log.lastHoleStartedEvent();
        // A request left over from hole 0 is passed over once hole 1 has started.
        if (!asked || !hole || asked->holeIndex != hole->holeIndex) return;
        const std::pair next(asked->holeIndex, asked->shotIndex);
        auto isOf = [&](auto& event) { return event && std::pair(event->holeIndex, event->shotIndex) == next; };
        if (isOf(mine.shotInputCompleteEvent) || shotAt == next) return;
        // The clock for this stroke has not started. For hole 0, shot 1 the client reports ready
        // once, returns early on the next frames because readyFor is already (0, 1), and goes on
        // when the timer event for that pair arrives.
        if (!isOf(mine.shotTimerStartedEvent)) {
            if (readyFor == next) return;
            readyFor = next;
            return speaks([&] {
                send(std::make_shared<Game::UserShotReadyAction>(match->localUserId, match->matchInfo->id, next.first,
                                                                 0, next.second));
            });
        }
        // Asked again on every frame until the shot goes out, so the function must give the same
        // answer for the same stroke. One that is not taken lets the clock run out, and with after
        // at 5 nothing is sent in the first five seconds.
        const Stroke stroke = strokes(next.first, next.second);
        const engine::Instant now = speaks([] { return Game::TimeUtil::now(); });
        if (!stroke.isTaken || now < mine.shotTimerStartedEvent->inputStartTime + engine::seconds(stroke.after)) return;
        // Noted before sending, because the complete event may come frames later and the shot
        // would otherwise go out again.
        shotAt = next;
        send(shot(match->localUserId, next.first, next.second, stroke));
    }
    void playResident(const Game::H2HMatchSession& match) {
        const auto hole = match.log.lastHoleStartedEvent();
        // Once for each hole of a match. With residentShots at 0 the hole is not marked as done,
        // so a test can raise the number later and the shots still follow.
        if (!hole || residentOn == std::pair(match.matchInfo->id, hole->holeIndex) || !residentShots) return;
        residentOn = {match.matchInfo->id, hole->holeIndex};
        const auto* state = hole->playerStates.get(match.opponentUserId);
        // After a fresh start the list may already have been received for this hole.
        if (state && state->hasReceivedBotShotData) return;
        auto list = speaks([&] {
            return std::make_shared<Game::BotShotListAction>(match.opponentUserId, match.matchInfo->id,
                                                             hole->holeIndex);
        });
        // With four shots on hole 0, shots 0 to 2 miss and shot 3 is holed. On a later hole there
        // is a single shot, which stays out at residentFeet.
        const int count = hole->holeIndex > 0 ? 1 : residentShots;
        for (int i = 0; i < count; ++i)
            list->botShotList.push_back(
                shot(match.opponentUserId, hole->holeIndex, i,
                     {.isHoled = hole->holeIndex == 0 && i == count - 1, .feet = residentFeet}));
        send(std::move(list));
    }

    // By default the third stroke is holed, one fewer than a resident needs with the default of
    // four.
    std::function<Stroke(int hole, int shot)> strokes = [](int, int shot) { return Stroke{.isHoled = shot == 2}; };
    bool isPlays = true, usesCoursePin = false;
    int residentShots = 4;  // 0: the client never works them out
    float residentFeet = 20;
    std::optional<std::pair<int, int>> readyFor, shotAt;  // hole and shot
    std::pair<std::string, int> residentOn;
    std::vector<std::string> seen;  // shots, as "player hole.shot"

private:
    void see(const Game::UserMatchActionEvent& event) {
        // Other actions give null in the cast and are left out. The third stroke on the first hole
        // is noted as 0.2 after the player's id.
        if (auto* shot = dynamic_cast<const Game::UserShotTakenAction*>(event.action.get()))
            seen.push_back(shot->userId + " " + std::to_string(shot->stageIndex) + "." +
                           std::to_string(shot->shotIndex));
    }
};

// Lets everybody play until it is so.
inline bool playUntil(std::vector<MatchClient*> players, const std::function<bool()>& isSo, double atMost = 300) {
    // Only the first client passes the time, so the others have to run along with it, and the list
    // must not be empty. All of them act before the condition is asked.
    return players.front()->runUntil(
        [&] {
            for (MatchClient* player : players) player->playOn();
            return isSo();
        },
        atMost);
}

// Claims all that waits for the player, and counts it with what they have.
inline std::int64_t coinsWithGrants(MatchClient& player) {
    std::int64_t coins = 0;
    player.asServer([&](Game::ServerCall& call) {
        // The ids are gathered first, as claiming may change the list that is being read. The call
        // alters the player on the server and is no mere look at the balance.
        std::vector<std::int64_t> ids;
        for (auto& grant : call.player.get<Game::User>().rewards->rewardsToClaim) ids.push_back(grant->grantId);
        Game::claimGrants(call, ids);
        coins = call.player.get<Game::User>().globalProgress->virtualCoins;
    });
    return coins;
}
