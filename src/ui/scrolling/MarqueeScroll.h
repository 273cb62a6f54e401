#pragma once
#include "engine/blueprint/Blueprint.h"
#include "engine/interface/Label.h"
#include "engine/interface/LayoutGroup.h"

namespace Game {

using namespace engine;

// One text of a ticker.
class MarqueeItem : public Component {
public:
    Ref<Label> textField;
    Element& rectTransform() const { return *Element::of(node()); }
    virtual void setData(const std::string& fieldString) { textField->setText(fieldString); }

    void created() override { Element::on(node()); }
    static void describe(auto& f) { f("textField", &MarqueeItem::textField); }
};

enum class MarqueeDirection { LEFT, RIGHT };

// Moves its row of texts steadily to one side. Whenever a text has left the strip, the row jumps back by that text's
// width, so a row that repeats its texts never ends. Stands on the row itself, which has `layout=row`.
class MarqueeScroll : public Component {
public:
    MarqueeDirection direction = MarqueeDirection::LEFT;
    BlueprintRef marqueeItemBlueprint;
    float scrollSpeed = 20;  // units a second of game time

    MarqueeItem* addItem();
    MarqueeItem* addItem(const std::string& itemString);
    void clearItems();
    const std::vector<Ref<MarqueeItem>>& getItems() const { return items; }

    void created() override;
    void started() override;
    void update() override;
    static void describe(Fields<MarqueeScroll>& f);

private:
    float measure(MarqueeItem& item) const;
    float itemSize = 0, parentContainerWidth = -1;
    std::vector<Ref<MarqueeItem>> items;
};

}
