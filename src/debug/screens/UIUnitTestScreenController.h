#pragma once
#include "engine/interface/Label.h"
#include "ui/views/UIScreen.h"

namespace Game {

// A test view that takes a given time to load and to leave, or fails. Its colour shows how far it is.
class UIUnitTestScreenController final : public UIScreen {
public:
    struct LoadData {
        float loadTime = 0, unLoadTime = 0;  // seconds
        float failTime = 0;                  // seconds until it fails; 0: it does not fail
        std::string message{};
    };

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void afterLoad() override;
    void beginUnload(const ViewPromise& unloadPromise) override;
    static void describe(Fields<UIUnitTestScreenController>& f);

private:
    float loadTime = 0, unLoadTime = 0, failTime = 0;  // used when it is opened without data
    Ref<Graphic> background;
    Color loadingColor, readyColor, unloadingColor;
    Ref<Label> messageField;
    LoadData loadData;
};

}
