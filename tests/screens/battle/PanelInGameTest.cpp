/*
 * Drives the battle panel through a player's session and checks what it shows and what it sends. A
 * test first fills the Board and Game of the fixture, calls Show, then acts through taps or direct
 * calls and lets Frames pass time. State changed behind the panel's back is followed by a refresh
 * call, a raised GameUpdated or a new selection before the labels are read. Several tests leave a
 * battle and fill the board again, to prove that nothing of the old one reaches into the new one.
 * The step counts matter, since many checks hold only within a span of time.
 */
#include "PanelTest.h"
#include "battle/board/BattleStory.h"
#include "battle/scene/camera/LevelCamera.h"
#include "cards/hand/GUICardListDisplay.h"
#include "cards/hand/GUICardListPlayerHand.h"
#include "cards/widget/GUICard.h"
#include "engine/scene/Camera.h"
#include "engine/ui/Image.h"
#include "foundation/look/CardConfig.h"
#include "foundation/look/GameConfig.h"
#include "foundation/scene/UtilScene.h"
#include "gui/boxes/MessageBox.h"
#include "gui/buttons/GUIButton.h"
#include "gui/elements/UIFader.h"
#include "gui/screens/GUIRoot.h"
#include "gui/screens/InGameMessage.h"
#include "screens/battle/panel/GUIConsumable.h"
#include "screens/battle/panel/GUIDeckAnimator.h"
#include "screens/shared/HeroStatsPanel.h"
#include "screens/shared/LineRoom.h"
#include "state/battles/ServerGameUser.h"
#include "state/campaign/ServerCampaign.h"
#include "state/player/GameOptions.h"

using PanelInGameTest = PanelTest;

// ---- the turn ---------------------------------------------------------------------------------------------

TEST_F(PanelInGameTest, TheTurnEndsAtOnceOnlyIfNobodyCanActAnyMore) {
    GameHero& archer = AddHero(1, 55, {1, 1});
    archer.IsPlayerCharacter = true;
    archer.UpdateStat(Stat::Move, 3);
    // Two moves left mean that the archer can still act, so the click has to ask first. With 0
    // further down the same button ends the turn without a box.
    archer.UpdateStat(Stat::MovesLeft, 2);
    Show();
    const auto& glow = ThePanel->GlowEndTurn.front();
    EXPECT_FALSE(glow->IsActive());
    ThePanel->ClickEndTurn();
    EXPECT_EQ(MessageBox::Instance->Title->Text(), "End Turn?");
    EXPECT_FALSE(ThePanel->ButtonEndTurn->Interactable());
    MessageBox::Instance->ClickCancel();
    EXPECT_TRUE(ThePanel->ButtonEndTurn->Interactable());
    EXPECT_EQ(Requests(), 0u);

    Frames(3);  // until the box has closed
    archer.UpdateStat(Stat::MovesLeft, 0);
    // The glow is read after this event, which tells the panel that the state of the game has
    // changed.
    Game->GameUpdated.Raise();
    EXPECT_TRUE(glow->IsActive());
    // A card is laid open first, so that ending the turn has something to put away.
    ThePanel->DisplayCards({MakeCard(3)});
    // Tap returns after the frame of the release, and no further Frames follow. A request sent one
    // frame later would fail the count below.
    Tap(ThePanel->ButtonEndTurn->Host());
    EXPECT_EQ(Requests(), 1u) << "in the frame that gets the release";
    EXPECT_FALSE(glow->IsActive());
    EXPECT_FALSE(ThePanel->DisplayCard->Visible()) << "it would lie over the enemy's turn";
    EXPECT_FALSE(ThePanel->ButtonEndTurn->Interactable());
}

TEST_F(PanelInGameTest, EndTurnIsOffWhileTheEnemyPlays) {
    Show();
    // User 900 is the opponent throughout these tests, and user 55 the player.
    Game->GoToNextTurn(2, 900);
    ThePanel->RefreshEndTurnButton(true);
    EXPECT_FALSE(ThePanel->ButtonEndTurn->Interactable());
    // Switched off, the button takes on the colour of the corner buttons, and its image is dimmed
    // to 0.6.
    EXPECT_EQ(ThePanel->ButtonEndTurn->TargetGraphic->Color(), ThePanel->CornerButtonGlowColor);
    EXPECT_FLOAT_EQ(ThePanel->ButtonEndTurnImage->Alpha(), 0.6F);
    EXPECT_FALSE(ThePanel->GlowEndTurn.front()->IsActive());
}

