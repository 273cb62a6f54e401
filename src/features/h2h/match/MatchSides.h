#pragma once
#include "features/h2h/H2HMatchSession.h"
#include "play/input/Golfer.h"

namespace Game {

class ClubIndicator;
class PlayerHudElementController;

// The two players of a match, as the panels beside the hole show them: their strokes and clocks.
class MatchSides {
public:
    static constexpr int MAX_HOLES = 5;  // the match's own and four tie-breakers
    struct Side {
        std::string userId;
        Ref<Golfer> golfer;
        Ref<PlayerHudElementController> panel;
        Ref<ClubIndicator> club;               // in the player's hands; none where it is shown elsewhere
        int holeIndex = 0;                     // the one being played: a computer golfer is ahead at times
        std::array<int, MAX_HOLES> strokes{};  // by the hole's index

        int getStrokes() const { return strokes[std::size_t(std::clamp(holeIndex, 0, MAX_HOLES - 1))]; }
        void showClock(const ShotTimerStartedEvent& timer) const;
    };
    Side user, opponent;

    void begin(H2HMatchSessionPointer match);  // with both panels in place
    Side& sideOf(const Golfer& player) { return &player == user.golfer.get() ? user : opponent; }
    std::array<Side*, 2> both() { return {&user, &opponent}; }

    void beginHole();  // with both balls in their places
    void hearMatch();  // each frame: the server counts strokes, and runs the clocks
    // When the stroke is seen. That may be before the server counts it, or long after that: then nothing changes.
    void countStroke(Side& side, int shotIndex);
    void showStrokes();  // on the panels and on the match's card
    void showHud(bool isShown);

private:
    void hear(const ShotEvent& event);

    H2HMatchSessionPointer match;
    std::size_t heardEvents = 0;
};

// Shows what the other player of a match does. The shots arrive as records, and the ball flies as it did on that
// player's device.
class OpponentActions {
public:
    OpponentActions(MatchSides::Side& side, std::shared_ptr<const Inventory> owned)
        : side(side), owned(std::move(owned)) {}

    void receive(std::shared_ptr<const UserMatchAction> action);
    std::vector<std::shared_ptr<const UserMatchAction>> takeNew() { return std::exchange(waiting, {}); }
    bool show(const UserMatchAction& action);        // whether the ball flies now
    int shotIndex() const { return lastShotIndex; }  // of the last shot that was shown
    void selectClub(ClubType type);

private:
    bool showShot(const StrokePlayUserShotTakenAction& shot);
    void showChange(const UserStateUpdatedAction::UpdatedState& state);

    MatchSides::Side& side;
    const std::shared_ptr<const Inventory> owned;
    std::vector<std::shared_ptr<const UserMatchAction>> waiting;
    int lastShotIndex = 0;
};

}
