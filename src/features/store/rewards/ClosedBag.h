#pragma once
#include "assets/WebImage.h"
#include "engine/interface/Element.h"
#include "engine/interface/Label.h"
#include "features/store/OpenMysteryRewards.h"

namespace Game {

// A bag that the player is about to open, and the things that look out of it.
class ClosedBag : public Component {
public:
    void show(const OpenMysteryRewardsLoadData& opened, int rewards);  // so many are in it
    void open();                                                       // the things fly up, and the bag sinks
    void remove();                                                     // at once
    static void describe(Fields<ClosedBag>& f);

private:
    Ref<Element> bagPicture, bagContent;
    Ref<WebImage> bagImage, contentImage;
    Ref<Label> bagTitle, insideLabel;
    Sequence opens;
};

}
