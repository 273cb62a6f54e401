#pragma once
#include "features/tournaments/entry/RoundOffer.h"
#include "features/tournaments/entry/TournamentEnterModalController.h"
#include "ui/widgets/DownloadBarController.h"

namespace Game {

// The way from a press on a button to the first tee, or to the ball that waits. A member of the screen that has the
// buttons; it ends with it. One at a time: what is pressed meanwhile does nothing.
class EntryRoad : public Object {
public:
    static constexpr const char* lockKey = "PLAY_TOURNAMENT_LOCK";
    enum class Payment { Usual, Tickets };

    // The bar shows the holes on their way, within an element that is there only then.
    void setup(TournamentInfoPointer tournament, DownloadBarController& downloadBar, Node& whileDownloading);

    void enter(const DivisionOf<TournamentConfigItem>& division, Payment payment);
    void restart(const DivisionOf<TournamentConfigItem>& division);  // the round under way, or one that is complete
    bool isUnderWay() const { return underWay; }
    Event<> changed;  // it has begun, or has ended without leading away

private:
    RoundOffer offer() const { return RoundOffer::of(*tournament, division); }
    void begin();
    void end();
    bool refuses(RoundOffer::Refusal refusal);
    Promise<> fetchHoles();
    void resume();
    void beginAnew();
    void confirm();
    void pay(bool usingMasteryPin);
    void play(bool usingMasteryPin, CurrencyType currency);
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
