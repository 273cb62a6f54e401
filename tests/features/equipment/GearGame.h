/*
 * The fixture for the equipment tests: a local game whose player has signed in and loaded the game
 * data before the test's first line. It puts the client's services and the server's document side
 * by side, so a test can send a command through the one and read the result in the other.
 */
#pragma once
#include "../../net/AnswerTo.h"
#include "../../server/InCall.h"
#include "account/UserServiceApi.h"
#include "features/equipment/CourseMasteryServiceApi.h"
#include "features/equipment/InventoryServiceApi.h"
#include "features/equipment/PinServiceApi.h"
#include "features/equipment/server/GearPage.h"
#include "features/leaderboards/LeagueUserData.h"
#include "features/store/server/Rewards.h"
#include "models/GameDataServiceApi.h"

namespace Game {

// A player who has signed in, with the services of the equipment and the server behind them.
struct GearGame : LocalGame {
    GearGame() : GearGame(Options{}) {}
    explicit GearGame(Options options) : LocalGame(std::move(options)) {
        signInAs("Ada");
        logIn();
    }
    // The order matters: the answers to the first two requests need the second that passes before
    // the login can be finished.
    void logIn() {
        getService<GameDataServiceApi>().getGlobalGameData(false);
        getService<UserServiceApi>().loginUser({});
        run(1);
        getService<UserServiceApi>().finalizeLogin();
        run(0.1);
    }

    // This is the player as the client knows them, and document() the one on the server. While
    // commands are on their way the two may differ.
    User& user() { return *getService<UserServiceApi>().getUser(); }
    const User& document() { return player().get<User>(); }
    InventoryServiceApi& inventory() { return getService<InventoryServiceApi>(); }
    CourseMasteryServiceApi& mastery() { return getService<CourseMasteryServiceApi>(); }

    // Goes through the server's own rewards and not straight into the document, so whoever listens
    // for things won hears of it.
    void give(RewardedItem things) {
        asServer([&](ServerCall& call) { giveReward(call, things); });
    }

    // Lets the player's leagues open all places for pins.
    void openPinPlaces() {
        asServer([](ServerCall& call) { call.player.change<User>().leagueUserData->maxDivisionIdReached = 6; });
    }

    template <class T>
    T answerTo(const Promise<T>& asked) {
        // The leading colons are needed because this method hides the free function of the same
        // name.
        return ::answerTo(*this, asked);
    }
};

}
