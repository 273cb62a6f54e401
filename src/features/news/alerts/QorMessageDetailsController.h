#pragma once
#include "engine/blueprint/Blueprint.h"
#include "engine/interface/Button.h"
#include "engine/interface/Label.h"
#include "engine/interface/ScrollView.h"
#include "models/Messages.h"
#include "ui/views/UIScreen.h"
#include "ui/views/Window.h"

namespace Game {

// Shows alerts in full, one below the other, each with its link.
class QorMessageDetailsController : public UIScreen {
public:
    struct LoadData {
        std::vector<std::shared_ptr<MessageItem>> messages;
        int currentIndex = 0;                  // the one to begin with
        Promise<> dismissPromise{"messages"};  // resolved when the window has hidden
    };

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void didShow() override;
    void closed() override;
    static void describe(Fields<QorMessageDetailsController>& f);

private:
    std::shared_ptr<LoadData> loadData;
    std::vector<Ref<Node>> messageRows;
    Ref<ScrollView> scrollRect;
    BlueprintRef messageRowBlueprint;
};
inline constexpr Window<QorMessageDetailsController::LoadData> qorMessageDetails{
    "Blueprints/Modals/QorMessageDetails/QorMessageDetails"};

class QorMessageRow : public Component {
public:
    void setup(std::shared_ptr<MessageItem> message);
    void handleButtonClick();  // opens the message's link
    static void describe(Fields<QorMessageRow>& f);

private:
    std::shared_ptr<MessageItem> message;
    Ref<Label> header, body, buttonText;
    Ref<Node> button;
};

}