// Two things hold the input back here: the wait and the running action. The end of one must not
// lift the hold of the other.
TEST_F(PanelInGameTest, AWaitThatEndsWhileActionsPlayEnablesNeitherEndTurnNorTapsOnTheBoard) {
    Show();
    Play(R"({"t":"a","s":0.5})");
    // The result of ModalEnable goes straight into ModalDisable, so the wait is over before any
    // frame has passed and the action has not moved on yet.
    ThePanel->ModalDisable(ThePanel->ModalEnable({}, 0));
    EXPECT_FALSE(ThePanel->ButtonEndTurn->Interactable());
    EXPECT_TRUE(ThePanel->ModalScreen->IsActive());
    // A whole second goes by, enough for the action to finish. Only then do the button and the
    // board come back.
    Frames(10, 0.1);
    EXPECT_TRUE(ThePanel->ButtonEndTurn->Interactable());
    EXPECT_FALSE(ThePanel->ModalScreen->IsActive());
}

TEST_F(PanelInGameTest, SaysHowManyCardsThePlayerKeepsIfHeHoldsMore) {
    // The limit is 2, so the hint stays empty with 0, 1 and 2 cards in hand, which the loop checks
    // before it adds each card. The third card makes it 3 against 2.
    Game->CurrentUser()->HandMaxSize = 2;
    Show();
    for (int32_t id = 11; id <= 13; ++id) {
        EXPECT_EQ(Text(ThePanel->HandLimit), "") << id;
        Board->Table.AddCardToHand(MakeCard(id));
        // The hint about the hand is worked out along with the button, so this call has to follow
        // a change of the hand.
        ThePanel->RefreshEndTurnButton(true);
    }
    EXPECT_EQ(Text(ThePanel->HandLimit), "3 cards in hand:\nyou keep only 2");
    // A modal wait hides the hint without forgetting it: after ModalDisable it is back though the
    // hand has not changed.
    ThePanel->ModalEnable([] {}, 0);
    EXPECT_EQ(Text(ThePanel->HandLimit), "") << "whoever talks may have the last word";
    ThePanel->ModalDisable();
    EXPECT_NE(Text(ThePanel->HandLimit), "");
    // With too many cards in hand this opens the display, with the reason for the discard, where
    // the player may still decide to play on.
    Board->EndTurn();
    EXPECT_EQ(ThePanel->DisplayCard->DiscardReason->Text(),
              "You keep 2 cards. To play on instead, tap outside the cards.");
    // The hand still holds three cards, but in the opponent's turn there is nothing to decide, so
    // the hint goes.
    Game->GoToNextTurn(2, 900);
    ThePanel->RefreshEndTurnButton(true);
    EXPECT_EQ(Text(ThePanel->HandLimit), "");
}

TEST_F(PanelInGameTest, AMessageReplacesTheBannerOfAWave) {
    using Kind = BattlePanel::ToastKind;
    Show();
    // The order counts: the wave comes first so that a later toast can replace it. Rules and
    // Message end up side by side, so a toast does not clear all others.
    for (const Kind kind : {Kind::Wave, Kind::Rules, Kind::Message})
        ThePanel->ShowToast({.Kind = kind, .Title = "!"});
    EXPECT_FALSE(ThePanel->WaveMessage->Host().IsActive());
    EXPECT_TRUE(ThePanel->Message->Host().IsActive() && ThePanel->RulesMessage->Host().IsActive());
}

TEST_F(PanelInGameTest, ABannerHoldsAllItsWords) {
    using Kind = BattlePanel::ToastKind;
    Show();
    for (const Kind kind : {Kind::Wave, Kind::Blood, Kind::Glow}) {
        std::string words = "A penknife cannot scrape stone";
        // The words grow after each pass, so a banner is measured with one, two and three clauses.
        // A box of fixed height might hold the first and fail at the last.
        for (int line = 0; line < 3; ++line, words += ", so the struck-out have moved in with the dead") {
            ThePanel->ShowToast({.Kind = kind, .Title = "No Room", .Text = words, .Seconds = 9});
            // The layout needs frames to fit the box to the new text before its size is read.
            Frames(2);
            // Each of these kinds has a banner of its own, so the one to measure depends on the
            // kind.
            const InGameMessage& banner = kind == Kind::Wave    ? *ThePanel->WaveMessage
                                          : kind == Kind::Blood ? *ThePanel->BloodMessage
                                                                : *ThePanel->GlowMessage;
            const float room = banner.Host().Child(0)->Rect()->Size().y;
            // The box must hold the heights of title and text together, and 20 units more as a
            // margin.
            EXPECT_GE(room,
                      banner.Title->Host().Rect()->Size().y + banner.SubTitle->Host().Rect()->Size().y + 20)
                << words;
        }
    }
}

