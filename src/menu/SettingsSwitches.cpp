/*
 * Ties the toggles of the settings to the values they stand for. On creation it hides the rows of
 * absent features, shows the current values and attaches callbacks that hand a change to its
 * owner: the sound and radio managers, the window, analytics, or the player's account through the
 * user service. Plain account settings and reminder groups are driven by two tables, the rest are
 * wired one by one. Afterwards only the full screen toggle is watched on each update, because its
 * state can also change from outside.
 */
#include "menu/SettingsSwitches.h"

#include "account/UserServiceApi.h"
#include "analytics/GoogleAnalyticsProvider.h"
#include "core/AnalyticsServiceApi.h"
#include "core/text/Translation.h"
#include "engine/picture/WindowLoop.h"
#include "engine/world/World.h"
#include "menu/AppNotificationsManager.h"
#include "menu/MenuEntries.h"
#include "presentation/audio/RadioManager.h"
#include "presentation/audio/SoundManager.h"
#include "ui/views/UIManager.h"

namespace Game {

static const ComponentClass<SettingsSwitches> settingsSwitchesClass("SettingsSwitches");

void SettingsSwitches::describe(Fields<SettingsSwitches>& f) {
    using S = SettingsSwitches;
    f("music", &S::music), f("soundEffects", &S::soundEffects), f("announcer", &S::announcer);
    f("analytics", &S::analytics), f("targetedAdvertising", &S::targetedAdvertising);
    f("targetedAdvertisingRow", &S::targetedAdvertisingRow), f("others", &S::others);
    f("shotArcs", &S::shotArcs), f("removePins", &S::removePins), f("fullScreen", &S::fullScreen);
    f("clubInvitations", &S::clubInvitations);
    f("onlineStatus", &S::onlineStatus), f("friendsPush", &S::friendsPush);
    f("friendsOnlinePush", &S::friendsOnlinePush), f("friendsOnlineInGame", &S::friendsOnlineInGame);
    f("remindOfBags", &S::remindOfBags), f("remindOfEvents", &S::remindOfEvents);
    f("remindOfLeague", &S::remindOfLeague), f("remindOfOffers", &S::remindOfOffers);
    f("remindToComeBack", &S::remindToComeBack);
}

namespace {

// As analytics names them.
struct SwitchWords {
    const char *setting, *on, *off;
};

// Shows the current value first and attaches the callback afterwards. On a switch the change is
// applied before analytics hears of it, and without words nothing is posted.
void follow(OnOffToggleController& toggle, bool isOn, const std::function<void(bool)>& change,
            std::optional<SwitchWords> words = {}) {
    toggle.setState(isOn);
    toggle.create([change, words](bool isOn) {
        change(isOn);
        if (words)
            AnalyticsUtils::post("change-settings",
                                 {{"SETTING", words->setting}, {"ACTION", isOn ? words->on : words->off}});
    });
}

}

// One account setting that is a plain bool. Toggle and value are pointers to members, so a static
// table can name them before there is a component or a player, and one loop in create wires them.
struct SettingsSwitches::ClientSwitch {
    Switch SettingsSwitches::*toggle;
    bool GlobalSettings::*value;
    SwitchWords words;
};
// Switching shotArcs off, for example, writes false to showShotArcs, sends the client settings and
// posts change-settings with SETTING shot_arc and ACTION shot_arcs_off.
const SettingsSwitches::ClientSwitch SettingsSwitches::clientSwitches[] = {
    {&SettingsSwitches::shotArcs, &GlobalSettings::showShotArcs, {"shot_arc", "shot_arcs_on", "shot_arcs_off"}},
    {&SettingsSwitches::onlineStatus,
     &GlobalSettings::showOnlineStatus,
     {"online_status", "online_status_on", "online_status_off"}},
    {&SettingsSwitches::friendsPush,
     &GlobalSettings::showFriendsPushNotifications,
     {"friend_push_notifications", "friend_push_notifications_on", "friend_push_notifications_off"}},
    {&SettingsSwitches::friendsOnlinePush,
     &GlobalSettings::showFriendsOnlinePushNotifications,
     {"friend_online_push_notifications", "friend_online_push_notifications_on",
      "friend_online_push_notifications_off"}},
    {&SettingsSwitches::friendsOnlineInGame,
     &GlobalSettings::showFriendsOnlineInGameNotifications,
     {"friend_online_in_game_notifications", "friend_online_in_game_notifications_on",
      "friend_online_in_game_notifications_off"}},
    {&SettingsSwitches::clubInvitations,
     &GlobalSettings::allowGuildInvitations,
     {"allow_guild_invitations", "allow_guild_invitation_on", "allow_guild_invitations_off"}},
    {&SettingsSwitches::removePins,
     &GlobalSettings::removePinsAfterHole,
     {"remove_pins_after_hole", "remove_pins_after_hole_on", "remove_pins_after_hole_off"}},
};

// What the device says while the game is in the background.
struct SettingsSwitches::ReminderSwitch {
    Switch SettingsSwitches::*toggle;
    // Must not be empty: create reads the first type to decide how the toggle stands, while turn
    // changes the whole group.
    std::vector<NotificationType> types;
    void turn(bool isOn) const {
        auto& users = getService<UserServiceApi>();
        bool hasChanged = false;
        // The call takes whether to disable, hence the negation. The |= keeps calling for the
        // remaining types after one has changed, where a short-circuiting || would skip them.
        for (NotificationType type : types) hasChanged |= disableNotification(player(), type, !isOn);
        if (hasChanged) users.updateClientSettings(player().clientSettings);
    }
};
const SettingsSwitches::ReminderSwitch SettingsSwitches::reminderSwitches[] = {
    {&SettingsSwitches::remindOfBags,
     {NotificationType::MB_AVAILABLE, NotificationType::FREE_PACK_AVAILABLE, NotificationType::PIN_CHEST_AVAILABLE}},
    {&SettingsSwitches::remindOfEvents,
     {NotificationType::TOURNAMENT_COMPLETE, NotificationType::TOURNAMENT_STAGE_COMPLETE,
      NotificationType::TOURNAMENT_STAGE_NO_SUBMIT, NotificationType::BATTLE_STARTING_SOON}},
    {&SettingsSwitches::remindOfLeague, {NotificationType::LEAGUE_ENDING_SOON}},
    {&SettingsSwitches::remindOfOffers, {NotificationType::LUCKY_SHOT_AVAILABLE, NotificationType::CONTEXTUAL_OFFER}},
    {&SettingsSwitches::remindToComeBack, {NotificationType::COME_BACK}},
};

// Leaves out the switches of features that are not in the game.
void SettingsSwitches::leaveOutWhatIsMissing() {
    const auto& tabs = world().part<MenuEntries>().tabs;
    const bool hasFriends = std::ranges::count(tabs, MenuEntries::TabPlace::Friends, &MenuEntries::Tab::place) > 0,
               hasClubs = std::ranges::count(tabs, MenuEntries::TabPlace::Clubs, &MenuEntries::Tab::place) > 0;
    // Hides the toggle's parent node, so whatever else hangs there goes with it.
    auto show = [](const Switch& toggle, bool isThere) { toggle->node().parent()->setActive(isThere); };
    for (auto* each : {&onlineStatus, &friendsPush, &friendsOnlinePush, &friendsOnlineInGame}) show(*each, hasFriends);
    show(clubInvitations, hasClubs);
    others->setActive(hasFriends || hasClubs);
    const auto* radio = RadioManager::instance();
    show(announcer, radio && radio->hasStation());
    // Without a value there is no full screen state to show, so the row goes.
    show(fullScreen, world().part<FullScreen>().isOn.has_value());
}

void SettingsSwitches::create() {
    leaveOutWhatIsMissing();
    if (auto* sounds = SoundManager::instance()) {
        follow(
            *music, sounds->isMusicOn(), [](bool isOn) { SoundManager::instance()->setMusicState(isOn); },
            SwitchWords{"music", "music_on", "music_off"});
        follow(
            *soundEffects, sounds->isSfxOn(), [](bool isOn) { SoundManager::instance()->setSfxState(isOn); },
            SwitchWords{"sound_effects", "sound_effects_on", "sound_effects_off"});
    }
    if (auto* radio = RadioManager::instance())
        follow(
            *announcer, radio->isAnnouncerOn(), [](bool isOn) { RadioManager::instance()->setAnnouncerState(isOn); },
            SwitchWords{"announcer", "announcer_on", "announcer_off"});
    // The callback only leaves a wish, it does not change the window itself. With isOn true,
    // switching off gives false != true and sets wantsOther; switching back before the wish is met
    // gives true != true and withdraws it.
    follow(*fullScreen, world().part<FullScreen>().isOn.value_or(false),
           [this](bool isOn) { world().part<FullScreen>().wantsOther = isOn != world().part<FullScreen>().isOn; });
    follow(*analytics, GoogleAnalyticsProvider::isGoogleAnalyticsEnabled(),
           &GoogleAnalyticsProvider::setGoogleAnalyticsEnabled);

    const User& user = player();
    for (const ClientSwitch& each : clientSwitches)
        follow(
            *(this->*each.toggle), (*user.clientSettings).*each.value,
            [value = each.value](bool isOn) {
                auto& users = getService<UserServiceApi>();
                // Fetched at the moment of the switch rather than kept from create, so the change
                // goes into the settings the player has by then.
                const auto& settings = player().clientSettings;
                (*settings).*value = isOn;
                users.updateClientSettings(settings);
            },
            each.words);
    // The callback may keep a reference to the row because the table is static. A group shows as
    // on when its first type is not disabled: for remindOfBags that is MB_AVAILABLE.
    for (const ReminderSwitch& each : reminderSwitches)
        follow(*(this->*each.toggle), !hasDisabledNotification(user, enumText(each.types.front())),
               [&each](bool isOn) { each.turn(isOn); });
    createTargetedAdvertising(*user.targetedAdsConsentState);
}

void SettingsSwitches::update() {
    const auto& full = world().part<FullScreen>();
    // Follows changes made elsewhere, but not while a wish is open. After the player switches on,
    // isOn is still false and wantsOther true; without that check the next update would flip the
    // toggle back before the window had changed.
    if (full.isOn && !full.wantsOther && fullScreen->isOn() != *full.isOn) fullScreen->setState(*full.isOn);
}

// --- advertising: the player only has a choice where the law requires one

void SettingsSwitches::createTargetedAdvertising(const TargetedAdsConsentState& consent) {
    // A GDPR policy gives a choice here only if no GDPR modal is required; a CCPA policy gives one
    // regardless. With GDPR policy and modal both required and no CCPA, the row is hidden and its
    // toggle left unwired.
    const bool hasChoice = (consent.requiresGDPRPolicy && !consent.requiresGDPRModal) || consent.requiresCCPAPolicy;
    targetedAdvertisingRow->setActive(hasChoice);
    // A player who has not decided, with allow unset, is shown as on.
    if (hasChoice)
        follow(*targetedAdvertising, consent.allow.value_or(true),
               [this](bool isOn) { onTargetedAdvertisementToggle(isOn); });
}

void SettingsSwitches::onTargetedAdvertisementToggle(bool isOn) {
    auto& users = getService<UserServiceApi>();
    // Only switching off under CCPA needs a confirmation; other changes are sent at once.
    if (isOn || !player().targetedAdsConsentState->requiresCCPAPolicy) {
        users.updateTargetedAdsConsentState(isOn, SeenConsentQuestion::No);
        return;
    }
    auto question = std::make_shared<GenericModalData>(
        translate("settings", "privacy.targeted-advertising-off-confirm-title"),
        translate("settings", "privacy.targeted-advertising-off-confirm-body"), true);
    question->addButton("keep", translate("common", "keep"));
    question->addButton("revoke", translate("common", "revoke"));
    // Until the answer comes the toggle already stands at off while the account is unchanged. Only
    // revoke sends the refusal; keep, or no answer at all, puts the toggle back to on.
    UIManager::instance()->openGenericPopup(question).then(this, [this](const std::optional<std::string>& answer) {
        if (answer == "revoke")
            getService<UserServiceApi>().updateTargetedAdsConsentState(false, SeenConsentQuestion::No);
        else
            targetedAdvertising->setState(true);
    });
}

}
