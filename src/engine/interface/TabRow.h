#pragma once
#include "engine/blueprint/KeyedTexts.h"
#include "engine/interface/Button.h"

namespace engine {

// Makes its tabs from a list of texts: `tabs=store.offers,store.coins`. They are toggles of one group.
class TabRow final : public Component, public TextUser {
public:
    Event<int> onSelected;  // by a click, with the tab's index

    std::string texts() const { return written; }
    void setTexts(std::string list);  // keys of the language files, or texts in quotes; none hides an empty row
    int selected() const { return current; }
    void select(int index);           // without telling anybody
    const std::vector<Ref<Toggle>>& tabs() const { return made; }

    static void describe(Fields<TabRow>& f);
    void created() override;
    void languageChanged() override;

private:
    void build();
    std::vector<std::string> titles() const;
    std::string written;
    std::vector<Ref<Toggle>> made;
    int current = 0;
};

}
