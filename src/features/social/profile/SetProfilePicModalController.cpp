/*
 * Runs the screen on which a player picks a new profile picture. Opening it builds the stock
 * pictures and works out whether own photos are allowed. Choosing only changes choice, the data
 * that belongs to it and the preview; the server hears of it when onSaveBtn calls save. Changes of
 * choice go through setSelectingLogo, which clears the previous one, so that a stock picture and a
 * photo are never both pending.
 */
#include "account/UserServiceApi.h"
#include "core/AnalyticsServiceApi.h"
#include "core/text/Translation.h"
#include "engine/blueprint/States.h"
#include "features/leaderboards/DivisionPicture.h"
#include "features/leaderboards/LeagueUserData.h"
#include "features/social/ImagePicker.h"
#include "features/social/ProfilePicController.h"
#include "features/social/SocialUserServiceApi.h"
#include "features/social/UserInfoManager.h"
#include "models/GameDataServiceApi.h"
#include "models/GlobalGameData.h"
#include "ui/views/InputLockManager.h"
#include "ui/views/UIManager.h"
#include "ui/views/UIScreen.h"

namespace Game {

namespace {

constexpr const char* uploadedPictures = "/images/players/";  // where the server keeps those of players

// The file name in an address, whatever the host.
std::string fileOf(const std::string& address) { return address.substr(address.rfind('/') + 1); }

void tell(const std::string& title, const std::string& message,
          SoundClipTypes sound = SoundClipTypes::popupEnterNegative) {
    UIManager::instance()->openGenericPopup(title, message, true, sound).ifPossible();
}

// One of the pictures that the game has for players.
class StockPictureItem : public Component {
public:
    // Carries no argument, as the subscriber already knows which item it belongs to.
    Event<> onChosen;

    void setData(const StockUserLogo& stock) { picture->setImageUrl(stock.getLogoUrl()).ifPossible(); }
    void setSelected(bool isSelected) { setState(node(), isSelected ? "selected" : ""); }
    void onPressed() { onChosen(); }

    static void describe(Fields<StockPictureItem>& f) {
        f("picture", &StockPictureItem::picture);
        f.method("onPressed", &StockPictureItem::onPressed);
    }

private:
    Ref<WebImage> picture;
};
const ComponentClass<StockPictureItem> stockPictureClass("StockPictureItem");

// Lets the player change their picture: to one of the game's, or to a photo from the device.
class SetProfilePicModalController : public UIScreen {
public:
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override {
        const User& user = player();
        const auto gameData = getService<GameDataServiceApi>().getCachedGlobalGameData();
        const std::string present = user.profilePicURL;
        // Without cached game data the screen still opens, only with no stock pictures to choose
        // from.
        if (gameData) showStockPictures(*gameData, present);
        // The member's present value goes in as the fallback, and the result must be there before
        // the comparison below.
        uploadDivisionReq = numberSetting(gameData, "userImageUploadDivisionId", uploadDivisionReq);
        // Looks at the highest division ever reached, so dropping to a lower one does not take the
        // right away. With a requirement of 2, a player whose best is 2 may upload and one whose
        // best is 1 may not.
        canUploadCustomLogo = user.leagueUserData->maxDivisionIdReached >= uploadDivisionReq;
        setState(node(), canUploadCustomLogo ? "" : "locked");
        logoPreview->setUserAndImage(user.id, present).ifPossible();
        AnalyticsUtils::post("enter-menu", {{"MENU", "settings"}, {"WHAT", "change-profile-image"}});
        UIScreen::beginLoad(loadPromise, data, restoreState);
    }

    void onUploadCustomLogoBtn() {
        if (canUploadCustomLogo) return askForPhoto();
        const std::string why =
            translate("settings", "change-image.locked") + "\n\n" + divisionNameOf(uploadDivisionReq);
        tell(translate("common", "locked"), why, SoundClipTypes::popupEnter);
    }

    void onSaveBtn() {
        // At most one of the two arguments to save carries data: the bytes of a photo or the id of
        // a stock picture. Both empty asks for the default picture.
        if (choice == Choice::Photo) return save(encodePng(*customImagePicked), "", "change-image.error-change");
        if (choice == Choice::Stock) return save("", selectedUserLogo, "change-image.error-change");
        // Going back to the default needs a request only if an uploaded picture is in use.
        // Otherwise, as with an untouched choice, the screen just closes.
        if (choice == Choice::Default && hasUploaded()) return save("", "", "change-image.error-remove");
        dismiss();
    }

    static void describe(Fields<SetProfilePicModalController>& f) {
        using C = SetProfilePicModalController;
        f.inherit<UIScreen>();
        f("stockLogoList", &C::stockLogoList), f("stockPicture", &C::stockPicture), f("logoPreview", &C::logoPreview);
        f("imagePicker", &C::imagePicker);
        f.method("onUploadCustomLogoBtn", &C::onUploadCustomLogoBtn), f.method("onSaveBtn", &C::onSaveBtn);
    }

private:
    // AsItIs must stay first, because the empty initializer of choice yields the value 0.
    enum class Choice { AsItIs, Stock, Photo, Default };
    struct Item {
        StockUserLogo logo;
        Ref<StockPictureItem> shown;
    };

