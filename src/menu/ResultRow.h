#pragma once
#include <set>
#include <span>

#include "menu/MenuEntries.h"

namespace Game {

// Shows the results that features bring (MenuEntries::results), one at a time. Belongs to the menu bar, since a result
// may lead away from home and back.
class ResultRow : public Component {
public:
    // Resolves when none of these is left, or none can be shown now: home is not there, or something lies over it. While
    // others are being shown it waits for those and tells nothing itself.
    Promise<> show(std::vector<MenuEntries::Moment> kinds);
    // Something has arrived, or a window has closed whose lock is still held: tells all as soon as home is free. While
    // the player is just coming home, that waits until it is the results' turn.
    void tellSoon() { isDue = true; }
    void beginVisit();  // the player has come home; while a result is being shown that is part of it
    void update() override;

private:
    Routine run(std::vector<MenuEntries::Moment> kinds, Promise<> done);
    std::optional<std::string> next(const MenuEntries::Result& kind) const;
    std::optional<Promise<>> underWay;
    bool isDue = false, isComingHome = true;
    std::set<std::string> shown;  // in this visit: name and id
};

}
