#pragma once
#include "camera/InputPanZoomRotate.h"
#include "engine/interface/Label.h"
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

// Shows the typed text in several typefaces, to see which of them lacks a character.
class TestEmojiController final : public UIScreen {
public:
    void handleInput(const std::string& text);
    static void describe(Fields<TestEmojiController>& f);

private:
    std::vector<Ref<Label>> outputFields;
};

// Lets fingers move the camera on its node, to try out InputPanZoomRotate.
class PanZoomRotateTest final : public Component {
public:
    static constexpr float leastField = 10, mostField = 100;  // degrees

    Ref<InputPanZoomRotate> input;
    Ref<engine::Camera> camera;

    void created() override;
    void lateUpdate() override;
    void destroyed() override;
};

}
