#pragma once
#include "engine/async/Promise.h"
#include "engine/tween/Tween.h"
#include "features/store/MysteryBoxSlotApi.h"

namespace Game {

// Guides a new player through the first bag, on the screen that shows the player's bags. That screen has one of these:
//
//     lessons.emplace(*row);  // the node with the slots; each time that the screen has come, after all its news
//     lessons->ready().then(&*lessons, [this] { lessons->begin(); });
//
// After that it checks again whenever a popup has closed, until it is destroyed together with the screen.
class BagLessons : public Object {
public:
    explicit BagLessons(Node& slots) : slots(slots) {}

    // Resolves when there is something to teach, or when nothing is left to teach, or no bag is there to teach with.
    Promise<> ready();
    void begin();

private:
    using Slot = MysteryBoxSlotApi;
    void look();
    void lookSoon();
    bool canBegin() const;
    bool areAllEmpty() const;
    std::vector<Slot*> slotsInOrder() const;
    static std::shared_ptr<MysteryBoxEntry> bagIn(const Slot& slot);
    Slot* firstIn(MysteryBoxSlotState state) const;
    static void point(const char* step, Slot& slot);

    Ref<Node> slots;
    std::optional<Promise<>> waiting;
    Tween soon;
    bool isListening = false;
};

}
