#include "engine/interface/TabRow.h"

#include "engine/blueprint/Blueprint.h"
#include "engine/interface/Label.h"
#include "engine/world/World.h"

namespace engine {

static const ComponentClass<TabRow> tabRowClass("TabRow");

void TabRow::describe(Fields<TabRow>& f) { f.property("tabs", &TabRow::texts, &TabRow::setTexts); }

void TabRow::created() { build(); }

void TabRow::setTexts(std::string list) {
    written = std::move(list);
    if (isAttached() && node().isAwake()) build();
}

std::vector<std::string> TabRow::titles() const {
    auto& texts = node().world().part<TextSource>();
    std::vector<std::string> titles;
    for (const std::string& part : blueprint::splitOutside(written, ',')) {
        auto key = blueprint::readTextKey(part);
        titles.push_back(key ? texts.textOf(*key) : blueprint::readQuoted(part));
    }
    return titles;
}

void TabRow::build() {
    auto& group = node().getOrAdd<ToggleGroup>();
    const int selected = std::max(group.selected(), 0);
    for (auto& tab : std::exchange(made, {}))
        if (tab) group.remove(*tab), tab->node().destroy();
    if (written.empty()) {  // tabs written inside it are not ours
        if (node().children().empty()) node().setActive(false);
        return;
    }
    node().setActive(true);
    auto blueprint = Blueprint::load(node().world(), "Kit/Tab");
    for (const std::string& title : titles()) {
        Node& tab = blueprint->instantiate(&node());
        if (Label* label = tab.findBelow<Label>(Inactive::Include)) label->setText(title);
        group.add(*made.emplace_back(tab.get<Toggle>()));
    }
    group.select(selected);
}

void TabRow::languageChanged() {
    auto texts = titles();
    for (std::size_t i = 0; i < made.size(); ++i)
        if (Label* label = made[i] ? made[i]->node().findBelow<Label>(Inactive::Include) : nullptr)
            label->setText(texts[i]);
}

}
