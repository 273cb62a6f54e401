#pragma once
#include "camera/InputPanZoomRotate.h"
#include "engine/interface/Label.h"
#include "ui/views/UILayer.h"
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

// Loads views into two layers and shows the result of each. Some of the views are slow or fail on purpose. Each press of
// the button begins another test.
class UIUnitTestController final : public UIScreen {
public:
    enum class UnitTest {
        NONE = -1,
        TEST_1_ALL_SUCCESS,
        TEST_2_TOP_FAIL,
        TEST_2_TOP_FAIL_FALLBACK  // begins by itself, when the view of the second test has failed
    };

    void onNextTest();
    void onBack();                      // goes back by one view in the lower layer
    Promise<> onBackButton() override;  // the same

    // The text field shows whether the view has loaded, or why not.
    static void loadViewInToLayer(UILayer& layer, Label& logField, const std::string& path, const ViewData& data);
    static void loadViewInToLayer(UILayer& layer, Label& logField, UIView& view, const ViewData& data);

    void afterLoad() override;
    static void describe(Fields<UIUnitTestController>& f);

private:
    void testSuccess();
    void testFailureWithFallback();
    void tellThatAllIsDone();
    Ref<Label> logFieldTop, logFieldBottom;
    Ref<UILayer> topLayer, bottomLayer;
    Ref<UIView> bottomView1, bottomView2;       // there from the start
    UnitTest currentUnitTest = UnitTest::NONE;  // the one that begins next
};

}
