/*
 * Fills one row of a club window with a single attribute, drawn as bars measured against the best
 * value for that club type. load stores the data and the scale, then refreshUI reads the club at
 * the player's level, writes the number, colours the bar and either sets its length at once or
 * lets it grow. currentValue and currentFilled remember what was last displayed, so a later call
 * can tell that a figure rose and where its bar has to start.
 */
#include "features/equipment/clubs/ClubInfoRow.h"

#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "core/text/NumberExtensions.h"
#include "engine/tween/MotionSetting.h"
#include "features/equipment/AttributeStats.h"
#include "models/GearAttributes.h"

namespace Game {

namespace {

const ComponentClass<ClubInfoRow> clubInfoRowClass("ClubInfoRow");
constexpr float leastShare = 0.09f;   // of a bar that is not empty: its round ends
constexpr float stripeLight = 0.09f;  // by which every other stripe is lighter

}

const InventoryServiceApi& clubRules() { return getService<InventoryServiceApi>(); }

Inventory& ClubPreviewData::inventory() const { return overrideInventory ? *overrideInventory : *player().inventory; }

OwnedClub ClubPreviewData::ownedOf(const std::string& clubId) const {
    return clubRules().getInventoryClub(inventory(), clubId);
}

// Looks the club up by its id, so a window opened with the level 1 entry shows level 5 if the
// inventory holds that. A null club stays null, and one the player lacks comes back as given.
std::shared_ptr<ClubProgressionItem> ClubPreviewData::atOwnLevel(
    const std::shared_ptr<ClubProgressionItem>& club) const {
    const OwnedClub owned = club ? ownedOf(club->clubId) : nullptr;
    return owned && owned->config ? owned->config : club;
}

void ClubInfoRow::describe(Fields<ClubInfoRow>& f) {
    using R = ClubInfoRow;
    f("clubAttribute", &R::clubAttribute), f.optional("growsToLeft", &R::growsToLeft);
    f("evenStatColor", &R::evenStatColor), f("betterStatColor", &R::betterStatColor);
    f("worseStatColor", &R::worseStatColor), f("valueLabel", &R::valueLabel), f.optional("labelField", &R::labelField);
    f("upgradeDiff", &R::upgradeDiff), f("upgradePotential", &R::upgradePotential);
    f("upgradeFill", &R::upgradeFill), f("currentFill", &R::currentFill), f("betterSign", &R::betterSign);
}

void ClubInfoRow::load(const ClubPreviewData& newData) {
    data = newData;
    // The scale must be known before isShown is asked: a zero hides the row and keeps refreshUI
    // from dividing by it.
    highestClubAttribute = data.club ? clubRules().getHighestClubAttribute(data.club->clubType, clubAttribute) : 0;
    node().setActive(isShown());
    if (labelField) labelField->setText(getLabelForClubAttribute(clubAttribute));
    if (isShown()) refreshUI(Show::AtOnce);
}

void ClubInfoRow::refreshUI(Show how) {
    const auto club = data.atOwnLevel(data.club);
    if (!club || !isShown()) return;
    currentValue = valueOf(*club, clubAttribute);
    valueLabel->setText(textOf(clubAttribute, *currentValue));
    refreshColors();
    const float share = *currentValue / highestClubAttribute;
    // While growing, upgradeFill and upgradePotential keep their old lengths; a later call with
    // another mode redraws them.
    if (how == Show::Growing) {
        upgradeDiff->node().setActive(false);
        return growTo(share);
    }
    // A tween still running would overwrite the length set here.
    growing.kill();
    currentFilled = share;
    setFillAmount(currentFill->element(), share);
    const auto last = club->highestLevelClubProgressionItem.lock();
    setFillAmount(*upgradePotential, (last ? valueOf(*last, clubAttribute) : *currentValue) / highestClubAttribute);
    showNextLevel(*club, how);
}

void ClubInfoRow::showNextLevel(const ClubProgressionItem& club, Show how) {
    const OwnedClub owned = data.ownedOf(club.clubId);
    const float next = getUpgradeValue(club);
    // With a value of 50, a next level of 60 and a best of 200, the bar reaches 0.3 and the label
    // tells a gain of 10.
    const bool canRise = owned && clubRules().isInventoryClubUpgradeableAndAffordable(*owned) && next > *currentValue;
    setFillAmount(*upgradeFill, canRise ? next / highestClubAttribute : 0);
    upgradeDiff->node().setActive(canRise);
    if (!canRise) return;
    upgradeDiff->setText("+" + toBigRoundedF(next - *currentValue, NumberFormat::Thousands));
    if (how == Show::Grown) upgradeDiff->setAlpha(0), upgradeDiff->fadeTo(1, barFillAnimationLength);
}

void ClubInfoRow::refreshColors() {
    if (!currentValue) return;
    const OwnedClub selected = clubRules().getSelectedClub(data.inventory(), data.club->clubType);
    auto other = selected ? selected->config : nullptr;
    // The club in play cannot be measured against itself, so it takes comparedToClub instead. With
    // neither, the difference is 0 and the even colour is used.
    if (selected && selected->clubId == data.club->clubId) other = data.atOwnLevel(data.comparedToClub);
    const float difference = other ? *currentValue - valueOf(*other, clubAttribute) : 0;
    const Color color = difference > 0 ? betterStatColor : difference < 0 ? worseStatColor : evenStatColor;
    currentFill->secondColor = mix(color, Color(1, 1, 1, 1), stripeLight);
    currentFill->setColor(color);
    currentFill->changed();
    betterSign->setActive(difference > 0);
}

float ClubInfoRow::getUpgradeValue(const ClubProgressionItem& club) const {
    const auto next = club.nextLevelClubProgressionItem.lock();
    return next ? valueOf(*next, clubAttribute) : 0;
}

// Compares the inventory with the figure last written, so it has to be asked before refreshUI
// replaces currentValue.
bool ClubInfoRow::hasStatImproved() const {
    const auto club = data.atOwnLevel(data.club);
    return club && currentValue && valueOf(*club, clubAttribute) > *currentValue;
}

void ClubInfoRow::setFillAmount(Element& bar, float percent) const {
    // A share of 0.04 is drawn as 0.09 and 1.2 as 1, while zero or less hides the bar. With
    // growsToLeft, 0.3 spans the anchors from 0.7 to 1.
    const float share = percent > 0 ? std::clamp(percent, leastShare, 1.0f) : 0;
    bar.node().setActive(share > 0);
    bar.setAnchors({growsToLeft ? 1 - share : 0, 0}, {growsToLeft ? 1 : share, 1});
    bar.setOffsets(Vec2(0), Vec2(0));
}

void ClubInfoRow::growTo(float percent) {
    growing.kill();
    growing = tween(this, currentFilled, percent, world().part<MotionSetting>().ofMove(barFillAnimationLength),
                    [this](float share) {
                        // Kept up to date at each step, so that a tween cut short is followed by
                        // one starting from the length on screen.
                        currentFilled = share;
                        setFillAmount(currentFill->element(), share);
                    })
                  .ease(Ease::outQuint)
                  .onRealTime();
}

}
