#include "ui/widgets/PlacementChangeTextController.h"

#include "ui/theme/GameColors.h"

namespace Game {

namespace {
const ComponentClass<PlacementChangeTextController> placementChangeTextControllerClass("PlacementChangeTextController");
}

void PlacementChangeTextController::setItemDefn(std::optional<int> score) {
    auto* label = node().get<Label>();
    if (!label) return;
    int change = score.value_or(0);
    label->setColor(change < 0 ? GameColors::negativePlacement : GameColors::positivePlacement);
    std::string places = std::to_string(std::abs(std::int64_t(change)));
    label->setText(change == 0  ? "--"
                   : change > 0 ? "<sprite name=\"arrowUp\" tint=1> " + places
                                : "<sprite name=\"arrowDown\" tint=1> " + places,
                   Marks::Read);
}

}
