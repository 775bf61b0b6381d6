/*
 * Builds a working deck editor from templates on top of a small campaign and gives tests the means
 * to fill, open and operate it. SetUp puts rules, heroes and decks into Rules and Campaign before
 * it builds the scene, and then keeps the editor's instance in Editor. A test adds its cards first
 * and calls Open after that, which loads deck 1 from JSON and shows it. From there Tap sends
 * pointer input, and Shown, Names and Text read back what is visible.
 */
#pragma once
#include "cards/widget/GUICard.h"
#include "engine/app/Engine.h"
#include "engine/authored/Loader.h"
#include "engine/core/Prototype.h"
#include "engine/core/Screen.h"
#include "engine/input/Input.h"
#include "engine/ui/Label.h"
#include "foundation/scene/BattleAbove.h"
#include "gui/buttons/GUIButton.h"
#include "gui/elements/FilterRangeInt.h"
#include "gui/elements/UIFader.h"
#include "gui/lists/ItemList.h"
#include "gui/lists/ScrollInfinite.h"
#include "screens/collection/HeroSlot.h"
#include "screens/collection/PanelDeckManagerEdit.h"
#include "screens/collection/SubPanelEquipment.h"
#include "state/campaign/ServerDeck.h"
#include "state/cards/ServerCard.h"
#include "state/cards/ServerHero.h"
#include "support/Hub.h"
#include "support/LookFirst.h"

#include <string>

