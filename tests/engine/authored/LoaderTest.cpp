/*
 * Builds scenes from text and checks the objects that result, or the exact error text. Shelf,
 * Price and Door are registered here so that the texts can name their fields and operations.
 * Load() parses and builds the text and then lets the objects enter the world; ErrorOf() does the
 * same and returns the message of the exception. Some tests also use the template files test/Box
 * and test/Endless, and one adds its own source of templates.
 */
#include "engine/authored/Loader.h"
#include "engine/authored/Registry.h"
#include "engine/core/AssetFiles.h"
#include "engine/core/Prototype.h"
#include "engine/core/World.h"

#include <gtest/gtest.h>

namespace {

using namespace engine;

struct Price {
    std::string Currency{};
    int Amount = 0;
    Ref<Object> Icon{};
};
}  // namespace
AUTHORED_RECORD(Price, Currency, Amount, Icon);
namespace {

// Has fields of many kinds that a text can fill: plain values, references to objects and
// components, lists, records and events. Next refers to the component's own type, so one shelf can
// point to another.
struct Shelf : Component {
    std::string Title{};
    int Rows = 1;
    bool Open = false;
    glm::vec2 Spacing{0, 0};
    Color Tint{};
    Ref<Object> Icon{};
    Ref<Shelf> Next{};
    Ref<Component> Part{};
    std::vector<int> Slots{};
    std::vector<Price> Prices{};
    Event<int> Picked{};
    Event<> Emptied{};
    Event<const std::string&> Renamed{};
    // Not registered below, so no text can set it. It changes through Choose(), which shows that a
    // binding has run and with which value.
    int Chosen = 0;
    void Choose(int slot) { Chosen = slot; }
    void Close() { Open = false; }
    float Level() const { return _level; }
    // Doubling shows that the loader goes through the setter: Level="2" must read back as 4.
    void SetLevel(float level) { _level = level * 2; }

  private:
    float _level = 0;
};
AUTHORED(Shelf, Component, Title, Part, Rows, Open, Spacing, Tint, Icon, Next, Slots, Prices, Picked, Emptied,
         Renamed, Choose, Close)
    .Property("Level", &Shelf::Level, &Shelf::SetLevel);

// Shares the operation name Close with Shelf, so ".Close" is ambiguous on an object that has both.
struct Door : Component {
    void Close() {}
};
AUTHORED(Door, Component, Close);

class LoaderTest : public testing::Test {
  protected:
    void TearDown() override { World::Instance().Reset(); }

