#include "features/store/shop/StoreRows.h"

#include "core/events/Hear.h"
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "net/PeriodicPing.h"

namespace Game {

static const ComponentClass<StoreSectionController> storeSectionClass("StoreSectionController");
static const ComponentClass<StoreItemsRow> storeItemsRowClass("StoreItemsRow");
static const ComponentClass<StoreList> storeListClass("StoreList");

bool StoreRowData::isSamePlace(const StoreRowData& other) const {
    return templateName == other.templateName && shelf.section == other.shelf.section &&
           shelf.items[0]->storeItemId == other.shelf.items[0]->storeItemId;
}

void StoreSectionController::describe(Fields<StoreSectionController>& f) {
    f("sectionHeader", &StoreSectionController::sectionHeader);
    f("timerLabel", &StoreSectionController::timerLabel);
    f("timer", &StoreSectionController::timer);
}

void StoreSectionController::created() {
    StoreRow::created();
    hear<PeriodicPingEvent>(this, [this](const PeriodicPingEvent&) { updateTimer(); });
}

void StoreSectionController::UpdateImmediateData() {
    sectionHeader->setText(data()->shelf.title);
    timer->setActive(data()->shelf.renewedAt.has_value());
    updateTimer();
}

void StoreSectionController::updateTimer() {
    if (!data() || !data()->shelf.renewedAt) return;
    const Duration left = *data()->shelf.renewedAt - TimeUtil::now();
    const std::string time = TimeUtilFormatter::timeRemainingFormat(left);
    timerLabel->setText(left > Duration() ? translate("store", "label.clubs-refresh", {{"value", time}})
                                          : translate("store", "label.fetching"));
}

void StoreItemsRow::UpdateImmediateData() {
    const StoreItems& shown = data()->shelf.items;
    for (std::size_t i = 0; i < items.size(); ++i) {
        items[i]->node().setActive(i < shown.size());
        if (i < shown.size()) items[i]->setItemDefn(shown[i]);
    }
}

}
