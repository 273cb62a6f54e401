#pragma once
#include "features/h2h/match/MatchSides.h"

namespace Game {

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
