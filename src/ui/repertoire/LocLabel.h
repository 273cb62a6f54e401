#pragma once
#include "engine/blueprint/KeyedTexts.h"

namespace Game {

// Writes a text of the language files into the label or field beside it, for a key that code chooses. Texts with a
// fixed key are named in the blueprint instead.
class LocLabel : public engine::Component, public engine::TextUser {
public:
    std::string file, key;
    bool allCaps = false;

    static void describe(engine::Fields<LocLabel>& f);
    void created() override { execute(); }
    void languageChanged() override { execute(); }
    void execute();
};

}
