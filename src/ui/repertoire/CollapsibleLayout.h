#pragma once
#include "engine/interface/Button.h"
#include "engine/interface/LayoutGroup.h"
#include "engine/tween/Tween.h"

namespace Game {

using namespace engine;

// A block of a screen that the player folds away and opens again with its button. An arrow on the button shows whether
// it is open.
class CollapsibleLayout : public Component {
public:
    float fullHeight() const { return openHeight; }
    void setFullHeight(float height);
    Button* toggleButton() const { return toggle.get(); }
    void setToggleButton(Button* button);
    bool isCollapsed() const { return collapsed; }
    void handleToggle();

    void created() override;
    static void describe(Fields<CollapsibleLayout>& f);

private:
    void showArrow();
    float openHeight = 0;
    Ref<Button> toggle;
    bool collapsed = false;
    Ref<LayoutElement> layoutElement;
    Tween folding;
};

}
