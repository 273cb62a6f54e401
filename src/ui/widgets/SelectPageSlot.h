#pragma once
#include "engine/blueprint/Blueprint.h"
#include "engine/interface/Label.h"

namespace Game {

using namespace engine;

// Shows the page as "2 / 5", with a dot for each page.
class SelectPageSlot : public Component {
public:
    Ref<Label> pageLabel;
    Ref<Node> pageIndicators;    // the row of dots
    BlueprintRef pageIndicator;  // one dot
    Color currentPageColor = Palette::brass, otherPageColor = Palette::sand;

    void setData(int pageIndex, int numPages);
    static void describe(Fields<SelectPageSlot>& f);

private:
    std::vector<Ref<Graphic>> indicators;
};

// A cell with a name and its value.
class LabelValueCell : public Component {
public:
    Ref<Label> labelField, valueField;
    void setLabel(const std::string& label) { labelField->setText(label); }
    void setValue(const std::string& val) { valueField->setText(val); }
    static void describe(Fields<LabelValueCell>& f);
};

// Keeps a number that a blueprint sets, for code that colours texts.
class RtxColorSetter : public Component {
public:
    int bs = 0;
    static void describe(auto& f) { f.optional("bs", &RtxColorSetter::bs); }
};

}
