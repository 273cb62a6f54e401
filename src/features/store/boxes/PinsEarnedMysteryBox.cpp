/*
 * Draws the count of pins won as a row of segments and opens the chest once the count reaches the
 * required number. Loading waits for the first pin event, afterLoad makes the segments, and
 * updateUI then sets them from the player's count. The same comparison decides whether the claim
 * button replaces the bar. A press compares the count again before it asks the server for the
 * reward.
 */
#include "features/store/boxes/PinsEarnedMysteryBox.h"

#include "account/UserServiceApi.h"
#include "core/AnalyticsServiceApi.h"
#include "core/events/Hear.h"
#include "features/store/RewardServiceApi.h"
#include "models/User.h"
#include "models/UserEvents.h"
#include "ui/modals/TellFailure.h"

namespace Game {

namespace {
const ComponentClass<PinChestSegment> pinChestSegmentClass("PinChestSegment");
constexpr float smallest = 0.8f, largest = 1.1f;
constexpr Seconds eachWay = 0.3s;
}

void PinChestSegment::describe(Fields<PinChestSegment>& f) { f("filledSegment", &PinChestSegment::filledSegment); }

void PinChestSegment::emptySegment() {
    filled = false;
    sequence.kill();
    filledSegment->node().setActive(false);
}

// Sets the flag before the motion starts, so isFilled is true at once and a repeated call does not
// restart it. The size goes from 0.8 to 1.1 and back to 1, 0.3 seconds each way, so 0.6 in all.
void PinChestSegment::fillSegment() {
    if (std::exchange(filled, true)) return;
    Node& full = filledSegment->node();
    auto grow = [this, &full](float from, float to) {
        return tween(this, from, to, eachWay, [&full](float size) { full.setLocalScale(Vec3(size)); })
            .ease(Ease::outCubic);
    };
    full.setActive(true);
    full.setLocalScale(Vec3(smallest));
    // A motion left from an earlier filling would go on setting the size of the same node.
    sequence.kill();
    sequence = Sequence();
    sequence.then(grow(smallest, largest)).then(grow(largest, 1)).onRealTime();
}

static const ComponentClass<PinsEarnedMysteryBox> pinsEarnedMysteryBoxClass("PinsEarnedMysteryBox");

void PinsEarnedMysteryBox::describe(Fields<PinsEarnedMysteryBox>& f) {
    using M = PinsEarnedMysteryBox;
    f.inherit<UIView>();
    f("button", &M::button), f("claimReward", &M::claimReward), f("segments", &M::segments), f("segment", &M::segment);
    f.method("onButtonPressed", &M::onButtonPressed);
}

void PinsEarnedMysteryBox::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                     const ViewData& restoreState) {
    button->setInteractable(false);
    Promise<> firstCount("the pins earned");
    addLoadDependency(firstCount);
    // The first event only lets the loading go on, since afterLoad draws the segments. Later
    // events redraw them.
    hear<PinsEarnedUpdatedEvent>(this, [this, firstCount](const PinsEarnedUpdatedEvent&) {
        if (firstCount.isPending()) return firstCount.resolve();
        updateUI();
    });
    UIView::beginLoad(loadPromise, data, restoreState);
}

void PinsEarnedMysteryBox::afterLoad() {
    UIView::afterLoad();
    // Adds only the segments that are still lacking, so a repeated call makes no second row.
    while (int(pins.size()) < getService<UserServiceApi>().getPinsRequired())
        pins.emplace_back(segment.instantiate(segments.get()).get<PinChestSegment>());
    updateUI();
}

int PinsEarnedMysteryBox::pinsEarned() const { return player().numberOfPinsEarned; }

void PinsEarnedMysteryBox::updateUI() {
    if (loadState != LoadState::DONE_LOADING) return;
    const int earned = pinsEarned();
    int place = 0;
    // With 3 pins earned, places 0, 1 and 2 are filled and the rest emptied. Segments that are
    // full already do not pop up again.
    for (auto& pin : pins) place++ < earned ? pin->fillSegment() : pin->emptySegment();
    isClaimable = earned >= getService<UserServiceApi>().getPinsRequired();
    claimReward->setActive(isClaimable);
    segments->setActive(!isClaimable);
    button->setInteractable(isClaimable);
    onClaimUpdate(isClaimable);
}

// Changes the picture only, not the player's count. The next updateUI that runs in full sets the
// segments by that count again.
void PinsEarnedMysteryBox::manualAddPin() {
    auto next = std::ranges::find_if(pins, [](auto& pin) { return !pin->isFilled(); });
    if (next != pins.end()) (*next)->fillSegment();
}
void PinsEarnedMysteryBox::removeLastPin() {
    auto last = std::find_if(pins.rbegin(), pins.rend(), [](auto& pin) { return pin->isFilled(); });
    if (last != pins.rend()) (*last)->emptySegment();
}

void PinsEarnedMysteryBox::onButtonPressed() {
    // The count is read afresh here, not taken from isClaimable, and a second press during an
    // opening is ignored.
    if (pinsEarned() < getService<UserServiceApi>().getPinsRequired() || opening.isUnderWay()) return;
    AnalyticsUtils::post("award-bag", {{"SOURCE", "h2h"}, {"TYPE", "Pin"}});
    opening
        .open("CLAIM_PINS_EARNED_MYSTERY_BOX",
              {.mysteryBagType = BagType::pin, .locationOpened = "main-menu", .rewardSource = "pin"},
              [] { return getService<RewardServiceApi>().claimPinsEarned(); })
        .catchError(tellFailure);
}

}
