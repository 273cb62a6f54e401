/*
 * Fills and runs the window that shows one stat or prop pin and lets the player put it on the bag
 * or take it off. beginLoad copies the load data into pinData, and the texts, the image and the
 * buttons are set from that copy. The window changes no gear itself: closing it resolves the
 * promise in pinData with whether the select button was used, and the holder of the promise gets
 * that answer. previewPin opens the same window from an id and a number, just to look at.
 */
#include "assets/WebImage.h"
#include "core/services/ServiceLocator.h"
#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "engine/blueprint/Blueprint.h"
#include "engine/interface/Button.h"
#include "engine/interface/Label.h"
#include "features/equipment/PinServiceApi.h"
#include "features/equipment/PinWindows.h"
#include "features/equipment/PinWords.h"
#include "features/equipment/PlayersGear.h"
#include "features/equipment/balls/BallAttributesController.h"
#include "features/leaderboards/QSchoolServiceApi.h"
#include "models/GameDataServiceApi.h"
#include "models/GearAttributes.h"
#include "models/StoreSection.h"
#include "play/modes/GolfGameModeBaseDriver.h"
#include "ui/views/FlowManager.h"
#include "ui/views/UIScreen.h"
#include "ui/views/ViewExample.h"
#include "ui/widgets/GolfUIUtil.h"

namespace Game {

namespace {

// None for an unknown pin.
std::shared_ptr<InventoryPin> pinOf(const std::string& id, int quantity) {
    auto pin = std::make_shared<InventoryPin>();
    pin->pinId = id, pin->quantity = quantity;
    // The global game data has to be in the cache by now, since its pointer is dereferenced here.
    // An id that gets no config from it ends as nullptr, so a caller has either a pin with its
    // config or nothing.
    updateReferences(*pin, *getService<GameDataServiceApi>().getCachedGlobalGameData());
    return pin->config ? pin : nullptr;
}

// A row that says what a prop pin pays for, and how much.
class PinPropRewardInfoRow : public Component {
public:
    // The value with marks.
    void setRowData(const std::string& newTitle, const std::string& newValue) {
        rowTitle->setText(newTitle);
        rowValueLabel->setText(newValue, Marks::Read);
    }

    static void describe(Fields<PinPropRewardInfoRow>& f) {
        f("rowTitle", &PinPropRewardInfoRow::rowTitle), f("rowValueLabel", &PinPropRewardInfoRow::rowValueLabel);
    }

private:
    Ref<Label> rowTitle, rowValueLabel;
};
const ComponentClass<PinPropRewardInfoRow> pinPropRewardInfoRowClass("PinPropRewardInfoRow");

// The window about a stat pin or a prop pin: what it does and how many there are. Its button puts the pin on the bag or
// takes it off.
class PinSelectModalController : public UIScreen {
public:
    using LoadData = PinSelectLoadData;

    void onSelectBtn() {
        // The handler checks the lock itself, so the outcome does not depend on how the button
        // looks.
        if (pinData.isGearLocked) return;
        // Full places only stop a pin from being added. With pinSlotsFull and isEquipped both true
        // the tap goes on, as taking a pin off needs no free place. After the popup this window
        // stays open and its promise stays pending.
        if (pinData.pinSlotsFull && !pinData.isEquipped) {
            UIManager::instance()->openGenericPopup(translate("pins", "full-title"), translate("pins", "full-body"),
                                                    false, translate("common", "ok"));
            return;
        }
        // Has to be set before dismiss, which calls closed and so answers the promise with this
        // value; the other way round the answer would be false.
        isSelecting = true;
        dismiss();
    }

    // What its figure means.
    void onExpandStat() {
        // A prop pin fails this cast and opens nothing. The config itself is there, because
        // beginLoad turns away a pin without one.
        const auto* pin = dynamic_cast<const StatPinProgressionItem*>(pinData.viewingPin->config.get());
        if (!pin) return;
        BallAttributeInfoLoadData about;
        about.iconSpriteUrl = pin->metadata.overrideImageUrl;
        about.iconSpritePath = pin->getSpritePath();
        const bool isBall = pin->ballModifier != BallStatType::None;
        // A pin for all attributes takes its own name as title and a general text, before a single
        // attribute is looked for. With ballModifier All the text is stat.def.all-ball; with
        // ballModifier None and clubModifier All it is stat.def.all-club.
        if (pin->ballModifier == BallStatType::All || pin->clubModifier == ClubStatType::All) {
            about.title = pin->getName();
            about.description = translate("inventory", isBall ? "stat.def.all-ball" : "stat.def.all-club");
        } else if (const auto ball = attributeOf(pin->ballModifier)) {
            about.title = getLabelForBallAttribute(*ball, true);
            about.description = getBallAttributeDefinition(*ball);
        } else if (const auto club = attributeOf(pin->clubModifier)) {
            about.title = getLabelForClubAttribute(*club);
            about.description = getClubAttributeDefinition(*club);
        } else {
            // Neither modifier leads to an attribute, so there is nothing to explain and no window
            // opens.
            return;
        }
        openWindow(ballAttributeInfo, about);
    }

    // To where more of them are sold.
    void onStoreBtn() {
        // The window closes first, so its promise is answered before the store opens, with false
        // when nothing was selected.
        dismiss();
        FlowManager::instance()->openStore(StoreSection::PINS);
    }

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override {
        const auto* opened = data.as<LoadData>();
        // Data, pin and config are all required, since show, showButtons and onExpandStat
        // dereference them without asking again.
        if (!opened || !opened->viewingPin || !opened->viewingPin->config)
            return loadPromise.reject(std::invalid_argument("There is no pin to show"));
        // The copy comes before the rest: showButtons and the button handlers read pinData, and
        // closed resolves the promise kept in it.
        pinData = *opened;
        show(*pinData.viewingPin);
        showButtons();
        UIScreen::beginLoad(loadPromise, data, restoreState);
    }
    void dismiss() override {
        UIScreen::dismiss();
        closed();
    }

