#include "features/clubs/house/ClubsMenuController.h"

#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "engine/picture/Image.h"
#include "features/clubs/house/ClubHouseScreenController.h"
#include "features/clubs/house/ClubLocations.h"
#include "features/clubs/house/ClubProfileController.h"
#include "features/clubs/house/ClubsScreenController.h"
#include "features/clubs/house/CreateClubSettingsController.h"
#include "features/clubs/season/ClubLeaderboards.h"
#include "features/clubs/season/ClubRulesRewardsModalController.h"
#include "features/social/UserInfoManager.h"
#include "models/GameDataServiceApi.h"
#include "ui/theme/UISounds.h"
#include "ui/views/LockedWhile.h"
#include "ui/views/UIManager.h"

namespace Game {

namespace {

const ComponentClass<ClubsMenuController> clubsMenuClass("ClubsMenuController");

std::string guilds(const char* key) { return translate("guilds", key); }

// The id of the stock logo behind an address; empty for a club's own picture.
std::string stockLogoOf(const std::string& url) {
    constexpr std::string_view prefix = "STOCK_LOGO_", ending = ".png";
    const auto data = getService<GameDataServiceApi>().getCachedGlobalGameData();
    const auto at = url.rfind(prefix);
    if (at == url.npos || !data) return "";
    std::string base = url.substr(at + prefix.size());
    if (base.ends_with(ending)) base.resize(base.size() - ending.size());
    for (auto& [id, logo] : data->stockClubLogos)
        if (logo.baseUrl == base) return id;
    return "";
}

}

void ClubsMenuController::describe(Fields<ClubsMenuController>& f) {
    using C = ClubsMenuController;
    f.inherit<UIView>();
    f("menu", &C::menu), f("tools", &C::tools), f("footer", &C::footer), f("tabs", &C::tabs);
    f("profilePage", &C::profilePage), f("messagesPage", &C::messagesPage), f("settingsPage", &C::settingsPage);
    f("noMessagesLabel", &C::noMessagesLabel), f("menuBadge", &C::menuBadge), f("menuBadgeLabel", &C::menuBadgeLabel);
    f("clubMessagesList", &C::clubMessagesList), f("clubProfileController", &C::clubProfileController);
    f("clubSettingsController", &C::clubSettingsController);
    f("sendClubMessageBtn", &C::sendClubMessageBtn), f("saveBtn", &C::saveBtn), f("clubProfileBtn", &C::clubProfileBtn);
    f.method("onOpenMenuClicked", &C::onOpenMenuClicked);
    f.method("onTab", &C::onTab), f.method("onRulesButtonClicked", &C::onRulesButtonClicked);
    f.method("onLeadersButtonClicked", &C::onLeadersButtonClicked);
    f.method("onSendClubMessageBtn", &C::onSendClubMessageBtn), f.method("onSaveBtn", &C::onSaveBtn);
    f.method("onChangeLocationBtn", &C::onChangeLocationBtn), f.method("onChangeLogoBtn", &C::onChangeLogoBtn);
}

void ClubsMenuController::setup(ClubHouseScreenController* clubHouse) {
    clubHouseController = clubHouse;
    gotoClosedState();
}

const GuildInfo::GuildMember* ClubsMenuController::ownEntry() const {
    const auto id = getService<UserServiceApi>().getUserId();
    return userGuildInfo && id ? userGuildInfo->findMember(*id) : nullptr;
}

void ClubsMenuController::onGuildInfoUpdated(GuildInfoPointer guild) {
    userGuildInfo = std::move(guild);
    updateClubMessages();
    updateTabs();
    if (currentScreen == ScreenState::menu_profile) go(userGuildInfo ? currentScreen : ScreenState::menu_messages);
    if (currentScreen == ScreenState::menu_settings && !(ownEntry() && ownEntry()->canEditClubSettings()))
        go(ScreenState::menu_messages);
}

// --- open and closed

void ClubsMenuController::updateTabs() {
    const auto& buttons = tabs->toggles();
    if (buttons.size() < 3) return;
    buttons[0]->node().setActive(userGuildInfo != nullptr);
    buttons[2]->node().setActive(ownEntry() && ownEntry()->canEditClubSettings());
}

void ClubsMenuController::go(ScreenState state) {
    if (currentScreen != ScreenState::menu_closed) lastScreen = currentScreen;
    currentScreen = state;
    if (state != ScreenState::menu_closed) {
        if (titleBeforeOpening.empty()) titleBeforeOpening = clubHouseController->menuTitle();
        clubHouseController->setMenuTitle(guilds("title"));
        clubHouseController->clubsMenuBackAction = [this] { onCloseMenuClicked(); };
        tabs->select(int(state) - 1);
    }
    if (state == ScreenState::menu_messages) updateClubMessages();
    if (state == ScreenState::menu_profile && userGuildInfo)
        clubProfileController->setupClubProfile(userGuildInfo, clubProfileBtn.get(), clubHouseController.get(),
                                                ClubPointSortTypes::allTime, "");
    show();
}

void ClubsMenuController::show() {
    const bool isOpen = currentScreen != ScreenState::menu_closed;
    node().setActive(!screenHidden);
    menu->setActive(isOpen);
    clubHouseController->setPagesShown(!isOpen || screenHidden);
    tools->setActive(!isOpen);
    footer->setActive(showFooter);
    profilePage->setActive(currentScreen == ScreenState::menu_profile);
    messagesPage->setActive(currentScreen == ScreenState::menu_messages);
    settingsPage->setActive(currentScreen == ScreenState::menu_settings);
    sendClubMessageBtn->node().setActive(userGuildInfo != nullptr);
}

void ClubsMenuController::gotoClosedState() {
    if (clubHouseController) clubHouseController->clubsMenuBackAction = {};
    titleBeforeOpening.clear();  // the next page sets its own title
    go(ScreenState::menu_closed);
}
void ClubsMenuController::showScreen() { screenHidden = false, show(); }
void ClubsMenuController::hideScreen() { screenHidden = true, show(); }
void ClubsMenuController::setShowFooter(bool isShown) { showFooter = isShown, show(); }

void ClubsMenuController::onOpenMenuClicked() {
    if (clubHouseController->clubs().stopPicking()) return onClubScreenCancelSetting();  // with the changes so far
    updateTabs();
    updateClubMessages();
    const bool canEdit = ownEntry() && ownEntry()->canEditClubSettings();
    if (lastScreen == ScreenState::menu_settings && canEdit) return gotoSettingsState(false);
    go(lastScreen == ScreenState::menu_profile && userGuildInfo ? ScreenState::menu_profile
                                                                : ScreenState::menu_messages);
}
void ClubsMenuController::onCloseMenuClicked() {
    if (!titleBeforeOpening.empty()) clubHouseController->setMenuTitle(titleBeforeOpening);
    gotoClosedState();
}
void ClubsMenuController::onTab(int tab) {
    tab == 2 ? gotoSettingsState(false) : go(tab == 0 ? ScreenState::menu_profile : ScreenState::menu_messages);
}

void ClubsMenuController::onRulesButtonClicked() {
    if (footerRulesButtonAction) return footerRulesButtonAction();
    openWindow(clubRulesRewardsModal);
}
void ClubsMenuController::onLeadersButtonClicked() {
    if (footerLeaderboardButtonAction) return footerLeaderboardButtonAction();
    openWindow(clubLeadersModal, {[house = clubHouseController](auto& club, auto sortType, auto& season) {
                   if (house) house->onOpenClub(club, sortType, season);
               }});
}

// --- messages

void ClubsMenuController::updateClubMessages() {
    const auto membership = player().guildUserData;
    using enum Message::ClubMessageType;
    clubMessages.clear();
    auto add = [&](Message::ClubMessageType type, const std::string& from, const std::string& club, Instant when,
                   const std::string& id, std::string body, std::string subject = {}) {
        auto& row = *clubMessages.emplace_back(std::make_shared<Message>());
        row.messageType = type, row.userFromId = from, row.guildFromId = club, row.timeMessageSent = when;
        row.messageId = id, row.messageBody = std::move(body), row.messageSubject = std::move(subject);
        row.open = [this](const Message& message) { openMessage(message); };
        row.dismiss = [this](const Message& message) { dismissClubMessage(message); };
    };
    if (userGuildInfo)
        for (auto& message : userGuildInfo->messages) {
            if (!message || membership->dismissedMessages.contains(message->id)) continue;
            const auto* application = dynamic_cast<const GuildApplicationMessage*>(message.get());
            const auto* written = dynamic_cast<const GuildMessage*>(message.get());
            if (application && ownEntry() && ownEntry()->canAcceptJoinRequests())
                add(joinRequest, application->applicantId, userGuildInfo->id, message->sendTime, message->id,
                    guilds("message-accept-or-decline"), guilds("message-join-request-subject"));
            const auto* invited = dynamic_cast<const GuildInvitationMessage*>(message.get());
            if (invited && ownEntry() && ownEntry()->canInviteMembers())
                add(generic, invited->invitedUserId, userGuildInfo->id, message->sendTime, message->id,
                    guilds("message-invited"));
            if (written)
                add(generic, written->senderId, userGuildInfo->id, message->sendTime, message->id,
                    written->messageBody);
        }
    for (auto& invitation : membership->invitations)
        add(invite, invitation.invitingUserId, invitation.guildId, invitation.sendTime, "",
            guilds("message-accept-or-decline"), guilds("message-invite-subject"));
    for (auto& message : membership->messages)
        if (const auto* kick = dynamic_cast<const GuildUserKickMessage*>(message.get()))
            add(generic, kick->kickingMemberId, kick->guildId, kick->sendTime, kick->id, guilds("message-kicked"));
    std::ranges::stable_sort(clubMessages, {}, [](auto& message) { return message->timeMessageSent; });
    std::ranges::reverse(clubMessages);
    updateMessagesVisuals();
}

void ClubsMenuController::updateMessagesVisuals() {
    noMessagesLabel->setActive(clubMessages.empty());
    clubMessagesList->setData(clubMessages);
    menuBadge->setActive(!clubMessages.empty());
    menuBadgeLabel->setText(std::to_string(clubMessages.size()));
}

void ClubsMenuController::removeClubMessage(const std::string& messageId, const std::string& guildId) {
    std::erase_if(clubMessages, [&](auto& message) {
        return message->messageId == messageId && (!messageId.empty() || message->guildFromId == guildId);
    });
    updateMessagesVisuals();
}

void ClubsMenuController::openMessage(const Message& message) {
    using enum Message::ClubMessageType;
    if (message.messageType == generic) {
        openWindow(clubsPopupModal, {.titleText = guilds("message-title"),
                                     .bodyText = message.messageBody,
                                     .positiveButtonText = translate("common", "ok")});
        return;
    }
    const bool isInvitation = message.messageType == invite;
    const std::string key = isInvitation ? "message-invite-pop-" : "message-join-request-pop-";
    const Message copy = message;
    const auto ask = [this, isInvitation, key, copy](const std::string& name) {
        CountryClubsPopupModal::LoadData question{
            .titleText = translate("guilds", key + "title"),
            .positiveButtonText = translate("common", "accept"),
            .negativeButtonText = translate("common", "decline"),
            .costPreviewText = translate("guilds", key + "body", {{"username", escapeMarks(name)}}),
            .passingObject = copy};
        question.resolutionAction = [self = Ref(this), isInvitation](const CountryClubsPopupModal::Result& result) {
            if (self) isInvitation ? self->inviteMessageResolution(result) : self->joinRequestMessageResolution(result);
        };
        openWindow(clubsPopupModal, std::move(question));
    };
    UserInfoManager::instance()
        ->getSocialUserInfoData(message.userFromId)
        .then(this, [ask](const SocialUserInfo& info) { ask(info.name); })
        .catchError(this, [ask](const Failure&) { ask(""); });
}

void ClubsMenuController::dismissClubMessage(const Message& message) {
    auto& clubs = getService<GuildServiceApi>();
    const bool isInvitation = message.messageType == Message::ClubMessageType::invite;
    if (!isInvitation) player().guildUserData->dismissedMessages.insert(message.messageId);
    const std::string id = message.messageId, club = message.guildFromId;
    (isInvitation ? clubs.resolveGuildInvitation(club, false) : clubs.dismissGuildMessage(id)).ifPossible();
    removeClubMessage(id, club);
}

// Tells the player why something was refused. The message in question stays in the list.
void ClubsMenuController::tellRefusal(const Failure& failure) {
    UIManager::instance()->openGenericPopup(
        translate("common", "alert"),
        ClubProfileController::textOfRefusal(failure).value_or(translate("common", "we-sorry.body")));
}

void ClubsMenuController::joinRequestMessageResolution(const CountryClubsPopupModal::Result& result) {
    using enum CountryClubsPopupModal::Resolution;
    if (result.resolution != Positive && result.resolution != Negative) return;
    const auto message = std::any_cast<Message>(result.passingObject);
    lockedWhile("CLUB_MESSAGE_LOCK", getService<GuildServiceApi>().resolveGuildApplication(
                                         message.userFromId, result.resolution == Positive))
        .then(this, [this, message] { removeClubMessage(message.messageId, message.guildFromId); })
        .catchError(this, [this](const Failure& failure) { tellRefusal(failure); });
}

void ClubsMenuController::inviteMessageResolution(const CountryClubsPopupModal::Result& result) {
    using enum CountryClubsPopupModal::Resolution;
    if (result.resolution != Positive && result.resolution != Negative) return;
    if (result.resolution == Positive && getService<GuildServiceApi>().isUserInGuild()) {
        UISounds::playSfx("sfx_UI_MissionsNotification_WipeOn");
        openWindow(clubsPopupModal,
                   {.titleText = guilds("already-in-club-title"), .costPreviewText = guilds("already-in-club-body")});
        return;
    }
    const auto message = std::any_cast<Message>(result.passingObject);
    lockedWhile("CLUB_MESSAGE_LOCK", getService<GuildServiceApi>().resolveGuildInvitation(
                                         message.guildFromId, result.resolution == Positive))
        .then(this, [this, message] { removeClubMessage(message.messageId, message.guildFromId); })
        .catchError(this, [this](const Failure& failure) { tellRefusal(failure); });
}

void ClubsMenuController::onSendClubMessageBtn() {
    if (!ownEntry() || !ownEntry()->canSendClubMessages()) {
        openWindow(clubsPopupModal, {.titleText = guilds("message-title"),
                                     .bodyText = guilds("message-not-allowed"),
                                     .positiveButtonText = translate("common", "ok")});
        return;
    }
    CountryClubsPopupModal::LoadData question{.titleText = guilds("message-send"),
                                              .positiveButtonText = translate("common", "ok"),
                                              .showDescriptionInput = true};
    question.resolutionAction = [self = Ref(this)](const CountryClubsPopupModal::Result& result) {
        if (!self || result.resolution != CountryClubsPopupModal::Resolution::Positive || result.description.empty())
            return;
        getService<GuildServiceApi>()
            .sendGuildMessage(result.description)
            .catchError(self.get(), [self](const Failure& failure) { self->tellRefusal(failure); });
    };
    openWindow(clubsPopupModal, std::move(question));
}

// --- settings

void ClubsMenuController::gotoSettingsState(bool keepsChanges) {
    if (!userGuildInfo) return go(ScreenState::menu_messages);
    if (!keepsChanges) {
        savedSettings = {.name = userGuildInfo->name,
                         .description = userGuildInfo->description,
                         .location = userGuildInfo->location,
                         .joinMode = userGuildInfo->joinMode,
                         .minimumJoinDivisionId = userGuildInfo->minimumJoinDivisionId,
                         .stockLogoId = stockLogoOf(userGuildInfo->logo)};
        guildSettings = savedSettings.Clone();
        customClubLogoTexture = nullptr;
        hasChangedSettings = false;
    }
    go(ScreenState::menu_settings);
    fillSettings();
}
void ClubsMenuController::fillSettings() {
    clubSettingsController->setCreateParams(guildSettings, saveBtn.get(), savedSettings, true,
                                            ClubLocations::nameOf(guildSettings.location), customClubLogoTexture,
                                            userGuildInfo ? userGuildInfo->logo : "");
    clubSettingsController->updateMainButton(hasChangedSettings);
}

void ClubsMenuController::onSaveBtn() {
    clubSettingsController->checkIfClubSettingsValid([self = Ref(this)] {
        if (!self) return;
        CountryClubsPopupModal::LoadData question{.titleText = translate("common", "save"),
                                                  .bodyText = guilds("confirm-save-body"),
                                                  .positiveButtonText = translate("common", "save"),
                                                  .neutralButtonText = translate("common", "cancel")};
        question.resolutionAction = [self](const CountryClubsPopupModal::Result& result) {
            if (self && result.resolution == CountryClubsPopupModal::Resolution::Positive) self->saveClubSettings();
        };
        openWindow(clubsPopupModal, std::move(question));
    });
}

void ClubsMenuController::saveClubSettings() {
    guildSettings = clubSettingsController->settings();
    const bool hasOwnPicture = !guildSettings.logoBytes.empty();
    lockedWhile("SAVE_GUILD_LOCK", getService<GuildServiceApi>().modifyGuildSettings(guildSettings))
        .then(this,
              [this, hasOwnPicture] {
                  guildSettings.logoBytes.clear();
                  savedSettings = guildSettings.Clone();
                  hasChangedSettings = false;
                  fillSettings();
                  openWindow(clubsPopupModal,
                             {.titleText = translate("common", "save"),
                              .bodyText = guilds(hasOwnPicture ? "change-image.review" : "save-positive-body"),
                              .positiveButtonText = translate("common", "ok")});
              })
        .catchError(this, [](const Failure&) {
            openWindow(clubsPopupModal, {.titleText = translate("common", "save"),
                                         .bodyText = guilds("save-negative-body"),
                                         .positiveButtonText = translate("common", "ok")});
        });
}

void ClubsMenuController::onChangeLocationBtn() {
    guildSettings = clubSettingsController->settings();
    gotoClosedState();
    clubHouseController->clubs().pickLocation(guildSettings.location);
    clubHouseController->clubsScreenBackAction = [this] { onClubScreenCancelSetting(); };
}
void ClubsMenuController::onChangeLogoBtn() {
    guildSettings = clubSettingsController->settings();
    gotoClosedState();
    clubHouseController->clubs().pickLogo(guildSettings.stockLogoId, customClubLogoTexture,
                                          userGuildInfo ? userGuildInfo->logo : "");
    clubHouseController->clubsScreenBackAction = [this] { onClubScreenCancelSetting(); };
}
void ClubsMenuController::onClubScreenCancelSetting() {
    clubHouseController->clubs().stopPicking();
    clubHouseController->clubsScreenBackAction = {};
    clubHouseController->showClubHubScreen();
    gotoSettingsState(true);
}
void ClubsMenuController::onClubScreenLocationSave() {
    guildSettings.location = clubHouseController->clubs().selectedLocationCode();
    hasChangedSettings = true;
    onClubScreenCancelSetting();
}
void ClubsMenuController::onClubScreenLogoSave() {
    const auto& clubs = clubHouseController->clubs();
    customClubLogoTexture = clubs.customLogo();
    guildSettings.stockLogoId = clubs.selectedStockLogo();
    guildSettings.logoBytes = customClubLogoTexture ? encodePng(*customClubLogoTexture) : "";
    hasChangedSettings = true;
    onClubScreenCancelSetting();
}

}