// The three cases change one thing at a time: a wide screen with nothing in the way, the same
// screen with an objective, and a narrower one without an objective, where the buttons take up the
// place.
TEST_F(PanelInGameTest, ABannerLiesAtTheEdgeUnlessTheObjectiveOrButtonsLieThere) {
    const struct {
        glm::vec2 Size;
        const char* Objective;
        bool IsAtEdge;
    } cases[]{{{1280, 720}, "", true}, {{1280, 720}, "Beat them.", false}, {{960, 720}, "", false}};
    Show();
    ThePanel->ShowInterfaces({.Play = true});
    for (const auto& [size, objective, isAtEdge] : cases) {
        engine::Screen::Set(size, 320);
        Game->Objective = objective;
        ThePanel->RefreshGameObjective();
        Frames(3);
        ThePanel->ShowToast({.Kind = BattlePanel::ToastKind::Wave, .Title = "No Room"});
        // The banner has to come to rest first, or a place on its way would be measured.
        Frames(30);
        const engine::Rect banner = Util::PixelsOf(*ThePanel->WaveMessage->Host().Child(0));
        // At the edge means that the upper side of the banner is less than 20 pixels from the top:
        // above 700 on a screen 720 high.
        EXPECT_EQ(banner.Max().y > size.y - 20, isAtEdge) << size.x << objective;
    }
}

TEST_F(PanelInGameTest, LinesThatComeByThemselvesTakeThePlaceOfTheObjectiveOneAfterTheOther) {
    Show();
    ThePanel->ShowInterfaces({.Play = true});
    Game->Objective =
        "Bring all heroes to the flag at the end of the road, or beat all who stand in their way.";
    ThePanel->RefreshGameObjective();
    Frames(3);
    std::vector<engine::Ref<engine::Object>> lines;
    // Both lines are asked for at once, but the callbacks run later, one by one. That is why i is
    // captured by value, while lines is shared and outlives them.
    for (int i = 0; i < 2; ++i)
        LineRoom::OfBattle()->Show([&, i](engine::Object& strip) {
            lines.emplace_back(engine::Object::Create("Line", &strip, true));
            // The callback returns the width it would like. The first asks for 0 and gets just the
            // place of the objective, the second asks for 5000, more than there is, and shows
            // where the strip stops growing.
            return i * 5000.F;
        });
    // An open box holds the lines back, so neither callback may have run after five frames.
    MessageBox::Instance->Show("End Turn?", "", true);
    Frames(5);
    EXPECT_TRUE(lines.empty()) << "a box lies over the battle";
    MessageBox::Instance->ClickOK();
    Frames(30);
    ASSERT_EQ(lines.size(), 1U) << "the second one waits";
    const engine::Rect line = Util::PixelsOf(*lines.front()),
                       objective = Util::PixelsOf(*ThePanel->GameObjective->Host().Parent());
    EXPECT_EQ(line.Min, objective.Min);
    EXPECT_EQ(line.Max(), objective.Max());
    // The place becomes free when the line object is destroyed; this is what lets the second one
    // come.
    engine::Destroy(*lines.front());
    Frames(5);
    ASSERT_EQ(lines.size(), 2U);
    const engine::Rect longLine = Util::PixelsOf(*lines.back());
    // The long line covers the objective on both sides, yet ends before the log button on the
    // left, which must stay free to tap.
    EXPECT_GT(longLine.Size.x, objective.Size.x);
    EXPECT_LE(longLine.Min.x, objective.Min.x);
    EXPECT_GE(longLine.Max().x, objective.Max().x);
    const auto* neighbour = ThePanel->Host().Find("Content/Interfaces/Play/HeroColumn/ButtonLog");
    ASSERT_TRUE(neighbour);
    EXPECT_GT(longLine.Min.x, Util::PixelsOf(*neighbour).Max().x);
    // The room for lines belongs to the shown panel, so once that is hidden OfBattle has to give
    // nothing.
    ThePanel->Hide();
    Frames(30);
    EXPECT_FALSE(LineRoom::OfBattle()) << "the chat shows its lines itself outside of battles";
}

