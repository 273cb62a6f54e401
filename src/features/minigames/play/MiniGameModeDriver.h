#pragma once
#include "features/minigames/MiniGamesServiceApi.h"
#include "features/minigames/MiniGamesUserData.h"
#include "features/replay/ReplayShotData.h"
#include "models/GlobalGameData.h"
#include "play/modes/HoleGameMode.h"
#include "play/modes/ShotAnalytics.h"

namespace Game {

class LuckyShotRingsController;
class PostShotState;
class ProfilePicController;
class WaitForShotConfirmationState;

// The base of both small games. The player shoots at rings around a pin, always from the same place, and the
// server gives a reward for the ring in which the ball comes to rest. A won ring leaves the board; when all are
// won, they come back.
//
//     play screen → shot → flight → (until the server has answered) → message → (reward) → play screen
//
// Clubs and balls are lent to the player. The server updates the remaining shots and the won rings in the player's
// document before its answer arrives. So this class notes whether a shot is free when it is taken.
class MiniGameModeDriver : public HoleGameMode {
public:
    void onBack() override;  // asks first
    void exitMode() override;

    void gotoBallFlightState() override;

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void afterLoad() override;
    static void describe(Fields<MiniGameModeDriver>& f);

protected:
    // The words in which the two small games differ.
    struct Words {
        const char* rings;                  // the rings' blueprint
        const char *exitQuestion, *missed;  // keys of the file "game"
        const char *freeShot, *paidShot;    // in the words of analytics
        const char* location;               // where its rewards are opened, for analytics
    };
    explicit MiniGameModeDriver(const Words& words) : words(words) {}

    // --- what each game knows
    virtual const MiniGameEventConfig& config() const = 0;
    virtual int maxTargetRings() const = 0;
    virtual const MiniGameShots& shots() const = 0;  // the player's, as the server last sent them
    virtual std::optional<MiniGameReward> promisedReward(int ringIndex, MiniGameShotType shotType) const = 0;
    virtual Promise<std::optional<RewardedItem>> sendShot(std::optional<int> ringIndex, const ReplayShotData& shot) = 0;
    virtual void gotoPlayShotScreen() = 0;  // the next turn begins

    // --- before the load
    void playWithLent(const Map<std::string, GlobalGameData::ClubLevels>& clubs,
                      const Map<std::string, std::shared_ptr<BallProgressionItem>>& balls);

    // --- a turn
    void resetTargetRings(std::optional<float> edgeWidth = {}, std::optional<float> bloomIntensity = {});
    void placeRings();  // around the golfer's hole
    void noteShotTaken();
    void gotoPostShotState();
    void postShotFlow();                // updates the rings, tells analytics, and begins the next turn
    virtual void tellEndOfShot();       // to the analytics
    virtual Vec3 restingPlace() const;  // of the shot that has been simulated
    const char* shotName() const { return isFreeShot ? words.freeShot : words.paidShot; }
    int lastRingCleared() const { return ringReached.value_or(-1); }  // -1 for none, as the play screen takes it

    // The panels of the mode slide in before a shot, and out when the ball flies.
    enum class Gui { hidden, shown };
    void showGUI(Gui gui);
    void addToGUI(Component* piece, Vec2 away);  // units by which it slides out; without a piece nothing happens

    void createGameStates() override;
    void handleGameStateDone(GameState& state) override;
    void handleGameStateChanged(GameState* from, GameState& to) override;
    void leave() override;

    Ref<Element> hudRect;
    Ref<Node> exitButton;
    Ref<PostShotState> postShotState;
    Ref<WaitForShotConfirmationState> waitForShotConfirmationState;
    Ref<LuckyShotRingsController> rings;
    ShotLies lies;
    std::optional<int> ringReached;  // won by the last shot
    bool isFreeShot = false;         // the present shot, or else the last one
    bool boardCleared = false;       // the shot won the last ring on it

private:
    void setUserImage();
    void submitShot();
    void handleAnswer(const std::optional<RewardedItem>& won);
    void showRewardedItem();
    void ringDisplayCheck();

    const Words words;
    Ref<ProfilePicController> userProfile;
    bool shotTakenCommandBusy = false;  // the server has not answered yet
    std::optional<RewardedItem> lastShotRewardedItem;
    std::set<std::string> ownedBefore;  // clubs and balls before the shot: all others are new

    struct Piece {
        Ref<Element> element;
        Vec2 away;
    };
    std::vector<Piece> gui;
    void placeGUI(float away);  // 0: in sight
    float guiAway = 1;
    Tween guiSlide;
};

}
