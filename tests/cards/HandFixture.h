/*
 * Runs the hand and the card display against a small board that the fixture plays itself. Deal
 * puts a card into Cards and raises the event for it; removing one works the same way in reverse.
 * Calls from the widgets arrive through CardTable: played cards are only recorded, lists go to the
 * display, and a modal wait is kept until Tap or Pass ends it. SetUp has to register the table,
 * load the scene and link the hand to the display before cards are dealt.
 */
#pragma once
#include "cards/CardPlayer.h"
#include "cards/CardTable.h"
#include "cards/hand/GUICardListDiscard.h"
#include "cards/hand/GUICardListDisplay.h"
#include "cards/hand/GUICardListPlayerHand.h"
#include "cards/widget/GUICard.h"
#include "state/cards/ServerCard.h"
#include "support/CardTexts.h"
#include "support/UiTest.h"

#include <algorithm>
#include <map>
#include <string>
#include <utility>
#include <vector>

// The hand, the card display and the replay of discards. The fixture itself stands for the battle's board.
class HandFixture : public UiTest, public CardTable {
  protected:
    using Type = GUICardListDisplay::DisplayTypeOption;

    // A hero whose state is the plain field Now, which a test can change at will; the other
    // answers are fixed to having nothing.
    struct Hero : CardPlayer, engine::Referable {
        State Now{.IsAlly = true, .PlayCardAllowed = true, .Class = HeroClass::Mage, .Life = 9, .Power = 3};
        State ForCards() const override { return Now; }
        bool HasEffect(HeroEffect) const override { return false; }
        int32_t GetEffect(HeroEffect) const override { return -1; }
        bool HasRealCard(int32_t) const override { return false; }
    };

    void SetUp() override {
        UiTest::SetUp();
        // Registered before the scene is loaded, so that widgets can reach the table from the
        // start.
        CardTable::Use(this);
        Scene = Load(R"(<use template="config/All"/><use template="cards/CardPool"/>
            <widget name="Root"><GUIRootSimple/><use template="cards/hand/GUICardListPlayerHand"/>
                <use template="cards/hand/GUICardListDisplay"/>
                <use template="cards/hand/GUICardListDiscard"><GUICardListDiscard HandCardDisplay="PlayerHand"/></use>
            </widget>)");
        Hand = Scene->GetBelow<GUICardListPlayerHand>(engine::Parts::All);
        Display = Scene->GetBelow<GUICardListDisplay>(engine::Parts::All);
        Hand->DoStart();
        Hand->Init(*Display);
        Frame();
    }
    void TearDown() override {
        CardTable::Forget(*this);
        UiTest::TearDown();
    }

    static CardPointer MakeCard(int id, const std::string& cost = "2") {
        auto card = std::make_shared<ServerCard>(TextNode(BoltWith({{0, std::to_string(id)}, {10, cost}})));
        card->Attack = ServerCard::AttackType::No;
        return card;
    }
    // Fills the hand up to this count instead of adding so many: with two cards held, Deal(5) adds
    // 102, 103 and 104. Ids come from the size of the hand, so they are distinct only while no
    // card has left it.
    void Deal(int count) {
        while (static_cast<int>(Cards.size()) < count) Deal(MakeCard(100 + static_cast<int>(Cards.size())));
    }
    void Deal(const CardPointer& card) {
        // The card is listed before the event is raised, so a listener that asks for HandSize
        // already finds it counted.
        Cards.push_back(card);
        PlayerHandCardAdded.Raise(card);
    }
    std::string Shown() const {
        std::string ids;
        for (const GUICard* card : Hand->GetCards()) ids += std::to_string(card->GetID()) + " ";
        return ids;
    }
    void Lay(Type how, const RecordList<ServerCard>& cards, const std::string& title = {}) {
        Display->SetList(MakeListObjects(cards));
        Display->Show(how, title);
    }

    // ---- the board's side ----
    int32_t HandSize() const override { return static_cast<int32_t>(Cards.size()); }
    CardPlayer* SelectedHero() const override { return Selected.Get(); }
    void PlayCard(const CardPointer& card) override { Played.push_back(card); }
    void RemoveCardFromHand(int32_t id) override {
        const auto found = std::ranges::find(Cards, id, [](const auto& card) { return card->CardID; });
        if (found == Cards.end()) return;
        // The pointer is copied first, because erasing ends the iterator and the event still needs
        // the card. An id that is not in the hand raises no event.
        const CardPointer card = *found;
        Cards.erase(found);
        PlayerHandCardRemoved.Raise(card);
    }
    // Holds one wait at a time: a new one replaces the callback and gets the next number.
    int32_t ModalEnable(std::function<void()> tapped, float seconds) override {
        Tapped = std::move(tapped);
        TapIn = seconds;
        return ++Wait;
    }
    void ModalDisable(int32_t wait) override {
        // The number of an earlier wait is ignored, so ending wait 1 late does not cancel wait 2.
        if (wait == Wait) Tapped = nullptr;
    }
    void DisplayCards(const RecordList<ServerCard>& cards) override {
        Lay(Selected ? Type::Cast : Type::Info, cards);
    }
    GUICardListDisplay* DisplayCardsInfo(const std::string& title,
                                         const RecordList<ServerCard>& cards) override {
        Lay(Type::Info, cards, title);
        return Display.Get();
    }
    void Tap() {
        // The callback is taken out before it runs, so that a new wait which it starts is not
        // wiped out afterwards.
        if (const auto tapped = std::exchange(Tapped, nullptr)) tapped();
    }
    // Passes a frame without a tap. A wait with a time limit ends by itself.
    void Pass() {
        Frame();
        // A limit of 0 or less means that only a tap ends the wait. Otherwise each pass takes off
        // 0.02 seconds, so a wait of 0.05 ends in the third.
        if (!Tapped || TapIn <= 0) return;
        TapIn -= 0.02f;
        if (TapIn <= 0) Tap();
    }

    engine::Ref<engine::Object> Scene{};
    engine::Ref<GUICardListPlayerHand> Hand{};
    engine::Ref<GUICardListDisplay> Display{};
    RecordList<ServerCard> Cards{}, Played{};
    engine::Ref<Hero> Selected{};
    std::function<void()> Tapped{};
    float TapIn = 0;
    int32_t Wait = 0;
};
