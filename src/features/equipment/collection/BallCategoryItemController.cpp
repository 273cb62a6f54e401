/*
 * Fills one tab of the category menu and reports a press to whoever supplied the callback.
 * setItemDefn has to come before onPressed, which calls the stored callback without checking it. A
 * tab marks just itself, and clearing the others is the callback's task.
 */
#include "features/equipment/collection/BallCategoryItemController.h"

#include "engine/blueprint/States.h"
#include "ui/widgets/GolfUIUtil.h"

namespace Game {

static const ComponentClass<BallCategoryItemController> ballCategoryItemClass("BallCategoryItemController");

void BallCategoryItemController::describe(Fields<BallCategoryItemController>& f) {
    f("ballImage", &BallCategoryItemController::ballImage);
    f("categoryNameText", &BallCategoryItemController::categoryNameText);
    f("ballQuantityText", &BallCategoryItemController::ballQuantityText);
    f.method("onPressed", &BallCategoryItemController::onPressed);
}

void BallCategoryItemController::setItemDefn(Category category,
                                             std::function<void(BallCategoryItemController&)> chosen) {
    shown = std::move(category), updateCategoriesCallback = std::move(chosen);
    categoryNameText->setText(shown.name);
    ballQuantityText->setText(shown.amount());
    GolfUIUtil::loadBallImageSetDefaultOnFail(shown.id, ballImage.get());
}

void BallCategoryItemController::setSelected(bool selected) {
    isSelected = selected;
    setState(node(), selected ? "selected" : "");
}

void BallCategoryItemController::onPressed() {
    // The mark is set before the callback runs, so the receiver already finds this tab selected
    // and has to deal with the others alone.
    setSelected(true);
    updateCategoriesCallback(*this);
}

}
