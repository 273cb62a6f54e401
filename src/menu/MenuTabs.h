#pragma once
#include "engine/blueprint/Blueprint.h"
#include "engine/interface/Label.h"
#include "engine/interface/Picture.h"
#include "menu/MenuEntries.h"
#include "ui/widgets/UITabGroup.h"

namespace Game {

// One of the places along the lower edge.
class MenuTab : public Component {
public:
    void show(const MenuEntries::Tab& tab);
    void localizeText();
    static void describe(Fields<MenuTab>& f);

private:
    std::string text;  // "menu.bag"
    Ref<Picture> icon;
    Ref<Label> label;
    Ref<Node> badge;
};

// The places to go to: home, and those that features bring. The one where the player is stays lit.
class MenuTabs : public Component {
public:
    void build();  // once all features have joined the game
    void handleTabChange(int index);
    void localizeText();
    void update() override;
    static void describe(Fields<MenuTabs>& f);

private:
    void highlight();

    BlueprintRef place;
    Ref<Node> places;
    Ref<UITabGroup> group;
    std::vector<MenuEntries::Tab> tabs;  // from left to right, as their buttons
    Ref<UIView> screen, popup;           // for which one is lit now
    bool isOnTheWay = false;
};

}
