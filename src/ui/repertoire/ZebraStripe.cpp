/*
 * Switches a row's second background on for odd indexes, with an index given from outside or
 * counted among the stripes below its parent.
 */
#include "ui/repertoire/ZebraStripe.h"

#include <algorithm>

namespace Game {

namespace {
const ComponentClass<ZebraStripe> zebraStripeClass("ZebraStripe");
}

void ZebraStripe::describe(Fields<ZebraStripe>& f) { f("bgAlternating", &ZebraStripe::bgAlternating); }

void ZebraStripe::started() {
    // An index set before the start is kept.
    if (indexSet || !node().parent()) return;
    auto rows = node().parent()->findAllBelow<ZebraStripe>();
    setIndex(int(std::ranges::find(rows, this) - rows.begin()));
}

void ZebraStripe::setIndex(int index) {
    indexSet = true;
    if (bgAlternating) bgAlternating->setActive(index % 2 || isShownAnyway);
}

}
