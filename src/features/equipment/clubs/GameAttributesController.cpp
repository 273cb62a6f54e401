/*
 * Keeps a panel with the effects of the chosen ball and pins up to date. Two event handlers store
 * the latest ball or pins and pass both to updateAttributes, which has two child views fill their
 * rows and report whether they show something. Those answers are kept, and update combines them
 * with the aiming state to show or hide the panel. The pin view turns stat pins into labelled rows
 * and hides the rows left over.
 */
#include "features/equipment/clubs/GameAttributesController.h"

#include "core/events/Hear.h"
#include "engine/interface/Canvas.h"
#include "play/modes/GearInPlay.h"
#include "play/states/AimSwingState.h"
#include "play/states/GameState.h"
#include "play/ui/WindIndicator.h"

namespace Game {

static const ComponentClass<PinAttributesController> pinAttributesClass("PinAttributesController");
static const ComponentClass<GameAttributesController> gameAttributesClass("GameAttributesController");

void PinAttributesController::describe(Fields<PinAttributesController>& f) {
    f.optional("descriptionFormat", &PinAttributesController::descriptionFormat);
    f.optional("pinAttributesContainer", &PinAttributesController::pinAttributesContainer);
    f("attributes", &PinAttributesController::attributes);
}
void GameAttributesController::describe(Fields<GameAttributesController>& f) {
    f("ballAttributes", &GameAttributesController::ballAttributes);
    f("pinAttributes", &GameAttributesController::pinAttributes);
    f("rectTransform", &GameAttributesController::rectTransform);
    f("ballTitle", &GameAttributesController::ballTitle);
    f("pinTitle", &GameAttributesController::pinTitle);
}

bool PinAttributesController::setProgressionItems(PinItems pins) {
    pinProgressionItems = std::move(pins);
    return updateAttributes();
}

bool PinAttributesController::updateAttributes() {
    bool isAnyShown = false;
    for (std::size_t i = 0; i < attributes.size(); ++i) {
        // An empty place, a pin of another kind and a row beyond the list give null here, and so
        // an empty label. With 3 rows and 2 pins, the third row is hidden.
        const auto* pin = i < pinProgressionItems.size()
                              ? dynamic_cast<const StatPinProgressionItem*>(pinProgressionItems[i].get())
                              : nullptr;
        const std::string label = pin ? pin->getDescription(descriptionFormat) : "";
        attributes[i]->node().setActive(!label.empty());
        // Past this point pin is set, because the label is empty without one.
        if (label.empty()) continue;
        isAnyShown = true;
        if (pin->metadata.overrideImageUrl.empty())
            attributes[i]->setData(label, world().part<Pictures>().find(pin->getSpritePath()));
        else
            attributes[i]->setData(label, pin->metadata.overrideImageUrl);
    }
    if (pinAttributesContainer) pinAttributesContainer->setActive(isAnyShown);
    return isAnyShown;
}

static bool isAiming() {
    const auto* states = GameStateManager::instance();
    const GameState* state = states ? states->getCurrentState() : nullptr;
    if (!state) return true;  // outside of a round
    const auto* shot = dynamic_cast<const AimSwingState*>(state);
    // Within a round, another state or a later substate of the swing counts as not aiming.
    return shot && shot->getAimSwingSubState() == AimSwingSubState::AIM;
}

void GameAttributesController::update() {
    rectTransform->node().setActive((displayingBallAttribute || displayingPinAttribute) && isAiming());
}

void GameAttributesController::created() {
    // Each handler replaces only its own half and reuses the other, so a new ball does not wipe
    // the pins.
    hear<SelectedGamePlayBallEvent>(this, [this](const SelectedGamePlayBallEvent& event) {
        ball = event.inventoryBall ? event.inventoryBall->config : nullptr;
        updateAttributes(pins, ball);
    });
    hear<SelectedGamePlayPinEvent>(this, [this](const SelectedGamePlayPinEvent& event) {
        pins = event.getProgressionItems().value_or(PinItems());
        updateAttributes(pins, ball);
    });
}

void GameAttributesController::updateAttributes(const PinItems& pins,
                                                const std::shared_ptr<const BallProgressionItem>& ball) {
    // The parameters hide the members of the same name, so a direct call changes the display but
    // not the stored choice, which the next event uses again.
    displayingBallAttribute = ballAttributes->setBallProgressionItem(ball);
    displayingPinAttribute = pinAttributes->setProgressionItems(pins);
    for (Node* title : {ballTitle.get(), pinTitle.get()})
        title->setActive(displayingBallAttribute && displayingPinAttribute);
    update();
    const Canvas* canvas = rectTransform->canvas();  // searches the interface, not the whole course
    if (!canvas) return;
    // Inactive indicators are included, so that one shown later already has its colour. The ball
    // rows must be filled first, as the image comes from them.
    for (WindIndicator* wind : canvas->node().findAllBelow<WindIndicator>(Inactive::Include))
        wind->setWindSpeedColor(getAttributeImage(BallAttributes::WindResistence));
}

}
