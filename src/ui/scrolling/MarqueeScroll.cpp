/*
 * Shifts a row of texts sideways in each frame and sets it back by one step, a text's width and
 * the gap, once it has gone that far, so that repeated texts seem endless. Items are made from a
 * blueprint below the row's own node. The width of the first one counts for the whole row and is
 * kept until clearItems sets it to 0, which makes update measure again.
 */
#include "ui/scrolling/MarqueeScroll.h"

#include "engine/world/World.h"
#include "ui/widgets/UIUtil.h"

namespace Game {

const ComponentClass<MarqueeItem> marqueeItemClass("MarqueeItem");
const ComponentClass<MarqueeScroll> marqueeScrollClass("MarqueeScroll");

void MarqueeScroll::describe(Fields<MarqueeScroll>& f) {
    f.optional("direction", &MarqueeScroll::direction);
    f("marqueeItemBlueprint", &MarqueeScroll::marqueeItemBlueprint);
    f.optional("scrollSpeed", &MarqueeScroll::scrollSpeed);
}

void MarqueeScroll::created() { Element::on(node()).outgrowsParent = true; }

void MarqueeScroll::started() {
    Element* above = Element::of(node())->parent();
    if (!above) return;
    // The width is read just once, so the layout has to be done by now. Without a parent it stays
    // -1, and a row that moves right does not jump back.
    above->layOutNow();
    parentContainerWidth = above->width();
}

MarqueeItem* MarqueeScroll::addItem() {
    Node& made = marqueeItemBlueprint.instantiate(&node());
    UIUtil::resetTransform(made);
    auto* item = made.get<MarqueeItem>();
    if (item) items.emplace_back(item);
    return item;
}
MarqueeItem* MarqueeScroll::addItem(const std::string& itemString) {
    MarqueeItem* item = addItem();
    if (item) item->setData(itemString);
    return item;
}
void MarqueeScroll::clearItems() {
    itemSize = 0;
    node().destroyChildren();
    items.clear();
}

float MarqueeScroll::measure(MarqueeItem& item) const {
    Element& element = item.rectTransform();
    element.layOutNow();
    if (!item.node().get<LayoutGroup>() && !item.node().get<LayoutElement>()) return element.width();
    LayoutSize wanted = element.layoutSize(Element::X);
    // A least width of 80 and a preferred one of 60 give 80.
    return std::max(wanted.least, wanted.preferred);
}

void MarqueeScroll::update() {
    if (itemSize == 0 && !items.empty() && items.front()) itemSize = measure(*items.front());
    auto* layout = node().get<LinearLayout>();
    float step = itemSize + (layout ? layout->gap : 0), way = world().time.delta * scrollSpeed;
    Element& row = *Element::of(node());
    float x = row.anchoredPosition().x;
    if (direction == MarqueeDirection::LEFT) {
        // With a step of 110, a row at -112 goes on from -2, where the next text looks just as the
        // last one did.
        if (x + step < 0) x += step;
        x -= way;
    } else {
        if (parentContainerWidth > 0 && x - step > parentContainerWidth) x -= step;
        x += way;
    }
    row.setAnchoredPosition({x, row.anchoredPosition().y});
}

}
