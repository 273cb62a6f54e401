#pragma once
#include "debug/memory/DebugMemoryBase.h"

namespace Game {

// A named group of objects, counted by their types, the largest types first.
class DebugMemoryGroup : public DebugMemoryBase {
public:
    struct GroupItem {
        std::string groupType;
        int totalItems = 0;
        std::int64_t totalBytes = 0;
        void addItem(std::int64_t numBytes) { ++totalItems, totalBytes += numBytes; }
    };

    // Without a list the group only has its name.
    DebugMemoryGroup(std::string groupName, std::optional<std::vector<LiveObject>> items);

    const std::vector<GroupItem>& groups() const { return groupList; }
    std::int64_t bytes() const { return totalBytes; }

    std::string getOverallSummaryString() const;  // a single line
    std::string getDetailedListString() const;    // the next two lists together
    std::string getGroupListString() const;
    std::string getItemListString() const;  // the largest items first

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
