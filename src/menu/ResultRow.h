#pragma once
#include <set>
#include <span>

#include "menu/MenuEntries.h"

namespace Game {

// Shows the results that features bring (MenuEntries::results), one at a time. Belongs to the menu bar, since a result
// may lead away from home and back.
class ResultRow : public Component {
public:
    // Resolves when none of these is left, or none can be shown now: home is not there, something lies over it, or
    // another one is being shown.
    Promise<> show(std::vector<MenuEntries::Moment> kinds);
    Promise<> showAll();  // in the order in which they are told when a window has closed
    void beginVisit();    // the player has come home; while a result is being shown that is part of it

private:
    Routine run(std::vector<MenuEntries::Moment> kinds, Promise<> done);
    std::optional<std::string> next(const MenuEntries::Result& kind) const;
    bool isBusy = false;
    std::set<std::string> shown;  // in this visit: name and id
};

}
