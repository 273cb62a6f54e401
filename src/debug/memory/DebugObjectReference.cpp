/*
 * Answers what one object needs and who needs it, and writes this as text. Links are kept as
 * LiveObjects, and the text shows them by their ids.
 */
#include "debug/memory/DebugObjectReference.h"

namespace Game {

static std::string listOf(const std::string& title, const std::set<LiveObject>& objects) {
    // Without links the title is left out too, so ToString gets no empty line.
    if (objects.empty()) return "";
    std::string text = "\n\t" + title;
    for (const LiveObject& object : objects) text += "(" + DebugMemoryBase::getIdString(object.id()) + ")";
    return text;
}

bool DebugObjectReference::has(const std::set<LiveObject>& objects, std::int32_t id) {
    // The set is ordered by LiveObject, not by bare number, so this looks through it one by one.
    return std::ranges::find(objects, id, &LiveObject::id) != objects.end();
}

bool DebugObjectReference::isDestroyed() const {
    return myObject.isNode() ? !myObject.exists() : objectsThatNeedUs.empty();
}

std::int64_t DebugObjectReference::getItemSize() {
    // Kept so that the size remains known after the object is gone, when bytes() would give 0.
    if (!itemSize) itemSize = myObject.bytes();
    return *itemSize;
}

std::string DebugObjectReference::getNeedsString() const { return listOf("We need =", objectsWeNeed); }
std::string DebugObjectReference::getOthersWhoNeedUsString() const {
    return listOf("Others who need us = ", objectsThatNeedUs);
}

std::string DebugObjectReference::ToString() {
    return "DebugObjectReference: (myObject=" + getItemName() + ")(size=" + getItemSizeString() + ")" +
           getDestroyedString() + getNeedsString() + getOthersWhoNeedUsString() + ")";
}

}
