#pragma once
#include "features/matches/server/MatchPage.h"
#include "features/matches/server/MatchPlayer.h"
#include "features/matches/server/ShotLanding.h"
#include "server/Ground.h"

// A match on the server, for any number of players, holes and stages. What all matches have in common happens here. The
// referee of a new kind of match says who wins, what follows from it, and how long players have for a shot:
//
//     class ThreeBallReferee final : public MatchReferee {
//     public:
//         static constexpr std::string_view idBegins = "threeball-";
//         ThreeBallReferee(GameServer& server, const std::string& id)
//             : MatchReferee(server, {.mode = PlayedIn::Match, .id = id},
//                            all(server.shared().change<ThreeBall>(id).players)),
//               match(server.shared().change<ThreeBall>(id)) {}
//         bool isOver() const override { return match.isOver; }
//
//     private:
//         void giveClock(MatchPlayer& player) override { startClock(player, server.now(), 40s); }
//         void afterShot(MatchPlayer& player) override {
//             if (!isDone(player)) return askForShot(player);
//             if (!std::ranges::all_of(players, [this](auto* each) { return isDone(*each); })) return;
//             const Order order = ...;  // the winner first
//             completeHole(order);
//             completeMatch(order);
//             match.isOver = true;
//         }
//         ThreeBall& match;  // a record with `std::vector<MatchPlayer> players`
//     };
//
// The page of that kind begins a match with `keepGround`, `MatchReferee::enter` for each player, a MatchInfo in the
// shared state under the match's id, and `beginMatch`. Then it lets the referees answer the clients:
//
//     judgeMatches<ThreeBallReferee>(server, [this](ServerCall& call, const std::string& matchId) { ... });
//
// When the server has slept, the page calls `moveAlong`, so that no player loses the time.
namespace Game {

// Judges one match, within the present call. What it does reaches the players when the call has succeeded.
class MatchReferee {
public:
    // For so long, nobody else gets the place at the server of who has come into a match or has played a shot there. The
    // others take less time. A round without a clock may lie there for days: then somebody else may need the place more.
    static constexpr Duration playsOn = std::chrono::minutes(10);
    const std::string id;  // of the match

    virtual ~MatchReferee() = default;
    MatchReferee& operator=(MatchReferee&&) = delete;

    // Call this before a match begins. It notes whether the player is a resident; others get a ticket in their
    // document.
    static void enter(GameServer& server, const std::string& matchId, MatchPlayer& player);
    void beginMatch();
    static void forgetMatch(GameServer& server, const std::string& matchId);  // its description, and what was told

    // What clients ask and do.
    virtual bool isOver() const = 0;
    virtual MatchInfo info() const;
    // Gives all that was told, as if the player had been there. In place of shots, the hole's first event says where
    // the balls lie.
    virtual void follow(const std::string& userId, SentMatchEvents& missed);
    void act(const std::string& userId, const std::shared_ptr<UserMatchAction>& action);
    virtual void hasRead(const std::string& userId);  // how it ended: the player's document no longer needs the match
    // Call this when nobody could play for so long, because the server slept or its clock has leapt. It moves all
    // clocks on.
    virtual void moveAlong(Duration lost);

protected:
    using Status = MatchPlayerInfo::MatchStatus;
    using Order = std::vector<std::pair<MatchPlayer*, Status>>;  // the winner first

    // `match` names the mode, the match's id and, where there are some, its stage.
    MatchReferee(GameServer& server, Occasion match, std::vector<MatchPlayer*> players)
        : id(match.id), server(server), players(std::move(players)), match(std::move(match)) {}
    template <class List>
    static std::vector<MatchPlayer*> all(List& players) {
        std::vector<MatchPlayer*> each;
        for (auto& player : players) each.push_back(&player);
        return each;
    }

    // --- what each kind of match decides
    virtual void giveClock(MatchPlayer& player) = 0;  // the player is ready: mostly `startClock`
    virtual void afterShot(MatchPlayer& player) = 0;  // it was judged, or the clock ran out; the next one is awaited
    virtual void hear(MatchPlayer& player, const std::shared_ptr<UserMatchAction>& action);  // what else they do
    virtual AwaitedShot::Verdict timing(const MatchPlayer& player, const UserShotTakenAction& shot) const;
    // For a ball that has reached the green in regulation: what decides between players with as many strokes.
    virtual int tiebreakerOf(const MatchPlayer& player, const ShotLanding& landing) const;
    virtual int mostShots() const;                         // on the present hole
    virtual int scoreOf(const MatchPlayer& player) const;  // on the present hole, as its results show it
    virtual int totalOf(const MatchPlayer& player) const;  // of the match
    virtual MatchHoleInfo hole(int index) const;
    virtual HoleStartedEvent::PlayerState stateOf(const MatchPlayer& player) const;
    using BallPlace = StrokePlayUserShotTakenAction::BallSetupData;
    // From where the player's next shot has to begin. Here from where the last one ended, or from the tee.
    virtual BallPlace placeOf(const MatchPlayer& player, const HoleInPlay& played) const;
    virtual GearUsedUp useGear(ServerCall& call);                         // with the player's first shot that counts
    virtual void show(const std::shared_ptr<UserShotTakenAction>& shot);  // to those who are to see the ball fly
    virtual void keep(const SentMatchEvents& told);                       // for players who come back

