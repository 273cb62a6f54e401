#pragma once
#include "engine/async/Promise.h"
#include "engine/tween/Tween.h"
#include "features/store/MysteryBoxSlotApi.h"

namespace Game {

// Leads a new player through his first bag, from the screen that shows his bags. That screen has one of these:
//
//     lessons.emplace(*row);  // the node with the slots; each time that the screen has come, after all its news
//     lessons->ready().then(&*lessons, [this] { lessons->begin(); });
//
// From then on it looks again whenever a popup has closed, until it is destroyed as the screen goes.
class BagLessons : public Object {
public:
    explicit BagLessons(Node& slots) : slots(slots) {}

    // Resolves when there is something to teach, or nothing any more.
    Promise<> ready();
    void begin();

private:
    using Slot = MysteryBoxSlotApi;
    void look();
    void lookSoon();
    bool canBegin() const;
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
