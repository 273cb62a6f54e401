#pragma once
#include "engine/interface/Face.h"
#include "engine/interface/Replaced.h"
#include "engine/interface/TextField.h"

namespace engine {

// Shows on a text field's frame whether somebody writes there, whether what stands there is wrong, and whether it is
// closed.
class FieldLook final : public Component {
public:
    Ref<Face> face;
    Ref<Label> sentence;   // says what is wrong
    Ref<Element> warning;  // holds it, with a sign; there only then
    Color writingOutline, errorOutline, disabledOutline, disabledColor, disabledText;

    static void describe(Fields<FieldLook>& f);
    void created() override;
    void started() override { show(); }

private:
    void show();
    Replaced<Color> outlineColor, color, textColor;
    Replaced<float> outline;
};

}
