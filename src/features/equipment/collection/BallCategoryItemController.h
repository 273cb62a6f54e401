#pragma once
#include "assets/WebImage.h"
#include "engine/interface/Label.h"

namespace Game {

// One category of balls in the collection's menu: how many there are in it, and how many of them the player has had.
class BallCategoryItemController : public Component {
public:
    struct Category {
        std::string id, name;  // the id also names its picture
        int quantity = 0, totalQuantity = 0;
        bool isDefault = false;  // all balls
        std::string amount() const { return std::to_string(quantity) + "/" + std::to_string(totalQuantity); }
    };
    void setItemDefn(Category category, std::function<void(BallCategoryItemController&)> chosen);
    const Category& category() const { return shown; }

    void setSelected(bool isSelected);
    bool getSelected() const { return isSelected; }
    void onPressed();
    static void describe(Fields<BallCategoryItemController>& f);

private:
    Category shown;
    std::function<void(BallCategoryItemController&)> updateCategoriesCallback;
    bool isSelected = false;
    Ref<WebImage> ballImage;
    Ref<Label> categoryNameText, ballQuantityText;
};

}
