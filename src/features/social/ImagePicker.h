#pragma once
#include "assets/StreamedAssets.h"
#include "engine/world/Component.h"

namespace Game {

// Takes a picture from the device: the player chooses a file and the part of it, and the result is 256 points wide.
class ImagePicker : public Component {
public:
    static constexpr int size = 256;
    Promise<Texture2D> pickUserImage();  // none when the player gave up or was told that it failed
    // For a club's logo. A notice first tells the player what is allowed. The promise is rejected when the player has
    // chosen no picture, and never settles when they close that notice.
    Promise<Texture2D> pickClubImage();

private:
    enum class For { User, Club };
    Promise<Texture2D> pick(For purpose);
    void tellFailure(For purpose);
};

}
