#include "ui/widgets/LabelValueCell.h"

#include "engine/describe/Fields.h"

namespace Game {

static const ComponentClass<LabelValueCell> labelValueCellClass("LabelValueCell");

void LabelValueCell::describe(Fields<LabelValueCell>& f) {
    f("labelField", &LabelValueCell::labelField);
    f("valueField", &LabelValueCell::valueField);
}

}
