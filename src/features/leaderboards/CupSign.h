#pragma once
#include "assets/WebImage.h"
#include "engine/interface/Label.h"

namespace Game {

// The logo of the cup in which the player is, on what brings points there. In a window that confirms an entry it also
// says so in words, and then it says the opposite, too. Without a cup it is hidden.
class CupSign : public Component {
public:
    void show(bool isCounted, Instant end);  // of the round; what ends after the cup brings no points
    static void describe(Fields<CupSign>& f);

private:
    Ref<WebImage> logo;
    Ref<Label> says;
};

}
