#pragma once
#include "features/equipment/balls/BallAttributesController.h"
#include "models/Equipment.h"
#include "models/Pins.h"

namespace Game {

using PinItems = std::vector<std::shared_ptr<PinProgressionItem>>;  // by place, none for an empty one

// What the stat pins on the bag do, a row for each. Other pins change no figure and have no row.
class PinAttributesController : public Component {
public:
    AttributeDescriptionFormat descriptionFormat = AttributeDescriptionFormat::LONG;
    Ref<Node> pinAttributesContainer;
    std::vector<Ref<AttributeItem>> attributes;

    bool setProgressionItems(PinItems pins);  // whether there is anything to show
    bool updateAttributes();
    static void describe(Fields<PinAttributesController>& f);

private:
    PinItems pinProgressionItems;
};

// Shows what the ball in play and the pins do, during a round while the player aims. It follows the player's choice,
// and so does the colour in which the wind's speed is written.
class GameAttributesController : public Component {
public:
    void created() override;
    void update() override;
    // Hidden when neither does anything.
    void updateAttributes(const PinItems& pins, const std::shared_ptr<const BallProgressionItem>& ball);
    Picture* getAttributeImage(BallAttributes attribute) const { return ballAttributes->getAttributeImage(attribute); }
    Element* getRect() const { return rectTransform.get(); }
    static void describe(Fields<GameAttributesController>& f);

private:
    Ref<BallAttributesController> ballAttributes;
    Ref<PinAttributesController> pinAttributes;
    Ref<Element> rectTransform;
    Ref<Node> ballTitle, pinTitle;  // shown only when both do something
    PinItems pins;
    std::shared_ptr<const BallProgressionItem> ball;
    bool displayingBallAttribute = false, displayingPinAttribute = false;
};

}
