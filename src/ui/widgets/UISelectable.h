#pragma once
#include "engine/interface/Button.h"
#include "engine/interface/Group.h"
#include "engine/interface/Label.h"

namespace Game {

using namespace engine;

// Something of which a group has one selected.
class UISelectableBase : public Component {
public:
    virtual bool getIsSelected() const = 0;
    virtual void setSelected(bool isSelected) = 0;
};

// A tab: over its default look fades the selected one. Colours that are not given leave the texts as they are.
class UISelectable : public UISelectableBase {
public:
    Ref<Node> defaultGroup, selectedGroup;
    Ref<Label> text;
    float selectedGroupFadeLength = 0.25f;  // seconds
    bool doScale = false;                   // a small bounce with each change

    bool getIsSelected() const override { return _isSelected; }
    void setSelected(bool isSelected) override;

    std::optional<Color> colorDefaultText() const { return defaultColor; }
    std::optional<Color> colorSelectedText() const { return selectedColor; }
    std::optional<Color> colorDefaultShadow() const { return defaultTextShadowColor; }
    std::optional<Color> colorSelectedShadow() const { return selectedTextShadowColor; }
    void setColorDefaultText(std::optional<Color> color) { defaultColor = color, refresh(); }
    void setColorSelectedText(std::optional<Color> color) { selectedColor = color, refresh(); }
    void setColorDefaultShadow(std::optional<Color> color) { defaultTextShadowColor = color, refresh(); }
    void setColorSelectedShadow(std::optional<Color> color) { selectedTextShadowColor = color, refresh(); }
    void cleanup();  // ends the bounce

    void created() override;
    void destroyed() override { cleanup(); }
    static void describe(Fields<UISelectable>& f);

private:
    void refresh();
    void colorize(Label& label) const;

    bool _isSelected = false;
    std::optional<Color> defaultColor, selectedColor, defaultTextShadowColor, selectedTextShadowColor;
    Ref<CanvasGroup> selectedGroupCanvas;
    Ref<Graphic> selectedGroupGraphic;
    Sequence sequence;
};

}
