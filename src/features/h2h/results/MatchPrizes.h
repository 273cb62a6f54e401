#pragma once
#include "engine/interface/Group.h"
#include "engine/interface/Label.h"
#include "features/h2h/results/MatchGains.h"
#include "features/store/MysteryBoxSlotApi.h"
#include "ui/widgets/SpawnedObjects.h"

namespace Game {

// The pin and the bag that a match has brought, one after the other in the same place. Then bags can be opened there.
class MatchPrizes final : public Component {
public:
    void remember();  // which bags there are: call this before the reward is claimed
    // The chest and the slots hold what was won already. They are shown without it until its turn comes.
    void hold(const H2HMatchSessionPointer& finished, const h2HRewardsDefn* reward);
    void bring(Seconds after);
    static void describe(auto& f) {
        using M = MatchPrizes;
        f("pinsPart", &M::pinsPart), f("pinsLabel", &M::pinsLabel), f("pinChest", &M::pinChest);
        f("bagPart", &M::bagPart), f("bagLabel", &M::bagLabel), f("slots", &M::slots), f("touches", &M::touches);
        f("bagFlight", &M::bagFlight), f("bagPlace", &M::bagPlace);
    }

private:
    void bringPin();
    void bringBag();
    void offerBags();

    H2HMatchSessionPointer match;
    Ref<CanvasGroup> pinsPart, bagPart;
    Ref<Label> pinsLabel, bagLabel;
    Ref<PinChestApi> pinChest;
    bool isPinChestFull = false;  // it was before the match
    std::vector<Ref<MysteryBoxSlotApi>> slots;
    std::set<int> slotsBefore;      // that had a bag before the match
    Ref<MysteryBoxSlotApi> newBag;  // looks empty until the bag has arrived
    bool isBagOffered = false;      // a tap on one starts it
    Ref<CanvasGroup> touches;       // on the slots
    Ref<UISpawnedObjectOrigin> bagFlight;
    Ref<Element> bagPlace;  // where the flight ends
};

}