// The cases lie close to the limit: 180.5 seconds still show nothing, 179 show 02:59. Time that
// has run out, here -1, is shown as 00:00 and not as a negative number.
TEST_F(PanelInGameTest, ShowsTheTimeLeftInTheLastThreeMinutes) {
    Show();
    struct Case {
        float Left;
        const char* Shown;
    };
    for (const Case& one :
         {Case{400, ""}, Case{180.5F, ""}, Case{179, "02:59"}, Case{9, "00:09"}, Case{-1, "00:00"}}) {
        Game->Expire = std::make_shared<Timer>(one.Left);
        ThePanel->OnTimerEachSecond();
        // Text gives an empty string for a label that is not active in the tree, so the interface
        // is brought up fully before reading.
        ThePanel->InterfacePanel->SetOpacity(1);
        EXPECT_EQ(Text(ThePanel->GameTimerLabel), one.Shown) << one.Left;
    }
}

TEST_F(PanelInGameTest, ShowsPilesHandsAndWavesAndNoCardsWithoutPlayers) {
    Show();
    EXPECT_EQ(ThePanel->PlayerDeckSize->Text() + " " + ThePanel->PlayerDiscardSize->Text(), "20 2");
    Game->PluginWavesCurrent = 3;
    Game->PluginWavesTurnsPer = 3;
    // The next wave comes in turn 6, five turns ahead. Two players share a round, so five turns
    // count as two whole rounds, and with three rounds per wave the circle is filled to 2/3.
    Game->PluginWavesTurnNext = 6;
    ThePanel->RefreshPluginWaves();
    EXPECT_EQ(ThePanel->PluginWavesLabelWaveCurrent->Text(), "3");
    EXPECT_EQ(ThePanel->PluginWavesTimeCircleBack->Sprite(), CardConfig::Instance->TimerCircles[1]);
    EXPECT_FLOAT_EQ(ThePanel->PluginWavesTimeCircleFront->FillAmount(), 2 / 3.F)
        << "five turns are two rounds";
    // A wave each round that lies far ahead fits none of the circles. The fill has to stay as the
    // call before left it.
    Game->PluginWavesTurnsPer = 1;
    Game->PluginWavesTurnNext = 90;
    ThePanel->RefreshPluginWaves();
    EXPECT_FLOAT_EQ(ThePanel->PluginWavesTimeCircleFront->FillAmount(), 2 / 3.F) << "there is no such circle";

    Game->Players.Get(900)->HandSize = 3;
    ThePanel->RefreshUserGamesData();
    int backs = 0;
    // The row may hold more card backs than are in use, so the active ones are counted, not the
    // children.
    for (const engine::Object* back : ThePanel->OpponentCards->Children()) backs += back->IsActive() ? 1 : 0;
    EXPECT_EQ(backs, 3);
    // Without players the panel must still refresh: the deck shows 0, the opponent's count is
    // empty, and the potion button is off.
    Game->Players.Clear();
    ThePanel->RefreshUserGamesData();
    EXPECT_EQ(ThePanel->PlayerDeckSize->Text() + Text(ThePanel->OpponentHandCount), "0");
    EXPECT_FALSE(ThePanel->ConsumableCards.front()->Button->Interactable());
}

// ---- heroes -----------------------------------------------------------------------------------------------

TEST_F(PanelInGameTest, NamesTheCardsThatLieOnTheSelectedHero) {
    GameHero& archer = AddHero(1, 55, {1, 1});
    // Lays a card into play on a hero, on a user or on neither; -1 stands for no target of that
    // sort.
    const auto lay = [&](int32_t id, const std::string& name, int32_t hero, int32_t user) {
        const auto card = MakeCard(id, hero);
        card->Name = name;
        card->InPlayTargetUserID = user;
        Board->Table.AddCardToPlay(card);
        return card;
    };
    lay(1, "Shield", 1, -1)->Markers = 3;
    // Hero 7 is not the selected one, so Fear must not turn up in the list.
    lay(2, "Fear", 7, -1);
    // Rain lies on user 55, the owner of the archer, and therefore counts for him too, though it
    // names no hero.
    lay(3, "Rain", -1, 55)->Exhausted = true;
    Show();
    ThePanel->InterfacePanel->SetOpacity(1);
    archer.Select();
    // Exhausted cards are grey, and markers follow the name in brackets. Rain comes first although
    // it was laid last.
    EXPECT_EQ(Text(ThePanel->SelectedEffects), "<#777777>Rain</color>\nShield (3)\n");
    GameUnit::ClearSelection();
    EXPECT_EQ(Text(ThePanel->SelectedEffects), "");
    EXPECT_FALSE(ThePanel->SelectInfoPanel->Host().IsActive());
}

