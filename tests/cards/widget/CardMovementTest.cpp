/*
 * Plays the movements and flares of a card while something happens to it, and checks that each
 * reports its end exactly once. MakeCard takes a card from a pool, Count makes a callback that
 * adds to _ends, and EndsOf joins them: start a movement, let a fate strike three frames later,
 * wait, and return the count. Movements and Flares list the kinds of play, so that tests can cross
 * them with tables of fates. Further tests cover flipping, reuse and removal from a list, and that
 * a newer movement silences the callback of the older.
 */
#include "cards/widget/CardExtraEffect.h"
#include "cards/widget/GUICard.h"
#include "cards/widget/GUICardAnimator.h"
#include "engine/animation/Animator.h"
#include "engine/authored/Loader.h"
#include "foundation/scene/UtilScene.h"
#include "state/cards/ServerCard.h"
#include "support/CardTexts.h"
#include "support/ExpectedLog.h"
#include "support/UiTest.h"

#include <functional>
#include <string>
#include <utility>
#include <vector>

namespace {

constexpr int LongEnough = 200;  // frames: four seconds

class CardMovementTest : public UiTest {
  protected:
    using Callback = GUICardAnimator::Callback;
    using Movement = std::function<void(GUICardAnimator&, Callback)>;
    struct Named {
        std::string Name;
        Movement Play;
    };
    // The Play methods differ in their parameters, so each is wrapped to take just the card and
    // the callback.
    static std::vector<Named> Movements() {
        return {{"play", [](auto& card, auto done) { card.PlayPlayCard(done); }},
                {"cast", [](auto& card, auto done) { card.PlayCastCard(done); }},
                {"short cast", [](auto& card, auto done) { card.PlayCastCardShort(false, done); }},
                {"pop in", [](auto& card, auto done) { card.PlayPopIn(done); }},
                {"pop out", [](auto& card, auto done) { card.PlayPopOut(done); }},
                {"slide", [](auto& card, auto done) { card.PlaySlideFromRight(done); }},
                {"place", [](auto& card, auto done) { card.PlayPlace(1, done); }},
                {"shatter", [](auto& card, auto done) { card.PlayShatter(done); }},
                {"blue shatter", [](auto& card, auto done) { card.PlayShatter(done, true); }},
                {"fall", [](auto& card, auto done) { card.PlayShatter2(done); }},
                {"to hand", [](auto& card, auto done) { card.PlayToHand(done); }}};
    }

    using Flare = std::function<void(CardExtraEffect&, CardExtraEffect::Callback, CardExtraEffect::Callback)>;
    static std::vector<Flare> Flares() {
        return {[](auto& flare, auto middle, auto end) { flare.PlayFlareUp(middle, end); },
                [](auto& flare, auto middle, auto end) { flare.PlayFlareUpMinor(middle, end); },
                [](auto& flare, auto middle, auto end) { flare.PlayGoldFlare(middle, end); }};
    }
    static CardExtraEffect& AddFlare(GUICard& card) {
        return *CardExtraEffect::AddToCard(engine::Template("cards/widget/CardExtraEffect"), card);
    }

    // Its only state is Default, so a movement started on it finds no animation of its own to
    // play.
    static std::shared_ptr<engine::Controller> Motionless() {
        return engine::Controller::Read(engine::ParseNode(
            R"(<controller><layer><state name="Default"/></layer></controller>)", "test.xml"));
    }
    GUICard& MakeCard() {
        // The scene is loaded by the first call only; later cards come from the same pool, which
        // is how a returned card can be met again.
        if (!_scene) {
            _scene = Load(R"(<widget name="Parent"/><object name="Pool"><Pool>
                <Lists><item Name="cards" Template="template:cards/widget/GUICard"/></Lists></Pool></object>)");
            _parent = _scene->Find("Parent");
        }
        engine::Object* made = engine::Pool::Instance()->Spawn("cards");
        made->SetParent(_parent.Get(), engine::Keep::Local);
        auto& card = *made->Get<GUICard>();
        card.Card = std::make_shared<ServerCard>(TextNode(Bolt));
        card.CardAnimator->SoundEnabled = false;
        return card;
    }
    Callback Count() {
        return [this](GUICardAnimator* card) {
            ++_ends;
            _cardWasThere = card != nullptr;
        };
    }
    // How often the movement reports its end if `fate` happens to the card on the way.
    int EndsOf(const Movement& play, const std::function<void(GUICard&)>& fate) {
        GUICard& card = MakeCard();
        Frames(2);
        _ends = 0;
        play(*card.CardAnimator, Count());
        Frames(3);
        // An end within the first three frames would mean that the fate came too late to disturb
        // the movement.
        EXPECT_EQ(_ends, 0);
        fate(card);
        Frames(LongEnough);
        // One fate switches the parent off. Waking it and waiting again shows that a sleeping
        // movement does not report a second end, and leaves the parent usable for the next card.
        _parent->SetActive(true);
        Frames(LongEnough);
        return _ends;
    }

