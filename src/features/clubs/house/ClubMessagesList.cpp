/*
 * Fills one row of the message list from its data and passes taps on to the actions stored there.
 * Texts and time are set at once, the club's name when the service answers.
 */
#include "features/clubs/house/ClubMessagesList.h"

#include "core/services/ServiceLocator.h"
#include "core/time/TimeUtil.h"
#include "features/clubs/GuildServiceApi.h"
#include "features/social/ProfilePicController.h"

namespace Game {

namespace {
const ComponentClass<ClubMessagesListItem> clubMessagesItemClass("ClubMessagesListItem");
const ComponentClass<ClubMessagesList> clubMessagesListClass("ClubMessagesList");
}

void ClubMessagesListItem::describe(Fields<ClubMessagesListItem>& f) {
    using C = ClubMessagesListItem;
    f("nameField", &C::nameField), f("clubField", &C::clubField), f("subjectField", &C::subjectField);
    f("bodyField", &C::bodyField), f("timeField", &C::timeField), f("profilePic", &C::profilePic);
    f.optional("headerHeight", &C::headerHeight);
    f.method("onRowClicked", &C::onRowClicked), f.method("onDismissButton", &C::onDismissButton);
}

void ClubMessagesListItem::UpdateImmediateData() {
    const ClubMessagesListItemData& message = *data();
    // Numbers each filling, since the row may show another message when the club's name arrives:
    // an answer that holds 4 is dropped once request is 5.
    const int number = ++request;
    bodyField->setText(message.messageBody);
    subjectField->node().setActive(!message.messageSubject.empty());
    subjectField->setText(message.messageSubject);
    timeField->setText(TimeUtilFormatter::timeElapsedFormat(TimeUtil::gameTimeNow() - message.timeMessageSent));
    showPlayer(*profilePic, nameField, message.userFromId);
    clubField->setText("");
    if (!message.guildFromId.empty())
        getService<GuildServiceApi>()
            .getGuildSummary(message.guildFromId)
            .then(this,
                  [this, number](const GuildSummary& club) {
                      if (number == request) clubField->setText(club.name);
                  })
            .ifPossible();
    // The new texts are laid out before their heights are asked. With a header of 310, a body of
    // 80 and a subject of 40 the row takes 430, without the subject 390.
    Element::of(node())->layOutNow();
    data()->setSize(headerHeight + bodyField->preferredHeight() +
                    (message.messageSubject.empty() ? 0 : subjectField->preferredHeight()));
}
void ClubMessagesListItem::Cleanup() {
    // A row given back must not take a late name either.
    ++request;
    ListViewItem::Cleanup();
}
void ClubMessagesListItem::onRowClicked() {
    if (data() && data()->open) data()->open(*data());
}
void ClubMessagesListItem::onDismissButton() {
    if (data() && data()->dismiss) data()->dismiss(*data());
}

}
