#pragma once
#include "engine/async/Promise.h"
#include "models/CourseConfig.h"
#include "ui/views/Window.h"

namespace Game {

inline constexpr Window<> friendsScreen{"Blueprints/Screens/Friends/FriendsScreen", LayerType::Screen};
inline constexpr Window<> friendsConnectModal{"Blueprints/Screens/Friends/FriendsConnectModal"};
inline constexpr Window<> setProfilePicModal{"Blueprints/Modals/SetProfilePicModal"};

// Where two friends wait for the match between them.
struct FriendsLobbyLoadData {
    std::shared_ptr<const H2HConfigItem> h2hConfigItem;
    CurrencyType currencyType = CurrencyType::Virtual;  // what the player pays with
    std::string opponentUserId;
    std::string rematchMatchId;  // of a match that exists already
    std::string userLobbyId;     // the challenge; empty for a rematch
    bool usingMasteryPin = false;
};
inline constexpr Window<FriendsLobbyLoadData> friendsLobbyScreen{"Blueprints/Screens/Friends/FriendsLobbyScreen",
                                                                 LayerType::Screen};

// Without this record, the window shows the player's own profile.
struct UserProfileLoadData {
    enum class Section {
        BALL_COLLECTION,
        TROPHY_ROOMS,
        BADGES,
        TOURNAMENTS,
        GENERAL_STATS,
        BATTLE_ROYALE,
        ON_THE_COURSE,
        EDIT_GUILD_ROLE,
        NONE
    };
    std::string userId;
    bool launchedFromMainMenu = false;  // players can change their name there
    Section startingSection = Section::NONE;
    std::optional<Promise<>> closePromise{};  // resolved when the window has closed
};
inline constexpr Window<OrNone<UserProfileLoadData>> userProfileModal{"Blueprints/Modals/UserProfile/UserProfileModal"};

// Shows the invitations to friendly matches that the player has put off, as soon as the moment suits. For screens on
// which the player has time for a match: the main menu calls it whenever the player comes home.
void bringBackChallenges();

}
