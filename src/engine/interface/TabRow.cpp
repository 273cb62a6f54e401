#include "engine/interface/TabRow.h"

#include "engine/blueprint/Blueprint.h"
#include "engine/blueprint/Value.h"
#include "engine/interface/Label.h"
#include "engine/world/World.h"

namespace engine {

namespace { const ComponentClass<TabRow> tabRowClass("TabRow"); }

void TabRow::describe(Fields<TabRow>& f) {
    f.property("tabs", &TabRow::texts, &TabRow::setTexts);
    f.property("selected", &TabRow::selected, &TabRow::select);
    f.event("onSelected", &TabRow::onSelected);
}

void TabRow::created() { build(); }

void TabRow::setTexts(std::string list) {
    written = std::move(list);
    if (isAttached() && node().isAwake()) build();
}

void TabRow::build() {
    for (auto& tab : std::exchange(made, {}))
        if (tab) tab->node().destroy();
    if (written.empty()) {  // tabs written inside it are not ours
        if (node().children().empty()) node().setActive(false);
        return;
    }
    node().setActive(true);
    auto& texts = node().world().part<TextSource>().find;
    auto blueprint = Blueprint::load(node().world(), "Kit/Tab");
    for (std::size_t begin = 0; begin <= written.size();) {
        std::size_t end = std::min(written.find(',', begin), written.size());
        std::string_view part = std::string_view(written).substr(begin, end - begin);
        auto key = blueprint::readTextKey(part);
        std::optional<std::string> text = key && texts ? texts(key->file, key->key) : std::nullopt;
        Node& tab = blueprint->instantiate(&node());
        if (Label* label = tab.findBelow<Label>(Inactive::Include)) label->setText(text ? *text : blueprint::readQuoted(part));
        Toggle& toggle = *tab.get<Toggle>();
        int index = int(made.size());
        toggle.setOnSilently(index == current);
        toggle.onValueChanged.subscribe(this, [this, index](bool isOn) {
            if (isOn) current = index, onSelected(index);
        });
        made.push_back(toggle);
        begin = end + 1;
    }
}

void TabRow::select(int index) {
    current = index;
    for (std::size_t i = 0; i < made.size(); ++i)
        if (made[i]) made[i]->setOnSilently(int(i) == index);
}

}
