#pragma once
#include "../physics/course/Links.h"  // by its place: benchmarks use it too
#include "core/events/EventHub.h"
#include "core/services/ServiceLocator.h"
#include "models/GlobalGameData.h"
#include "play/input/ShotSetupManager.h"

namespace Game {

// A hole with a player on it who has a beginner's clubs and ball, all from the game's own data.
struct PlayedHole : Links {
    PlayedHole() {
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

    static const GlobalGameData& data() {
        static const auto all = fromJson<GlobalGameData>(assembleGameData(Folder("content/gamedata")));
        return all;
    }
    static Inventory beginnersBag() {
        Inventory inventory;
        InventoryBag& bag = inventory.bags.emplace_back();
        for (const auto& [id, levels] : data().clubProgressionConfig) {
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

    // On its tee, with the first aim of the hole.
    void teeUp(int tee = 0, int pin = 0) {
        hole().PlaceFlagAtPin(pin, &Node::create("flag"));
        player->ball->holePosition = hole().CurrentPin()->position();
        player->ball->placeBallAtPosition(hole().Tees[std::size_t(tee)]->position());
        player->shotSetupData->IsTeeShot = true;
        setups->setupInitialShot(*player, player->ball->position(), false, false);
    }
    // With another first aim, since no two lies are alike.
    void putBall(const Vec3& place) {
        player->ball->placeBallAtPosition(place);
        setups->setupInitialShot(*player, player->ball->position(), false, false);
    }
    void aimAt(const Vec3& place) {
        player->shotSetupData->aimPosition = computePositionOnGround(place);
        setups->autoSelectClubAndSwingType(*player, false, false);
    }

    Ref<ShotSetupManager> setups;
    Ref<Golfer> player;
};

}