    // --- what happens in all of them
    void beginHole(int index, int attempt = 0);
    void tellHole();  // and where each ball lies
    void askForShot(MatchPlayer& player);
    void startClock(MatchPlayer& player, Instant start, Duration length);
    void tellClock(const MatchPlayer& player, Instant start, Instant end);
    void shoot(MatchPlayer& player, const std::shared_ptr<UserShotTakenAction>& shot);
    // The shot could not have been played so: nothing has changed, and the player hears where the ball lies.
    void returnBall(const MatchPlayer& player, const UserShotTakenAction& shot);
    void missShot(MatchPlayer& player);  // a stroke all the same, and the ball goes back
    void completeHole(const Order& order);
    void countHole(const MatchPlayer& player, Status status);  // tells the deed; completeHole does so for everybody
    std::shared_ptr<StrokePlayMatchCompleteEvent> completeMatch(const Order& order);
    void noticeWhoIsThere();

    MatchPlayer* find(const std::string& userId) const;  // or none
    int holeIndex() const { return players.front()->awaited.holeIndex; }
    bool isDone(const MatchPlayer& player) const { return player.isHoled || player.strokes() >= mostShots(); }
    // The clock of a player who is there has run out, and no shot of theirs is under way any more.
    bool hasMissedClock(const MatchPlayer& player) const;
    std::shared_ptr<MatchScorecard> scorecard() const;
    Occasion occasion() const;  // the present hole
    HoleInPlay holeInPlay() const;
    virtual Ground ground() const;  // on which the match began; here by its id

    template <class E>
    std::shared_ptr<E> made() const {
        auto event = std::make_shared<E>();
        event->matchId = id;
        event->timestamp = server.now();
        if constexpr (std::is_base_of_v<HoleEvent, E>) {
            event->holeIndex = holeIndex();
            event->holeAttempt = players.front()->awaited.attempt;
        }
        return event;
    }
    template <class E>
    std::shared_ptr<E> madeOf(const MatchPlayer& player) const {
        auto event = made<E>();
        event->userId = player.userId;
        if constexpr (std::is_base_of_v<ShotEvent, E>) event->shotIndex = player.awaited.shotIndex;
        return event;
    }
    template <class E>
    std::shared_ptr<E> add() {
        auto event = made<E>();
        news.push_back(event);
        return event;
    }
    template <class E>
    std::shared_ptr<E> addOf(const MatchPlayer& player) {
        auto event = madeOf<E>(player);
        news.push_back(event);
        return event;
    }
    void tellNews();  // all that was added since the last time

    GameServer& server;
    const std::vector<MatchPlayer*> players;
    SentMatchEvents news;

private:
    struct Judgement {
        AwaitedShot::Verdict verdict{};
        BallPlace next;  // where the next shot begins if this one counts
    };
    // Whether a shot counts, and what has come of it. Only the flight is taken from its client; all else is worked out
    // anew.
    Judgement judge(const MatchPlayer& player, UserShotTakenAction& shot) const;
    void judgeStroke(const MatchPlayer& player, const ShotLanding& landing, const BallPlace& next,
                     StrokePlayUserShotTakenAction& stroke) const;
    bool isStillRolling(const MatchPlayer& player, const UserShotTakenAction& shot) const;
    void noteBall(MatchPlayer& player, const UserShotTakenAction& shot, const BallPlace& next) const;
    void countShot(MatchPlayer& player, const UserShotTakenAction& shot);

    const Occasion match;
};

// Lets the referees of one kind answer what clients ask of their matches. `find` gives none for a match of other pages
// or other players. `hasActed` is called after a player's action.
template <class Referee>
void judgeMatches(
    GameServer& server, std::function<std::optional<Referee>(ServerCall&, const std::string& matchId)> find,
    std::function<void(ServerCall&, Referee&)> hasActed = [](ServerCall&, Referee&) {}) {
    server.hear<MatchAsked>([find](ServerCall& call, const MatchAsked& asked) {
        if (const auto referee = find(call, asked.matchId)) asked.info = referee->info();
    });
    server.hear<MatchFollowed>([find](ServerCall& call, const MatchFollowed& followed) {
        if (auto referee = find(call, followed.matchId)) referee->follow(call.player.id, followed.events);
    });
    server.hear<MatchLeft>([find](ServerCall& call, const MatchLeft& left) {
        if (auto referee = find(call, left.matchId); referee && referee->isOver()) referee->hasRead(call.player.id);
    });
    server.hear<MatchActed>([find, hasActed](ServerCall& call, const MatchActed& acted) {
        auto referee = find(call, acted.action->matchId);
        if (!referee || referee->isOver()) return;
        referee->act(call.player.id, acted.action);
        hasActed(call, *referee);
    });
}

}
