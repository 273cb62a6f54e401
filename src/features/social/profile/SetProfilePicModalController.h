#pragma once
#include "features/social/ImagePicker.h"
#include "features/social/ProfilePicController.h"
#include "models/GlobalGameData.h"
#include "ui/views/UIScreen.h"

namespace Game {

// One of the pictures that the game has for players.
class StockPictureItem : public Component {
public:
    Event<> onChosen;
    void setData(const StockUserLogo& stock);
    void setSelected(bool isSelected);
    void onPressed() { onChosen(); }
    static void describe(Fields<StockPictureItem>& f);

private:
    Ref<WebImage> picture;
};

// Lets the player change their picture: to one of the game's, or to a photo from the device.
class SetProfilePicModalController : public UIScreen {
public:
    void onUploadCustomLogoBtn();
    void onSaveBtn();
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    static void describe(Fields<SetProfilePicModalController>& f);

private:
    enum class Choice { AsItIs, Stock, Photo, Default };
    struct Item {
        StockUserLogo logo;
        Ref<StockPictureItem> shown;
    };
    void showStockPictures(const GlobalGameData& gameData, const std::string& present);
    void setSelectingLogo(const Item* item);  // none: back to the default picture
    void askForPhoto();
    void takePhoto(const Texture2D& photo);
    bool hasUploaded() const;
    void save(const std::string& pngBytes, const std::string& stockImage, const char* failure);

    Choice choice{};
    Texture2D customImagePicked;
    std::string selectedUserLogo;  // its id
    std::vector<Item> items;
    int uploadDivisionReq = 2;  // unless the game data says otherwise
    bool canUploadCustomLogo = false;

    Ref<Node> stockLogoList;
    BlueprintRef stockPicture;
    Ref<ProfilePicController> logoPreview;
    Ref<ImagePicker> imagePicker;
};

}
