#pragma once
#include "../../account/SkipTutorial.h"
#include "../../features/h2h/SentShot.h"
#include "FingerGolf.h"
#include "account/UserServiceApi.h"
#include "core/time/TimeUtil.h"
#include "features/battles/BattleServiceApi.h"
#include "features/equipment/InventoryServiceApi.h"
#include "features/h2h/H2HServiceApi.h"
#include "features/matches/MatchServiceApi.h"
#include "features/tournaments/TournamentServiceApi.h"
#include "models/GameDataServiceApi.h"
#include "net/LocalGame.h"

namespace Game {

// The client keeps each command on its device until it is answered: on a disk, that takes most of a month's time.
struct FolderInMemory {
    FolderInMemory();
    ~FolderInMemory();
    std::filesystem::path path;  // none where the machine has no such place
};

// A player who comes in each evening, with the services alone, and plays what there is. They send what the game modes
// send after touches. A stroke takes no time on the server's clock; `minutes` is what it takes people.
struct MonthPlayer : private FolderInMemory, LocalGame {
    // How long these take people, in seconds.
    static constexpr double aStroke = 18, untilTheFirstAim = 17, betweenHoles = 8, results = 10;

    explicit MonthPlayer(const Fingers& fingers, std::uint64_t seed = 1);

    void comeBack(Instant when);  // with a new run of the game; claims whatever waits

    User& user() { return *getService<UserServiceApi>().getUser(); }
    const GlobalGameData& data() { return *getService<GameDataServiceApi>().getCachedGlobalGameData(); }
    std::int64_t coins() { return user().globalProgress->virtualCoins; }
    std::int64_t gems() { return user().globalProgress->premium; }
    int highestTour() { return getService<H2HServiceApi>().getHighestTourUnlocked(user()); }
    void claimAll();

    // The tour on which the game puts the flag; 0 if the player cannot pay for it.
    int offeredTour();
    FingerGolf::Golfer golfer(int needleSpeed);  // with the present clubs; percent
    float restsAt();                             // feet from the cup, of a single shot in calm air

    struct MatchEnd {
        std::optional<bool> hasWon;  // none of a tie
        bool isAfterTieBreaker = false;
        std::string opponentId;
    };
    enum class Against { Anybody, TheSameAgain };  // the second one: "Rematch" on the last match's results
    MatchEnd playMatch(int tour, Against whom = Against::Anybody);
    // Plays the series' running tournament, in the player's own division. False if there is none for them, or not at
    // this price.
    bool playRound(const std::string& series, std::int64_t mostCoins);

    struct BattleEnd {
        DivisionType division{};
        int place = 0;
    };
    // Plays the series' next battle, in the player's own division. None if they have no ticket for it, or would have to
    // pay more coins.
    std::optional<BattleEnd> playBattle(const std::string& series, std::int64_t mostCoins);

    std::shared_ptr<const TournamentScheduleUpdatedEvent::Schedule>
    schedule();  // of tournaments; none before the first
    // None when the series has ended.
    BattleInfoPointer nextBattle(const std::string& series);

    template <class T>
    std::optional<T> answerTo(const Promise<T>& asked) {
        asked.catchError(&listener, [](const Failure&) {});
        runUntil([&] { return !asked.isPending(); }, 60);
        return asked.isResolved() ? std::optional(asked.value()) : std::nullopt;
    }

    const Fingers& fingers;
    float windMadeUpFor = 0.5f;
    bool isHoldingBack = false;  // loses matches on purpose
    engine::Random chance;
    double minutes = 0;
    std::map<DivisionType, std::vector<int>> overPar;  // of all rounds with nine holes

private:
    // Answers the referee of any match, until it is over.
    void playOut(const std::function<MatchSessionPointer()>& session, const std::function<int(int hole)>& strokesOn,
                 const std::function<float()>& feet);
    const MatchPlayer& asTheServerHasHim(const std::string& matchId);  // in a match or round

    FingerGolf golf;
};

}
