#pragma once
#include "engine/blueprint/Blueprint.h"
#include "engine/interface/Label.h"
#include "engine/interface/Picture.h"
#include "menu/MenuEntries.h"
#include "ui/widgets/UITabGroup.h"

namespace Game {

// A button for one of the places along the lower edge.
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

// The row of places to go to: home, and those that features add. The place where the player is stays lit.
class MenuTabs : public Component {
public:
    void build();  // called once all features have joined the game
    void handleTabChange(int index);
    void localizeText();
    void update() override;
    static void describe(Fields<MenuTabs>& f);

private:
    void highlight();

    BlueprintRef place;
    Ref<Node> places;
    Ref<UITabGroup> group;
    std::vector<MenuEntries::Tab> tabs;  // in the order of their buttons
    Ref<UIView> screen, popup;           // the views for which a place is lit now
    bool isOnTheWay = false;
};

}
