/*
 * Turns ranks into heights and moves the bar, the rank and the cut line to them. The setters pass
 * their value, with the stored others, to updatePlacementMeter(), which keeps and publishes all
 * four, places the line and starts one sequence for bar, colour and rank. That sequence ends in
 * playArrival(). The number of players has to come first: without it, a rank is dropped, not kept
 * for later.
 */
#include "play/ui/PlacementMeter.h"

#include "ui/theme/UISounds.h"
#include "ui/widgets/UIUtil.h"

namespace Game {

static const ComponentClass<PlacementMeter> placementMeterClass("PlacementMeter");

static constexpr int lastOfTheTop = 10;

static void moveUpTo(Element& element, float height) {
    element.setAnchoredPosition({element.anchoredPosition().x, height});
}

void PlacementMeter::describe(Fields<PlacementMeter>& f) {
    f("placementBarRect", &PlacementMeter::placementBarRect);
    f("placementBarImage", &PlacementMeter::placementBarImage);
    f("cutLineRect", &PlacementMeter::cutLineRect);
    f("currentRankRect", &PlacementMeter::currentRankRect);
    f("cutZoneFieldRect", &PlacementMeter::cutZoneFieldRect);
    f("currentRankField", &PlacementMeter::currentRankField);
    f.optional("colorPlacing", &PlacementMeter::colorPlacing);
    f.optional("colorNotPlacing", &PlacementMeter::colorNotPlacing);
    f.optional("ANIM_TIME", &PlacementMeter::ANIM_TIME);
}

// Measures the bar at first use: a mode sets the first ranks before the meter is ever shown.
void PlacementMeter::measure() {
    // The animation changes the bar's height, so a second measurement could take a shortened bar
    // for the full one. A height of 0 counts as not yet measured.
    if (maxRewardZoneSize > 0) return;
    placementBarRect->layOutNow();
    maxRewardZoneSize = placementBarRect->height();
    startingPointForIndicators = placementBarRect->anchoredPosition().y;
}

void PlacementMeter::hide() {
    cleanup();
    node().setActive(false);
}

void PlacementMeter::cleanup() {
    UISounds::stopSfx("Golf_GP_Royale_MeterBarUp");
    animation.kill();
    highCurrentSequence.kill();
}

// A player without a rank stands at the bottom, a single player at the top.
float PlacementMeter::getPositionOfRank(int rank) const {
    if (rank < 1) return maxRewardZoneSize;
    // With 100 players and 300 units, rank 1 is at 0, rank 34 at 300 * 33 / 99 = 100 and rank 100
    // at 300. A single player would mean a division by zero.
    return numPlayers > 1 ? maxRewardZoneSize * float(rank - 1) / float(numPlayers - 1) : 0;
}

float PlacementMeter::heightOfRank(int rank) const {
    const float height = startingPointForIndicators + maxRewardZoneSize - getPositionOfRank(rank);
    return std::max(std::min(height, maxRewardZoneSize), startingPointForIndicators);
}

void PlacementMeter::setNumPayers(int players) {
    updatePlacementMeter(players, currentRank, previousRank, minPlacementRank);
}
void PlacementMeter::setCurrentRank(int newRank) {
    updatePlacementMeter(numPlayers, newRank, currentRank, minPlacementRank);
}
void PlacementMeter::setMinPlacementRank(int rank) {
    updatePlacementMeter(numPlayers, currentRank, previousRank, rank);
}

void PlacementMeter::setHighestAndCurrentRank(int newRank, int highestRank) {
    // A pending second step from an earlier call would otherwise overwrite the new ranks. With a
    // new rank of 12 and a highest of 5, the meter goes to 5 first and, after ANIM_TIME, from 5 to
    // 12.
    highCurrentSequence.kill();
    setCurrentRank(highestRank);
    highCurrentSequence =
        callLater(this, Seconds(ANIM_TIME), [this, newRank] { setCurrentRank(newRank); }).onRealTime();
}

void PlacementMeter::updatePlacementMeter(int players, int newRank, int oldRank, int lastPlacingRank) {
    if (players < 1) return;
    measure();
    numPlayers = players, currentRank = newRank, previousRank = oldRank, minPlacementRank = lastPlacingRank;
    PlacementMeterUpdateEvent event;
    event.numPlayers = players, event.currentRank = newRank;
    event.previousRank = oldRank, event.minPlacementRank = lastPlacingRank;
    eventBus().Publish(event);

    cutLineRect->node().setActive(numPlayers != minPlacementRank);
    moveUpTo(*cutLineRect, heightOfRank(minPlacementRank));
    moveUpTo(*cutZoneFieldRect, heightOfRank(minPlacementRank));

    const Seconds time(ANIM_TIME);
    // The last placing rank itself still goes through. noRank is -1, so a player without a rank
    // gets colorPlacing, on a bar that shrinks to 0.
    const Color color = currentRank > minPlacementRank ? colorNotPlacing : colorPlacing;
    // Two sequences would write to the same elements. The new one starts from where the old one
    // left them, so nothing jumps.
    animation.kill();
    animation = Sequence();
    animation
        .then(tween(this, placementBarImage->color(), color, time,
                    [this](const Color& now) { placementBarImage->setColor(now); }))
        .with(UIUtil::tweenAnchoredSize(placementBarRect->height(), maxRewardZoneSize - getPositionOfRank(currentRank),
                                        time, *placementBarRect, Element::Y))
        .with(tween(this, currentRankRect->anchoredPosition().y, heightOfRank(currentRank), time,
                    [this](float height) { moveUpTo(*currentRankRect, height); }))
        .with(animateRankField(time))
        .onRealTime()
        .onComplete(this, [this] { playArrival(); });
}

Tween PlacementMeter::animateRankField(Seconds time) {
    if (currentRank < 1) {
        currentRankField->setText("");
        return {};
    }
    // A smaller number is a better rank, so 12 to 8 sounds up. A first rank is silent here and
    // counts up from 0.
    if (previousRank != noRank && previousRank != currentRank)
        UISounds::playSfx(currentRank < previousRank ? "Golf_GP_Royale_MeterBarUp" : "Golf_GP_Royale_MeterBarDown");
    return UIUtil::tweenBetweenValuesOrdinal(std::max(previousRank, 0), currentRank, time, *currentRankField, "{0}");
}

void PlacementMeter::playArrival() const {
    // Coming from 12, rank 8 gets the top-ten sound and rank 1 just the first-place one; 8 to 5 is
    // silent. noRank needs its own test because -1 is not above 10.
    if (currentRank == 1 && previousRank != 1)
        UISounds::playSfx("Golf_GP_Royale_FirstPlaceReached");
    else if (currentRank >= 1 && currentRank <= lastOfTheTop && (previousRank == noRank || previousRank > lastOfTheTop))
        UISounds::playSfx("Golf_GP_Royale_TopTenReached");
}

}
