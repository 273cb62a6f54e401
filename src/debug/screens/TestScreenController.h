#pragma once
#include "ui/views/UIScreen.h"

namespace Game {

// A screen that waits for its data, and takes a leap when it comes.
class TestScreenController final : public UIScreen {
public:
    struct SomeData {};

    void dataUpdatedHandler(std::shared_ptr<SomeData> data);
    const std::shared_ptr<SomeData>& data() const { return someData; }

    using UIScreen::show;
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void show(const ViewPromise& showPromise, bool reverseAnimation) override;
    static void describe(Fields<TestScreenController>& f) { f.inherit<UIScreen>(); }

private:
    std::optional<Promise<>> fetchDataPromise;  // while there is none
    std::shared_ptr<SomeData> someData;
};

}
