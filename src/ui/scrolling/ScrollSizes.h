#pragma once
#include "engine/interface/LayoutGroup.h"
#include "engine/interface/ScrollView.h"

namespace Game {

using namespace engine;

// Makes its scroll view as high as its content, up to a limit; beyond that the content scrolls. Until the first view of
// the screen's layer has been shown it checks the height in each frame, afterwards only when it is told to.
class SizeScrollFromContent : public Component {
public:
    float maxHeight = 0;
    void setDirty() { isDirty = true; }

    void created() override;
    void started() override;
    void lateUpdate() override;
    static void describe(auto& f) {
        f("maxHeight", &SizeScrollFromContent::maxHeight);
        f.method("setDirty", &SizeScrollFromContent::setDirty);
    }

private:
    Ref<ScrollView> scrollRect;
    Ref<Element> contentRect;
    Ref<LayoutElement> scrollLayoutElement;
    bool showComplete = false, isDirty = false;
};

}
