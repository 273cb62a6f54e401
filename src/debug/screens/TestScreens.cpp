#include "debug/screens/TestScreens.h"

#include "core/tasks/AutoPromiseTimer.h"
#include "engine/interface/Label.h"
#include "engine/picture/VirtualCamera.h"
#include "ui/views/ViewExample.h"

namespace Game {

static const ComponentClass<TestScreenController> testScreenControllerClass("TestScreenController");
static const ComponentClass<TestEmojiController> testEmojiControllerClass("TestEmojiController");
static const ComponentClass<PanZoomRotateTest> panZoomRotateTestClass("PanZoomRotateTest");
static const ViewExample testScreenExample("Screens/UIUnitTest/TestScreen", LayerType::Popups,
                                           [] { return ViewData(); });

static constexpr float dataComesAfter = 3;  // seconds
static constexpr Seconds leapTime{0.3};
static constexpr float leapScale = 1.2f;

void TestScreenController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                     const ViewData& restoreState) {
    fetchDataPromise.emplace("data of the test screen");
    addLoadDependency(*fetchDataPromise);
    AutoPromiseTimer::instance()->WaitFor(dataComesAfter).then(this, [this] {
        if (fetchDataPromise) dataUpdatedHandler(std::make_shared<SomeData>());
    });
    UIScreen::beginLoad(loadPromise, data, restoreState);
}

void TestScreenController::dataUpdatedHandler(std::shared_ptr<SomeData> data) {
    someData = std::move(data);
    if (auto awaited = std::exchange(fetchDataPromise, {})) awaited->resolve();
}

void TestScreenController::show(const ViewPromise& showPromise, bool) {
    beginShow();
    const auto scaleTo = [this](float from, float to) {
        return tween(this, from, to, leapTime, [this](float scale) { node().setLocalScale(Vec3(scale, scale, 1)); });
    };
    Sequence()
        .then(scaleTo(1, leapScale))
        .with(tween(this, 0.0f, 1.0f, leapTime, [this](float alpha) { canvasGroup->setAlpha(alpha); }))
        .then(scaleTo(leapScale, 1))
        .onRealTime()
        .onComplete(this, [this, showPromise] { showPromise.resolveIfPending(this); });
}

void TestEmojiController::describe(Fields<TestEmojiController>& f) {
    f.inherit<UIScreen>();
    f("outputFields", &TestEmojiController::outputFields);
    f.method("handleInput", &TestEmojiController::handleInput);
}

void TestEmojiController::handleInput(const std::string& text) {
    for (const auto& field : outputFields) field->setText(text);
}

namespace {

// An empty screen for trying out physics.
struct PhysicsPlaygroundScreenController final : UIScreen {
    static void describe(Fields<PhysicsPlaygroundScreenController>& f) { f.inherit<UIScreen>(); }
};
const ComponentClass<PhysicsPlaygroundScreenController> playgroundClass("PhysicsPlaygroundScreenController");
const ViewExample playgroundExample("Screens/PhysicsPlayground/PhysicsPlaygroundScreen", LayerType::Popups,
                                    [] { return ViewData(); });

}

// --- a camera that fingers move

void PanZoomRotateTest::created() {
    input = node().add<InputPanZoomRotate>();
    camera = node().get<engine::Camera>();
    input->cameraContext = camera;
    input->sparesInterface = false;  // needed because its own screen covers everything
}

void PanZoomRotateTest::lateUpdate() {
    if (!camera || !input) return;
    node().setRotation(node().rotation() * glm::angleAxis(glm::radians(-input->rotationDelta), engine::forward));
    if (input->panPosition) node().setPosition(*input->panPosition);
    camera->field = std::clamp(camera->field - input->zoomDelta, leastField, mostField);
}

void PanZoomRotateTest::destroyed() {
    if (input) input->destroy();
}

namespace {

// Takes over the screen's camera from its usual controller while this is open.
class PanZoomRotateScreen final : public UIScreen {
public:
    void afterLoad() override {
        UIScreen::afterLoad();
        engine::Camera* camera = engine::Camera::main();
        if (!camera) return note->setText("There is nothing to look at: open this on a hole.");
        brain = camera->node().get<CameraBrain>();
        field = camera->field;
        if (brain) brain->setEnabled(false);
        test = camera->node().add<PanZoomRotateTest>();
    }
    void closed() override {
        if (!test) return;
        test->camera->field = field;
        test->destroy();
        if (brain) brain->setEnabled(true);
    }
    static void describe(Fields<PanZoomRotateScreen>& f) {
        f.inherit<UIScreen>();
        f("note", &PanZoomRotateScreen::note);
    }

private:
    Ref<Label> note;
    Ref<PanZoomRotateTest> test;
    Ref<CameraBrain> brain;
    float field = 0;  // the camera's field before
};
const ComponentClass<PanZoomRotateScreen> panZoomRotateScreenClass("PanZoomRotateScreen");
const ViewExample panZoomRotateExample("Screens/UIUnitTest/PanZoomRotate", LayerType::Popups,
                                       [] { return ViewData(); });

}

}
