/*
 * Turns a list of objects into text for a memory report. The constructor does all the counting: it
 * measures each object, adds it to the sums of its type and to the total, and then orders both
 * lists. The string methods only format these stored figures, so the sizes stay as they were when
 * the group was made.
 */
#include "debug/memory/DebugMemoryGroup.h"

namespace Game {

static constexpr std::size_t nameWidth = 30, countWidth = 5;  // letters

DebugMemoryGroup::DebugMemoryGroup(std::string name, std::optional<std::vector<LiveObject>> items)
    : groupName(std::move(name)) {
    // Fills up short names with blanks behind them so that the columns line up: 4 letters get 26
    // blanks, while 35 letters stay whole.
    groupName.resize(std::max(groupName.size(), nameWidth), ' ');
    if (!items) return;
    debugMemoryItems.emplace();
    for (LiveObject& object : *items) {
        const std::int64_t bytes = object.bytes();
        const std::string type = getInterestingTypeFromObject(object);
        auto group = std::ranges::find(groupList, type, &GroupItem::groupType);
        // Inserting may move the list's memory, so the iterator has to be taken anew from the
        // result.
        if (group == groupList.end()) group = groupList.insert(group, {type});
        group->addItem(bytes);
        totalBytes += bytes;
        debugMemoryItems->push_back({std::move(object), bytes, type});
    }
    std::ranges::sort(groupList, [](const GroupItem& a, const GroupItem& b) {
        // Swapping a and b for the two numbers makes them descend while the type's name ascends:
        // 300 bytes come before 200, and equal sums go by count, then by name.
        return std::tie(b.totalBytes, b.totalItems, a.groupType) < std::tie(a.totalBytes, a.totalItems, b.groupType);
    });
    // Items of equal size keep the order of the given list.
    std::ranges::stable_sort(*debugMemoryItems, std::greater(), &Item::bytes);
}

std::string DebugMemoryGroup::figures() const {
    return "(size=" + getSizeString(totalBytes) +
           ")(count=" + padded(std::to_string(debugMemoryItems ? debugMemoryItems->size() : 0), countWidth) + ")";
}

std::string DebugMemoryGroup::getOverallSummaryString() const { return "\t" + groupName + " :: " + figures(); }

std::string DebugMemoryGroup::getDetailedListString() const {
    return debugMemoryItems ? getGroupListString() + getItemListString() : "";
}

std::string DebugMemoryGroup::getGroupListString() const {
    std::string text =
        "\t" + groupName + " :: GROUPS (group count=" + padded(std::to_string(groupList.size()), countWidth) + ")\n";
    for (const GroupItem& group : groupList)
        text += "\t\t(size=" + getSizeString(group.totalBytes) +
                ")(count=" + padded(std::to_string(group.totalItems), countWidth) + ") ---> " + group.groupType + "\n";
    return text + "\n";
}

std::string DebugMemoryGroup::getItemListString() const {
    std::string text = "\t" + groupName + " :: ALL ITEMS " + figures() + "\n";
    if (debugMemoryItems)
        for (const Item& item : *debugMemoryItems)
            text += "\t\t (" + getSizeString(item.bytes) + ") --> (category=" + item.type + ")" +
                    getLoomObjectString(item.object) + "\n";
    return text + "\n";
}

}
