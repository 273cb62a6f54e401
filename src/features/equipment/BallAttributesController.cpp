/*
 * Fills the rows of a ball's attributes: each row is shown with its value if feltValue returns
 * one, and hidden if not. The container around them follows, and the caller learns whether any row
 * is left to see.
 */
#include "features/equipment/BallAttributesController.h"

#include "engine/interface/Label.h"

namespace Game {

static const ComponentClass<BallAttributesController> ballAttributesControllerClass("BallAttributesController");

void BallAttributesController::BallAttributeItem::describe(Fields<BallAttributeItem>& f) {
    f("attributeItem", &BallAttributeItem::attributeItem);
    f("ballAttribute", &BallAttributeItem::ballAttribute);
}
void BallAttributesController::describe(Fields<BallAttributesController>& f) {
    f("descriptionFormat", &BallAttributesController::descriptionFormat);
    f("attributesContainer", &BallAttributesController::attributesContainer);
    f("ballAttributeItems", &BallAttributesController::ballAttributeItems);
}

// None below what can be felt.
static std::optional<float> feltValue(const BallProgressionItem& ball, BallAttributes attribute) {
    // The limit itself counts: a wind resistance of 5 is shown, 4 is not. Losses lie below the
    // limits and so stay hidden.
    auto from = [](float least, float value) { return value >= least ? std::optional(value) : std::nullopt; };
    switch (attribute) {
        case BallAttributes::Power: return from(1.01f, ball.powerMult);
        case BallAttributes::WindResistence: return from(5, float(ball.windResistence));
        case BallAttributes::BounceSideSpin: return from(20, float(ball.bounceSideSpin));
        // A row for any other attribute stays hidden, even if the blueprint lists it.
        default: return std::nullopt;
    }
}

bool BallAttributesController::setBallProgressionItem(const std::shared_ptr<const BallProgressionItem>& ball) {
    // Without a ball the rows and the container stay as they were.
    if (!ball) return false;
    bool isAnyShown = false;
    for (const BallAttributeItem& row : ballAttributeItems) {
        const auto value = feltValue(*ball, row.ballAttribute);
        row.attributeItem->setActive(value.has_value());
        if (!value) continue;
        isAnyShown = true;
        // The search includes inactive nodes, so a label that is switched off still gets its text.
        row.attributeItem->findBelow<Label>(Inactive::Include)
            ->setText(GolfUtils::getLabelFormatForBallAttribute(row.ballAttribute, descriptionFormat, *value));
    }
    attributesContainer->setActive(isAnyShown);
    return isAnyShown;
}

}
