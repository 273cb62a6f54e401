#pragma once
#include "engine/blueprint/KeyedTexts.h"
#include "engine/interface/Button.h"

namespace engine {

// Makes its tabs from a list of texts: `tabs=store.offers,store.coins`. The ToggleGroup beside it knows
// which one is selected.
class TabRow final : public Component, public TextUser {
public:
    std::string texts() const { return written; }
    void setTexts(std::string list);  // keys of the language files, or texts in quotes; none hides an empty row

    static void describe(Fields<TabRow>& f);
    void created() override;
    void languageChanged() override;

private:
    void build();
    std::vector<std::string> titles() const;
    std::string written;
    std::vector<Ref<Toggle>> made;
};

}