    // The text must hold at least one object. The reference to the first is taken before the list
    // is moved away.
    static Object& Load(const std::string& text) {
        auto objects = Build(ParseNode(text, "test.xml"));
        Object& first = *objects[0];
        Prototype::Enter(std::move(objects), nullptr, true);
        return first;
    }
    // Returns an empty text if loading succeeds, so a missing error also fails the comparison with
    // the expected message.
    static std::string ErrorOf(const std::string& text) {
        try {
            Load(text);
        } catch (const std::exception& error) {
            return error.what();
        }
        return "";
    }
};

TEST_F(LoaderTest, FieldsReferencesListsAndBindingsAreSet) {
    // The first shelf refers to Second and Coin, which are written after it, so references can be
    // resolved only once the objects exist. Second is inactive and must be found all the same.
    Object& root = Load(R"xml(<scene>
        <widget name="Store" anchor="left top" size="300 200" pos="10 -10"><Door/>
            <Shelf Title="Offers" Rows="3" Open="true" Spacing="4 8" Tint="#ff0000" Next="Second" Part="Second.Shelf" Level="2"
                   Picked="Second.Choose(7); .Shelf.Close">
                <Prices>
                    <item Currency="G" Amount="50" Icon="Second/Coin"/>
                    <item Currency="C"/>
                </Prices>
                <Slots>1; 2; 3</Slots>
            </Shelf>
            <widget name="Second" active="false"><LayoutGroup/><Shelf/><widget name="Coin"/></widget>
        </widget></scene>)xml");
    auto* shelf = root.Get<Shelf>();
    ASSERT_TRUE(shelf);
    EXPECT_EQ(shelf->Title, "Offers");
    EXPECT_EQ(shelf->Rows, 3);
    EXPECT_EQ(shelf->Spacing, glm::vec2(4, 8));
    EXPECT_EQ(shelf->Tint, (Color{1, 0, 0, 1}));
    EXPECT_EQ(shelf->Level(), 4);
    EXPECT_EQ(shelf->Slots, (std::vector<int>{1, 2, 3}));
    ASSERT_EQ(shelf->Prices.size(), 2u);
    EXPECT_EQ(shelf->Prices[0].Icon->Name(), "Coin");
    EXPECT_EQ(shelf->Next->Host().Name(), "Second");
    // Part can hold any component, so its text names the one that is wanted, "Second.Shelf",
    // although a LayoutGroup stands before it on that object.
    EXPECT_EQ(shelf->Part.Get(), shelf->Next.Get());
    // The event gives 1, but the value written in the binding, 7, takes its place. The second
    // binding closes the shelf itself, which the text had opened.
    shelf->Picked.Raise(1);
    EXPECT_EQ(shelf->Next->Chosen, 7);
    EXPECT_FALSE(shelf->Open);

    // References inside the copied tree must lead to the copy's own parts and not back to the
    // original. Coin is a child of Second, hence the two steps up to the copy.
    Object& copy = Copy(root);
    EXPECT_EQ(copy.Get<Shelf>()->Next->Host().Parent(), &copy);
    EXPECT_EQ(copy.Get<Shelf>()->Prices[0].Icon->Parent()->Parent(), &copy);
    copy.Get<Shelf>()->Picked.Raise(1);
    EXPECT_EQ(copy.Get<Shelf>()->Next->Chosen, 7);
}

TEST_F(LoaderTest, AllMistakesAreReportedAtOnceWithFileAndLine) {
    const std::string error = ErrorOf(R"xml(<scene><object name="a">
<Shelf Titel="x"/>
<Shelf Rows="many"/>
<Shelf Icon="Nowhere"/>
<Shelf Next="b"/>
<Shelf Picked="b.Choose"/>
<Shelf Picked="c.Close(3)"/>
<Shlef/>
<object name="b"/><object name="c"><Shelf/></object></object></scene>)xml");
    EXPECT_EQ(error,
              "test.xml:8: there is no component Shlef\n"
              "test.xml:2: Shelf has no field \"Titel\"\n"
              "test.xml:3: \"many\" is no number\n"
              "test.xml:4: no object \"Nowhere\" is seen from /a\n"
              "test.xml:5: \"b\" has no component of the wanted type\n"
              "test.xml:6: \"b.Choose\" names no operation of that object\n"
              "test.xml:7: \"c.Close(3)\" gives a value to an operation that takes none");
    EXPECT_EQ(ErrorOf(R"xml(<scene><widget size="90 40" inset="5 0 0 0"/></scene>)xml"),
              "test.xml:1: an inset needs an anchor that stretches");
}

TEST_F(LoaderTest, EachMistakeIsAnError) {
    // Each pair holds a faulty element and its message without the position, which the loop below
    // adds.
    const std::pair<const char*, const char*> mistakes[] = {
        {"<object active='yes'/>", "\"yes\" is no true or false"},
        {"<object keep='always'/>", "\"always\" is no true or false"},
        {"<object name='a' name='b'/>", "\"name\" is written twice"},
        {"<widget anchor='top left'/>", "\"top left\" is no anchor"},
        {"<use template='Nowhere'/>", "there is no file templates/Nowhere.xml"},
        {"<use template='test/Box' siez='4 2'/>", "<use> has no attribute \"siez\" here"},
        {"<use template='test/Box' at='4 2'/>", "\"4 2\" is no list of 3 numbers"},
        {"<object><Shelf on='no'/></object>", "\"no\" is no true or false"},
        {"<object><Shelf Rows='1'><Rows>2</Rows></Shelf></object>", "\"Rows\" is written twice"},
        {"<object><Shelf><Title lang='en'>a</Title></Shelf></object>", "<Title> has no attribute \"lang\""},
        {"<object><Shelf><Title><b/></Title></Shelf></object>", "<Title> has no fields"},
        {"<object><Shelf Part='.'/></object>", "\".\" is no object.Component"},
        {"<object><Shelf Part='.Image'/></object>", "\".Image\" names no component of that object"},
        {"<object><Shelf Icon='template:Nowhere'/></object>", "there is no file templates/Nowhere.xml"},
        {"<object><Shelf Picked='.Choose(many)'/></object>",
         "\".Choose(many)\" gives a value of the wrong type"},
        {"<object><Shelf Emptied='.Choose'/></object>",
         "\".Choose\" takes a value that this event does not give"},
        {"<object><Door/><Shelf Picked='.Close'/></object>",
         "\".Close\" has to name its component: Door.Close or Shelf.Close"},
        {"<object><Shelf Picked='.Image.Close'/></object>",
         "\".Image.Close\" names no operation of that object"},
        {"<object><Shelf Renamed='.Choose'/></object>",
         "\".Choose\" takes a value that this event does not give"},
    };
    for (const auto& [written, error] : mistakes)
        EXPECT_EQ(ErrorOf("<scene>\n" + std::string(written) + "</scene>"),
                  "test.xml:2: " + std::string(error));
    // The message has to name the template file in which the nesting went too deep, not the scene
    // that uses it.
    EXPECT_EQ(ErrorOf("<scene><object><Shelf Icon='template:test/Endless'/></object></scene>"),
              "templates/test/Endless.xml:1: templates are nested too deeply");
}

TEST_F(LoaderTest, TemplatesNestAndAreChangedWhereTheyAreUsed) {
    // The first Shelf changes the one that the template has, and the second, which has no
    // counterpart there, is added. <at> reaches a part by its path, to change or rename it,
    // <without> removes a part, and a plain object becomes a new child.
    Object& root = Load(R"xml(<scene><use template="test/Box" name="Offer" active="false">
        <Shelf Rows="9"/>
        <Shelf Title="one more"/>
        <at path="Row"><Shelf Title="Gold"/></at>
        <at path="Row/Icon" name="Coin"/>
        <without path="Close"/>
        <object name="Badge"/>
    </use></scene>)xml");
    EXPECT_EQ(root.Name(), "Offer");
    EXPECT_FALSE(root.IsActive());
    const auto shelves = root.GetAll<Shelf>();
    ASSERT_EQ(shelves.size(), 2u);
    EXPECT_EQ(shelves[0]->Title, "Box");  // the template's value
    EXPECT_EQ(shelves[0]->Rows, 9);
    // <at> writes only the title. The 4 rows are neither the default 1 nor written here, so they
    // come from the template.
    EXPECT_EQ(shelves[0]->Next->Title, "Gold");
    EXPECT_EQ(shelves[0]->Next->Rows, 4);
    EXPECT_TRUE(root.Find("Row/Coin"));
    EXPECT_FALSE(root.Find("Close"));
    // Row is child 0. The new object follows it because Close has been removed.
    EXPECT_EQ(root.Child(1)->Name(), "Badge");
    EXPECT_EQ(ErrorOf(R"xml(<scene>
<use template="test/Box"><at path="Rwo"/></use></scene>)xml"),
              "test.xml:2: the template has no part \"Rwo\"");
}

TEST_F(LoaderTest, ATemplateOfABundleStaysAsLongAsSomethingRefersToIt) {
    // A source returns the text for a path, or an empty optional if it does not have that file.
    // The number identifies it for its removal at the end.
    const int bundle = AddAssetSource([](std::string_view path) -> std::optional<std::string> {
        const auto shelf = [](const char* icon) {
            return "<template><object><Shelf Icon='" + std::string(icon) + "'/></object></template>";
        };
        if (path == "templates/Arrow.xml") return shelf("template:Spark");
        // "." makes Spark refer to itself. Such a circle must not keep the template in memory once
        // nothing else leads to it.
        if (path == "templates/Spark.xml") return shelf(".");
        return {};
    });
    Object& archer = Load("<scene><object><Shelf Icon='template:Arrow'/></object></scene>");
    // The archer leads to the arrow and the arrow to the spark, so both must survive the first
    // clearing. The references held here do not keep them, as the last checks show.
    const Ref<Object> arrow = archer.Get<Shelf>()->Icon, spark = arrow->Get<Shelf>()->Icon;
    ForgetUnusedAssets();
    EXPECT_TRUE(arrow);
    EXPECT_TRUE(spark) << "what it leaves where it strikes";
    Destroy(archer);
    // Destroyed objects end with the frame, so the archer lets go of the arrow only here, and the
    // second clearing has to come after it.
    World::Instance().Frame(0.01);
    ForgetUnusedAssets();
    EXPECT_FALSE(arrow);
    EXPECT_FALSE(spark);
    RemoveAssetSource(bundle);
}

}  // namespace
