#pragma once
#include "engine/interface/Label.h"
#include "ui/views/UIScreen.h"

namespace Game {

// A view that takes as long to come and to go as one wants, or fails. Its colour says how far it is.
class UIUnitTestScreenController final : public UIScreen {
public:
    struct LoadData {
        float loadTime = 0, unLoadTime = 0;  // seconds
        float failTime = 0;                  // until it fails; 0: it comes
        std::string message{};
    };

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void afterLoad() override;
    void beginUnload(const ViewPromise& unloadPromise) override;
    static void describe(Fields<UIUnitTestScreenController>& f);

private:
    float loadTime = 0, unLoadTime = 0, failTime = 0;  // for who brings no data
    Ref<Graphic> background;
    Color loadingColor, readyColor, unloadingColor;
    Ref<Label> messageField;
    LoadData loadData;
};

}
