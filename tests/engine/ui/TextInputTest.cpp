/*
 * Checks how a text field takes typing, keys, taps, drags and composed text, and what it shows and
 * reports. The helpers feed input events and run a frame; then the tests look at the text, the
 * label that shows it, the caret and what EndEdit has written into Ended. SetUp() builds two
 * fields over a Catcher that takes the taps beside them, and such a tap ends the editing. Several
 * tests feed events without a frame between them, to check that their order is kept.
 */
#include "engine/input/Keyboard.h"
#include "engine/ui/TextInput.h"
#include "support/UiTest.h"

namespace {

using namespace engine;

class TextInputTest : public UiTest {
  protected:
    // Name covers 350 to 650 by 225 to 275 on the screen, so a tap at 500, 250 hits it and one at
    // 10, 10 the Catcher, which comes first and so lies behind the fields. EndEdit is watched for
    // Name alone.
    void SetUp() override {
        UiTest::SetUp();
        Object& canvas = Load(R"xml(<widget name="Catcher"><TouchArea/></widget>
            <widget name="Email" size="300 50" pos="0 100"><Image/><TextInput/></widget>
            <widget name="Name" size="300 50"><Image/><TextInput Shown="Text" Placeholder="Hint" Caret="Caret" Marker="Frame" Highlight="Chosen" CharacterLimit="6"/>
                <widget name="Chosen"/><widget name="Text"><Label/></widget><widget name="Hint"/><widget name="Frame"/><widget name="Caret" size="2 40"/></widget>)xml");
        Field = canvas.Find("Name")->Get<TextInput>();
        Other = canvas.Find("Email")->Get<TextInput>();
        Field->EndEdit.Add([this](const std::string& text) { Ended += text + ";"; });
    }
    static void Type(const std::string& text) {
        Input::Feed({.What = InputEvent::Kind::Text, .Text = text});
        Frame();
    }
    // Down and up come within one frame, so a push has to count although the key is up again at
    // the end of it.
    static void Push(Key key) {
        Input::Feed({.What = InputEvent::Kind::KeyDown, .Key = key});
        Input::Feed({.What = InputEvent::Kind::KeyUp, .Key = key});
        Frame();
    }
    // Sends all events within one frame, as a desktop system does.
    static void PushWithControl(Key key) {
        // The other key goes down and up between the two events of Control, so the shortcut has to
        // be told from their order.
        Input::Feed({.What = InputEvent::Kind::KeyDown, .Key = Key::LeftControl});
        Input::Feed({.What = InputEvent::Kind::KeyDown, .Key = key});
        Input::Feed({.What = InputEvent::Kind::KeyUp, .Key = key});
        Input::Feed({.What = InputEvent::Kind::KeyUp, .Key = Key::LeftControl});
        Frame();
    }
    // A desktop system sends a letter both as a key and as text.
    static void TypeLetter(Key key, const std::string& letter) {
        // The field must take the letter once, from the text, and must not act on the key, which
        // is a shortcut only together with Control.
        Input::Feed({.What = InputEvent::Kind::KeyDown, .Key = key});
        Type(letter);
        Input::Feed({.What = InputEvent::Kind::KeyUp, .Key = key});
    }
    // The place of the caret on the screen when it stands before the character with this index.
    glm::vec2 PlaceOf(int gap) const {
        const RectTransform& text = *Field->Shown->Host().Rect();
        // Uses the layout of the moment, so the text must be set before the call. Line breaks
        // count as characters: in "ab\nabcdef" gap 9 is the end of the second line. The caret is
        // measured from the lower left corner of the text, hence the Min.
        return text.ToWorld({text.Local().Min + Field->Shown->Laid().CaretAt(gap).Center(), 0});
    }
    TextInput *Field = nullptr, *Other = nullptr;
    std::string Ended{};
};

TEST_F(TextInputTest, TakesTextWhileItIsSelected) {
    Type("x");
    EXPECT_EQ(Field->Text(), "");
    Tap({500, 250});
    EXPECT_TRUE(Field->IsFocused());
    EXPECT_FALSE(Field->Placeholder->IsActive());
    EXPECT_TRUE(Field->Marker->IsActive());
    Type("Änne");
    Push(Key::Left);
    // The caret stands before the e, so this erases the second n, and abc then goes in between
    // "Än" and "e".
    Push(Key::Backspace);
    Type("abc");
    // These are six letters, just the CharacterLimit, though the Ä takes two bytes.
    EXPECT_EQ(Field->Text(), "Änabce");
    EXPECT_EQ(Field->Shown->Text(), "Änabce");
    Tap({10, 10});
    EXPECT_FALSE(Field->IsFocused());
    EXPECT_FALSE(Field->Marker->IsActive());
    EXPECT_EQ(Ended, "Änabce;");
}

TEST_F(TextInputTest, ValidatorsSeeEachCharacterAndMayChangeOrRefuseIt) {
    Field->Validators.push_back([](const std::u32string&, int, char32_t c) { return c == ' ' ? U'_' : c; });
    // Gets what the first validator has returned. The second space of "a a b" arrives as "_", is
    // already in the text and is refused with 0, as is the second a.
    Field->Validators.push_back(
        [](const std::u32string& text, int, char32_t c) { return text.find(c) == text.npos ? c : 0; });
    Field->Focus();
    Type("a a b");
    EXPECT_EQ(Field->Text(), "a_b");
}

TEST_F(TextInputTest, ChangedComesBeforeEndedAndADisabledFieldTakesNoText) {
    Field->Changed.Add([this](const std::string& text) { Ended += "changed " + text + ";"; });
    Field->Focus();
    // Fed without a frame, so the text and Enter come together, and Changed still has to come
    // before EndEdit.
    Input::Feed({.What = InputEvent::Kind::Text, .Text = "ab"});
    Push(Key::Enter);
    EXPECT_EQ(std::exchange(Ended, {}), "changed ab;ab;");
    Field->Focus();
    // Disabling the field ends the editing, so EndEdit comes once more, and the c typed after it
    // goes nowhere.
    Field->SetInteractable(false);
    Type("c");
    EXPECT_EQ(Ended, "ab;");
    EXPECT_EQ(Field->Text(), "ab");
}

TEST_F(TextInputTest, ALongTextMovesSoThatTheCaretStaysInTheField) {
    // 0 means no limit.
    Field->CharacterLimit = 0;
    Field->Focus();
    // Compares in the field's own space, with 1 unit of tolerance at either edge, and returns the
    // caret's place there.
    const auto expectCaretInside = [this] {
        const Rect field = Field->Host().Rect()->Local();
        const glm::vec2 caret(Field->Host().Rect()->ToLocal(Field->Caret->Rect()->Position()));
        EXPECT_GE(caret.x, field.Min.x - 1);
        EXPECT_LE(caret.x, field.Max().x + 1);
        return caret.x;
    };
    const float start = expectCaretInside();
    // The left edge of the text against its anchor: 0 while the beginning is shown, negative once
    // the text has moved to the left.
    const auto textStart = [this] { return Field->Shown->Host().Rect()->OffsetMin().x; };
    Type(std::string(100, 'w'));
    EXPECT_GT(expectCaretInside(), start + 200);
    EXPECT_LT(textStart(), -500);
    EXPECT_EQ(Field->Shown->Laid().Lines.size(), 1u);
    Push(Key::Home);
    EXPECT_NEAR(expectCaretInside(), start, 1);
    Push(Key::End);
    EXPECT_TRUE(Field->Caret->IsActive());
    // The drag pulls the text to the right. The caret stood at its end, so it leaves the field at
    // the right edge.
    Press({400, 250});
    Move({600, 250});
    Release({600, 250});
    EXPECT_FALSE(Field->Caret->IsActive()) << "it has gone out of the field with its text";
    Push(Key::Enter);
    EXPECT_NEAR(textStart(), 0, 0.1) << "it shows its beginning";
    std::string hebrew;
    for (int i = 0; i < 100; ++i) hebrew += "ש";
    Field->SetText(hebrew);
    const RectTransform& field = *Field->Host().Rect();
    EXPECT_NEAR(field.ToLocal({PlaceOf(0), 0}).x, field.Local().Max().x, 1) << "here at the right";
}

TEST_F(TextInputTest, TheCaretAndErasingGoByVisibleLetters) {
    // Each case sets Text, runs Then and types a "|" at the caret, so that one string shows both
    // the text and the caret. A Limit of 0 means none.
    struct Case {
        const char* What = "";
        std::string Text{};
        std::function<void()> Then{};
        std::string Result{};  // "|" marks the caret
        bool MultiLine = false;
        int Limit = 0;
    };
    // The family is four people held together by three invisible joiners: seven code points that
    // show as one letter.
    const std::string family = "👨‍👩‍👧‍👦", lines = "ab\nabcdef\n\nabcd";
    const std::string line = "He who walks over the bridge at night needs a lamp, a friend and a song.";
    // PlaceOf() is called when the case runs and not while the table is built, since the text is
    // not in the field before.
    const auto tap = [this](int gap) { return [this, gap] { Tap(PlaceOf(gap)); }; };
    const std::string number = "שלום יש 25";
    // Both points lie in the field, 5 from its left and right edge, beside a short text.
    const std::function<void()> tapLeft = [] { Tap({355, 250}); }, tapRight = [] { Tap({645, 250}); };
    // The keys are copied into the returned function, which runs after this call has ended. Each
    // key gets a frame of its own.
    const auto push = [](std::vector<Key> keys) {
        return [keys] {
            for (const Key key : keys) Push(key);
        };
    };
    // Focus() puts the caret at the end, where the keys start. The limit counts visible letters:
    // two of three families fit, a mark still joins the last letter of a full "abe", and a text
    // that is already too long stays. Without MultiLine, breaks inside a pasted text become spaces
    // and those at its ends go; with it "\r\n" becomes one "\n". Up keeps its column across an
    // empty line. In Hebrew, Right goes back through the text, digits included: three steps lead
    // from gap 10 to 9, 8 and 7.
    const Case cases[] = {
        {"a family is one letter", "a" + family, push({Key::Backspace}), "a|"},
        {"so is a flag", "🇻🇳🇯🇵", push({Key::Left}), "🇻🇳|🇯🇵"},
        {"a syllable", "नमस्ते", push({Key::Left}), "नम|स्ते"},
        {"a letter with two marks", "e\u0302\u0331x", push({Key::Home, Key::Right}), "e\u0302\u0331|x"},
        {"and erased whole", "Ẫ\u0331x", push({Key::Home, Key::Delete}), "|x"},
        {"letters that are not full", "", [&] { Type(family + family + family); }, family + family + "|",
         false, 2},
        {"nothing more", "ab", [] { Type("c"); }, "ab|", false, 2},
        {"what stands there is not cut", "abcd", [] { Type("e"); }, "abcd|", false, 2},
        {"a mark on the last letter", "abe", [] { Type("\u0302"); }, "abe\u0302|", false, 3},
        {"pasted lines", "", [] { Type("\nat eight:\r\nmill\tthree\n"); }, "at eight: mill three|"},
        {"where there are lines", "", [] { Type("at eight:\r\nmill\tthree\n"); }, "at eight:\nmill three\n|",
         true},
        {"the end of a line", lines, push({Key::Up, Key::Up}), "ab\nabcd|ef\n\nabcd", true},
        {"the first line", lines, push({Key::Up, Key::Up, Key::Up, Key::Up}), "|" + lines, true},
        {"beside a short line", lines,
         [this] {
             // Gap 9 is the end of "abcdef" and gap 1 is in the first line, so this taps to the
             // right of "ab" and the caret goes to the end of that line.
             Tap({PlaceOf(9).x, PlaceOf(1).y});
         },
         "ab|\nabcdef\n\nabcd", true},
        {"beyond the end of Hebrew", number, tapLeft, number + "|"},
        {"beyond its beginning", number, tapRight, "|" + number},
        {"Arabic that ends in English", "قلت hello", tapLeft, "قلت hello|"},
        {"English that ends in Hebrew", "I say שלום", tapRight, "I say שלום|"},
        {"to the right in Hebrew", "שלום", push({Key::Right}), "שלו|ם"},
        {"to the left", "שלום", push({Key::Home, Key::Right, Key::Left}), "ש|לום"},
        {"through a number", number, push({Key::Right}), "שלום יש 2|5"},
        {"and out of it", number, push({Key::Right, Key::Right, Key::Right}), "שלום יש| 25"},
        {"to the left of all", "שלום",
         [] {
             PushWithControl(Key::A);
             // Left goes to the left end of the selection, which in Hebrew is the end of the text.
             Push(Key::Left);
         },
         "שלום|"},
        {"on to the next line", "של\nab", push({Key::Home, Key::Left, Key::Left, Key::Left}), "של\n|ab",
         true},
        {"and back", "של\nab", push({Key::Left, Key::Left, Key::Left}), "של|\nab", true},
        {"right behind a letter", "",
         [] {
             // The letters and the key come in the same frame, and Right still has to follow the
             // direction of the new text: one step to the right is one letter back.
             Input::Feed({.What = InputEvent::Kind::Text, .Text = "של"});
             Push(Key::Right);
         },
         "ש|ל"},
        {"above the end of a full line", "一二三四五六七八九一二三四五六七八九", push({Key::Up}),
         "一二三四五六七八|九一二三四五六七八九", true},
        {"its beginning", line, tap(6),
         "He who| walks over the bridge at night needs a lamp, a friend and a song."},
        {"what a drag has brought", line,
         [this] {
             // The drag to the left brings a later part of the line into view. PlaceOf(21) is
             // worked out after it, from where the text lies by then.
             Press({600, 250});
             for (const float x : {500.f, 400.f, 360.f}) Move({x, 250});
             Release({360, 250});
             Tap(PlaceOf(21));
         },
         "He who walks over the| bridge at night needs a lamp, a friend and a song."}};
    for (const Case& each : cases) {
        SCOPED_TRACE(each.What);
        Field->MultiLine = each.MultiLine;
        Field->CharacterLimit = each.Limit;
        Field->SetText(each.Text);
        // These cases have to focus the field by their own tap, so it stays without focus until
        // then.
        const bool isTapped = each.Text == line || each.Result.starts_with("ab|\n");
        if (!isTapped) Field->Focus();
        each.Then();
        // Otherwise a full field would refuse the "|".
        Field->CharacterLimit = 0;
        Type("|");
        EXPECT_EQ(Field->Text(), each.Result);
        // All cases share the field, so neither focus nor text may be left for the next one.
        Field->Unfocus();
        Field->SetText("");
    }
}

TEST_F(TextInputTest, ShowsAndKeepsTheTextThatIsBeingComposed) {
    Field->CharacterLimit = 0;
    Field->SetText("夜");
    Field->Focus();
    const Rect before = Keyboard::Place();
    // The field on the screen, one wider than its 300 so that the right edge counts as inside.
    EXPECT_TRUE(Rect({350, 225}, {301, 50}).Contains(before.Min));
    // Letters that are being composed show at the caret but stay out of Text().
    Keyboard::Compose("にほ");
    Frame();
    EXPECT_EQ(Field->Shown->Text(), "夜にほ");
    EXPECT_EQ(Field->Text(), "夜");
    EXPECT_GT(Keyboard::Place().Min.x, before.Min.x) << "the letters to choose from open there";
    // The composition is emptied before the chosen letters come as text, and the field must not
    // show both.
    Keyboard::Compose("");
    Type("日本");
    EXPECT_EQ(Field->Shown->Text(), "夜日本");
    Keyboard::Compose("の");
    Frame();
    // The composition is still open here; leaving the field takes it into the text instead of
    // dropping it.
    Tap({10, 10});
    EXPECT_EQ(Field->Text(), "夜日本の");
    EXPECT_EQ(Ended, "夜日本の;");
}

TEST_F(TextInputTest, TypingReplacesTheSelectedText) {
    struct Case {
        std::function<void()> Then;
        std::string Text;
    };
    // Every action starts with "old" selected. The first two send a letter without and with its
    // key: A without Control must replace the text and not select it again.
    for (const Case& next : {Case{[] { TypeLetter(Key::None, "n"); }, "n"},
                             {[] { TypeLetter(Key::A, "a"); }, "a"},
                             {[] { Type("old"); }, "old"},
                             {[] { Push(Key::Backspace); }, ""},
                             {[] { PushWithControl(Key::X); }, ""},
                             {[] {
                                  // Left gives up the selection and goes to its beginning, so
                                  // nothing is replaced and the n comes first.
                                  Push(Key::Left);
                                  Type("n");
                              },
                              "nold"},
                             {[] {
                                  // A tap to the right of the text gives up the selection and puts
                                  // the caret at the end.
                                  Tap({640, 250});
                                  Type("n");
                              },
                              "oldn"}}) {
        SCOPED_TRACE(next.Text);
        Field->SetText("old");
        Field->Focus();
        PushWithControl(Key::A);
        EXPECT_TRUE(Field->Highlight->IsActive());
        EXPECT_NEAR(Field->Highlight->Rect()->Size().x, Field->Shown->Laid().Extent.x, 0.1);
        next.Then();
        EXPECT_EQ(Field->Text(), next.Text);
        EXPECT_FALSE(Field->Highlight->IsActive());
    }
}

TEST_F(TextInputTest, AProposedTextIsReplacedByTypingUnlessItIsTappedAgain) {
    Field->SelectsAll = true;
    // The first tap focuses the field and selects everything, so n replaces "old". A second one
    // puts the caret at the end, as 640 is to the right of the text.
    for (const auto& [taps, text] : {std::pair{1, "n"}, {2, "oldn"}}) {
        Field->SetText("old");
        for (int tap = 0; tap < taps; ++tap) Tap({640, 250});
        Type("n");
        EXPECT_EQ(Field->Text(), text);
        // Ends the editing, so that the first tap of the next round selects again.
        Tap({10, 10});
    }
}

TEST_F(TextInputTest, TabLeadsToTheNextFieldThatAFingerCouldReach) {
    Field->Focus();
    Input::Feed({.What = InputEvent::Kind::Text, .Text = "ab"});
    // All of this comes in one frame: ab has to go to the first field and cd, which follows the
    // Tab, to the second.
    Input::Feed({.What = InputEvent::Kind::KeyDown, .Key = Key::Tab});
    Type("cd");
    Frame();
    EXPECT_TRUE(Other->IsFocused());
    EXPECT_EQ(Ended, "ab;");
    EXPECT_EQ(Other->Text(), "cd");
    Push(Key::Tab);
    EXPECT_TRUE(Field->IsFocused());
    // As the last child the Catcher lies over the fields, so Tab finds no other one to go to and
    // the focus stays.
    Other->Host().Parent()->Find("Catcher")->MoveToLast();  // a box has opened over the other field
    Push(Key::Tab);
    EXPECT_TRUE(Field->IsFocused());
}

TEST_F(TextInputTest, AMaskedTextIsNotShown) {
    Field->Masked = true;
    Field->Focus();
    Type("pass");
    // The label shows a dot for each letter and ShownText() gives an asterisk, while EndEdit
    // reports the text as typed.
    EXPECT_EQ(Field->Shown->Text(), "••••");
    EXPECT_EQ(Field->ShownText(), "****");
    Push(Key::Enter);
    EXPECT_EQ(Ended, "pass;");
}

}  // namespace