// Heroes 1 to 3 belong to the opponent, hero 4 to the player. From 2 the way leads to 3 and then
// round to 1, and a side with one hero gives that hero again.
TEST_F(PanelInGameTest, NextHeroGoesThroughTheVisibleHeroesOfASide) {
    for (int32_t id = 1; id <= 4; ++id)
        AddHero(id, id == 4 ? 55 : 900, {id, 1}).Host().Transform().SetPosition({id * 2, 0, 0});
    // Hero 5 is added with 0 as its last argument and must be passed over: after 3 comes 1.
    AddHero(5, 900, {8, 1}, 0);
    Show();
    const auto next = [&](bool enemy) {
        ThePanel->ClickNextHero(enemy);
        return GameUnit::SelectedHero()->HeroID;
    };
    Board->GetHero(2)->Select();
    EXPECT_EQ(next(true), 3);
    EXPECT_EQ(next(true), 1);
    EXPECT_EQ(next(false), 4);
    EXPECT_EQ(next(false), 4);
    // Coming back from the other side the round begins at its first hero, not where it was left.
    EXPECT_EQ(next(true), 1);
    // Hidden heroes are skipped, so the step from 1 now leads to 3. Going to 2 would give away
    // where he hides.
    Board->GetHero(2)->Hidden = true;
    EXPECT_EQ(next(true), 3) << "the other one lies in ambush";
}

TEST_F(PanelInGameTest, TheNextHeroIsNotCoveredByThePanel) {
    engine::Ref<LevelCamera> camera =
        engine::Copy(engine::Template("battle/scene/camera/LevelCamera")).Get<LevelCamera>();
    camera->SetCameraZone({0, 0, 0}, {12, 10}, true);
    // The panel moves the view by way of the board, so the board has to know this camera.
    Board->CameraTarget = camera;
    GameHero& archer = AddHero(1, 55, {3, 3});
    archer.Host().Transform().SetPosition(Board->TilePosition(archer.Pos()));
    // Five cards make a broad hand, which covers a good part of the lower screen.
    for (int32_t id = 11; id <= 15; ++id) Board->Table.AddCardToHand(MakeCard(id));
    Show();
    GameConfig::Instance->DeviceScreenSize = GameConfig::ScreenSize::Small;
    camera->UpdateZoomLevel();
    // Gives the place on the screen of a point near the archer, with the offset in units of the
    // world.
    const auto seen = [&](glm::vec3 fromHim) {
        return glm::vec2(camera->GameCam->WorldToScreen(archer.Host().Transform().Position() + fromHim));
    };
    // Gives a point of a widget on the screen, where part runs from 0 to 1 on both axes: {0.5, 1}
    // is the middle of the upper edge, {1, 0} the lower right corner.
    const auto corner = [](const engine::Object& widget, glm::vec2 part) {
        const engine::Rect place = widget.Rect()->Local();
        return glm::vec2(widget.Transform().ToWorld({place.Min + place.Size * part, 0}));
    };
    for (const glm::vec2& size : {glm::vec2(1280, 720), {1560, 720}, {960, 720}})
        for (const glm::vec3& from : {glm::vec3(0, 0, 5), {6, 0, -3}}) {
            SCOPED_TRACE(fmt::format("{} wide, from {}", size.x, from.x));
            engine::Screen::Set(size, 320);
            camera->SetPosition(archer.Host().Transform().Position() + from);
            Frames(3);
            ThePanel->ClickNextHero(false);
            // 100 steps of 0.02 make two seconds, time for the camera to arrive.
            Frames(100, 0.02);
            // A point two units in front of the hero must lie above the top of each card, so that
            // a neighbour there can be seen as well.
            for (const auto& card : ThePanel->PlayerCardList->GetCards())
                EXPECT_GT(seen({0, 0, -2}).y, corner(*card->CardAnimator->FrontSide, {0.5F, 1}).y)
                    << "who stands before him";
            // The point above his head must be below the upper edge of the screen, and the one to
            // his left, where his life is shown, right of the info panel.
            EXPECT_LT(seen({0, 2.8F, 0}).y, size.y);
            EXPECT_GT(seen({-0.9F, 2.6F, 0}).x, corner(ThePanel->SelectInfoPanel->Host(), {1, 0}).x)
                << "life";
        }
}

// ---- cards ------------------------------------------------------------------------------------------------

