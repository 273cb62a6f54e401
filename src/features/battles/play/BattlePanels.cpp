/*
 * Fills the labels with translated texts and fades the whole group in and out, together with its
 * response to input. Writing and showing are independent: beginStage and writeShots change only
 * texts and one container, so they may run while the group is hidden.
 */
#include "features/battles/play/BattlePanels.h"

#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"

namespace Game {

static const ComponentClass<BattlePanels> battlePanelsClass("BattlePanels");

static constexpr Seconds fadeTime{0.18};

void BattlePanels::describe(Fields<BattlePanels>& f) {
    f("canvasGroup", &BattlePanels::canvasGroup), f("roundField", &BattlePanels::roundField);
    f("totalShotsField", &BattlePanels::totalShotsField), f("lowestShotField", &BattlePanels::lowestShotField);
    f("topShotHeaderContainer", &BattlePanels::topShotHeaderContainer);
}

void BattlePanels::beginStage(const std::string& division, const std::string& round) {
    roundField->show({division, round});
}

void BattlePanels::writeShots(int shots, int mostShots, int lowest) {
    topShotHeaderContainer->setActive(mostShots > 0);
    const auto number = [](int value) { return toText(value, NumberFormat::Thousands); };
    totalShotsField->setText(
        translate("battle", "ingame-shots-taken", {{"shotCount", number(shots)}, {"maxShots", number(mostShots)}}));
    lowestShotField->setText(translate("battle", "ingame-lowest", {{"quantity", number(lowest)}}));
}

void BattlePanels::show(bool isWanted) {
    // The exchange stores the new wish and compares it with the old one, so a repeated call starts
    // no second fade.
    if (std::exchange(isShown, isWanted) == isWanted) return;
    canvasGroup->fadeTo(isWanted ? 1 : 0, fadeTime);
    // Input switches at once, not after the fade, so a group that is still fading out takes no
    // more clicks.
    canvasGroup->interactable = canvasGroup->blocksRaycasts = isWanted;
}

}
