/*
 * Shows a club popup whose parts appear only when the caller fills them in, and hands the player's
 * choice and typed text back through a callback. beginLoad copies the caller's data and sets up
 * texts, buttons, logo, cost and inputs. A choice is stored by choose, which then dismisses;
 * dismiss closes the screen first and lets answer call the callback. That callback is taken out
 * before it runs, so one load gives at most one answer.
 */
#include "features/clubs/widgets/CountryClubsPopupModal.h"

#include "core/text/Translation.h"
#include "ui/views/ViewExample.h"
#include "ui/widgets/OpenRtxLink.h"

namespace Game {

static const ComponentClass<CountryClubsPopupModal> countryClubsPopupClass("CountryClubsPopupModal");
static const ViewExample popupExample(clubsPopupModal, [] {
    // Only the negative button has a text here, so the example shows one button, along with the
    // cost line.
    return ViewData(
        CountryClubsPopupModal::LoadData{.titleText = translate("guilds", "leave-title"),
                                         .bodyText = translate("guilds", "leave-body"),
                                         .negativeButtonText = translate("common", "leave"),
                                         .costPreviewText = "<sprite name=\"ccPointsLarge\" tint=1> 1,240"});
});

// A plain notice with a single button. It sets no resolutionAction, so closing it calls nobody.
void tellInClubs(const std::string& title, const std::string& body) {
    openWindow(clubsPopupModal,
               {.titleText = title, .bodyText = body, .positiveButtonText = translate("common", "ok")});
}

void CountryClubsPopupModal::describe(Fields<CountryClubsPopupModal>& f) {
    using P = CountryClubsPopupModal;
    f.inherit<UIScreen>();
    f("popupTitle", &P::popupTitle), f("popupBody", &P::popupBody), f("costPreviewText", &P::costPreviewText);
    f("positiveButton", &P::positiveButton), f("negativeButton", &P::negativeButton);
    f("neutralButton", &P::neutralButton), f("positiveButtonText", &P::positiveButtonText);
    f("negativeButtonText", &P::negativeButtonText), f("neutralButtonText", &P::neutralButtonText);
    f("buttonGroup", &P::buttonGroup), f("clubAvatarRow", &P::clubAvatarRow), f("costPreview", &P::costPreview);
    f("clubLogo", &P::clubLogo), f("nameInputField", &P::nameInputField);
    f("descriptionInputField", &P::descriptionInputField);
    f.method("onPositiveButton", &P::onPositiveButton), f.method("onNegativeButton", &P::onNegativeButton);
    f.method("onNeutralButton", &P::onNeutralButton);
}

void CountryClubsPopupModal::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                       const ViewData& restoreState) {
    // With data of another type loadData stays as it was, and the popup is filled from that.
    if (const auto* given = data.as<LoadData>()) loadData = *given;
    // Set at load so that the caller gets its object back even if the popup closes without a
    // choice.
    result.passingObject = loadData.passingObject;
    popupTitle->setText(loadData.titleText);
    popupBody->node().setActive(!loadData.bodyText.empty());
    // Markup is read only when the caller says the body has a link; otherwise it is shown as
    // ordinary text.
    popupBody->setText(loadData.bodyText, loadData.bodyContainsLink ? Marks::Read : Marks::AsText);
    // getOrAdd keeps a second load from adding another link handler to the same node.
    if (loadData.bodyContainsLink) popupBody->node().getOrAdd<OpenRtxLink>();
    // An empty text means no such button. The returned flag lets the whole group be hidden when
    // none of the three is offered.
    auto offer = [](const Ref<Button>& button, const Ref<Label>& label, const std::string& text) {
        button->node().setActive(!text.empty());
        label->setText(text);
        return !text.empty();
    };
    const bool hasPositive = offer(positiveButton, positiveButtonText, loadData.positiveButtonText);
    const bool hasNegative = offer(negativeButton, negativeButtonText, loadData.negativeButtonText);
    const bool hasNeutral = offer(neutralButton, neutralButtonText, loadData.neutralButtonText);
    buttonGroup->setActive(hasPositive || hasNegative || hasNeutral);
    clubAvatarRow->setActive(!loadData.clubLogoUrl.empty());
    if (!loadData.clubLogoUrl.empty()) clubLogo->setImageUrl(loadData.clubLogoUrl).ifPossible();
    costPreview->setActive(!loadData.costPreviewText.empty());
    // Markup is read here because a cost can contain a sprite tag, as in the example above.
    costPreviewText->setText(loadData.costPreviewText, Marks::Read);
    nameInputField->node().setActive(loadData.showNameInput);
    nameInputField->setInteractable(loadData.nameInputInteractable);
    nameInputField->setTextSilently(loadData.nameInputText);
    descriptionInputField->node().setActive(loadData.showDescriptionInput);
    descriptionInputField->setTextSilently(loadData.descriptionInputText);
    // The field may have no hint label, and then there is nowhere to put the placeholder.
    if (auto& hint = descriptionInputField->hint)
        hint->setText(loadData.descriptionInputPlaceholder.empty()
                          ? translate("guilds", "enter-description-placeholder")
                          : loadData.descriptionInputPlaceholder);
    // Comes last, so the base class begins its own load with the popup already filled in.
    UIScreen::beginLoad(loadPromise, data, restoreState);
}

void CountryClubsPopupModal::didShow() {
    UIScreen::didShow();
    nameInputField->focus(), descriptionInputField->focus();  // the one that is there
}

void CountryClubsPopupModal::choose(Resolution resolution) {
    // Must be stored before dismiss, which passes the result on to the callback.
    result.resolution = resolution;
    dismiss();
}
void CountryClubsPopupModal::answer() {
    // Emptying the stored action first means that a second dismiss, even one made from inside the
    // action, finds nothing to call. The local copy also stays valid if the action changes
    // loadData.
    const auto action = std::exchange(loadData.resolutionAction, {});
    if (!action) return;
    // Both inputs are read even when hidden, so a preset name comes back unchanged from a popup
    // that did not show it.
    result.name = nameInputField->text();
    result.description = descriptionInputField->text();
    action(result);
}
// Closing without choose also answers, with whatever resolution the result holds at that point.
void CountryClubsPopupModal::dismiss() {
    UIScreen::dismiss();  // first: what follows may open the next popup
    answer();
}
void CountryClubsPopupModal::destroyed() {
    // A popup destroyed before it was dismissed drops its callback uncalled, along with anything
    // the callback captured.
    loadData.resolutionAction = {};
    UIScreen::destroyed();
}

}