TEST_F(PanelInGameTest, OffersAsManyPotionsAsThePlayerHasAndMayUse) {
    const auto potion = std::make_shared<ServerCard>();
    potion->MainType = CardMainType::Consumable;
    potion->SubType = CardSubType::Heal;
    Campaign->Cards.Set(7, potion);
    GameHero& archer = AddHero(1, 55, {1, 1}, 9);
    archer.IsPlayerCharacter = true;
    archer.UpdateStat(Stat::LifeMax, 30);
    Show();
    struct Case {
        int32_t Owned, Allowed, Life, LeftInTurn;
        const char* Shown;
        bool Usable, Glows;
        const char* WhyNot = "";
    };
    // The number shown is the smaller of what is owned and what is allowed: 2 of 5 give 2, 2 owned
    // with 1 allowed give 1. The glow needs a usable potion and little life: 9 of 30 glows, 10,
    // which is a third, does not.
    for (const Case& one : {Case{2, 5, 9, 1, "2", true, true}, Case{2, 1, 9, 1, "1", true, true},
                            Case{2, 1, 10, 1, "1", true, false},
                            Case{2, 1, 9, 0, "1", false, false, "This hero has used a potion this turn"},
                            Case{0, 1, 9, 1, "0", false, false, "No potions of this kind left to use"}}) {
        SCOPED_TRACE(one.Shown + std::to_string(one.Life));
        potion->Number = one.Owned;
        Game->CurrentUser()->Consumables.Set("heal", one.Allowed);
        archer.UpdateStat(Stat::Life, one.Life);
        archer.UpdateStat(Stat::PotionsLeftInTurn, one.LeftInTurn);
        // The hero is selected after his stats and the stock are set, so that the button is read
        // for the values of this case.
        archer.Select();
        const GUIConsumable& button = *ThePanel->ConsumableCards.front();
        EXPECT_EQ(button.Number->Text(), one.Shown);
        EXPECT_EQ(button.Button->Interactable(), one.Usable);
        EXPECT_EQ(ThePanel->ConsumableHealGlow->IsActive(), one.Glows);
        if (one.Usable) continue;
        // A button that is off still answers a tap, with the reason. Usable ones are left out
        // above, since a tap there would offer the potion.
        Tap(button.Host());
        EXPECT_THAT(ThePanel->CardMessage->Title->Text(), testing::EndsWith(one.WhyNot));
    }
}

TEST_F(PanelInGameTest, ATappedCardCanBeCastOnlyWithAnOwnHeroSelected) {
    using Type = GUICardListDisplay::DisplayTypeOption;
    GameHero& archer = AddHero(1, 55, {1, 1});
    GameHero& foe = AddHero(2, 900, {2, 1});
    const auto card = MakeCard(12);
    Board->Table.AddCardToHand(card);
    Show();
    EXPECT_EQ(ThePanel->PlayerCardList->GetCards().size(), 1u);
    // The same card is tapped twice, and only the selection differs: with the foe selected it is
    // shown for information and cannot be cast.
    for (GameHero* selected : {&archer, &foe}) {
        selected->Select();
        Tap(ThePanel->PlayerCardList->GetCards().front()->Host());
        EXPECT_EQ(ThePanel->DisplayCard->DisplayType, selected == &archer ? Type::Cast : Type::Info);
        Tap(glm::vec2{960, 1000});  // beside the card
        EXPECT_FALSE(ThePanel->DisplayCard->Visible());
    }
    archer.Select();
    Tap(ThePanel->PlayerCardList->GetCards().front()->Host());
    EXPECT_TRUE(ThePanel->DisplayCard->Visible());
    // The step to the other side changes the selection, which has to withdraw the offer made for
    // the archer.
    ThePanel->ClickNextHero(true);
    EXPECT_FALSE(ThePanel->DisplayCard->Visible()) << "it was offered to the archer";

    // The step above has moved the selection to the foe, so the archer is chosen anew.
    archer.Select();
    // A card that needs a tile does not play at once but waits for the choice, and this waiting is
    // what the change of hero has to end.
    card->Target = ServerCard::TargetType::Tile;
    Board->Table.PlayCard(card);
    EXPECT_TRUE(Board->Choice.IsPlayingCard());
    ThePanel->ClickNextHero(true);
    EXPECT_FALSE(Board->Choice.IsPlayingCard()) << "the archer was to play it";
}

