/*
 * Binds records to reused rows: `Setup` marks the row dirty, and `update` fills the rest once the
 * record is in view and no earlier fill is open.
 */
#include "ui/lists/ListViewItem.h"

#include <cmath>

namespace Game {

namespace {
constexpr float sameSize = 1e-5f;
}

void ListViewItemData::setSize(float size) {
    if (std::abs(extent - size) <= sameSize) return;
    extent = size;
    isSizeDirty = true;
}

bool ListViewItemData::isSizeSet() const { return std::abs(extent - unset) > sameSize; }

void ListViewItemData::setItem(ListViewItemBase* item) {
    row = item;
    isSizeDirty = true;
}

void ListViewItemBase::Setup(std::shared_ptr<ListViewItemData> data) {
    record = std::move(data);
    record->setItem(this);
    UpdateImmediateData();
    isDirty = true;
}

void ListViewItemBase::update() {
    if (!record || !record->inView || !isDirty || isUpdating) return;
    // Set before the call, since `UpdateDirtyData` may reach `OnUpdateComplete` before it returns.
    isUpdating = true;
    UpdateDirtyData();
    isDirty = false;
}

}
