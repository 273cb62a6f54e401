/*
 * Fills the labels and the picture from a club's config and keeps the club, so that the same one
 * isn't drawn again and hasClubInfo() can answer.
 */
#include "play/ui/ClubIndicator.h"

namespace Game {

static const ComponentClass<ClubIndicator> clubIndicatorClass("ClubIndicator");

void ClubIndicator::describe(Fields<ClubIndicator>& f) {
    f.optional("clubTypeLabel", &ClubIndicator::clubTypeLabel);
    f.optional("clubLevelLabel", &ClubIndicator::clubLevelLabel);
    f.optional("clubNameLabel", &ClubIndicator::clubNameLabel);
    f.optional("clubImage", &ClubIndicator::clubImage);
}

void ClubIndicator::setClubInfo(const std::shared_ptr<Club>& club) {
    const auto* config = club ? club->config() : nullptr;
    // Clubs count as the same by clubId alone. Null, or a club without a config, leaves the last
    // one on display.
    if (!config || (clubInfo && clubInfo->config() && clubInfo->config()->clubId == config->clubId)) return;
    clubInfo = club;
    if (clubTypeLabel) clubTypeLabel->setText(config->getClubTypeName());
    if (clubNameLabel) clubNameLabel->setText(config->getName());
    if (clubLevelLabel) clubLevelLabel->setText(std::to_string(club->inventoryClub->level));
    if (clubImage) clubImage->setResourceImageDefaultOnFail("Images/clubs/" + config->clubId);
}

}
