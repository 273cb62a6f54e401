#pragma once
#include "debug/memory/DebugMemoryBase.h"

namespace Game {

// Objects under one name, counted by what they are, the largest kinds first.
class DebugMemoryGroup : public DebugMemoryBase {
public:
    struct GroupItem {
        std::string groupType;
        int totalItems = 0;
        std::int64_t totalBytes = 0;
        void addItem(std::int64_t numBytes) { ++totalItems, totalBytes += numBytes; }
    };

    // Without a list there is nothing but the name.
    DebugMemoryGroup(std::string groupName, std::optional<std::vector<LiveObject>> items);

    const std::vector<GroupItem>& groups() const { return groupList; }
    std::int64_t bytes() const { return totalBytes; }

    std::string getOverallSummaryString() const;  // a line
    std::string getDetailedListString() const;    // both of the next
    std::string getGroupListString() const;
    std::string getItemListString() const;  // the largest first

private:
    struct Item {
        LiveObject object;
        std::int64_t bytes;
        std::string type;
    };
    std::string figures() const;

    std::string groupName;
    std::optional<std::vector<Item>> debugMemoryItems;
    std::int64_t totalBytes = 0;
    std::vector<GroupItem> groupList;
};

}
