#pragma once
#include <any>

#include "engine/interface/Button.h"
#include "engine/interface/TextField.h"
#include "features/clubs/ClubPicController.h"
#include "ui/views/UIManager.h"
#include "ui/views/UIScreen.h"
#include "ui/views/Window.h"

namespace Game {

// The popup that all pages of the clubs use: a question, a notice, or something to write. What the player chose and
// wrote goes to `resolutionAction`, once.
//     openWindow(clubsPopupModal, {.titleText = translate("guilds", "leave-title"), .resolutionAction = ...});
class CountryClubsPopupModal : public UIScreen {
public:
    enum class Resolution { Positive, Negative, Neutral, Cancelled };
    struct Result {
        Resolution resolution = Resolution::Cancelled;  // also when it was closed by its cross
        std::string name, description;
        std::any passingObject;
    };
    struct LoadData {
        std::string titleText, bodyText;  // empty texts are hidden
        std::string positiveButtonText, negativeButtonText, neutralButtonText;
        std::function<void(const Result&)> resolutionAction;
        std::string costPreviewText;  // may contain marks, because code puts it together
        std::string clubLogoUrl;
        bool showNameInput = false, nameInputInteractable = true;
        std::string nameInputText;
        bool showDescriptionInput = false;
        std::string descriptionInputText, descriptionInputPlaceholder;
        std::any passingObject;  // comes back in the result
        bool bodyContainsLink = false;
    };

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void didShow() override;
    void dismiss() override;
    void destroyed() override;
    void onPositiveButton() { choose(Resolution::Positive); }
    void onNegativeButton() { choose(Resolution::Negative); }
    void onNeutralButton() { choose(Resolution::Neutral); }
    static void describe(Fields<CountryClubsPopupModal>& f);

private:
    void choose(Resolution resolution);
    void answer();

    Ref<Label> popupTitle, popupBody, costPreviewText;
    Ref<Button> positiveButton, negativeButton, neutralButton;
    Ref<Label> positiveButtonText, negativeButtonText, neutralButtonText;
    Ref<Node> buttonGroup, clubAvatarRow, costPreview;
    Ref<ClubPicController> clubLogo;
    Ref<TextField> nameInputField, descriptionInputField;
    LoadData loadData;
    Result result;
};
inline constexpr Window<CountryClubsPopupModal::LoadData> clubsPopupModal{
    "Blueprints/Modals/CountryClubs/CountryClubsPopupModal"};

void tellInClubs(const std::string& title, const std::string& body);  // a notice with OK

// Asks a question. If the player gives this answer and the owner is still there, the action follows.
template <class Owner>
void askInClubs(Owner* owner, CountryClubsPopupModal::LoadData question, CountryClubsPopupModal::Resolution answer,
                void (Owner::*action)()) {
    question.resolutionAction = [self = Ref(owner), answer, action](const CountryClubsPopupModal::Result& result) {
        if (self && result.resolution == answer) (self.get()->*action)();
    };
    openWindow(clubsPopupModal, std::move(question));
}

}