// The checks follow the taps without a frame between them, so an answer that comes one frame late
// fails. The Frames elsewhere just let things arrive before the next tap.
TEST_F(PanelInGameTest, ATapAnswersInTheFrameThatGetsItsRelease) {
    GameHero& archer = AddHero(1, 55, {1, 1});
    archer.UpdateStat(Stat::Power, 3);
    archer.UpdateStat(Stat::PotionsLeftInTurn, 1);
    const auto potion = std::make_shared<ServerCard>();
    potion->MainType = CardMainType::Consumable;
    potion->SubType = CardSubType::Heal;
    potion->Number = 1;
    Campaign->Cards.Set(7, potion);
    Board->Table.AddCardToHand(MakeCard(12));
    Show();
    archer.Select();
    const GUICardListDisplay& display = *ThePanel->DisplayCard;

    Tap(ThePanel->ConsumableCards.front()->Host());
    EXPECT_TRUE(display.Visible());
    Frames(5);
    Tap(ThePanel->ConsumableCards.front()->Host());
    EXPECT_TRUE(Board->Choice.IsPlayingCard()) << "the second tap plays it, also there";
    // The choice is dropped and the display closed, so that the hand is back for the next tap.
    Board->Choice.PutCardsAway();
    ThePanel->DisplayCard->Hide();
    ThePanel->ShowPlayerCards();
    Frames(5);
    Tap(ThePanel->PlayerCardList->GetCards().front()->Host());
    EXPECT_TRUE(display.Visible());
    Frames(5);  // the card has come
    Tap(display.GetCards().front()->Host());
    EXPECT_TRUE(Board->Choice.IsPlayingCard());

    Board->Choice.PutCardsAway();
    Game->SetState(GameState::Story);
    Play(R"({"t":"a","s":-1,"sk":1})");
    Frames(3);
    // The result is dropped here, so that the string compared below tells just what the tap on the
    // skip button has caused.
    Happened();
    Tap(*ThePanel->ButtonSkip);
    EXPECT_EQ(Happened(), "-a ");
}

TEST_F(PanelInGameTest, TapsRightAfterATalkCloseNoCards) {
    GameHero& archer = AddHero(1, 55, {1, 1});
    Show();
    ThePanel->DisplayCards({MakeCard(3)});
    BattleStory::Instance().ShowBubble({.Speaker = archer.SpeechPosition(), .Text = "Come in."});
    ThePanel->ModalEnable({}, 0);
    const glm::vec2 grass{300, 700};
    // This tap falls into the talk. Players who tap through a talk often tap once more than
    // needed, and such taps must not close the cards.
    Tap(grass);
    ThePanel->ModalDisable();
    BattleStory::Instance().ClearBubbles(true);
    // Poke leaves out the preparation that Tap makes and takes 0.04 seconds. The presses thus come
    // about 0.35, 0.74 and 1.13 seconds after the talk, and the third one closes the cards.
    for (int taps = 0; taps < 2; ++taps) {
        Frames(1, 0.35);
        Poke(grass);
        EXPECT_TRUE(ThePanel->DisplayCard->Visible());
    }
    Frames(1, 0.35);
    Poke(grass);
    EXPECT_FALSE(ThePanel->DisplayCard->Visible());
}

TEST_F(PanelInGameTest, TapsRightAfterAWaitCloseNoCards) {
    Show();
    ThePanel->DisplayCards({MakeCard(3)});
    const glm::vec2 grass{300, 700};
    ThePanel->ModalEnable({}, 0);
    Tap(grass);
    Frames(10);
    ThePanel->ModalDisable();  // the battle goes on without a tap
    // Here the wait ends by itself, a second after the last tap. A poke 0.4 seconds later is still
    // ignored; the next one, about 1.24 seconds after the end, counts.
    for (const auto& [pause, isOpen] : {std::pair(0.4, true), {0.8, false}}) {
        Frames(1, pause);
        Poke(grass);
        EXPECT_EQ(ThePanel->DisplayCard->Visible(), isOpen);
    }
}

TEST_F(PanelInGameTest, CardsAndBoxesOfABattleAreGoneInTheNext) {
    Board->Table.AddCardToHand(MakeCard(12));
    Show();
    // Cards, continue buttons and a toast are all open when the battle is left, so each has to be
    // cleared away by then or by the next Show.
    ThePanel->DisplayCardsInfo("Loot", {MakeCard(3)});
    ThePanel->ShowContinuePanel({}, {});
    ThePanel->ShowToast({.Title = "Wave 2"});
    Board->LeaveGame({});
    Frames(10);
    EXPECT_TRUE(ThePanel->PlayerCardList->GetCards().empty());

    // The next battle starts by hand: the board is switched on, filled with the same Game and
    // given another card. The hand of the panel must then hold one card, not two.
    Board->Host().SetActive(true);
    Board->Fill(Game);
    Board->Table.AddCardToHand(MakeCard(13));
    Show();
    EXPECT_EQ(ThePanel->PlayerCardList->GetCards().size(), 1u);
    EXPECT_FALSE(ThePanel->DisplayCard->Visible());
    EXPECT_FALSE(ThePanel->ModalPanelContinueButtons->IsActive());
}

