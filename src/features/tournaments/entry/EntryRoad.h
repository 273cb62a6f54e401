#pragma once
#include "features/tournaments/entry/RoundOffer.h"
#include "features/tournaments/entry/TournamentEnterModalController.h"
#include "ui/widgets/DownloadBarController.h"

namespace Game {

// Leads the player from a press on a button to the first tee, or back to the ball of a round that waits. It is a member
// of the screen with the buttons, and ends with it. While it is under way, other presses do nothing.
class EntryRoad : public Object {
public:
    static constexpr const char* lockKey = "PLAY_TOURNAMENT_LOCK";
    enum class Payment { Usual, Tickets };

    // The bar shows the download of the holes. The element around it, `whileDownloading`, is only visible during that.
    void setup(TournamentInfoPointer tournament, DownloadBarController& downloadBar, Node& whileDownloading);

    void enter(const DivisionOf<TournamentConfigItem>& division, Payment payment);
    void restart(const DivisionOf<TournamentConfigItem>& division);  // the round under way, or one that is complete
    bool isUnderWay() const { return underWay; }
    Event<> changed;  // it has begun or ended

private:
    RoundOffer offer() const { return RoundOffer::of(*tournament, division); }
    std::optional<CurrencyPrice> feeOf(const RoundOffer& offer) const;  // none: it is free
    void begin();
    void end();
    bool refuses(RoundOffer::Refusal refusal);
    Promise<> fetchHoles();
    void resume();
    void beginAnew();
    void confirm();
    void pay(bool usingMasteryPin);
    void play(bool usingMasteryPin, const CurrencyPrice& fee);
    void toTheTee();
    void fail(const Failure& failure);

    TournamentInfoPointer tournament;
    DivisionOf<TournamentConfigItem> division;
    Payment payment = Payment::Usual;
    Ref<DownloadBarController> downloadBar;
    Ref<Node> whileDownloading;
    bool underWay = false;
};

}
