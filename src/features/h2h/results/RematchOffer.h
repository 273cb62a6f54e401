#pragma once
#include "engine/interface/Button.h"
#include "engine/interface/Label.h"
#include "features/h2h/H2HServiceApi.h"
#include "features/h2h/results/MatchResults.h"

namespace Game {

// The ways on from the results of a match: another one against the same opponent, which each of them may ask for or
// decline, or home.
class RematchOffer final : public Component {
public:
    void show(const H2HMatchSessionPointer& finished, const Ref<IMatchResults>& results, bool isCounted);
    void onRematch();
    void onExit();
    void decline();  // unless it is over: whoever leaves without a word wants no other match
    static void describe(auto& f) {
        f("button", &RematchOffer::button), f("label", &RematchOffer::label);
        f.method("onRematch", &RematchOffer::onRematch), f.method("onExit", &RematchOffer::onExit);
    }

private:
    enum class State {
        Over,      // nobody can ask for one, or not any more. The flag leads home
        Unwanted,  // the flag leads to a tour that has just opened; the opponent may still ask
        Open,
        Asked,  // by this player
    };
    void ask();
    H2HServiceApi::JoinedMatch request(CurrencyType currency);
    void handleFailure(const Failure& failure);
    void handleChatMessage(const H2HChatMessagesUpdatedEvent& event);

    State state = State::Over;
    H2HMatchSessionPointer match;
    Ref<IMatchResults> results;
    Ref<Button> button;
    Ref<Label> label;
};

}
