#pragma once
#include "engine/blueprint/Blueprint.h"
#include "ui/scrolling/MarqueText.h"
#include "ui/scrolling/MarqueeScroll.h"

namespace Game {

// A row of texts that crosses its scroll view as one block. Stands on that view, whose content is `at=left layout=row`.
class MarqueeScrollDrag : public MarqueeMotion {
public:
    MarqueeScrollDrag() : MarqueeMotion(2) {}

    BlueprintRef marqueeItemBlueprint;
    bool startAtEnd = true;  // comes in from the right; false: starts at the left edge

    MarqueeItem* addItem();  // the caller fills in its text
    // None stops the marquee.
    void setItems(std::optional<std::vector<Ref<MarqueeItem>>> newItems);
    const std::vector<Ref<MarqueeItem>>& getItems() const { return items; }
    void play(bool restart = false);

    void created() override;
    void started() override { cleanup(); }
    void update() override;
    static void describe(Fields<MarqueeScrollDrag>& f);

protected:
    void resetContent() override;
    void endOfScroll() override;

private:
    std::vector<Ref<MarqueeItem>> items;
    Ref<ScrollView> scrollRect;
};

}
