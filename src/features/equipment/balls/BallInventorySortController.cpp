/*
 * Decides which balls the player is offered and sorts them by the chosen option. The index of an
 * option selects the comparison: the fixed options come first, then one for each displayable
 * attribute. Comparisons return a signed number, and some fall back on another comparison to break
 * a tie. The player's choices change the sort state and then raise an event, while a replay writes
 * the same state and raises none here. setup must run before the index is used, because it works
 * out where the attributes begin.
 */
#include "features/equipment/balls/BallInventorySortController.h"

#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "features/equipment/AttributeStats.h"
#include "features/equipment/InventoryServiceApi.h"

namespace Game {

namespace {

const ComponentClass<BallInventorySortController> ballSortClass("BallInventorySortController");
constexpr float paleArrow = 0.4f;

using CollectedBall = BallProgressionItem;
using Option = BallInventorySortController::AdditionalDropdownOption;

// Below 0 when `a` comes first.
template <class T>
int largerFirst(const T& a, const T& b) {
    // Only the > operator is needed, so numbers, dates and pairs all work: 5 against 3 gives -1.
    return a > b ? -1 : b > a ? 1 : 0;
}

const InventoryBall* ownedOf(const Inventory& inventory, const CollectedBall& ball) {
    const auto* owned = inventory.balls.get(ball.ballId);
    return owned ? owned->get() : nullptr;
}

// An unlimited ball counts as more than any number.
int moreOwnedFirst(const Inventory& inventory, const CollectedBall& a, const CollectedBall& b) {
    // Pairs compare their first part first, so an unlimited ball, (true, 0), beats forty of
    // another, (false, 40). A ball that isn't owned gives (false, 0), the same as an owned one
    // with none left.
    auto amount = [&](const CollectedBall& ball) {
        const InventoryBall* owned = ownedOf(inventory, ball);
        const bool isUnlimited = owned && ball.refillType == RefillType::unlimited;
        return std::pair(isUnlimited, owned && !isUnlimited ? owned->quantity : 0);
    };
    return largerFirst(amount(a), amount(b));
}

int newerFirst(const CollectedBall& a, const CollectedBall& b) {
    // A ball without a release date counts as the oldest possible.
    return largerFirst(a.dateReleased.value_or(Instant::min()), b.dateReleased.value_or(Instant::min()));
}

int playedLastFirst(const Inventory& inventory, const CollectedBall& a, const CollectedBall& b) {
    auto place = [&](const CollectedBall& ball) {
        const InventoryBall* owned = ownedOf(inventory, ball);
        // A low index means played recently. A ball that was never played gets the largest int and
        // so ranks behind those that were.
        return owned && owned->lastUsedIndex ? *owned->lastUsedIndex : std::numeric_limits<int>::max();
    };
    // The arguments are swapped because the smaller place must lead: with a at 0 and b at 3,
    // largerFirst(3, 0) gives -1 and a comes first.
    if (const int order = largerFirst(place(b), place(a))) return order;
    if (const int order = moreOwnedFirst(inventory, a, b)) return order;
    return newerFirst(a, b);
}

int betterFirst(const Inventory& inventory, BallAttributes attribute, const CollectedBall& a, const CollectedBall& b) {
    // Every pair ties on this attribute, so the stable sort leaves the list in the order it came
    // in.
    if (attribute == BallAttributes::NeedleSpeed) return 0;
    // A slower needle is the better one.
    const bool isLessBetter = attribute == BallAttributes::Overshoot || attribute == BallAttributes::SwingSpeed ||
                              attribute == BallAttributes::PuttSpeed;
    const int order = largerFirst(valueOf(a, attribute), valueOf(b, attribute));
    // With overshoots of 2 and 5 the raw order is 1; negated, it puts the 2 first. The tie-break
    // on amount is never negated.
    return order ? (isLessBetter ? -order : order) : moreOwnedFirst(inventory, a, b);
}

}

int amountOf(const BallProgressionItem& ball, const Inventory& inventory) {
    // This is the stored quantity even for an unlimited ball; moreOwnedFirst handles that case by
    // itself.
    const InventoryBall* owned = ownedOf(inventory, ball);
    return owned ? owned->quantity : 0;
}

Balls offeredBalls(const Inventory& inventory) {
    Balls balls;
    for (auto& [id, ball] : getService<InventoryServiceApi>().getBallProgressionItemList()) {
        // Hidden and temporary balls appear only while the player has at least one. An inventory
        // entry with quantity 0 isn't enough.
        const bool isForAll = !ball->metadata.hidden && ball->refillType != RefillType::temporary;
        if (isForAll || amountOf(*ball, inventory) > 0) balls.push_back(ball);
    }
    // This order is what remains visible wherever a later sort finds two balls equal.
    std::ranges::stable_sort(balls, {}, [](const auto& ball) { return ball->metadata.orderId; });
    return balls;
}

void BallInventorySortController::describe(Fields<BallInventorySortController>& f) {
    using C = BallInventorySortController;
    f("displayableAttributes", &C::displayableAttributes);
    // The dropdown is the only field bound as optional, hence the null checks before each use of
    // it.
    f("ballsOwnedText", &C::ballsOwnedText), f.optional("ballSortDropdown", &C::ballSortDropdown);
    f("sortUpArrow", &C::sortUpArrow), f("sortDownArrow", &C::sortDownArrow);
    f.event("onFilterDropdownChanged", &C::onFilterDropdownChanged);
    f.event("onBallSortOrderChanged", &C::onBallSortOrderChanged);
    f.method("toggleBallSortOrder", &C::toggleBallSortOrder);
}

void BallInventorySortController::created() {
    if (ballSortDropdown)
        ballSortDropdown->onValueChanged.subscribe(this, [this](int option) { onFilterDropdownValueChanged(option); });
}

void BallInventorySortController::setup() {
    // The exchange sets the flag and returns its old value, so the released balls are counted once
    // and a later call can't reset the player's choice.
    if (std::exchange(hasSetup, true)) return;
    updateSortAscendingDisplay();
    totalReleasedBalls = int(getService<InventoryServiceApi>().getReleasedBallProgressionItemList().size());
    currentSortType = 0;
    // Without a dropdown additionalOptions stays 0, so index 0 already means the first displayable
    // attribute.
    if (!ballSortDropdown) return;
    // These must stand in the order of AdditionalDropdownOption, since getSortedBalls casts the
    // index straight to that enum.
    std::vector<std::string> options{translate("ballCollection", "recent"),
                                     translate("ballCollection", "release-date")};
    // Counted before the attributes are added: with two fixed options, index 2 is
    // displayableAttributes[0].
    additionalOptions = int(options.size());
    for (BallAttributes attribute : displayableAttributes)
        options.push_back(getLabelForBallAttribute(attribute, false));
    ballSortDropdown->setOptions(std::move(options), currentSortType);
}

void BallInventorySortController::updateBallsOwnedText(int shownBallCount) {
    // With 40 released and 42 shown, the text reads "42/42".
    const int all = std::max(totalReleasedBalls, shownBallCount);  // some are owned before their release
    ballsOwnedText->setText(std::to_string(shownBallCount) + "/" + std::to_string(all));
}

Balls BallInventorySortController::getSortedBalls(Balls balls, const Inventory& inventory) const {
    // For a fixed option the subtraction is negative and wraps to a huge number, but the value is
    // read only once the index is known to reach the attributes.
    const auto attribute = std::size_t(currentSortType - additionalOptions);
    auto compare = [&](const CollectedBall& a, const CollectedBall& b) {
        if (currentSortType >= additionalOptions)
            return attribute < displayableAttributes.size()
                       ? betterFirst(inventory, displayableAttributes[attribute], a, b)
                       : 0;
        return Option(currentSortType) == Option::recent ? playedLastFirst(inventory, a, b) : newerFirst(a, b);
    };
    // Equal balls keep their order; otherwise it could change with each redraw.
    std::ranges::stable_sort(balls, [&](const auto& a, const auto& b) {
        const int order = compare(*a, *b);
        // Descending order tests the other sign instead of reversing the list, so equal balls keep
        // their order both ways. The tie-breaks inside the comparisons do turn round.
        return sortAscending ? order < 0 : order > 0;
    });
    return balls;
}

std::optional<BallAttributes> BallInventorySortController::sortedBy() const {
    const int place = currentSortType - additionalOptions;
    return place >= 0 && place < int(displayableAttributes.size())
               ? std::optional(displayableAttributes[std::size_t(place)])
               : std::nullopt;
}

void BallInventorySortController::onFilterDropdownValueChanged(int newValue) {
    // Set before the event, so that a listener which sorts at once gets the new choice.
    currentSortType = newValue;
    onFilterDropdownChanged();
}

void BallInventorySortController::toggleBallSortOrder() {
    sortAscending = !sortAscending;
    updateSortAscendingDisplay();
    onBallSortOrderChanged();
}

void BallInventorySortController::handleBallSort(bool ascending, int sortFilterIndex) {
    sortAscending = ascending;
    currentSortType = sortFilterIndex;
    if (ballSortDropdown) ballSortDropdown->setValueSilently(sortFilterIndex);
    updateSortAscendingDisplay();
}

void BallInventorySortController::updateSortAscendingDisplay() {
    sortUpArrow->setAlpha(sortAscending ? 1 : paleArrow);
    sortDownArrow->setAlpha(sortAscending ? paleArrow : 1);
}

}
