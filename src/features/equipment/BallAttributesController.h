#pragma once
#include "engine/interface/Element.h"
#include "models/GolfUtils.h"
#include "play/ui/PlayerPanelApis.h"

namespace Game {

// What a ball does better than a plain one, a row for each attribute that the blueprint lists.
class BallAttributesController : public Component, public BallAttributesApi {
public:
    struct BallAttributeItem {
        Ref<Node> attributeItem;  // with a label for the value
        BallAttributes ballAttribute{};
        static void describe(Fields<BallAttributeItem>& f);
    };
    AttributeDescriptionFormat descriptionFormat = AttributeDescriptionFormat::LONG;
    Ref<Node> attributesContainer;  // hidden for a plain ball
    std::vector<BallAttributeItem> ballAttributeItems;

    bool setBallProgressionItem(const std::shared_ptr<const BallProgressionItem>& ball) override;
    static void describe(Fields<BallAttributesController>& f);
};

}
