/*
 * Shows a stage's points and animates new points being added to them. started() notes where the
 * flying label rests and hides it. updatePointsUI() then sends that label from its resting place
 * to the total, and once it lands, the sequence's completion hides it again and starts the count.
 * One sequence member is shared by successive updates, so a new one first ends the one before.
 */
#include "features/battles/BattlePointsUIController.h"

#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "features/battles/BattleModeEvents.h"
#include "presentation/audio/GameSoundManager.h"
#include "ui/widgets/UIUtil.h"

namespace Game {

static const ComponentClass<BattlePointsUIController> battlePointsClass("BattlePointsUIController");

static constexpr Seconds flightBegins = 0.5s, comes = 0.2s, flies = 1s, counts = 0.5s;
static constexpr float sizeAtTheEnd = 0.55f;

void BattlePointsUIController::describe(Fields<BattlePointsUIController>& f) {
    f("pointsField", &BattlePointsUIController::pointsField);
    f("pointsFieldAnim", &BattlePointsUIController::pointsFieldAnim);
}

void BattlePointsUIController::started() {
    // Must be read before the first flight, because a flight leaves the label at the total's
    // position.
    startOfFlight = Element::on(pointsFieldAnim->node()).anchoredPosition();
    pointsFieldAnim->setAlpha(0);
}

static std::string textOf(std::string quantity) {
    return translate("battle", "ingame-points-popup", {{"quantity", std::move(quantity)}});
}

void BattlePointsUIController::setPointsUI(int stagePoints) {
    pointsField->setText(textOf(toText(stagePoints, NumberFormat::Thousands)));
}

Promise<> BattlePointsUIController::updatePointsUI(int targetStagePoints, int stagePoints) {
    // With nothing to add, no event goes out and a flight already under way is left alone.
    if (targetStagePoints == stagePoints) return Promise<>::resolved();
    BattlePointsUpdateEvent event;
    event.targetStagePoints = targetStagePoints, event.stagePoints = stagePoints;
    eventBus().Publish(event);
    pointsTween.finish();
    const Promise<> counted("the points of a stage");
    // Going from 1200 to 1350, the flying label reads 150, while the count later runs from 1200 to
    // 1350.
    pointsFieldAnim->setText(toText(targetStagePoints - stagePoints, NumberFormat::Thousands));
    Label& flying = *pointsFieldAnim;
    Element& place = Element::on(flying.node());
    // Read anew for each flight, so the label still lands on the total if that has moved since
    // started().
    const Vec2 header = Element::on(pointsField->node()).anchoredPosition();
    const auto size = [&flying](float scale) { flying.node().setLocalScale(Vec3(scale)); };
    pointsTween = Sequence();
    // The fade runs from 0.5 s to 0.7 s, the move and the shrinking from 0.5 s to 1.5 s. Position
    // and scale start from fixed values, which undoes what the last flight left behind.
    pointsTween.at(flightBegins, tween(this, 0.0f, 1.0f, comes, [&flying](float alpha) { flying.setAlpha(alpha); }))
        .at(flightBegins,
            tween(this, startOfFlight, header, flies, [&place](Vec2 at) { place.setAnchoredPosition(at); })
                .ease(Ease::inCubic))
        .at(flightBegins, tween(this, 1.0f, sizeAtTheEnd, flies, size).ease(Ease::inCubic))
        .cue(this, flightBegins, [] { GameSoundManager::play(SoundClipTypes::Golf_GP_Royale_PointsAdded); })
        .onRealTime();
    pointsTween.onComplete(this, [this, counted, targetStagePoints, stagePoints] {
        pointsFieldAnim->setAlpha(0);
        // Passing "{0}" as the quantity gives the translated phrase with a placeholder where the
        // changing number belongs.
        UIUtil::tweenBetweenValues(stagePoints, targetStagePoints, counts, *pointsField, textOf("{0}"));
        counted.resolveIfPending();
    });
    return counted;
}

}
