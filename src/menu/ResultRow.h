#pragma once
#include <set>
#include <span>

#include "menu/MenuEntries.h"

namespace Game {

// Shows the results that features add (MenuEntries::results), one at a time. It belongs to the menu bar, because a
// result may lead away from home and back.
class ResultRow : public Component {
public:
    // Resolves when no result of these kinds is left, or when none can be shown now because home is not there or is
    // covered. While another call is showing results, it waits for that one and shows nothing itself.
    Promise<> show(std::vector<MenuEntries::Moment> kinds);
    // Call this when a result has arrived, or when a window has closed whose lock is still held. All results are then
    // shown as soon as home is free. While the player is just coming home, they wait for their moment.
    void tellSoon() { isDue = true; }
    void beginVisit();  // the player has come home; no new visit while a result is being shown
    void update() override;

private:
    Routine run(std::vector<MenuEntries::Moment> kinds, Promise<> done);
    std::optional<std::string> next(const MenuEntries::Result& kind) const;
    std::optional<Promise<>> underWay;
    bool isDue = false, isComingHome = true;
    std::set<std::string> shown;  // in this visit, as name and id
};

}
