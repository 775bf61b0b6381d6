#include "battle/board/CombatTexts.h"
#include "battle/figures/animators/HeroAnimator.h"
#include "battle/figures/effects/GameUnitEffectManager.h"
#include "battle/figures/effects/MakeEffect.h"
#include "battle/figures/units/GameHero.h"
#include "content/AssetBundleManager.h"
#include "foundation/look/EffectConfig.h"
#include "foundation/look/GameConfig.h"
#include "foundation/records/DataString.h"
#include "foundation/text/Util.h"
#include "net/session/VaneNetwork.h"
#include "state/codes/ServerConst.h"
#include "state/upward/GameView.h"

#include <fmt/format.h>

#include <algorithm>
#include <charconv>
#include <utility>

// Reads the server's values of a hero, and shows how they change.

namespace {

// Changes are applied in this order.
constexpr std::pair<std::string_view, Stat> Short2Stat[] = {{"ml", Stat::MovesLeft},
                                                            {"al", Stat::AttacksLeft},
                                                            {"ap", Stat::AttacksPerTurn},
                                                            {"po", Stat::PotionsLeftInTurn},
                                                            {"l", Stat::Life},
                                                            {"lm", Stat::LifeMax},
                                                            {"p", Stat::Power},
                                                            {"pc", Stat::PowerCost},
                                                            {"pt", Stat::PowerPerTurn},
                                                            {"m", Stat::Move},
                                                            {"s", Stat::Sprint},
                                                            {"a", Stat::ArmorMelee},
                                                            {"am", Stat::ArmorMissile},
                                                            {"r", Stat::Range},
                                                            {"dm", Stat::DamageMelee},
                                                            {"dmi", Stat::DamageMissile},
                                                            {"c", Stat::Crit},
                                                            {"e", Stat::Evade},
                                                            {"re", Stat::Reach}};

// The numbers of a record, in its order.
constexpr Stat BaseStats[] = {Stat::DamageMelee, Stat::DamageMissile};
constexpr Stat InitialStats[] = {Stat::Life, Stat::ArmorMelee, Stat::ArmorMissile, Stat::DamageMelee,
                                 Stat::DamageMissile};
constexpr Stat CurrentStats[] = {
    Stat::MovesLeft, Stat::AttacksLeft, Stat::AttacksPerTurn, Stat::PotionsLeftInTurn,
    Stat::Life,      Stat::LifeMax,     Stat::Power,          Stat::Move,
    Stat::Sprint,    Stat::ArmorMelee,  Stat::ArmorMissile,   Stat::Range,
    Stat::Reach,     Stat::DamageMelee, Stat::DamageMissile,  Stat::Crit,
    Stat::Evade,     Stat::PowerCost};

constexpr int32_t LargestSize = 100;  // the most tiles along a side of a unit
constexpr int32_t LooksAHero = 15;    // a hero's look is chosen at random, with the seed HeroID * 15
constexpr int32_t MuchLifeLost = 10;  // above this loss of life the player is told how to heal
constexpr float TextAbove = 2, BloodAbove = 1.5F;

int32_t ToNumber(std::string_view text) {
    int32_t number = 0;
    std::from_chars(text.data(), text.data() + text.size(), number);
    return number;
}

}  // namespace

void GameHero::Init(int32_t gameID, const engine::Json& record) {
    DoAwake();  // OnCreated does not run below a board that is switched off
    GameID = gameID;
    UpdateFromJSON(record);
    MakeMeshVariance(static_cast<int32_t>(static_cast<uint32_t>(HeroID) * LooksAHero));
    if (Life() < 1 && _heroAnimator) _heroAnimator->Die({}, true);
    if (EffectsManager) EffectsManager->Refresh();
    if (Hidden) Host().SetActive(false);
}

void GameHero::UpdateFromJSON(const engine::Json& record) {
    DataString data(record.TextOr(""), '|');
    HeroID = data.NextInt();
    const std::string model = data.NextString();
    const size_t colon = model.find(':');
    Model = model.substr(0, colon);
    ModelOptions = colon == std::string::npos ? "" : model.substr(colon + 1);
    Skin = data.NextInt();
    const int32_t size = data.NextInt();
    engine::Check(size > 0 && size <= LargestSize, "a unit covers no tile, or too many");
    SetSize({size, size});
    UserID = data.NextInt();
    HeroTemplateID = data.NextInt();
    Class = ServerConst::ToHeroClass(data.NextView());
    Level = data.NextInt();
    Renown = data.NextInt();
    Name = data.NextString();
    for (size_t at = 0; (at = Name.find("\\n", at)) != std::string::npos;) Name.replace(at, 2, "\n");
    Portrait = data.NextString();
    SetPos(Coordinate(data.NextView()));
    Facing = data.NextInt();
    Hidden = data.NextInt() == 1;
    ReadStats(data);
    ReadEffects(data.NextView());
    Util::ProcessCSVPairs(data.NextView(), [this](std::string_view command, std::string_view value) {
        Narrate(command, value, {}, true);
    });
    Race = data.NextString();
    if (const std::string_view types = data.NextView(); !types.empty()) {
        const auto names = Util::Split(types, ',');
        Types = {names.begin(), names.end()};
    }
    StarBoss = data.NextView() == "1";
    IsPlayerCharacter = data.NextView() == "1";
    ReadElements(data.NextView());
    IgnoreDamage = data.NextView() == "1";
    UpdateHudColor(false);
    RefreshStats();
    RefreshColliders();
}