    engine::Ref<engine::Object> _scene{}, _parent{};
    int _ends = 0;
    bool _cardWasThere = false;
};

TEST_F(CardMovementTest, TheCardKnowsWherePlayingWillLeaveIt) {
    GUICard& card = MakeCard();
    card.CardAnimator->SetAnimateLevel(GUICardAnimator::AnimateLevel::NoFloat);
    Frames(2);
    // A function, not a value: it measures the front side anew at each call, before and after the
    // movement.
    const auto place = [&] { return Util::PixelsOf(*card.CardAnimator->FrontSide); };
    const engine::Rect expected = card.CardAnimator->PlaceOfPlayed(place());
    // The card has to grow, or a prediction that merely repeats the present place could pass for a
    // card that never moved.
    EXPECT_GT(expected.Size.x, place().Size.x);
    card.CardAnimator->PlayPlayCard();
    Frames(LongEnough);
    EXPECT_LT(glm::distance(expected.Min, place().Min), 1);
    EXPECT_LT(glm::distance(expected.Size, place().Size), 1);
}

TEST_F(CardMovementTest, EveryMovementEndsOnceWhateverBecomesOfTheCard) {
    // Eleven movements meet thirteen fates, which makes 143 cards, each watched for 400 frames
    // after its fate.
    const std::vector<std::pair<std::string, std::function<void(GUICard&)>>> fates = {
        {"nothing", [](GUICard&) {}},
        {"slow", [](GUICard& card) { card.CardAnimator->SetSpeed(0.5f); }},
        {"fast", [](GUICard& card) { card.CardAnimator->SetSpeed(4); }},
        {"switched off", [](GUICard& card) { card.Host().SetActive(false); }},
        {"parent switched off", [](GUICard& card) { card.Host().Parent()->SetActive(false); }},
        {"off and on at once",
         [](GUICard& card) {
             // Both within one frame, so that no update runs while the card is off.
             card.Host().SetActive(false);
             card.Host().SetActive(true);
         }},
        {"stands still",
         [](GUICard& card) { card.CardAnimator->SetAnimateLevel(GUICardAnimator::AnimateLevel::None); }},
        {"reset", [](GUICard& card) { card.CardAnimator->Reset(); }},
        {"faded out", [](GUICard& card) { card.CardAnimator->PlayFadeOut(); }},
        {"other controller", [](GUICard& card) { card.CardAnimator->Init(Motionless()); }},
        {"without animator", [](GUICard& card) { card.CardAnimator->Remove(); }},
        {"pooled", [](GUICard& card) { engine::Pool::Return(card.Host()); }},
        {"destroyed", [](GUICard& card) { engine::Destroy(card.Host()); }},
    };
    for (const Named& movement : Movements())
        for (const auto& [fate, happen] : fates)
            EXPECT_EQ(EndsOf(movement.Play, happen), 1) << movement.Name << ", " << fate;
}

TEST_F(CardMovementTest, AMovementWithoutAnAnimationStillCallsBack) {
    GUICard& card = MakeCard();
    card.CardAnimator->Init(Motionless());
    Frames(2);
    for (const Named& movement : Movements()) {
        _ends = 0;
        movement.Play(*card.CardAnimator, Count());
        // There is no animation to wait for, so the end has to come within four frames instead of
        // LongEnough.
        Frames(4);
        EXPECT_EQ(_ends, 1) << movement.Name;
    }
}

TEST_F(CardMovementTest, AMovementCallsBackAlsoWhenItsSceneIsDestroyed) {
    MakeCard().CardAnimator->PlayPopIn(Count());
    Frame();
    engine::Destroy(*_scene);
    Frames(2);
    // _cardWasThere starts as false, so it says something only together with the count of 1: the
    // callback ran, and was given null.
    EXPECT_EQ(_ends, 1);
    EXPECT_FALSE(_cardWasThere);
}

TEST_F(CardMovementTest, ANewerMovementReplacesTheCallbackOfTheOlder) {
    GUICard& card = MakeCard();
    Frame();
    std::string told;
    card.CardAnimator->PlayPopIn([&](GUICardAnimator*) { told += "first "; });
    // Started while the pop-in still runs, so "first " is never told. The third movement starts
    // inside the callback of the second, and its own callback must survive the return from there.
    card.CardAnimator->PlayPlace(1, [&](GUICardAnimator* same) {
        told += "second ";
        same->PlayShatter([&](GUICardAnimator*) { told += "third "; });
    });
    Frames(LongEnough);
    EXPECT_EQ(told, "second third ");
}

TEST_F(CardMovementTest, APooledCardStillCallsBackAndStartsClean) {
    GUICard& card = MakeCard();
    Frame();
    card.CardAnimator->ShowFaceUp(false);
    card.CardAnimator->PlayPopOut(Count());
    Frames(5);
    engine::Pool::Return(card.Host());
    GUICard& again = MakeCard();
    // The pool must hand out the same widget, or the checks below would look at a card that had
    // nothing to clean up.
    ASSERT_EQ(&again, &card);
    again.CardAnimator->PlayPopIn(Count());
    Frames(LongEnough);
    // One end for the pop-out that the return to the pool cut short, one for the new pop-in.
    EXPECT_EQ(_ends, 2);
    const engine::Object& motion = *again.CardAnimator->Host().Child(0);
    EXPECT_EQ(motion.Transform().LocalScale().x, 1);
    EXPECT_EQ(motion.Get<engine::CanvasGroup>()->Alpha(), 1);
    EXPECT_TRUE(again.CardAnimator->FrontSide->IsActive());
}

TEST_F(CardMovementTest, ACardStaysFaceDownUntilHalfOfItsFlip) {
    GUICard& card = MakeCard();
    card.CardAnimator->ShowFaceUp(false);
    card.CardAnimator->PlayPopIn();
    Frame();
    const engine::Ref<engine::Object> front = card.CardAnimator->FrontSide;
    EXPECT_FALSE(front->IsActive());
    Frames(LongEnough);
    card.CardAnimator->FlipCard();
    // With 0.02 seconds a frame, the front is still hidden after 0.1 seconds and shown after 25
    // frames, 0.5 seconds, so the half of the flip lies between.
    Frames(5);
    EXPECT_FALSE(front->IsActive());
    Frames(20);
    EXPECT_TRUE(front->IsActive());
}

TEST_F(CardMovementTest, ARemovedCardClosesItsGapAndIsWholeWhenItComesBack) {
    GUICard& card = MakeCard();
    card.Host().Get<engine::LayoutElement>()->SetPreferredWidth(200);
    auto& list = card.Host().Parent()->Add<engine::LayoutGroup>();
    list.SetSpacing(10);
    card.CardAnimator->ParentListLayout = list;
    card.CardAnimator->AnimateRemoval();
    Frames(24);
    // A card of width 0 would still leave the spacing of 10 in the list, so the width has to fall
    // below 0 for the gap to close without a jump.
    EXPECT_LT(*card.Host().Get<engine::LayoutElement>()->PreferredWidth, 0);
    Frames(3);
    EXPECT_FALSE(card.Host().IsActive());
    EXPECT_EQ(card.Host().Get<engine::LayoutElement>()->PreferredWidth, 200);
    EXPECT_TRUE(card.CardAnimator->Host().Child(0)->IsActive());
}

// ---- flares ----

TEST_F(CardMovementTest, EveryFlareTellsItsMiddleAndItsEndOnceInThisOrder) {
    const std::vector<Flare> plays = Flares();
    const std::vector<std::pair<std::string, std::function<void(GUICard&, CardExtraEffect&)>>> fates = {
        {"nothing", [](GUICard&, CardExtraEffect&) {}},
        {"slow", [](GUICard&, CardExtraEffect& flare) { flare.Animator->Speed = 0.5f; }},
        {"fast", [](GUICard&, CardExtraEffect& flare) { flare.Animator->Speed = 4; }},
        {"switched off", [](GUICard& card, CardExtraEffect&) { card.Host().SetActive(false); }},
        {"parent switched off",
         [](GUICard& card, CardExtraEffect&) { card.Host().Parent()->SetActive(false); }},
        {"pooled", [](GUICard& card, CardExtraEffect&) { engine::Pool::Return(card.Host()); }},
        {"destroyed", [](GUICard& card, CardExtraEffect&) { engine::Destroy(card.Host()); }},
        {"played again", [](GUICard&, CardExtraEffect& flare) { flare.PlayFlareUp(); }},
    };
    // Three flares meet eight fates. "played again" starts a flare without callbacks, which must
    // neither drop nor repeat those of the first.
    for (size_t play = 0; play < plays.size(); ++play)
        for (const auto& [fate, happen] : fates) {
            GUICard& card = MakeCard();
            CardExtraEffect& flare = AddFlare(card);
            // A Ref turns false when its object is destroyed; the plain reference must not be used
            // after the fates that destroy the card.
            const engine::Ref<CardExtraEffect> kept = flare;
            std::string told;
            plays[play](
                flare, [&] { told += "middle "; }, [&] { told += "end"; });
            Frames(4);
            happen(card, flare);
            Frames(LongEnough);
            EXPECT_EQ(told, "middle end") << play << ", " << fate;
            EXPECT_FALSE(kept) << play << ", " << fate;
            // After the fate that switches the parent off, the next card would otherwise start
            // asleep.
            _parent->SetActive(true);
        }
}

TEST_F(CardMovementTest, AFlareWithoutAnAnimationStillCallsBack) {
    for (const Flare& play : Flares()) {
        CardExtraEffect& flare = AddFlare(MakeCard());
        flare.Animator->SetController(Motionless());
        std::string told;
        play(
            flare, [&] { told += "middle "; }, [&] { told += "end"; });
        Frames(4);
        EXPECT_EQ(told, "middle end");
    }
}

}  // namespace