// Deck 1 in the editor. The player has four heroes: a fighter, a mage and two rogues, with the IDs 1 to 4.
// Open() puts the first three into the deck, unless the test names others. Taps pass through the engine's
// input.
class EditorTest : public HubTest, private BattleAbove {
  protected:
    engine::Object* MakeFigure(const std::string& model) const override {
        return &engine::Object::Create(model);
    }
    void SetUp() override {
        engine::StartEngine();
        engine::Screen::Set({1920, 1080}, 160);
        HubTest::SetUp();
        // With three heroes the two minimums agree: 3 times 10 cards makes exactly 30.
        Rules->DeckSizeMinimum = 30;
        Rules->DeckSizeMaximum = 50;
        Rules->Deck_MinCardsPerHero = 10;
        BattleAbove::Use(this);
        AddHero(1, "Aldwen", HeroClass::Fighter);
        AddHero(2, "Ivo", HeroClass::Mage);
        AddHero(3, "Tansy", HeroClass::Rogue);
        AddHero(4, "Wick", HeroClass::Rogue);
        for (int32_t id = 1; id <= 9; ++id) Campaign->Decks.Set(id, std::make_shared<ServerDeck>(id));
        Campaign->DecksAvailable = 9;

        // The text of WithinEditor() lands inside the element that uses the editor's template, so
        // a derived test can add to that layout. The filter box and the message box are part of
        // the scene because tests reach them through their instances.
        const std::string scene =
            R"(<scene><use template="config/All"/><use template="gui/models/ModelDisplayer"/><widget name="Canvas"><Canvas/>
            <use template="gui/screens/GUIRoot"><at path="Screens"><use template="Screen" name="Menu"><GUIScreen ScreenContent="Content"/>
                <widget name="Title"/><use template="screens/collection/PanelDeckManagerEdit"><PanelDeckManagerEdit ScreenTitle="Title"/>)" +
            WithinEditor() +
            R"(</use></use></at><at path="Boxes"><use template="cards/filter/ModalCardFilterBox"/><use template="gui/boxes/MessageBox"/></at></use></widget></scene>)";
        engine::Prototype::Enter(engine::Build(engine::ParseNode(scene, "test.xml")), nullptr, true);
        Frames(2);
        Editor = PanelDeckManagerEdit::Instance;
    }
    // Undoes SetUp in reverse order. The hook goes first, as it points to this fixture, and the
    // engine goes last.
    void TearDown() override {
        BattleAbove::Use(nullptr);
        HubTest::TearDown();
        engine::ResetEngine();
    }

    virtual std::string WithinEditor() const { return {}; }  // what a test adds to the editor's layout
    void AddHero(int32_t id, const std::string& name, HeroClass heroClass) const {
        const auto hero = std::make_shared<ServerHero>();
        hero->HeroID = id;
        hero->Name = hero->Model = name;
        hero->Class = heroClass;
        Campaign->Heroes.Set(id, hero);
    }
    // The type decides both categories: Ability gives Ability twice, EquipmentWeapon gives
    // Equipment and Weapon, and another type gives Equipment and Armor. The number is how many
    // copies the player owns. The returned pointer shares the card with the campaign, so a test
    // can still set its Power or mark it as new before the editor opens.
    std::shared_ptr<ServerCard> AddCard(int32_t id, const std::string& name, HeroClass heroClass,
                                        int32_t number, int32_t rarity = 0,
                                        ServerCard::CardType type = ServerCard::CardType::Ability) const {
        const auto card = std::make_shared<ServerCard>(type);
        const bool isAbility = type == ServerCard::CardType::Ability;
        card->MainType = isAbility ? CardMainType::Ability : CardMainType::Equipment;
        card->SubType = isAbility                                       ? CardSubType::Ability
                        : type == ServerCard::CardType::EquipmentWeapon ? CardSubType::Weapon
                                                                        : CardSubType::Armor;
        card->CardID = card->RealCardID = id;
        card->Name = name;
        card->Class = heroClass;
        card->Number = number;
        card->Rarity = rarity;
        Campaign->Cards.Set(id, card);
        return card;
    }
    void AddNews(int32_t id, const std::string& name, HeroClass heroClass, int32_t number) const {
        const auto card = AddCard(id, name, heroClass, number);
        card->New = true;
        card->LastNew = engine::Clock::UtcNow();
    }
    // Both arguments are pasted into the JSON as they are, so they must not contain quotes. Cards
    // are written as ID=copies with semicolons between them: "101=4;105=2" is a deck of six. An
    // empty string gives a deck without cards.
    void Open(const std::string& cards, const std::string& heroes = "1|2|3") const {
        Campaign->UpdateDeckFull(engine::Json::Parse(R"({"ID":1,"n":"Wolves","v":1,"hs":")" + heroes +
                                                     R"(","cards":")" + cards + R"("})"));
        Editor->SetDeckID(1);
        Editor->Show();
        Frames(30, 0.05);
    }

    // Press and release go to the same point, the centre of the widget, and each gets a frame of
    // its own. The frames after them let the editor react before the test looks at the result.
    static void Tap(const engine::Object& widget) {
        const glm::vec2 at(widget.Transform().ToWorld({widget.Rect()->Local().Center(), 0}));
        LookFirst(at);
        for (const auto what : {engine::InputEvent::Kind::Press, engine::InputEvent::Kind::Release}) {
            engine::Input::Feed({.What = what, .Position = at});
            Frames(1, 0.02);
        }
        Frames(12, 0.05);
    }
    // Goes through the list's items, not its data, so a card that has no active item at the moment
    // gives nullptr.
    static GUICard* Shown(const ScrollInfinite& list, const std::string& name) {
        for (ListItem* item : list.GetListItems())
            if (auto* card = dynamic_cast<GUICard*>(item);
                card->Host().IsActiveInTree() && card->Card->Name == name)
                return card;
        return nullptr;
    }
    // "Bolt, Flame": the names of the cards that the list shows, from the left.
    static std::string Names(const ScrollInfinite& list) {
        // The loop ends at the first index without an item. A hidden list gives an empty string,
        // just as an empty one does.
        std::string names;
        for (int i = 0; list.Host().IsActiveInTree() && list.GetListItem(i); ++i)
            names += (i > 0 ? ", " : "") + list.GetBackingItem<ServerCard>(i)->Name;
        return names;
    }
    // A hidden label reads as "", so a test can expect "" without caring whether the text is empty
    // or not shown.
    static std::string Text(const engine::Ref<engine::Label>& label) {
        return label->Host().IsActiveInTree() ? label->Text() : "";
    }
    // Fetch the card anew after the list has changed, since an item may get another card or be
    // destroyed.
    GUICard& Card(const std::string& name) const {
        GUICard* card = Shown(*Editor->CardList2, name);
        engine::Check(card, name + " is not among " + Names(*Editor->CardList2));
        return *card;
    }
    // A slot out of range throws, even a negative one, which the cast turns into a huge index.
    const HeroSlot& Slot(int slot) const { return *Editor->HeroDisplayPoints.at(static_cast<size_t>(slot)); }

    engine::Ref<PanelDeckManagerEdit> Editor{};
};
