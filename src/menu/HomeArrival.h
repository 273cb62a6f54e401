#pragma once
#include <set>
#include <span>

#include "core/Failures.h"
#include "menu/MenuEntries.h"
#include "ui/views/UIView.h"

// Windows and steps that come to the player by themselves at home, one after the other.
namespace Game {

// The main menu, if it is there and nothing covers it; otherwise none.
UIView* openHome();

// Waits for a step at home. Ends when the step is settled, or when it has shown nothing for 3 s: an answer that doesn't
// come must not hold up the next steps. Throws the failure if the step was rejected.
Routine untilOver(Promise<> step);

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

// What happens each time the player comes home: the steps that features bring (MenuEntries::arrivals) and the results,
// each at its moment. Once a window has come up, messages wait for the next visit, because the player is here to play.
class HomeArrival : public Component {
public:
    // Resolves when nothing more opens by itself. If the player leaves before, it just ends.
    Promise<> begin(UIView& home, ResultRow* results, std::function<Promise<>()> lessons);
    void end();

private:
    struct Step {
        MenuEntries::Moment moment;
        std::string name;
        std::function<Promise<>()> run;
        bool maySendElsewhere = false;
    };
    Routine run(Promise<> over);
    std::vector<Step> steps;
    bool hasTold = false;  // a window has opened by itself
};

}
