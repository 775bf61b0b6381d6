#pragma once
#include "battle/board/AttackRecord.h"
#include "battle/board/CardPlayRecord.h"
#include "battle/board/PathData.h"
#include "battle/figures/units/GameUnit.h"
#include "cards/CardPlayer.h"
#include "engine/core/Color.h"
#include "engine/data/EnumNames.h"
#include "engine/data/OrderedMap.h"
#include "state/cards/IHeroBaseInfo.h"

#include <functional>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <vector>

class DataString;
class EffectConfig;
class GameConfig;
class GameUnitEffectManager;
class HeroAnimator;
class HeroHud;
namespace engine {
class Json;
class ParticlePlayer;
class Sprite;
class SpriteRenderer;
}  // namespace engine

enum class ForcedMove { Knockback, Teleport };
ENUM_NAMES(ForcedMove, Knockback, Teleport)

// A hero, monster, chest or banner on the board. The server decides what happens to him; this component shows
// it. Each order calls back once. If the hero's object is switched off, the order calls back at once, and he
// takes his final place and pose; only an attack still waits until it is confirmed. Pos() is the new tile
// already when a move begins.
class GameHero : public GameUnit, public IHeroBaseInfo, public CardPlayer {
  public:
    using Callback = std::function<void()>;
    using Effect = HeroEffect;
    enum class DisplayTypeOption { Game, Display };
    using IHeroBaseInfo::Name;  // the hero's name; GameUnit::Name is the name of the model

    // ---- set on each model ----
    engine::Ref<engine::Object> CustomHUDTemplate{};
    float HudCircleScale = 1;
    // Where shots leave the hero, and where they hit.
    engine::Ref<engine::Object> RangeOrigin{}, RangeTarget{};
    engine::Ref<GameUnitEffectManager> EffectsManager{};  // made if the model has none
    engine::Ref<engine::SpriteRenderer> Shadow{};
    std::vector<engine::Ref<engine::Object>> Weapons{};
    engine::Ref<engine::Object> RangeAttackEffect{};
    bool IncludePortrait = false;
    engine::Ref<engine::Object> PortraitFromHero{};
    std::shared_ptr<engine::Sprite> PortraitFromSprite{};

    // ---- the hero's record ----
    void Init(int32_t gameID, const engine::Json& record);
    void UpdateFromJSON(const engine::Json& record);        // reads the whole record of 47 fields
    void UpdateFromShortJSON(const engine::Json& changes);  // reads changes such as {"l": 5, "e": "st=1"}
    void UpdateStat(Stat stat, int32_t value);  // a change of life shows as pain, healing, death or rising
    void ChangeOwner(int32_t userID);
    std::shared_ptr<engine::Sprite> FindPortrait() const;

    int32_t GameID = 0, HeroID = 0;
    int32_t UserID = 0;  // 0: neutral
    int32_t HeroTemplateID = 0;
    DisplayTypeOption DisplayType = DisplayTypeOption::Game;
    std::string Model{}, ModelOptions{};
    int32_t Skin = 0;
    bool Hidden = false;
    bool IsPlayerCharacter = false;  // one of a player's own fighters
    bool IgnoreDamage = false;       // the hero's life is not shown
    bool IgnoreDeath = false;        // losing all life shows a hit, and no death

    // ---- what the hero can do; updated after each batch of actions ----
    // Null if the hero cannot walk, or has not been selected since the last batch of actions.
    std::shared_ptr<const PathData> Paths{};
    std::vector<engine::Ref<GameHero>> TargetsMelee{},
        TargetsMissile{};                   // one entry for each tile of a target
    std::set<int32_t> RealCardIDsOnHero{};  // catalogue ids of the cards in play on the hero

    // ---- the hero's values ----
    int32_t ServerHeroID() const override { return HeroTemplateID; }
    int32_t GetStat(Stat stat) const override;
    int32_t GetBaseStat(Stat stat) const override;
    int32_t GetInitialStat(Stat stat) const override;
    float InjuryTime() const override { return -1; }
    char ElementStatus(int32_t element) const override;
    int32_t Crit() const override;
    int32_t AttacksLeft() const override;
    int32_t MovesLeft() const;  // 2: move and sprint; 1: sprint
    bool CanMove() const { return MovesLeft() == 2; }
    bool CanSprint() const { return MovesLeft() > 0; }
    bool CanAttack() const { return AttacksLeft() > 0; }
    int32_t FullMove() const { return Move() + Sprint(); }
    int32_t FullMoveLeft() const;
    bool IsAlly() const;  // true for the player's own heroes
    bool IsEnemy() const;
    bool IsNeutral() const { return UserID == 0; }
    bool CanBeTarget() const { return Life() > 0 && !IsNeutral(); }
    bool CanBeTargetedBy(const GameHero& hero, bool isAttack) const;
    int32_t TakenOffNextBlow(Stat armor) const;  // damage that the hero's armor and cards keep off
    bool IsTurnDone() const;
    bool NeedsPotion() const;  // badly hurt, and a potion would heal him now
    bool HasEffect(HeroEffect effect) const override { return _effects.Has(effect); }
    int32_t GetEffect(HeroEffect effect) const override { return _effects.Get(effect, -1); }
    bool HasRealCard(int32_t id) const override { return RealCardIDsOnHero.contains(id); }
    CardPlayer::State ForCards() const override;

    int32_t UniqueID() const override { return HeroID; }
    bool BlockMovement() const override { return Life() > 0; }
    bool BlockLOS() const override { return Life() > 0; }
    bool PlayCardAllowed() const override;

