#pragma once
#include <functional>
#include <set>
#include <string>

#include "engine/log/Log.h"

namespace Game {

// For what has to happen to several players, or clubs, within one call, since it belongs together. The one for whom it
// fails takes that call back; when it is tried again, he is left out, and the others lose nothing. Of parts within parts
// only the innermost is left out.
class OneByOne {
public:
    void operator()(const std::string& whose, const std::function<void()>& part) {
        if (failing.contains(whose)) return;
        const int before = failures;
        try {
            part();
        } catch (...) {
            if (failures++ == before && failing.insert(whose).second)
                engine::logError("the server leaves out " + whose + " from now on, for whom this fails:");
            throw;
        }
    }

private:
    std::set<std::string> failing;
    int failures = 0;
};

}