    void showStockPictures(const GlobalGameData& gameData, const std::string& present) {
        // Stock entries without a base address have nothing to show and are left out.
        for (auto& [id, logo] : gameData.stockUserLogos)
            if (!logo.baseUrl.empty()) items.push_back({logo, {}});
        // Stable, so pictures with the same index keep the order in which the game data lists
        // them.
        std::ranges::stable_sort(items, {}, [](const Item& item) { return item.logo.logoIndex; });
        for (Item& item : items) {
            item.shown = stockPicture.instantiate(stockLogoList.get()).get<StockPictureItem>();
            item.shown->setData(item.logo);
            // Compares file names only, so the picture is recognized on another host too. An
            // address without a slash is compared whole, since npos + 1 is 0. This only marks the
            // item; choice stays AsItIs, and saving right away sends nothing.
            item.shown->setSelected(fileOf(item.logo.getLogoUrl()) == fileOf(present));
            // The handler keeps the address of an element of items. The vector must therefore not
            // grow or be sorted from here on, which is why filling and sorting come before this
            // loop.
            item.shown->onChosen.subscribe(this, [this, &item] { setSelectingLogo(&item); });
        }
    }

    // None: back to the default picture.
    void setSelectingLogo(const Item* item) {
        // Drops a photo picked earlier, so that it cannot be saved along with the new choice.
        customImagePicked = nullptr;
        // Items are told apart by address, so null deselects them all.
        for (const Item& each : items) each.shown->setSelected(&each == item);
        choice = item ? Choice::Stock : Choice::Default;
        selectedUserLogo = item ? item->logo.logoId : "";
        if (item)
            logoPreview->setImageUrl(item->logo.getLogoUrl()).ifPossible();
        else
            logoPreview->reset();
    }

    // Searches the whole address for the folder, so the host does not matter. Stock pictures and
    // an empty address count as not uploaded.
    bool hasUploaded() const { return player().profilePicURL.find(uploadedPictures) != std::string::npos; }

    void askForPhoto() {
        const bool hasOne = hasUploaded();
        auto question = std::make_shared<GenericModalData>(
            translate("settings", "change-image.title"),
            translate("settings", "change-image.default") +
                (hasOne ? "\n\n" + translate("settings", "change-image.custom") : ""),
            true);
        question->addButton("continue", translate("common", "continue"));
        // Offered only when there is an uploaded picture to remove.
        if (hasOne) question->addButton("remove", translate("settings", "button.restore-default"));
        UIManager::instance()->openGenericPopup(question).then(this, [this](const std::optional<std::string>& answer) {
            // No answer means that the popup was closed without a button, and the earlier choice
            // stays.
            if (!answer) return;
            if (answer == "remove")
                setSelectingLogo(nullptr);
            else
                imagePicker->pickUserImage()
                    .then(this, [this](const Texture2D& photo) { takePhoto(photo); })
                    .ifPossible();
            // Posted for both answers as soon as one is given, before a photo has been picked or
            // anything saved.
            AnalyticsUtils::post("change-settings", {{"SETTING", "profile_image"}, {"ACTION", "change_profile_image"}});
        });
    }

    void takePhoto(const Texture2D& photo) {
        // An empty photo leaves the earlier choice untouched.
        if (!photo) return;
        // Clears the stock selection and the preview, but also sets choice to Default and drops
        // the photo, so the next two lines have to come after it.
        setSelectingLogo(nullptr);
        choice = Choice::Photo, customImagePicked = photo;
        logoPreview->getProfilePicWebImage()->setTexture(photo).ifPossible();
    }

    void save(const std::string& pngBytes, const std::string& stockImage, const char* failure) {
        // The lock is tied to the request. Whether it succeeds or fails, the screen closes at the
        // end, and a failure shows the message chosen by the caller.
        lockedWhile("IMAGE_UPLOAD_LOCK",
                    getService<SocialUserServiceApi>().updateUserProfileImage(pngBytes, stockImage))
            .then(this,
                  [isPhoto = !pngBytes.empty()](const SocialUserInfo&) {
                      // Whether it was a photo is noted when the request starts, because pngBytes
                      // refers to a string of the caller that may be gone when the answer arrives.
                      // Only photos bring up the notice about review.
                      if (isPhoto)
                          tell(translate("common", "alert"), translate("settings", "change-image.review"),
                               SoundClipTypes::popupEnter);
                  })
            .catchError(
                this, [failure](const Failure&) { tell(translate("common", "alert"), translate("settings", failure)); })
            .finally(this, [this] { dismiss(); });
    }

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
const ComponentClass<SetProfilePicModalController> setProfilePicClass("SetProfilePicModalController");

}

}
