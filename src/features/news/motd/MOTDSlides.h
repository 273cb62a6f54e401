#pragma once
#include "assets/WebImage.h"
#include "engine/interface/Button.h"
#include "engine/interface/Label.h"
#include "features/news/pages/WebView.h"
#include "models/Messages.h"
#include "ui/widgets/ToggleControllers.h"

namespace Game {

// One message of the day: its text, until when it is valid, and a button when it leads somewhere.
class MOTDSlide : public Component {
public:
    Event<const MOTDMessageItem&> onMotdAction;  // the button was pressed

    virtual void setData(std::shared_ptr<MOTDMessageItem> motd);
    virtual void becameCurrent() {}  // the carousel rests on it
    virtual void close() {}          // the window closes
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

// Shows a web page in place of a picture. A page with a sound of its own has a switch for the game's music. When the
// slide closes, the music is again as it was before.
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
