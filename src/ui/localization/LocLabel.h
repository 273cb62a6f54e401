#pragma once
#include "engine/world/Component.h"

namespace Qorvane {

// Writes a text into the label or field beside it, in the language of the moment. A screen that stays open while the
// language changes calls `execute` again.
class LocLabel : public engine::Component {
public:
    std::string file, key;
    bool allCaps = false;

    static void describe(engine::Fields<LocLabel>& f);
    void created() override { execute(); }
    void execute();
};

}
