// Names and texts of other players must change nothing outside the labels that show them.
#include "engine/data/JsonWriter.h"
#include "engine/render/RenderTarget.h"
#include "engine/render/Stage.h"
#include "engine/render/Window.h"
#include "gui/boxes/PopupAnimText.h"
#include "screens/social/chat/ChatListElement.h"
#include "screens/social/chat/ChatRoom.h"
#include "screens/social/chat/MessageListElement.h"
#include "screens/social/people/ModalUserMessageBox.h"
#include "state/player/ServerUser.h"

namespace {

// Some of the letters repeated here take several bytes in UTF-8, so repeating a single char would
// not do.
std::string Times(int count, const std::string& letter) {
    std::string text;
    for (int i = 0; i < count; ++i) text += letter;
    return text;
}

// Each text tries another way out of its label: tags that enlarge, recolour, close or draw, a line
// break, a mark that turns the direction of writing, letters written from right to left, thirty
// tone marks stacked on one letter, and a line far too long.
const std::string Texts[] = {
    "<size=+400>Ann", "<#00000000>",    "</color></size>",    "<sprite name=\"war\">",
    "A\nn",           "Bo\u202E\u05D0", "\u05D3\u05D5\u05D3", "\u0E01" + Times(30, "\u0E49"),
    Times(300, "W")};

class ForeignTextTest : public ChatRoom {
  protected:
    // Runs once for the whole suite. The size of 1280 by 720 comes again in the picture and in the
    // comparison, and all three must agree.
    static void SetUpTestSuite() { engine::Window::Instance().Open({"test", {1280, 720}, true}); }
    static void TearDownTestSuite() { engine::Window::Instance().Close(); }
    void SetUp() override {
        ChatRoom::SetUp();
        OpenSocket();
    }

    static engine::Bitmap Picture(int frames = 30) {
        Frames(frames);
        engine::RenderTarget target(1280, 720);
        engine::Stage::Instance().DrawScreen(target);
        return target.Read();
    }
    // Adds the label's rectangle on the screen, one unit wider on each side. The corner moves by
    // -1 and the size grows by 2, so a label from 100 to 200 gets 99 to 201.
    static void Keep(std::vector<engine::Rect>& places, const engine::Ref<engine::Label>& label) {
        const engine::RectTransform& rect = *label->Host().Rect();
        const glm::vec2 corner(rect.ToWorld({rect.Local().Min, 0}));
        places.push_back({corner - 1.F, glm::vec2(rect.ToWorld({rect.Local().Max(), 0})) - corner + 2.F});
    }
    // How many pixels differ outside these places.
    static int Outside(const engine::Bitmap& a, const engine::Bitmap& b,
                       const std::vector<engine::Rect>& places) {
        int different = 0;
        for (int y = 0; y < 720; ++y)
            for (int x = 0; x < 1280; ++x) {
                // The middle of the pixel decides whether it lies inside.
                const glm::vec2 point{x + 0.5F, y + 0.5F};
                const bool isInside = std::ranges::any_of(
                    places, [&](const engine::Rect& place) { return place.Contains(point); });
                if (!isInside && !(a.At(x, y) == b.At(x, y))) ++different;
            }
        return different;
    }
};

TEST_F(ForeignTextTest, StaysInItsLineOfTheChat) {
    Panel().Show();
    for (const char* text : {"before", "Ann", "after"}) Hear(text);
    const auto line = Chat().GetMessages("C7")->at(1);
    const auto show = [&](const std::string& text) {
        // Name and text change in the stored message itself, so the line keeps its place between
        // its neighbours. If it grew, they would move, and their pixels would count.
        line->Username = line->Text = text;
        Panel().MessageList->ReloadAllItems();
        return Picture();
    };
    const engine::Bitmap plain = show("Ann");
    // The places are measured once, with the plain text. A label that grew with its text would
    // then be caught as well.
    std::vector<engine::Rect> places;
    auto* shown = dynamic_cast<ChatListElement*>(Panel().MessageList->GetListItem(1));
    ASSERT_TRUE(shown);
    Keep(places, shown->LabelName);
    Keep(places, shown->LabelText2);
    for (const std::string& text : Texts) EXPECT_EQ(Outside(plain, show(text), places), 0) << text;
}

TEST_F(ForeignTextTest, StaysInItsLetter) {
    Panel().Show();
    Panel().ClickMessageButton();
    Answer(R"({"t":1767225600})");
    const auto show = [&](const std::string& text) {
        engine::JsonWriter letters;
        letters.BeginObject().Key("c").BeginArray().Value(3).Value(0).EndArray().Key("m").BeginArray();
        // The IDs fall from 3 to 1 and the text goes into letter 2 alone, which is the second in
        // the list with a letter on either side.
        for (int id = 3; id > 0; --id)
            letters.BeginObject()
                .Member("ID", id)
                .Member("fID", 1001)
                .Member("tID", 55)
                .Member("r", 1)
                .Member("d", Now)
                .Member("un", id == 2 ? text : "Bo")
                .Member("txt", id == 2 ? text : "Hello")
                .EndObject();
        Inbox().UpdateFromJSON(engine::Json::Parse(letters.EndArray().EndObject().Text()));
        return Picture();
    };
    const engine::Bitmap plain = show("Ann");
    std::vector<engine::Rect> places;
    const auto letters = Panel().ListMessages->GetAllBelow<MessageListElement>();
    ASSERT_EQ(letters.size(), 3u);
    Keep(places, letters[1]->LabelAdress);
    Keep(places, letters[1]->LabelText2);
    for (const std::string& text : Texts) EXPECT_EQ(Outside(plain, show(text), places), 0) << text;
}

TEST_F(ForeignTextTest, StaysInItsPopUp) {
    engine::Bitmap plain;
    std::vector<engine::Rect> places;
    // The round with -1 sends the plain name, from which the picture to compare with and the place
    // of the text are taken. The times rise from Now + 9, so each message is later than the one
    // before.
    for (int i = -1; i < static_cast<int>(std::size(Texts)); ++i) {
        const std::string text = i < 0 ? "Ann" : Texts[i];
        engine::JsonWriter line;
        line.BeginObject().Member("id", 8).Member("un", text).Member("c", "C7").Member("tx", text);
        Server.SendText(line.Member("tm", Now + i + 10).EndObject().Text());
        ASSERT_TRUE(Until([&] { return PopUps() == 1; }));
        const engine::Bitmap picture = Picture(10);
        if (i < 0) {
            plain = picture;
            Keep(places, Panel().OverlayContainer->GetBelow<PopupAnimText>()->TextGUI);
        }
        EXPECT_EQ(Outside(plain, picture, places), 0) << text;
        // The pop-up has to be gone before the next round, which waits for exactly one.
        Frames(10, 1);
    }
}

TEST_F(ForeignTextTest, StaysInTheAddressOfALetter) {
    const auto show = [&](const std::string& text) {
        // The ID stays the same and only the name differs between the pictures.
        const auto user = std::make_shared<ServerUser>();
        user->UserID = 1001;
        user->Name = text;
        ModalUserMessageBox::Instance->ShowPrepareMessageToUser(user);
        return Picture();
    };
    const engine::Bitmap plain = show("Ann");
    std::vector<engine::Rect> places;
    Keep(places, ModalUserMessageBox::Instance->LabelTo);
    for (const std::string& text : Texts) EXPECT_EQ(Outside(plain, show(text), places), 0) << text;
}

}  // namespace
