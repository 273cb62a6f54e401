#pragma once
#include "engine/async/Promise.h"
#include "models/CourseConfig.h"

// What the screens of friends open with. The others, as BlueprintPaths::FriendsScreen and FriendsConnectModal, need
// nothing.
namespace Game {

// At BlueprintPaths::FriendsLobbyScreen: both wait there for the match between them.
struct FriendsLobbyLoadData {
    std::shared_ptr<const H2HConfigItem> h2hConfigItem;
    CurrencyType currencyType = CurrencyType::Virtual;  // in which the player pays
    std::string opponentUserId;
    std::string rematchMatchId;  // that of a match which has been made already
    std::string userLobbyId;     // the challenge; empty for a rematch
    bool usingMasteryPin = false;
};

// At BlueprintPaths::UserProfileModal. Without it, it shows the player himself.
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
    bool launchedFromMainMenu = false;  // there he can change his name
    Section startingSection = Section::NONE;
    std::optional<Promise<>> closePromise{};  // resolved when it has closed
};

}
