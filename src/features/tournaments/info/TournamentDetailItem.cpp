/*
 * Shows a line of facts and, when it has several values, fades from one to the next for as long as
 * it is left alone. setupItem starts the cycle, and then waitForNext and turn call each other
 * through fadeSequence, which holds whichever delay or fade is running. A page hands its data to
 * its lines and hides those left over.
 */
#include "features/tournaments/info/TournamentDetailItem.h"

namespace Game {

static const ComponentClass<TournamentDetailItem> tournamentDetailItemClass("TournamentDetailItem");

void TournamentDetailItem::setupItem(std::optional<Items> newData, Seconds newCycleSpeed, bool forceReset) {
    const bool isNew = items != newData;
    if (!isNew && !forceReset) return;
    // A delay or fade of the old values would otherwise go on and turn the new ones too early. It
    // may have stopped half faded, hence the full alpha.
    fadeSequence.kill();
    canvasGroup->setAlpha(1);
    cycleSpeed = newCycleSpeed;
    cyclingDisplayIndex = 0;
    items = std::move(newData);
    if (!items) {
        value->setText("");
        if (image) image->setSprite("");
        return;
    }
    showItem();
    if (items->size() > 1) waitForNext();
}

void TournamentDetailItem::showItem() {
    if (items->empty()) return value->setText("NA");
    const ItemData& item = (*items)[cyclingDisplayIndex];
    value->setText(item.value, Marks::Read);
    if (image) image->setSprite(item.image);
    // The index is moved on right after showing, so three values run 0, 1, 2, 0.
    cyclingDisplayIndex = (cyclingDisplayIndex + 1) % items->size();
}

void TournamentDetailItem::waitForNext() {
    fadeSequence = callLater(this, cycleSpeed, [this] { turn(); });
}

void TournamentDetailItem::turn() {
    static constexpr Seconds fadeOutTime{0.3}, fadeInTime{0.8};
    fadeSequence = canvasGroup->fadeTo(0, fadeOutTime).onComplete([this] {
        // The text is swapped while the line is invisible.
        showItem();
        fadeSequence = canvasGroup->fadeTo(1, fadeInTime).onComplete([this] { waitForNext(); });
    });
}

static const ComponentClass<TournamentDetailsPage> tournamentDetailsPageClass("TournamentDetailsPage");

void TournamentDetailsPage::show(TournamentDetailsPageDataModel& page) {
    for (std::size_t i = 0; i < detailItems.size(); ++i) {
        const bool isUsed = i < page.detailItems.size();
        detailItems[i]->node().setActive(isUsed);
        // The forced reset makes a page begin with the first value even if its data is unchanged.
        if (isUsed) detailItems[i]->setupItem(page.detailItems[i], Seconds(4), true);
    }
}

}