    // ---- orders of the player; the board sends them ----
    void OrderMove(const PathNode& destination);
    void OrderAttack(AttackType type, GameHero& target, const std::optional<Coordinate>& tile);

    // ---- orders that actions give the hero ----
    void DoMove(const std::vector<int32_t>& directions, Callback done);
    void DoDirectMove(const Coordinate& tile, Callback done);
    void DoForcedMove(const Coordinate& tile, ForcedMove how, Callback done);
    void SkipMoveAndFace(const Coordinate& tile, int32_t facing);  // puts the hero there at once
    void DoFace(int32_t facing);
    void ResetToIdle();  // after a refused attack: its swing ends without a hit
    // Swings, waits in the middle until `confirmed` returns true, and then hits, with the values that the
    // record has by then. When the attack ends, every entry has been struck.
    void DoAttack(const AttackPointer& attack, std::function<bool()> confirmed, Callback done);
    void DoPlayCard(const CardPlayPointer& play, Callback done);
    void DoPlayCardEffect(const CardPlayPointer& play, GameHero& target, Callback done);
    // Commands of stories: "state" with the value "die" or "rise", "weapon" with "1" to show the weapons or
    // "0" to hide them, "idle" with "casual" to stand at ease. All but "state" call back at once.
    void Narrate(std::string_view command, std::string_view value, Callback done, bool instant);
    void Destroy(bool instant, Callback done);
    void DestroyAnimDone();
    void SetAnimationEnabled(bool enabled);

    // Takes the damage off the struck hero's life, once for each entry, and shows it.
    static void Strike(AttackRecord::TargetAttack& entry);

    // ---- look ----
    bool ShowHUD() const { return _showHUD; }
    void SetShowHUD(bool show);
    void RefreshStats();  // updates the numbers over the hero
    void RefreshColliders();
    void UpdateHudColor(bool hideCircle) override;
    void ShowCrosshair(bool show) override;
    void ShowAim(const ServerCard* card);  // sets the hero's crosshair for an attack, or for this card
    void LowerNumbers(bool isLow);         // true: they go from the head down to the feet
    // In the opponent's turn: lights the hero's ring while he acts.
    void ShowActs(bool acts);
    // In the opponent's turn: keeps a crosshair under the hero while this one acts on him; null ends that,
    // unless the player's own turn has begun and the crosshair shows his choice.
    void ShowAimedAt(const GameHero* by);
    bool IsInDeed() const { return _acts || _isAimedAt; }  // whether one of the two is shown
    void MakeMeshVariance(int32_t seed) override;
    HeroAnimator* Animator() const { return _heroAnimator.Get(); }
    engine::Ref<engine::ParticlePlayer> PlayCardParticles{};  // show while the hero plays a card

    // ---- models ----
    // Finds the template by the text before the first ":"; for a missing model the default one, with a line
    // in the log.
    static engine::Object* GetHeroTemplate(std::string_view model);
    // Makes a model that looks as the hero does outside of battles.
    static engine::Object* MakeDisplayModel(const std::string& model);
    void MakeIntoDisplayModel();  // removes this component, the shadow, the ring and the numbers

    std::string PrintStats() const;
    std::string PrintEffects() const;
    std::string PrintCards() const;

    void OnDestroyed() override;

  protected:
    void DoAwake() override;
    void OnSelect() override;
    void OnUnselect() override;

  private:
    using Stats = engine::OrderedMap<Stat, int32_t>;
    // An attack, from its order until all targets are struck.
    struct Swing {
        AttackPointer Attack{};
        std::function<bool()> Confirmed{};
        Callback Done{};
        bool HasHit = false;
    };
    using SwingPointer = std::shared_ptr<Swing>;

    // GameHero.cpp
    void MakeEffectParts(const EffectConfig& effects);
    int32_t MovesOfTurn() const;  // like MovesLeft, but ignores CannotMove

    // GameHeroRecord.cpp
    void ReadStats(DataString& record);
    void ReadEffects(std::string_view text);
    void ReadElements(std::string_view text);
    void ShowDamage(int32_t amount);
    void ShowHealing(int32_t change, int32_t former);
    void ShowLifeChange(const std::string& text, engine::Color color) const;
    void ShowBlood() const;

    // GameHeroOrders.cpp
    void Walk(const std::vector<Coordinate>& tiles, Callback done);
    Callback ThenThere(const Coordinate& tile, Callback done);
    Callback ThenRefreshed(Callback done);
    engine::Routine Hit(SwingPointer swing);
    void ShowAttack(const SwingPointer& swing);
    void EndSwing(const SwingPointer& swing);  // ignored for a swing that has ended

    // GameHeroHud.cpp
    void MakeHud(const GameConfig& look);
    void RefreshHud(const GameConfig& look);
    void DrawCircle(const GameConfig& look);
    void ShowArmor(const GameConfig& look, const GameHero& attacker, const ServerCard* card);

    SwingPointer _swing{};
    Stats _statsBase{}, _statsInitial{}, _stats{};
    engine::OrderedMap<HeroEffect, int32_t> _effects{};
    engine::OrderedMap<int32_t, char> _elements{};
    bool _showHUD = true;
    engine::Ref<HeroAnimator> _heroAnimator{};
    engine::Ref<HeroHud> _heroHud{};
    engine::Ref<engine::SpriteRenderer> _hudCircle{};
    bool _acts = false, _isAimedAt = false;
};
ENUM_NAMES(GameHero::DisplayTypeOption, Game, Display)
