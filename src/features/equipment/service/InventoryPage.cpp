/*
 * Handles on the server a player's choice of ball. The id goes into the selected bag of the
 * player's document and also into the sideband, from which the client updates its own copy.
 */
#include "features/equipment/service/InventoryService.h"
#include "server/GameServer.h"

namespace Game {

namespace {

// What a player has chosen to play with stands in his document.
class InventoryPage : public ServerPage {
public:
    explicit InventoryPage(GameServer& server) {
        server.on<SelectBallCommand>([](ServerCall& call, const SelectBallCommand::Params& params) {
            auto& inventory = call.player.change<User>().inventory;
            const auto* ball = inventory ? inventory->balls.get(params.ballId) : nullptr;
            // Covers a missing inventory, an unknown id and an entry without a ball. The bag is
            // not touched before this check.
            if (!ball || !*ball) throw ServerRefusal("BALL_NOT_OWNED");
            inventory->selectedBag().selectedBallId = params.ballId;
            // Keyed by the bag's index, as the client looks up the bag by it.
            call.sideband().updatedSelectedBallIds.emplace()[inventory->selectedBagIndex] = params.ballId;
            return Empty();
        });
    }
};
const ServerPageClass<InventoryPage> inventoryPage;

}

}
