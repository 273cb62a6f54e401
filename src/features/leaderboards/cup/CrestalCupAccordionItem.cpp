/*
 * Shows one cup as a list row that opens and closes. What must outlast the row, such as its size
 * and whether it is open, lives in the CrestalCupItemData record, while the row keeps only its
 * state and the running sequence. UpdateImmediateData fills the labels from the record and brings
 * the row to the record's position without motion. A press goes through expand or collapse to
 * animateOpening or animateClosing, whose steps write the size back to the record and report to
 * the list through the record's callbacks.
 */
#include "features/leaderboards/cup/CrestalCupAccordionItem.h"

#include <numbers>

#include "core/AnalyticsServiceApi.h"
#include "core/events/Hear.h"
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "engine/math/Palette.h"
#include "features/leaderboards/cup/CrestalCupUtils.h"
#include "net/PeriodicPing.h"
#include "ui/modals/TellFailure.h"
#include "ui/theme/UISounds.h"
#include "ui/views/InputLockManager.h"
#include "ui/views/UIManager.h"

namespace Game {

void showCupBadge(const Ref<WebImage>& image, const std::string& path) {
    if (image) image->setResourceImageDefaultOnFail(path);
}

// --- the record

CrestalCupItemData::CrestalCupItemData(CrestalCupEntry entry, CrestalCupType cupType, std::string userId)
    : entry(std::move(entry)), cupType(cupType), userId(std::move(userId)) {}

// A cup counts as ended from the exact moment of endTime.
bool CrestalCupItemData::hasEnded() const { return entry.endTime <= TimeUtil::now(); }
void CrestalCupItemData::close() {
    defaultExpandRow = isOpen = false;
    // closedSize is unset until a row has first shown the record, and then there is no size to
    // restore.
    if (closedSize) setSize(closedSize);
}

// --- the row

void CrestalCupAccordionItem::describe(Fields<CrestalCupAccordionItem>& f) {
    using I = CrestalCupAccordionItem;
    f("openHeaderContent", &I::openHeaderContent), f("closedHeaderContent", &I::closedHeaderContent);
    f("expandContent", &I::expandContent), f("timerDetails", &I::timerDetails);
    f("placementDetails", &I::placementDetails), f("filterCollapsedSceneNode", &I::filterCollapsedSceneNode);
    f("filterExpandedSceneNode", &I::filterExpandedSceneNode), f("filterIconImage", &I::filterIconImage);
    f("badgeImage", &I::badgeImage), f("yearLabel", &I::yearLabel), f("bracketLabel", &I::bracketLabel);
    f("cupLabel", &I::cupLabel), f("endTimeLabel", &I::endTimeLabel), f("placementLabel", &I::placementLabel);
    f("placementChange", &I::placementChange), f("placementChangeLabel", &I::placementChangeLabel);
    f.method("onExpandPressed", &I::onExpandPressed);
}

void CrestalCupAccordionItem::created() {
    ListViewItem::created();
    hear<PeriodicPingEvent>(this, [this](const PeriodicPingEvent&) {
        // A ping can come while the row has no record, and updateTimer needs one.
        if (data()) updateTimer();
    });
}

void CrestalCupAccordionItem::Cleanup() {
    sequence.kill();
    // A row taken away in mid-motion must not keep Opening or Closing, or expand or collapse would
    // return early for the next record. If the record is not marked as open, it gets its closed
    // size back here, because the killed sequence no longer does that.
    if (state == State::Opening || state == State::Closing) {
        if (!data()->defaultExpandRow) data()->setSize(defaultSize);
        state = State::Closed;
    }
    ListViewItem::Cleanup();
}

void CrestalCupAccordionItem::UpdateImmediateData() {
    CrestalCupItemData& row = *data();
    // Taken only the first time a record is shown. Later its size may be that of the open row,
    // which would make every following opening start too high.
    if (!row.closedSize) row.closedSize = row.size();
    defaultSize = row.closedSize;
    showCupBadge(badgeImage, CrestalCupUtils::standingIn(row.entry, row.cupType).badge);
    cupLabel->setText(row.cupName);
    bracketLabel->setText(row.entry.localizedBracketName());
    placementLabel->setText(CrestalCupUtils::placementOrdinalFormatter(row.placement), Marks::Read);
    placementChange->setActive(row.placementChange != 0);
    placementChangeLabel->setItemDefn(row.placementChange);
    yearLabel->setText(CrestalCupUtils::calendarDate(row.entry.endTime));
    updateTimer();
    // There are three cases: a closed record collapses, one that is to start open goes through the
    // full expand, and one that was open already only gets its content and size back. The last
    // skips expand so that its answer is kept and analytics does not count another visit.
    if (!row.defaultExpandRow) return collapse(Motion::Instant);
    if (!row.isOpen) return expand(Motion::Instant);
    showInside();
    animateOpening(Motion::Instant, defaultSize);
}

void CrestalCupAccordionItem::updateTimer() {
    const bool hasEnded = data()->hasEnded();
    badgeImage->node().setActive(hasEnded);
    endTimeLabel->setText(hasEnded ? translate("common", "complete-imperative")
                                   : TimeUtilFormatter::timeRemainingFormat(data()->entry.endTime - TimeUtil::now()));
    // A running cup shows the time left whether the row is open or closed. For an ended cup the
    // opening and closing sequences fade between the two groups.
    if (!hasEnded) placementDetails->setAlpha(0), timerDetails->setAlpha(1);
}

// --- opening and closing

void CrestalCupAccordionItem::onExpandPressed() {
    if (!data()) return;
    // During a motion a press asks for the direction already under way, which expand or collapse
    // then ignores, so a press does not turn a running motion round.
    const bool opens = state == State::Closed || state == State::Opening;
    opens ? expand(Motion::Animated) : collapse(Motion::Animated);
    UISounds::playSfx(opens ? "sfx_UI_CrsCup_rowOpen" : "sfx_UI_CrsCup_rowClose");
}

void CrestalCupAccordionItem::expand(Motion motion) {
    if (state == State::Opening) return;
    state = State::Opening;
    data()->answer = CrestalCupItemData::Answer::None;
    onExpand();
    showInside();
    animateOpening(motion, defaultSize);
    AnalyticsUtils::post(
        "enter-menu",
        {{"MENU", "CRESTAL_CUP"}, {"WHAT", data()->hasEnded() ? "history" : "main"}, {"SEASON_ID", data()->id()}});
}

void CrestalCupAccordionItem::resizeExpand() {
    // Starts from the present size instead of the closed one, so that an open row grows or shrinks
    // to its new content without first snapping shut.
    if (data()) animateOpening(Motion::Animated, data()->size());
}

void CrestalCupAccordionItem::collapse(Motion motion) {
    if (state == State::Closing) return;
    state = State::Closing;
    data()->isOpen = false;
    onCollapse();
    animateClosing(motion);
}

// Lays the content out at once to measure it: a closed size of 120 and content 300 high give 420.
// It leaves the content active, which animateOpening relies on.
float CrestalCupAccordionItem::expandedSize() {
    expandContent->node().setActive(true);
    Element& content = *Element::of(expandContent->node());
    content.layOutNow();
    return defaultSize + content.height();
}

// Starts from the group's present alpha, so a fade that takes over from a broken-off one does not
// jump.
Tween CrestalCupAccordionItem::fade(const Ref<CanvasGroup>& group, float alpha, Seconds duration) {
    return tween(
               this, [group] { return group->alpha(); }, alpha, duration,
               [group](float value) { group->setAlpha(value); })
        .ease(Ease::outCubic);
}

void CrestalCupAccordionItem::setOpened(float share) {
    // A share of 0 leaves the icon as it is, 0.5 turns it by 90 degrees and 1 by 180.
    filterIconImage->node().setLocalRotation(glm::angleAxis(share * std::numbers::pi_v<float>, engine::forward));
}

// From this size, which is that of the open row if it only grows.
void CrestalCupAccordionItem::animateOpening(Motion motion, float from) {
    // The old sequence has to go first, or both would set the size and the alphas.
    sequence.kill();
    // Only resizeExpand comes here with the state Open; the icon is already turned then and stays
    // so.
    const float size = expandedSize(), turnsFrom = state == State::Open ? 1 : 0;
    // The steps hold this record instead of asking data(), as the row may have another one by the
    // time they run.
    const auto record = sharedData();
    filterExpandedSceneNode->setActive(true), filterCollapsedSceneNode->setActive(false);
    filterIconImage->setColor(Palette::mown);
    const auto report = [record] {
        // The record is marked as open only when this step runs. A row cleaned up before that goes
        // back to its closed size.
        record->defaultExpandRow = record->isOpen = true;
        if (record->setCurrentExpandedItem) record->setCurrentExpandedItem(record->id());
    };
    sequence = Sequence();
    sequence.at(0.2s, callLater(this, 0s, report))
        .at(0.1s, tween(this, turnsFrom, 1.0f, 0.4s, [this](float share) { setOpened(share); }))
        .at(0.1s,
            tween(this, from, size, 0.5s, [record](float height) { record->setSize(height); }).ease(Ease::outCubic))
        .at(0.5s, fade(expandContent, 1, 0.3s))
        .at(0.3s, fade(openHeaderContent, 1, 0.5s))
        .at(0.3s, fade(closedHeaderContent, 0, 0.5s));
    if (record->hasEnded()) sequence.at(0.3s, fade(timerDetails, 1, 0.5s)).at(0.3s, fade(placementDetails, 0, 0.5s));
    sequence.onComplete(this, [this] {
        state = State::Open;
        onExpandComplete();
    });
    // An instant opening uses the same sequence and jumps to its end, so both ways finish in the
    // same position.
    if (motion == Motion::Instant) sequence.finish();
}

void CrestalCupAccordionItem::animateClosing(Motion motion) {
    sequence.kill();
    const auto record = sharedData();
    // Nothing is measured here, so the content is switched on explicitly; it has to be active to
    // be seen fading out.
    expandContent->node().setActive(true);
    filterExpandedSceneNode->setActive(false), filterCollapsedSceneNode->setActive(true);
    filterIconImage->setColor(Palette::ink);
    // Cleared at once and not in a step, so that Cleanup restores the closed size if the row goes
    // away in mid-motion.
    record->defaultExpandRow = false;
    const auto report = [record] {
        if (record->resetCurrentExpandedItem) record->resetCurrentExpandedItem(record->id());
    };
    sequence = Sequence();
    if (motion == Motion::Animated) sequence.at(0.2s, callLater(this, 0s, report));  // otherwise the list wants it
    sequence.at(0s, tween(this, 1.0f, 0.0f, 0.3s, [this](float share) { setOpened(share); }))
        .at(0.1s, tween(this, record->size(), defaultSize, 0.5s, [record](float height) { record->setSize(height); })
                      .ease(Ease::outCubic))
        .at(0s, fade(expandContent, 0, 0.3s))
        .at(0.1s, fade(openHeaderContent, 0, 0.3s))
        .at(0.1s, fade(closedHeaderContent, 1, 0.3s));
    if (record->hasEnded()) sequence.at(0.1s, fade(timerDetails, 0, 0.3s)).at(0.1s, fade(placementDetails, 1, 0.3s));
    sequence.onComplete(this, [this] {
        state = State::Closed;
        // Switched off only at the end, after the content has faded.
        expandContent->node().setActive(false);
    });
    if (motion == Motion::Instant) sequence.finish();
}

void CrestalCupAccordionItem::openLeaders(CrestalCupLeaderboardType tab) const {
    const CrestalCupItemData& row = *data();
    // One of the two ids is enough to ask for a table; with neither, nothing happens.
    if (row.id().empty() && row.userId.empty()) return;
    lockedWhile("CRESTAL_CUP_LOBBY_BUTTON_LOCK",
                getService<CrestalCupServiceApi>().getCrestalCupLeaderboard(row.id(), row.userId))
        .then(UIManager::placeOfPlayer(),  // the list may show another row here by then
              [tab, userId = row.userId](const CrestalCupLeaderboard& table) {
                  return loadWindow(crestalCupLeaderboardModal, {tab, table, userId});
              })
        .catchError(tellFailure);
}

}
