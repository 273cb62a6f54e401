#pragma once
#include "menu/MenuEntries.h"

namespace Game {

class ResultRow;

// What happens each time that the player comes home: the steps that features bring (MenuEntries::arrivals) and the
// results, at their moments. Messages wait for his next time when a window has come before them: he is here to play.
class HomeArrival : public Component {
public:
    // Resolves when nothing more comes by itself. Ends without that when the player leaves.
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
    bool hasTold = false;  // a window has come by itself
};

}
