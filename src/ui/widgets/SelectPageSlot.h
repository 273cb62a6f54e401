#pragma once
#include "engine/blueprint/Blueprint.h"
#include "engine/interface/Label.h"

namespace Game {

using namespace engine;

// Shows the page as "2 / 5", with a dot for each page.
class SelectPageSlot : public Component {
public:
    Ref<Label> pageLabel;
    Ref<Node> pageIndicators;    // the row of dots
    BlueprintRef pageIndicator;  // one dot
    Color currentPageColor = Palette::brass, otherPageColor = Palette::sand;

    void setData(int pageIndex, int numPages);
    static void describe(Fields<SelectPageSlot>& f);

private:
    std::vector<Ref<Graphic>> indicators;
};

}
