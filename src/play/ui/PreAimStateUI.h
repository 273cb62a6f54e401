#pragma once
#include "assets/WebImage.h"
#include "play/ui/BaseGameStateUI.h"
#include "play/ui/MessagePlate.h"
#include "play/ui/PreShotMessage.h"

namespace Game {

// One message in the middle of the course: before a shot, and at a few other moments of a hole. With a header, the hole
// and its course's logo come in from the side. When the message has been shown, it is deleted and the state is told.
class PreAimStateUI : public BaseGameStateUI {
public:
    PreShotMessage preShotMessage;  // for the next entry; mode and state write it before that

    void updateLogo(const std::string& imageUrl);
    void hurry() { sequence.finish(); }

    using BaseGameStateUI::hide;
    using BaseGameStateUI::show;
    void show(const ViewPromise& showPromise, bool reverseAnimation) override;
    void hide(const ViewPromise& hidePromise, bool reverseAnimation) override;
    void created() override;
    static void describe(Fields<PreAimStateUI>& f);

protected:
    void onEnterState() override;
    void onExitState() override;

private:
    Sequence showMessage();
    Sequence hideMessage();
    Sequence showHeaderMessage();
    Sequence hideHeaderMessage();
    Sequence countDown();
    Sequence message(const std::string& text);
    void prepareHeader();
    std::string prepareText();
    bool hasHeader() const;
    void moveHeader(float widths);
    void finished();

    Ref<Label> preAimMessage, tieBreakerMessage, preAimHeaderMessage, preAimHoleParLabel;
    Ref<Element> preAimHeaderSceneNode, headerTextRect;
    Ref<WebImage> courseLogoRect;
    MessagePlate textField;  // where the message appears: the view's own label, or one of another widget
    Sequence sequence, leaving;
};

}
