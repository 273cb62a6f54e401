#pragma once
#include "assets/WebImage.h"
#include "engine/interface/Button.h"
#include "engine/interface/Label.h"
#include "features/news/pages/WebView.h"
#include "models/Messages.h"
#include "ui/widgets/OnOffToggleController.h"

namespace Game {

// One message of the day: what it says, until when, and a button when it leads somewhere.
class MOTDSlide : public Component {
public:
    Event<const MOTDMessageItem&> onMotdAction;  // the button was pressed

    virtual void setData(std::shared_ptr<MOTDMessageItem> motd);
    virtual void becameCurrent() {}  // the carousel rests on it
    virtual void close() {}          // the window goes
    void press() { onMotdAction(*motdData); }
    const std::shared_ptr<MOTDMessageItem>& message() const { return motdData; }
    static void describe(Fields<MOTDSlide>& f);

protected:
    std::shared_ptr<MOTDMessageItem> motdData;

private:
    void updateTimer();
    Ref<Label> titleText, slideText, timerText, buttonText;
    Ref<Node> timer;
    Ref<Button> button;
};

class MOTDImageSlideController : public MOTDSlide {
public:
    void setData(std::shared_ptr<MOTDMessageItem> motd) override;
    static void describe(Fields<MOTDImageSlideController>& f);

private:
    Ref<WebImage> webImage;
    Ref<Node> picture;
};

// A page in place of a picture. One with a sound of its own brings a switch for the game's music, which is again as it
// was when the slide has gone.
class MOTDWebViewSlideController : public MOTDSlide {
public:
    void setData(std::shared_ptr<MOTDMessageItem> motd) override;
    void becameCurrent() override;
    void close() override;
    void destroyed() override;
    static void describe(Fields<MOTDWebViewSlideController>& f);

private:
    void onMusicToggled(bool isOn);
    Ref<WebView> webView;
    Ref<Node> musicSettings;
    Ref<OnOffToggleController> musicToggle;
    std::optional<bool> wasMusicOn;  // none when the slide leaves the music alone
};

}
