#pragma once
#include "engine/interface/Button.h"
#include "engine/interface/Label.h"

namespace engine {

struct InputEvent;

enum class TextKind { any, oneLine, number, email, password };

// A field to write in. While it has the focus, what is typed goes there and its caret shows. One of the kind `any` has
// several lines: Enter begins another, and what is too long for the field scrolls under its caret.
class TextField : public Pressable, public ClickHandler, public DragHandler {
public:
    Event<std::string> onValueChanged;
    Event<std::string> onSubmit;   // Enter, or the keyboard's done
    Event<std::string> onEndEdit;  // the focus went away, also after Enter

    Ref<Label> label, hint;  // of what is written, and what shows while nothing is
    Ref<Element> caret;      // a thin bar, placed beside the letters
    Ref<Element> chosen;     // stretches over the letters that are chosen, behind them
    Ref<TextField> next;     // where Enter and Tab go on; otherwise writing ends there
    TextKind kind = TextKind::oneLine;
    int mostCharacters = 0;  // 0: any number

    std::string text() const { return encodeUtf8(written); }
    void setText(std::string_view text);
    void setTextSilently(std::string_view text);
    bool isWriting() const { return hasFocus; }
    // A sentence about what is wrong with it, shown until the player goes on writing.
    const std::string& error() const { return complaint; }
    void setError(std::string sentence);
    Event<> noticeChanged;  // for its look: writing began or ended, or there is another error
    void focus();
    void leave();

    void pointerClicked(PointerEvent& event) override;
    void dragBegan(PointerEvent&) override {}
    void dragged(PointerEvent& event) override;
    void dragEnded(PointerEvent&) override {}
    void created() override;
    void disabled() override;
    void update() override;
    static void describe(Fields<TextField>& f);

private:
    void handle(const InputEvent& event);
    void endWriting();
    void moveTo(std::size_t place) { at = mark = place, show(); }
    std::size_t lineAway(int lines) const;
    enum class LineEnd { First, Last };
    std::size_t endOfLine(LineEnd end) const;
    void showText();
    void follow(const Label::Stretch& place);
    void showChosen();
    Element& chosenOn(std::size_t line);
    void goOn();
    void insert(std::u32string_view letters);
    void erase(std::size_t first, std::size_t end);
    void changed();
    void show();
    void placeCaret(const PointerEvent& event);

    std::u32string written, composing;     // the second one stands at the caret until the input method is done with it
    std::vector<Ref<Element>> moreChosen;  // like `chosen`, for further lines
    std::string complaint;
    std::size_t at = 0, mark = 0;  // the caret; what is chosen lies between the two
    bool hasFocus = false;
    double lastMove = 0;
};

}
