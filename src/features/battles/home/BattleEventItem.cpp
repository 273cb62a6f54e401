/*
 * Draws one battle row and keeps it in step with the clock. UpdateImmediateData() writes what
 * stays the same for a battle and then calls updateUI(), which each PeriodicPingEvent calls again
 * to work out the state and what hangs on it: time, lock, fee and the word for a tap. The last
 * state is kept in the row, so that a change can be told from a first drawing.
 */
#include "features/battles/home/BattleEventItem.h"

#include "core/events/Hear.h"
#include "core/text/Translation.h"
#include "features/battles/home/BattleHomeScreenController.h"
#include "net/PeriodicPing.h"
#include "ui/theme/UISounds.h"

namespace Game {

static const ComponentClass<BattleEventItem> battleEventItemClass("BattleEventItem");
static const ComponentClass<BattleEventList> battleEventListClass("BattleEventList");

void BattleEventItem::describe(Fields<BattleEventItem>& f) {
    using Row = BattleEventItem;
    f("timeField", &Row::timeField), f("eventTitle", &Row::eventTitle), f("eventDetails", &Row::eventDetails);
    f("windField", &Row::windField), f("gameInfoItem", &Row::gameInfoItem), f("feeField", &Row::feeField);
    f("enterField", &Row::enterField), f("featured", &Row::featured);
    f("needleField", &Row::needleField), f("feePart", &Row::feePart);
    f("cupSign", &Row::cupSign);
    f.optional("lockSign", &Row::lockSign);
    f.method("onEnter", &Row::onEnter);
}

// Rows are used again for other battles as the list scrolls. So each row listens to the clock as long as it exists.
void BattleEventItem::created() {
    ListViewItem::created();
    hear<PeriodicPingEvent>(this, [this](const PeriodicPingEvent&) {
        // A ping can come while the row holds no battle.
        if (data()) updateUI();
    });
}

void BattleEventItem::UpdateImmediateData() {
    const BattleDivision& division = data()->division;
    eventTitle->setText(localizedText(division.config->getName()));
    eventDetails->setText(BattleFacts::holes(division));
    windField->setText(BattleFacts::wind(division));
    needleField->setText(BattleFacts::needle(division));
    gameInfoItem->setText(BattleFacts::scoring(*division.config));
    cupSign->show(division.config->zcPointsEnabled, BattleFacts::end(*division.config));
    // Forgets the state of the battle that the row showed before, so that filling a row does not
    // count as a change and plays no sound.
    state = BattleEventState::NONE;
    updateUI();
}

void BattleEventItem::UpdateDirtyData() {
    // The featured players are set here and not in updateUI(), so a ping does not set them again.
    featured->show(data()->division.config->featuredUserIds);
    OnUpdateComplete();
}

void BattleEventItem::updateUI() {
    using enum BattleEventState;
    const BattleDivision& division = data()->division;
    // The new state has to be stored before whenItIs() is called, which reads it from the member.
    const BattleEventState before = std::exchange(state, stateOf(division));
    timeField->setText(whenItIs());
    const bool isIn = state == JOINED || state == JOINED_WAITING_FOR_START;
    // A player who is already in sees no lock, even when the division is out of reach, and neither
    // does anyone once the battle is over.
    const bool isLocked = !isIn && state != OVER && isOutOfReach(division);
    if (lockSign) lockSign->setActive(isLocked);
    feeField->setText(BattleFacts::fee(division), Marks::Read);
    feePart->setActive(!isLocked && (state == UPCOMING || state == JOINABLE));
    enterField->setText(isLocked ? BattleFacts::wayThere(division) : whatATapDoes(state));
    // UPCOMING to JOINABLE at a ping plays the sound; NONE to JOINABLE on filling and JOINABLE to
    // JOINABLE do not.
    if (state == JOINABLE && before != JOINABLE && before != NONE)
        UISounds::playSfx("Golf_UI_Royale_BattleEnterAvailable");
}

std::string BattleEventItem::whenItIs() const {
    if (state == BattleEventState::OVER) return translate("battle", "item-closed");
    const bool runs = state == BattleEventState::JOINED || state == BattleEventState::IN_PROGRESS;
    return runs ? translate("battle", "item-live") : BattleFacts::untilStart(*data()->division.config);
}

std::string BattleEventItem::whatATapDoes(BattleEventState now) const {
    const BattleConfig& battle = *data()->division.config;
    switch (now) {
        case BattleEventState::JOINABLE: return translate("battle", "item-join");
        case BattleEventState::JOINED_WAITING_FOR_START: return translate("battle", "item-lobby");
        case BattleEventState::JOINED:
            // A player can be out of the battle and still be JOINED, and is then offered the
            // standings instead of a way back into play.
            return isOutOf(battle) ? translate("common", "button-standings") : translate("battle", "item-resume");
        case BattleEventState::IN_PROGRESS: return translate("battle", "item-started");
        case BattleEventState::OVER: return translate("common", "complete-imperative");
        default: return translate("battle", battle.isPending() ? "item-soon" : "item-elsewhere");
    }
}

// The row has to sit below a BattleHomeScreenController. The tap is passed on in every state,
// whatever the word on the button says.
void BattleEventItem::onEnter() { node().findAbove<BattleHomeScreenController>()->enter(data()->division); }

}
