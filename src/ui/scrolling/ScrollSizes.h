#pragma once
#include "engine/interface/LayoutGroup.h"
#include "engine/interface/ScrollView.h"

namespace Game {

using namespace engine;

// Makes its scroll view as high as its content; beyond a limit the content scrolls. This is where the window around it
// fills the screen, at any time, or `maxHeight`: then the height is checked in each frame until the first view of the
// screen's layer has been shown, and afterwards only when it is told to.
class SizeScrollFromContent : public Component {
public:
    float maxHeight = 0;  // 0: the window may fill the screen
    void setDirty() { isDirty = true; }

    void created() override;
    void started() override;
    void lateUpdate() override;
    static void describe(auto& f) {
        f.optional("maxHeight", &SizeScrollFromContent::maxHeight);
        f.method("setDirty", &SizeScrollFromContent::setDirty);
    }

private:
    float roomOnScreen() const;
    Ref<ScrollView> scrollRect;
    Ref<Element> contentRect;
    Ref<LayoutElement> scrollLayoutElement;
    bool showComplete = false, isDirty = false;
};

}