void GameHero::ReadStats(DataString& record) {
    for (const Stat stat : BaseStats) _statsBase.Set(stat, record.NextInt());
    for (const Stat stat : InitialStats) _statsInitial.Set(stat, record.NextInt());
    for (const Stat stat : CurrentStats) _stats.Set(stat, record.NextInt());
}

void GameHero::ReadEffects(std::string_view text) {
    _effects.Clear();
    Util::ProcessCSVPairs(text, [this](std::string_view key, std::string_view value) {
        if (const auto effect = ServerConst::Short2Effect(key)) _effects.Set(*effect, ToNumber(value));
    });
}

// "ew2,ep13": weak to element 2, resists elements 1 and 3.
void GameHero::ReadElements(std::string_view text) {
    _elements.Clear();
    for (const std::string_view item : Util::Split(text, ','))
        for (size_t i = 2; i < item.size(); ++i) _elements.Set(item[i] - '0', item[1]);
}

std::shared_ptr<engine::Sprite> GameHero::FindPortrait() const {
    if (!Portrait.empty()) return AssetBundleManager::GetPortrait(Portrait);
    if (PortraitFromHero) return AssetBundleManager::GetPortraitHero(PortraitFromHero->Name() + "_pts");
    if (PortraitFromSprite) return PortraitFromSprite;
    return AssetBundleManager::GetPortraitHero(Model + "_pts");
}

// "e" is the key of evasion and of effects: a change of one clears the other.
void GameHero::UpdateFromShortJSON(const engine::Json& changes) {
    for (const auto& [key, stat] : Short2Stat)
        if (changes.Has(key)) UpdateStat(stat, changes[key].Int());
    if (changes.Has("e")) ReadEffects(changes["e"].View());
    if (changes.Has("el")) ReadElements(changes["el"].View());
    UpdateHudColor(false);
}

void GameHero::ChangeOwner(int32_t userID) {
    UserID = userID;
    engine::LogInfo(fmt::format("HERO OWNER: {} {}   RUSER: {}", UserID, IsEnemy() ? "ENEMY" : "ALLY",
                                VaneNetwork::GetUserID()));
    UpdateHudColor(false);
}

// ---- showing changed values -------------------------------------------------------------------------------

void GameHero::UpdateStat(Stat stat, int32_t value) {
    int32_t* held = _stats.Find(stat);
    if (!held) return engine::LogError("UNKNOWN STAT: " + engine::EnumName(stat));
    const int32_t former = std::exchange(*held, value);
    if (stat == Stat::Life && value != former && (value > 0 || former > 0)) {
        if (value > former)
            ShowHealing(value - former, former);
        else
            ShowDamage(former - value);
        RefreshColliders();
    }
    if (stat == Stat::Power) RefreshStats();
}

void GameHero::ShowDamage(int32_t amount) {
    if (IsAlly() && Life() < LifeMax() - MuchLifeLost)
        GameView::Instance().RegisterHelpTrigger(HelpTrigger::HeroDamaged);
    if (_heroAnimator) {
        if (Life() > 0 || IgnoreDeath)
            _heroAnimator->TakeHit();
        else
            _heroAnimator->Die({}, false);
    }
    ShowLifeChange(Util::ToGUI(amount),
                   GameConfig::Instance ? GameConfig::Instance->TextDamageColor : engine::Color());
    ShowBlood();
    RefreshStats();
}

void GameHero::ShowHealing(int32_t change, int32_t former) {
    if (const int32_t shown = std::min(Life(), change); shown != 0)
        ShowLifeChange("+" + Util::ToGUI(shown),
                       GameConfig::Instance ? GameConfig::Instance->TextHealColor : engine::Color());
    RefreshStats();
    if (former < 1 && Life() > 0 && _heroAnimator) _heroAnimator->Rise({}, false);
}

void GameHero::ShowLifeChange(const std::string& text, engine::Color color) const {
    CombatTexts::Instance().PopupText(GetAnchor().Transform().Position() + glm::vec3(0, TextAbove, 0), text,
                                      color, "H" + std::to_string(HeroID));
}

void GameHero::ShowBlood() const {
    using Config = EffectConfig;
    const engine::Object* spray = Config::Instance ? Config::Instance->GetDamageEffect(
                                                         Config::BloodType::Normal, Config::AttackType::Slash)
                                                   : nullptr;
    if (!spray || !Host().IsActiveInTree()) return;
    const engine::Transform& anchor = GetAnchor().Transform();
    engine::Transform& blood =
        MakeEffect(*spray, anchor.Position() + glm::vec3(0, BloodAbove, 0)).Transform();
    blood.LookAt(blood.Position() - anchor.Forward());
}
