#pragma once
#include <deque>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/async/Promise.h"
#include "engine/text/RichText.h"
#include "models/GameDataVocabulary.h"
#include "ui/theme/UISounds.h"
#include "ui/views/Window.h"

namespace Game {

enum class ActionType { ACCEPT, REJECT };         // a reject button resolves the promise with none
enum class ButtonType { NONE, FACEBOOK, APPLE };  // a standard button, or one to sign in with

struct GenericButtonData {
    using Action = std::function<void()>;

    std::string id;  // the modal's answer
    std::string text;
    ActionType actionType = ActionType::ACCEPT;
    ButtonType buttonType = ButtonType::NONE;
    Action action;  // runs before the modal closes
    std::vector<CurrencyPrice> fees;
    void setFees(std::vector<CurrencyPrice> prices) { fees = std::move(prices); }

    explicit GenericButtonData(std::string text, Action action = {}, ButtonType buttonType = ButtonType::NONE)
        : GenericButtonData("", std::move(text), ActionType::ACCEPT, std::move(action), buttonType) {}
    GenericButtonData(std::string id, std::string text, Action action = {}, ButtonType buttonType = ButtonType::NONE)
        : GenericButtonData(std::move(id), std::move(text), ActionType::ACCEPT, std::move(action), buttonType) {}
    GenericButtonData(std::string text, ActionType actionType, Action action = {},
                      ButtonType buttonType = ButtonType::NONE)
        : GenericButtonData("", std::move(text), actionType, std::move(action), buttonType) {}
    GenericButtonData(std::string id, std::string text, ActionType actionType, Action action = {},
                      ButtonType buttonType = ButtonType::NONE)
        : id(std::move(id)),
          text(std::move(text)),
          actionType(actionType),
          buttonType(buttonType),
          action(std::move(action)) {}
};

// A question or a message to the player. Special modals derive from it.
struct GenericModalData {
    std::optional<std::string> title, message;
    Marks marks = Marks::AsText;  // whether its texts and buttons hold marks
    bool showCloseButton = true;
    SoundClipTypes enterSound = SoundClipTypes::popupEnter;  // not played: a screen's sounds stand in its blueprint
    std::optional<Promise<std::optional<std::string>>> alertPromise;  // the id of the button pressed, or none
    bool verticalButtons = false;
    float forcedVerticalSpacing = 80;  // for special modals; the generic one takes its distances from the look
    bool forceEnableScrim = false;     // the veil can be tapped also without buttons
    bool isWarning = false;
    std::optional<std::deque<GenericButtonData>> buttonData;  // a deque, so that references from addButton stay valid

    GenericModalData() = default;
    template <std::same_as<bool> Bool>  // otherwise a text would be taken for a bool
    explicit GenericModalData(Bool showCloseButton, SoundClipTypes enterSound = SoundClipTypes::popupEnter,
                              bool verticalButtons = false, float forcedVerticalSpacing = 80)
        : showCloseButton(showCloseButton),
          enterSound(enterSound),
          verticalButtons(verticalButtons),
          forcedVerticalSpacing(forcedVerticalSpacing) {}
    GenericModalData(std::string title, std::string message, bool showCloseButton,
                     SoundClipTypes enterSound = SoundClipTypes::popupEnter, bool verticalButtons = false,
                     float forcedVerticalSpacing = 80)
        : GenericModalData(showCloseButton, enterSound, verticalButtons, forcedVerticalSpacing) {
        this->title = std::move(title);
        this->message = std::move(message);
    }
    virtual ~GenericModalData() = default;

    // (text, action, buttonType), (id, text, action, buttonType), or either with an ActionType after the text.
    template <class... Parts>
    requires std::is_constructible_v<GenericButtonData, Parts...> GenericButtonData& addButton(Parts&&... parts) {
        if (!buttonData) buttonData.emplace();
        return buttonData->emplace_back(std::forward<Parts>(parts)...);
    }
    const std::optional<std::deque<GenericButtonData>>& getButtonData() const { return buttonData; }
};
inline constexpr Window<GenericModalData> genericModal{"Blueprints/Modals/GenericModal"};

}
