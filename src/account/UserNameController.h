#pragma once
#include "engine/interface/TextField.h"

namespace Game {

using namespace engine;

// Lets the player change their name. Stands on an element with a TextField inside. Characters that names cannot have
// cannot be typed, and a name that the server refuses is reset.
//     userName->create(user.username, true);
class UserNameController : public Component {
public:
    static constexpr const char* lockKey = "USER_NAME_INPUT_LOCK";

    void create(const std::string& defaultName, bool allowEdit);  // if it cannot be edited, it is shortened
    void setEditEnabled(bool isEnabled);
    void updateValue(const std::string& name);

    // Saves a name. Either function may be empty. `onReject` is called when the player has read why the name was
    // refused.
    static void confirmAndSaveName(const std::string& name, std::function<void()> onReject,
                                   std::function<void()> onAccept);
    // Removes characters that a name cannot have as they are typed into the field.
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
