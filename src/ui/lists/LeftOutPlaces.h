#pragma once
#include <memory>
#include <vector>

namespace Game {

// For a table of the best players and of those around one player: shows a thin row where places are left out between
// them. The list needs the template `Components/LeftOutPlaces`; `rank` counts from 1, and equal players may share one.
template <class Row>
void showLeftOutPlaces(std::vector<std::shared_ptr<Row>>& rows) {
    for (std::size_t i = 0; i < rows.size(); ++i)
        if (rows[i]->rank > int(i) + 1) {
            rows.insert(rows.begin() + std::ptrdiff_t(i), std::make_shared<Row>("LeftOutPlaces"));
            return;
        }
}

}
