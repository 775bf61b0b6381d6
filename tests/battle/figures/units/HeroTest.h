/*
 * Builds heroes from text records and replaces the board, the combat texts and the animator by
 * recorders. Make writes a record from Fields, lets GameHero::Init read it and enters the hero in
 * TheBoard, where he is found by ID. What heroes then do ends up in Animator::Ordered,
 * TheTexts.Shown and TheBoard.TilesHidden. SetUp puts the board and the texts in use, so a derived
 * fixture has to call it before it makes a hero.
 */
#pragma once
#include "battle/board/BattleBoard.h"
#include "battle/board/CombatTexts.h"
#include "battle/figures/animators/HeroAnimator.h"
#include "battle/figures/units/GameHero.h"
#include "engine/data/JsonWriter.h"
#include "support/ExpectedLog.h"
#include "support/Hub.h"

#include <map>
#include <string>
#include <vector>

// Heroes in battle 41 between players 55 and 900. Tiles are 2 units wide; texts and orders are recorded.
class HeroTest : public HubTest {
  protected:
    // The fields in which a record can differ from that of a healthy fighter.
    struct Fields {
        int32_t ID = 1, User = 55;
        std::string Model = "fighter", Pos = "2,2";
        int32_t Size = 1, Life = 20;
        std::string Effects{}, Narration{}, Elements{};
        int32_t Hidden = 0;
        int32_t Armor = 2;  // in melee
    };
    struct Board : BattleBoard {
        std::map<int32_t, engine::Ref<GameHero>> Heroes{};
        int32_t TilesHidden = 0;
        std::shared_ptr<ServerCard> Played{};
        RecordList<ServerCard> InPlay{};
        int32_t GameID() const override { return 41; }
        GameHero* GetHero(int32_t id) const override {
            const auto found = Heroes.find(id);
            return found == Heroes.end() ? nullptr : found->second.Get();
        }
        glm::vec3 TilePosition(const Coordinate& tile) const override { return {tile.X * 2, 0, tile.Y * 2}; }
        CardPointer CardBeingPlayed() const override { return Played; }
        const RecordList<ServerCard>& CardsInPlay() const override { return InPlay; }
        void HideTiles() override { ++TilesHidden; }
    };
    struct Texts : CombatTexts {
        std::string Shown{};
        void PopupText(glm::vec3, const std::string& text, engine::Color, const std::string&) override {
            Shown += text + " ";
        }
    };
    // Records its orders. A swing hits when the test calls OnHit.
    struct Animator : HeroAnimator {
        std::string Ordered{};
        Callback OnHit{};
        // The last callback and the condition are dropped here; the order goes on when the test
        // calls the kept onHit, and InterruptAndIdle takes that away.
        void MeleeAttack(glm::vec3, bool, Callback onHit, Callback, std::function<bool()>) override {
            Ordered += "swing ";
            OnHit = std::move(onHit);
        }
        void InterruptAndIdle() override { OnHit = nullptr; }
        void TakeHit() override { Ordered += "hit "; }
        // The callback comes before Die returns, so a test needs no frames for a death.
        void Die(Callback done, bool instant) override {
            Ordered += instant ? "dead " : "die ";
            if (done) done();
        }
        void Rise(Callback done, bool instant) override {
            Ordered += instant ? "risen " : "rise ";
            if (done) done();
        }
    };

    void SetUp() override {
        HubTest::SetUp();
        BattleBoard::Use(&TheBoard);
        CombatTexts::Use(&TheTexts);
    }
    void TearDown() override {
        // The hub goes first, so that whatever it ends can still reach the board and the texts.
        HubTest::TearDown();
        BattleBoard::Forget(TheBoard);
        CombatTexts::Forget(TheTexts);
    }

    // What Fields lacks is fixed in this text, and the places must stay in the order that Init
    // reads. Armor fills two of them. The writer escapes the backslash in the name, and parsing
    // gives it back unchanged.
    static engine::Json Record(const Fields& is) {
        const std::string record = fmt::format(
            "{}|{}|0|{}|{}|101|f|3|0|Ann\\nof "
            "Arden||{}|5|{}|4|0|20|{}|1|4|0|2|1|1|1|{}|20|5|2|1|{}|1|0|1|4|0|5|0"
            "|0|{}|{}|Human|living,knight|0|1|{}|0",
            is.ID, is.Model, is.Size, is.User, is.Pos, is.Hidden, is.Armor, is.Life, is.Armor, is.Effects,
            is.Narration, is.Elements);
        return engine::Json::Parse(engine::JsonWriter().BeginArray().Value(record).EndArray().Text())[0];
    }
    template <class Kind = Animator>
    GameHero& Make(const Fields& is = {}, engine::Object* parent = nullptr) {
        engine::Object& object = engine::Object::Create("Hero", parent);
        // The animator is added before Init runs, because a record with Life 0 already orders
        // "dead " from it. A repeated ID replaces the hero that TheBoard knew, but leaves the old
        // object in the scene.
        object.Add<Kind>();
        GameHero& hero = object.Add<GameHero>();
        hero.Init(41, Record(is));
        object.Transform().SetPosition(TheBoard.TilePosition(hero.Pos()));
        TheBoard.Heroes[is.ID] = hero;
        return hero;
    }
    static std::string Ordered(const GameHero& hero) {
        // The cast throws for a hero made with the plain HeroAnimator, so he can't be asked for
        // his orders.
        return std::exchange(dynamic_cast<Animator&>(*hero.Animator()).Ordered, "");
    }
    std::string Shown() { return std::exchange(TheTexts.Shown, ""); }

    static AttackPointer Attack(std::vector<std::pair<int32_t, int32_t>> damage,
                                AttackType type = AttackType::Melee) {
        const auto attack = std::make_shared<AttackRecord>();
        attack->Type = type;
        for (const auto& [target, life] : damage) {
            auto& entry = *attack->TargetAttacks.emplace_back(std::make_shared<AttackRecord::TargetAttack>());
            entry.TargetID = target;
            entry.FinalDamage = life;
        }
        return attack;
    }

    Board TheBoard{};
    Texts TheTexts{};
};
