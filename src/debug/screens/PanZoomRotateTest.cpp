/*
 * Lets gestures drive a camera while a test screen is open. The screen remembers the camera's
 * field, switches off its CameraBrain and adds a PanZoomRotateTest, which brings its own input
 * component and applies what that reports in each late update. Closing undoes these steps.
 */
#include "debug/screens/PanZoomRotateTest.h"

#include "engine/interface/Label.h"
#include "engine/picture/VirtualCamera.h"
#include "ui/views/ViewExample.h"

namespace Game {

static const ComponentClass<PanZoomRotateTest> panZoomRotateTestClass("PanZoomRotateTest");

void PanZoomRotateTest::created() {
    input = node().add<InputPanZoomRotate>();
    camera = node().get<engine::Camera>();
    input->cameraContext = camera;
    input->sparesInterface = false;  // needed because its own screen covers everything
}

void PanZoomRotateTest::lateUpdate() {
    if (!camera || !input) return;
    // Multiplying on the right turns the camera about its own forward axis, whichever way it
    // looks.
    node().setRotation(node().rotation() * glm::angleAxis(glm::radians(-input->rotationDelta), engine::forward));
    // The pan is a whole position that replaces the old one, unlike the turn and the zoom, which
    // are added as changes.
    if (input->panPosition) node().setPosition(*input->panPosition);
    // A positive zoom narrows the field: 12 with a change of 5 would be 7 and is held at 10.
    camera->field = std::clamp(camera->field - input->zoomDelta, leastField, mostField);
}

void PanZoomRotateTest::destroyed() {
    // The input is a component of its own on the camera's node and would otherwise stay there.
    if (input) input->destroy();
}

namespace {

// Takes over the screen's camera from its usual controller while this is open.
class PanZoomRotateScreen final : public UIScreen {
public:
    void afterLoad() override {
        UIScreen::afterLoad();
        engine::Camera* camera = engine::Camera::main();
        // Leaves `test` empty, by which closed() knows that there is nothing to undo.
        if (!camera) return note->setText("There is nothing to look at: open this on a hole.");
        brain = camera->node().get<CameraBrain>();
        field = camera->field;
        if (brain) brain->setEnabled(false);
        test = camera->node().add<PanZoomRotateTest>();
    }
    void closed() override {
        if (!test) return;
        // Has to come before the test is destroyed, because the camera is reached through it.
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
