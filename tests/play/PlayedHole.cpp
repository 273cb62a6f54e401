/*
 * Puts a player with beginner's clubs and the basic ball on a hole, all from the project's game
 * data. The constructor builds the managers first and the player after them. teeUp or putBall then
 * places the ball and makes a new first aim, which aimAt can change.
 */
#include "PlayedHole.h"

namespace Game {

PlayedHole::PlayedHole() {
    Node& managers = Node::create("play managers");
    managers.add<EventHub>();
    managers.add<ServiceLocator>();
    setups = managers.add<ShotSetupManager>();
    player = Node::create("player").add<Golfer>();
    player->ball = Ball::createDefaultBall();
    player->inventoryBall = std::make_shared<InventoryBall>();
    player->inventoryBall->ballId = "basic";
    player->inventoryBall->config = data().ballProgressionConfig.at("basic");
    player->clubBag = ClubFactory::createClubBag(beginnersBag(), *player);
}

const GlobalGameData& PlayedHole::data() {
    // Read and parsed on the first call, then shared by all later ones.
    static const auto all = fromJson<GlobalGameData>(assembleGameData(Folder("content/gamedata")));
    return all;
}

Inventory PlayedHole::beginnersBag() {
    Inventory inventory;
    InventoryBag& bag = inventory.bags.emplace_back();
    for (const auto& [id, levels] : data().clubProgressionConfig) {
        // The first level decides whether a club belongs in the bag, and is also the config it
        // gets.
        if (levels.front()->cardType != CardType::beginner) continue;
        auto club = std::make_shared<InventoryClub>();
        club->clubId = id;
        club->level = 1;
        club->config = levels.front();
        inventory.clubs[id] = club;
        bag.selectedClubIds.insert(id);
    }
    return inventory;
}

void PlayedHole::teeUp(int tee, int pin) {
    // The flag comes first, since it sets the pin read in the next line; the ball is placed before
    // the setup, which starts from its position.
    hole().PlaceFlagAtPin(pin, &Node::create("flag"));
    player->ball->holePosition = hole().CurrentPin()->position();
    player->ball->placeBallAtPosition(hole().Tees[std::size_t(tee)]->position());
    player->shotSetupData->IsTeeShot = true;
    setups->setupInitialShot(*player, player->ball->position(), false, false);
}

void PlayedHole::putBall(const Vec3& place) {
    player->ball->placeBallAtPosition(place);
    setups->setupInitialShot(*player, player->ball->position(), false, false);
}

void PlayedHole::aimAt(const Vec3& place) {
    player->shotSetupData->aimPosition = computePositionOnGround(place);
    // Chooses the club for the new aim, so it follows the line above.
    setups->autoSelectClubAndSwingType(*player, false, false);
}

}
