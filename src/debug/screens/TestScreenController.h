#pragma once
#include "ui/views/UIScreen.h"

namespace Game {

// A test screen that waits for its data, and jumps when the data arrive.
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
    std::optional<Promise<>> fetchDataPromise;  // while there are no data
    std::shared_ptr<SomeData> someData;
};

}
