#pragma once
#include "features/minigames/MiniGameEvent.h"
#include "features/minigames/MiniGameShots.h"
#include "features/replay/ReplayShotData.h"
#include "models/GlobalGameData.h"
#include "play/modes/HoleGameMode.h"
#include "play/modes/ShotLies.h"

namespace Game {

class LuckyShotRingsController;
class PostShotState;
class ProfilePicController;
class WaitForShotConfirmationState;

// Under both small games: the player shoots at rings around a pin, always from the same place, and the server pays for
// the one in which the ball comes to rest. A won ring leaves the board; when all are won, they come back.
//
//     play screen → shot → flight → (until the server has answered) → message → (reward) → play screen
//
// Clubs and balls are lent. What the server says about shots left and rings won is in the player's document before its
// answer arrives: whether a shot was free is what was noted when it was taken.
class MiniGameModeDriver : public HoleGameMode {
public:
    void onBack() override;  // asks whether to leave
    void exitMode() override;

    void gotoBallFlightState() override;

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void afterLoad() override;
    static void describe(Fields<MiniGameModeDriver>& f);

protected:
    // What tells one small game from the other in words.
    struct Words {
        const char* rings;                  // their blueprint
        const char *exitQuestion, *missed;  // keys of the file "game"
        const char *freeShot, *paidShot;    // as analytics count them
        const char* location;               // where its rewards are opened, likewise
    };
    explicit MiniGameModeDriver(const Words& words) : words(words) {}

    // --- what the game itself knows
    virtual const MiniGameEventConfig& config() const = 0;
    virtual int maxTargetRings() const = 0;
    virtual const MiniGameShots& shots() const = 0;  // the player's, as the server said last
    virtual std::optional<MiniGameReward> promisedReward(int ringIndex, MiniGameShotType shotType) const = 0;
    virtual Promise<std::optional<RewardedItem>> sendShot(std::optional<int> ringIndex, const ReplayShotData& shot) = 0;
    virtual void gotoPlayShotScreen() = 0;  // the next turn begins

    // --- before the load
    // In place of the player's own: all of them, and no pins.
    void playWithLent(const Map<std::string, GlobalGameData::ClubLevels>& clubs,
                      const Map<std::string, std::shared_ptr<BallProgressionItem>>& balls);

    // --- a turn
    MiniGameShotType nextShotType() const;
    void resetTargetRings(std::optional<float> edgeWidth = {}, std::optional<float> bloomIntensity = {});
    void placeRings();  // around the golfer's hole
    void noteShotTaken();
    void gotoPostShotState();
    void postShotFlow();                // rings and analytics, then the next turn
    virtual void tellEndOfShot();       // to the analytics
    virtual Vec3 restingPlace() const;  // of the shot that has been worked out
    const char* shotName() const { return isFreeShot ? words.freeShot : words.paidShot; }
    int lastRingCleared() const { return ringReached.value_or(-1); }  // as the play screen takes it

    // The panels of the mode slide in before a shot and out with the ball.
    enum class Gui { hidden, shown };
    void showGUI(Gui gui);
    void addToGUI(Component* piece, Vec2 away);  // units by which it moves out; none is ignored

    void createGameStates() override;
    void handleGameStateDone(GameState& state) override;
    void leave() override;

    Ref<Element> hudRect;
    Ref<PostShotState> postShotState;
    Ref<WaitForShotConfirmationState> waitForShotConfirmationState;
    Ref<LuckyShotRingsController> rings;
    ShotLies lies;
    std::optional<int> ringReached;  // by the last shot
    bool isFreeShot = false;         // the shot under way, or the last one
    bool boardCleared = false;       // it won the last ring

private:
    void setUserImage();
    void submitShot();
    void handleAnswer(const std::optional<RewardedItem>& won);
    void showRewardedItem();
    void ringDisplayCheck();

    const Words words;
    Ref<ProfilePicController> userProfile;
    bool shotTakenCommandBusy = false;  // the server has not answered
    bool isRewardOpen = false;          // the next turn waits for its modal
    std::optional<RewardedItem> lastShotRewardedItem;
    std::set<std::string> ownedBefore;  // clubs and balls, when the shot was taken: all others are new

    struct Piece {
        Ref<Element> element;
        Vec2 away;
    };
    std::vector<Piece> gui;
    void placeGUI(float away);  // 0: shown
    float guiAway = 1;
    Tween guiSlide;
};

}
