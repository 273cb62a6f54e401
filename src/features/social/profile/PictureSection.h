#pragma once
#include "assets/WebImage.h"
#include "engine/interface/Button.h"
#include "engine/interface/ScrollView.h"
#include "ui/views/UIScreen.h"
#include "ui/views/Window.h"

namespace Game {

// Shows a photo below a square window. The player moves and enlarges it until the window shows what they want.
class PictureSectionModal final : public UIScreen {
public:
    struct LoadData {
        Texture2D photo;
        int size = 0;               // of the result: points on each side
        Promise<Texture2D> result;  // none when the player gave up
    };
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void afterLoad() override;
    void destroyed() override;
    static void describe(Fields<PictureSectionModal>& f);

private:
    Rect section() const;  // the part in the window, in shares of the photo; 0,0 is its lower left corner
    void enlarge(float times);
    void take();

    Ref<ScrollView> view;
    Ref<WebImage> photo;
    Ref<Slider> slider;
    LoadData loadData;
};
inline constexpr Window<PictureSectionModal::LoadData> pictureSectionModal{"Blueprints/Modals/PictureSectionModal"};

}
