#pragma once
#include "menu/MenuEntries.h"

namespace Game {

class ResultRow;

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
