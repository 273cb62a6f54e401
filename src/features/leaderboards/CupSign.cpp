/*
 * Decides whether the cup's logo and its line of text appear for a round, from the player's active
 * entry and the time the round ends.
 */
#include "features/leaderboards/CupSign.h"

#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "features/leaderboards/CrestalCupUserData.h"
#include "models/User.h"

namespace Game {

static const ComponentClass<CupSign> cupSignClass("CupSign");

void CupSign::describe(Fields<CupSign>& f) {
    f("logo", &CupSign::logo);
    f.optional("says", &CupSign::says);
}

void CupSign::show(bool isCounted, Instant end) {
    const auto& cup = player().crestalCupUserData->activeEntry;
    // A round that ends at the very moment the cup does still counts.
    const bool isTooLate = cup && end > cup->endTime;
    // With a label the sign stays even when no points come, to say why; without one it shows only
    // where points count.
    node().setActive(cup && (says || (isCounted && !isTooLate)));
    if (!cup) return;
    // A round that does not count says so even if it is also too late.
    if (says)
        says->setText(translate("crestalCup", !isCounted  ? "awards-no-points"
                                              : isTooLate ? "awards-too-late"
                                                          : "awards-points"));
    if (!cup->logoImageUrl.empty()) logo->setImageUrl(cup->logoImageUrl).ifPossible();
}

}
