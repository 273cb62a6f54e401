#pragma once
#include "ui/modals/AskInWindow.h"
#include "ui/views/Window.h"

namespace Game {

// The two questions that lead to a rating: whether the player likes the game, and whether they want to say so in the
// store.
enum class PreRateUsChoice { YES, NO };
class PreRateUsModalController : public ChoiceModal<PreRateUsChoice> {
public:
    void OnYes() { answer(ChoiceType::YES); }
    void OnNo() { answer(ChoiceType::NO); }
    static void describe(Fields<PreRateUsModalController>& f);
};
inline constexpr Window<PreRateUsModalController::LoadData> preRateUsModal{"Blueprints/Modals/PreRateUsModal"};

enum class RateUsChoice { NO_THANKS, MAYBE_LATER, RATE_NOW };
class RateUsModalController : public ChoiceModal<RateUsChoice> {
public:
    void rateNow();  // opens the store's page
    void maybeLater() { answer(ChoiceType::MAYBE_LATER); }
    void noThanks() { answer(ChoiceType::NO_THANKS); }
    static void describe(Fields<RateUsModalController>& f);
};
inline constexpr Window<RateUsModalController::LoadData> rateUsModal{"Blueprints/Modals/RateUsModal"};

}
