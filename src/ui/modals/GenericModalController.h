#pragma once
#include "engine/blueprint/Blueprint.h"
#include "engine/interface/Button.h"
#include "engine/interface/Label.h"
#include "ui/modals/GenericModalData.h"
#include "ui/views/UIScreen.h"

namespace Game {

// A modal that builds itself from a GenericModalData. It resolves the promise in there once it has hidden.
class GenericModalController : public UIScreen {
public:
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void dismiss() override;
    void beginUnload(const ViewPromise& unloadPromise) override;
    void closed() override;
    void scrimPressed();  // closes the modal if it could be closed by its cross
    static void describe(Fields<GenericModalController>& f);

protected:
    std::shared_ptr<GenericModalData> modalData;
    std::optional<GenericButtonData> resultData;  // the button that closed it

private:
    void buildButtons(const std::deque<GenericButtonData>& buttons);
    void press(const GenericButtonData& button);

    Color standardTitleColor, warningTitleColor;
    Ref<Label> titleText, messageText;
    Ref<Node> horizontalButtonGroup, verticalButtonGroup, closeButton;
    Ref<Button> scrimButton;
    BlueprintRef flagButton, plainButton, priceButton, facebookButton, appleButton;
};

// Dims what lies behind a modal while it is there.
class GrowModalWithScrim : public Component {
public:
    void created() override;
    static void describe(auto& f) { f("scrim", &GrowModalWithScrim::scrim); }

private:
    void fade(const Ref<UIScreen>& shown, float alpha);
    Ref<CanvasGroup> scrim;
    Ref<UIScreen> screen;
};

}
