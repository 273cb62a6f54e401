/*
 * Puts a string into a label through setData, which subclasses may replace; created sees to the
 * element on the node that rectTransform hands out.
 */
#pragma once
#include "engine/interface/Label.h"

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

}
