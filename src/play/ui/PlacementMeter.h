#pragma once
#include "engine/interface/Label.h"
#include "engine/tween/Tween.h"
#include "models/ReplayAction.h"
#include "ui/theme/GameColors.h"

namespace Game {

// The player's rank among all who play a stage of a battle. A bar grows from the last rank up to the player's, which is
// shown on top of it; a line marks the last rank that goes through. Each change takes half a second, makes a sound, and
// is published on the event bus.
class PlacementMeter : public Component {
public:
    struct PlacementMeterUpdateEvent final : GameAction<PlacementMeterUpdateEvent, "PlacementMeterUpdate"> {
        int numPlayers = 0, currentRank = 0, previousRank = 0, minPlacementRank = 0;
        static void describe(auto& f) {
            using P = PlacementMeterUpdateEvent;
            GameAction::describe(f), f("numPlayers", &P::numPlayers), f("currentRank", &P::currentRank);
            f("previousRank", &P::previousRank), f("minPlacementRank", &P::minPlacementRank);
        }
    };

    // The bar's colour says whether the player goes through.
    Color colorPlacing = GameColors::hudGreen, colorNotPlacing = Palette::brass;
    float ANIM_TIME = 0.5f;  // seconds

    void show() { node().setActive(true); }
    void hide();
    void setNumPayers(int players);
    void setCurrentRank(int newRank);
    void setMinPlacementRank(int rank);  // the last rank that goes through; if that is everybody, the line is hidden
    void setHighestAndCurrentRank(int newRank, int highestRank);  // to the best rank first, then to the present one
    void reset() { previousRank = currentRank = noRank; }
    void toggleCutZoneRect(bool isShown) { cutZoneFieldRect->node().setActive(isShown); }
    // Sets everything at once, as recordings have it. Does nothing without players.
    void updatePlacementMeter(int players, int newRank, int oldRank, int lastPlacingRank);

    void started() override { measure(); }
    void destroyed() override { cleanup(); }
    static void describe(Fields<PlacementMeter>& f);

private:
    static constexpr int noRank = -1;

    void measure();
    void cleanup();
    float getPositionOfRank(int rank) const;  // units from the top
    float heightOfRank(int rank) const;
    Tween animateRankField(Seconds time);
    void playArrival() const;

    Ref<Element> placementBarRect, cutLineRect, currentRankRect, cutZoneFieldRect;
    Ref<Graphic> placementBarImage;
    Ref<Label> currentRankField;
    int numPlayers = 0, currentRank = noRank, previousRank = noRank, minPlacementRank = 0;
    float maxRewardZoneSize = 0;  // the height of the full bar, once it is known
    float startingPointForIndicators = 0;
    Sequence animation;
    Tween highCurrentSequence;
};

}