    // A repeated call changes nothing, since only a pending promise is resolved. When the window
    // goes away without an accepted tap on the select button, the answer is false.
    void closed() override { pinData.onEnterPromise.resolveIfPending(isSelecting); }

    static void describe(Fields<PinSelectModalController>& f) {
        using C = PinSelectModalController;
        f.inherit<UIScreen>();
        f("titleText", &C::titleText), f("quantityText", &C::quantityText), f("pinImage", &C::pinImage);
        f("statPart", &C::statPart), f("statLabel", &C::statLabel), f("statDescription", &C::statDescription);
        f("applicableGear", &C::applicableGear), f("propPart", &C::propPart), f("propDescription", &C::propDescription);
        f("propRewardRowBlueprint", &C::propRewardRowBlueprint),
            f("propRewardRowContainer", &C::propRewardRowContainer);
        f("equipButton", &C::equipButton), f("unequipButton", &C::unequipButton), f("note", &C::note);
        f("storeButton", &C::storeButton);
        f.method("onSelectBtn", &C::onSelectBtn), f.method("onExpandStat", &C::onExpandStat);
        f.method("onStoreBtn", &C::onStoreBtn);
    }

private:
    void show(const InventoryPin& pin) {
        const PinProgressionItem& config = *pin.config;
        titleText->setText(config.getName());
        const bool isUnlimited = config.refillType == RefillType::unlimited;
        quantityText->setText(
            isUnlimited ? translate("inventory", "unlimited")
                        : translate("pins", "quantity", {{"value", toText(pin.quantity, NumberFormat::Thousands)}}));
        GolfUIUtil::showPinImage(config, *pinImage);

        // The two casts decide which part of the window is visible, as a null pointer counts as
        // false and hides its part. A pin of neither kind keeps just its title, quantity and
        // image.
        const auto* stat = dynamic_cast<const StatPinProgressionItem*>(&config);
        const auto* prop = dynamic_cast<const PropPinProgressionItem*>(&config);
        statPart->setActive(stat);
        propPart->setActive(prop);
        if (stat) {
            const StatPinWords words = wordsOf(*stat);
            statLabel->setText(stat->getDescription(AttributeDescriptionFormat::LONG));
            statDescription->setText(words.description);
            applicableGear->setText(words.gear);
        }
        if (!prop) return;
        propDescription->setText(descriptionOf(*prop));
        // Each reward gets its own row. Rows are added to what the container already holds, so
        // calling show twice on one window would list the rewards twice.
        for (const PropPinReward& reward : prop->getRewards())
            propRewardRowBlueprint.instantiate(propRewardRowContainer.get())
                .get<PinPropRewardInfoRow>()
                ->setRowData(reward.getRewardTitle(), PinServiceApi::getPropPinRewardString(
                                                          reward.amount, prop->increaseType, prop->rewardType));
    }

    // A button that cannot be used now looks disabled, and a note beside it says why.
    void showButtons() {
        // isEquipped picks one of the two buttons, and a preview shows neither. Both lead to the
        // same result, true, so the opener has to know whether that means on or off.
        equipButton->node().setActive(!pinData.isPreview && !pinData.isEquipped);
        unequipButton->node().setActive(!pinData.isPreview && pinData.isEquipped);
        // The same condition as in onSelectBtn: with every place taken and this pin on one of
        // them, isFull is false and the unequip button keeps its normal look.
        const bool isFull = pinData.pinSlotsFull && !pinData.isEquipped;
        if (isFull || pinData.isGearLocked) equipButton->setLook(ButtonState::disabled);
        if (pinData.isGearLocked) unequipButton->setLook(ButtonState::disabled);
        note->node().setActive(!pinData.isPreview && (isFull || pinData.isGearLocked));
        // When the gear is locked and the places are full as well, the lock is the reason given.
        note->setText(translate("pins", pinData.isGearLocked ? "settled" : "full-title"));
        const bool canShop = !pinData.isPreview && !GolfGameModeBaseDriver::running();  // nobody leaves a round for it
        storeButton->node().setActive(canShop && pinData.viewingPin->config->isInStore &&
                                      isUnlockedBySchool(QSchoolUnlock::StorePinsSection));
    }

    LoadData pinData;
    // True once a tap on the select button has been accepted; closed hands it to the opener.
    bool isSelecting = false;

    Ref<Label> titleText, quantityText, statLabel, statDescription, applicableGear, propDescription, note;
    Ref<WebImage> pinImage;
    Ref<Node> statPart, propPart, propRewardRowContainer;
    BlueprintRef propRewardRowBlueprint;
    Ref<Button> equipButton, unequipButton, storeButton;
};
const ComponentClass<PinSelectModalController> pinSelectModalControllerClass("PinSelectModalController");

// The data is built inside the lambda, so pinOf asks for the game data when the example is opened
// and not when this constant is set up.
const ViewExample pinSelectExample(pinSelectModal,
                                   [] { return ViewData(PinSelectLoadData{.viewingPin = pinOf("compass_2", 12)}); });

}

// An unknown id opens nothing. The quantity is only shown, and isPreview hides the equip, unequip
// and store buttons and the note.
void previewPin(const std::string& pinId, int quantity) {
    if (auto pin = pinOf(pinId, quantity))
        openWindow(pinSelectModal, {.viewingPin = std::move(pin), .isPreview = true});
}

}