TEST_F(PanelInGameTest, BackPausesAndReturnsIntoTheSameBattle) {
    Show();
    GUIRoot& root = *GUIRoot::Instance;
    EXPECT_FALSE(root.ButtonBack->Host().IsActive()) << "the panel has a button of its own";
    // These buttons serve as a mark. If the return from the menu set the panel up anew, they would
    // be gone.
    ThePanel->ShowContinuePanel({}, {});
    root.ClickBackKey();
    Frames(5);
    EXPECT_EQ(GUIScreen::CurrentActiveScreen(), ThePanel->PanelPauseMenu.Get());
    EXPECT_TRUE(root.ButtonBack->Host().IsActive());
    root.ClickBack();
    Frames(5);
    EXPECT_EQ(GUIScreen::CurrentActiveScreen(), ThePanel.Get());
    EXPECT_TRUE(ThePanel->ModalPanelContinueButtons->IsActive()) << "nothing has begun anew";
}

TEST_F(PanelInGameTest, OwnDiscardsShatterBeforeTheyLeaveTheHand) {
    Show();
    const auto card = MakeCard(81);
    Board->Table.AddCardToHand(card);
    Frames(5);
    bool isOver = false;
    // The callback reports the end of the replay. Until then the card stays in the hand, as there
    // would be nothing left to shatter otherwise.
    ThePanel->ReplayDiscardedCards({.UserID = VaneNetwork::GetUserID(), .Which = {card}},
                                   [&] { isOver = true; });
    Frames(2);
    EXPECT_FALSE(isOver);
    EXPECT_EQ(Board->Table.PlayerHand().size(), 1U);
    Frames(40);
    EXPECT_TRUE(isOver);
    EXPECT_TRUE(Board->Table.PlayerHand().empty());
}

TEST_F(PanelInGameTest, DiscardsThatWaitForATapTakeNothingOutOfTheNextBattlesHand) {
    // At this speed a discard waits for a tap, so the first one is still unfinished when its
    // battle is left.
    engine::Object::Create("Options").Add<GameOptions>().CardDisplaySpeed = CardDisplaySpeedOption::Manual;
    const auto discard = [](const std::shared_ptr<ServerCard>& card) {
        ThePanel->ReplayDiscardedCards({.UserID = VaneNetwork::GetUserID(), .Which = {card}}, {});
    };
    Show();
    // left and kept share the id 81 on purpose: if the unfinished discard of the first battle went
    // on in the second, it could take the wrong card by its id.
    const auto left = MakeCard(81), kept = MakeCard(81), thrown = MakeCard(82);
    Board->Table.AddCardToHand(left);
    discard(left);
    Frames(10);
    Board->LeaveGame({});
    Frames(10);

    Board->Host().SetActive(true);
    Board->Fill(Game);
    for (const auto& card : {kept, thrown}) Board->Table.AddCardToHand(card);
    Show();
    discard(thrown);
    // Right after the new discard both cards are still there, since thrown waits for its tap and
    // kept was never discarded.
    EXPECT_THAT(Board->Table.PlayerHand(), testing::ElementsAre(kept, thrown));
}

TEST_F(PanelInGameTest, DiscardsFlyIntoTheDeckOneAfterAnother) {
    Show();
    ThePanel->InterfacePanel->SetOpacity(1);
    const engine::Object& flight = ThePanel->DeckAnimator->Host();
    ThePanel->DeckAnimator->Interval = 0.3F;
    for (int32_t id = 1; id <= 3; ++id) ThePanel->AddDiscardToDeckCard(MakeCard(id));
    // At a tenth of a second per step these are 2.8 seconds, just short of the 2.9 named below.
    // Four more steps lead past them.
    Frames(28);
    EXPECT_TRUE(flight.IsActive()) << "0.6 s until the last one leaves, its 0.3 s, and 2 s to arrive";
    Frames(4);
    EXPECT_FALSE(flight.IsActive());

    for (int32_t id = 1; id <= 3; ++id) ThePanel->AddDiscardToDeckCard(MakeCard(id));
    // One step is too short for the three cards to leave, so they are still under way or waiting
    // when the battle ends.
    Frames(1);
    Board->LeaveGame({});
    Frames(3);
    Board->Host().SetActive(true);
    Board->Fill(Game);
    Show();
    ThePanel->InterfacePanel->SetOpacity(1);
    ThePanel->AddDiscardToDeckCard(MakeCard(4));
    // A single card needs 0.3 and 2 seconds, which fit into 2.5. With the three old ones queued
    // before it, it would take 3.2 seconds and still be flying.
    Frames(25);
    EXPECT_FALSE(flight.IsActive()) << "cards of the battle before still fly";
}
