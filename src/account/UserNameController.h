#pragma once
#include "engine/interface/TextField.h"

namespace Game {

using namespace engine;

// Lets the player change his name: on an element with a TextField inside. What is no name cannot be typed, and what the
// server refuses is put back.
//     userName->create(user.username, true);
class UserNameController : public Component {
public:
    static constexpr const char* lockKey = "USER_NAME_INPUT_LOCK";

    void create(const std::string& defaultName, bool allowEdit);  // shortened when it is only shown
    void setEditEnabled(bool isEnabled);
    void updateValue(const std::string& name);

    // Saves a name. Either call may be empty: the first follows when the player has read why it was refused.
    static void confirmAndSaveName(const std::string& name, std::function<void()> onReject,
                                   std::function<void()> onAccept);
    // Takes back what a name cannot have, as it is typed into the field.
    static void keepToAllowedCharacters(TextField& field, Object* owner);

    void created() override;
    static void describe(Fields<UserNameController>& f);

private:
    void handleValueChanged(const std::string& text);
    void handleEndEdit(const std::string& text);
    void showHint(bool isShown);

    Ref<TextField> userNameInputField;
    Ref<Element> tapToEditHint;  // may be missing
    std::string originalName, lastValidText;
};

}
