#pragma once
#include <memory>
#include <string>
#include <vector>

namespace Game {

// A filter that a list offers. Two filters with the same id are the same. Its name is a text of a language file: by
// default the file "filter", with the id as key.
struct SimpleFilter {
    explicit SimpleFilter(std::string id, const std::string& file = {}, const std::string& key = {});
    std::string Name() const;
    std::string id, file, key;
};
using FilterPointer = std::shared_ptr<const SimpleFilter>;

// A sort order that a list offers. By default its name comes from the language file "sort".
struct SimpleSort {
    SimpleSort(std::string id, bool isAscendingDefaultSortOrder, const std::string& file = {},
               const std::string& key = {});
    std::string Name() const;
    std::string id, file, key;
    bool isAscendingDefaultSortOrder;
};
using SortPointer = std::shared_ptr<const SimpleSort>;

// What the player has chosen.
struct ActiveSimpleSortAndFilterModel {
    std::vector<FilterPointer> selectedFilters;
    SortPointer selectedSort;
    bool isAscending = true;
    std::vector<std::string> searchKeywords;
};

}
