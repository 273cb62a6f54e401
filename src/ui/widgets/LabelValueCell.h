#pragma once
#include "engine/interface/Label.h"

namespace Game {

using namespace engine;

// A cell with a name and its value.
class LabelValueCell : public Component {
public:
    Ref<Label> labelField, valueField;
    void setLabel(const std::string& label) { labelField->setText(label); }
    void setValue(const std::string& val) { valueField->setText(val); }
    static void describe(Fields<LabelValueCell>& f);
};

}
