#pragma once
#include <string>

#include "engine/blueprint/Blueprint.h"
#include "engine/interface/Label.h"
#include "ui/views/UIScreen.h"
#include "ui/views/Window.h"

namespace Game {

// Writes mails to the support team. Each one opens in the player's own mail program, with the facts that the support
// team needs.
class RuvuServiceApi {
public:
    virtual ~RuvuServiceApi() = default;
    virtual bool hasAddress() const = 0;  // without one, the letters go nowhere
    virtual void sendHelpRequest() = 0;
    virtual void sendAccountDeletionRequest(const std::string& emailAddress) = 0;
};

class RuvuService final : public RuvuServiceApi {
public:
    bool hasAddress() const override;
    void sendHelpRequest() override;
    void sendAccountDeletionRequest(const std::string& emailAddress) override;
};

// Explains how the game is played and whom to ask. It opens with the topic that the player wants help for, or with all
// topics.
class HelpScreenController : public UIScreen {
public:
    enum class HelpType { MODE, LIVE, GENERIC };
    struct LoadData {
        HelpType helpType = HelpType::GENERIC;
    };

    void getHelp();
    void goToPrivacy();
    void goToTerms();
    void goToSite();

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    static void describe(Fields<HelpScreenController>& f);

private:
    void createHelpRow(const std::string& helpId);
    void fetchBuildInfo();

    // Names of texts in the file "help": "Help1" with "Help1-subtitle" and "Help1-body".
    std::vector<std::string> helpIds, modeHelpIds, liveHelpIds;
    BlueprintRef helpRow;
    Ref<Node> helpContent, letterCard, siteRow;  // the last two only where the game data has an address for them
    Ref<Label> supportInfoField;
};
inline constexpr Window<OrNone<HelpScreenController::LoadData>> helpScreen{"Blueprints/Screens/HelpScreen/HelpScreen"};

class HelpRowItem : public Component {
public:
    void setData(const std::string& title, const std::string& subtitle, const std::string& body, bool showContactUs);
    void goToContactUs();
    static void describe(Fields<HelpRowItem>& f);

private:
    Ref<Label> titleField, subtitleField, bodyField;
    Ref<Node> contactUsButton;
};

}
