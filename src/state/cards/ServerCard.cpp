/*
 * Builds cards from a type, a server text, another card or a catalogue entry, and derives the
 * values that the game shows or checks from the stored fields. CopyFrom is the shared core: two of
 * the constructors call it first and then set what it leaves out or what must differ. The derived
 * values are computed at each call, so they follow changes of the record. The exception is Hash,
 * which keeps its result until ForgetFace is called.
 */
#include "state/cards/ServerCard.h"

#include "engine/data/Pattern.h"
#include "engine/data/Unicode.h"
#include "foundation/text/UtilString.h"
#include "state/codes/ServerConst.h"
#include "state/upward/RunningBattle.h"

#include <algorithm>

ServerCard::ServerCard(CardType type) : Type(type) {
    const auto isOf = [this](CardMainType main, CardSubType sub) {
        MainType = main;
        SubType = sub;
    };
    if (type == CardType::Crate) isOf(CardMainType::Pack, CardSubType::Box);
    if (type == CardType::Pack) isOf(CardMainType::Pack, CardSubType::Pack);
    if (type == CardType::Gems) isOf(CardMainType::Money, CardSubType::Gems);
    if (type == CardType::Gold) isOf(CardMainType::Money, CardSubType::Gold);
    if (type == CardType::WarToken) isOf(CardMainType::Money, CardSubType::WarToken);
}

// The qualified name fixes the call to this class's own reader, since no override of a subclass
// can run while the base is being built.
ServerCard::ServerCard(const engine::Json& node) { ServerCard::UpdateFromJSON(node); }

// Number is the only count that can come along; NumberUpgraded, for example, starts at 0 in the
// copy.
ServerCard::ServerCard(const ServerCard& source, bool includeNumber) {
    CopyFrom(source);
    if (includeNumber) Number = source.Number;
}

ServerCard::ServerCard(int32_t realCardID, int32_t gameCardID, int32_t playTargetID) {
    if (const auto* card = StandardCards.Find(realCardID)) CopyFrom(**card);
    // The ids are set after CopyFrom, which would overwrite them with those of the catalogue
    // entry. If the catalogue lacks the card, the other copied fields keep their defaults and
    // RealCardID stays 0.
    CardID = gameCardID;
    InPlayTargetID = playTargetID;
    ExpireCount = ExpireCountTotal;
}

// Fields are listed one by one, so a new field travels with the card only if it is added here.
void ServerCard::CopyFrom(const ServerCard& card) {
    CardID = card.CardID;
    RealCardID = card.RealCardID;
    Name = card.Name;
    Type = card.Type;
    MainType = card.MainType;
    SubType = card.SubType;
    Image = card.Image;
    Rarity = card.Rarity;
    ScopeNeg = card.ScopeNeg;
    ScopePos = card.ScopePos;
    Power = card.Power;
    Class = card.Class;
    Attack = card.Attack;
    AttackValue = card.AttackValue;
    Target = card.Target;
    PlayRange = card.PlayRange;
    PlayIgnoreObstacles = card.PlayIgnoreObstacles;
    PlayRequireEffect = card.PlayRequireEffect;
    PlayReqAttack = card.PlayReqAttack;
    PlayReqMove = card.PlayReqMove;
    PlayReqSprint = card.PlayReqSprint;
    PlayDiscard = card.PlayDiscard;
    PlayBlastRange = card.PlayBlastRange;
    PlayToolTips = card.PlayToolTips;
    PlaySpecialRules = card.PlaySpecialRules;
    Text = card.Text;
    OwnerUserID = card.OwnerUserID;
    InPlayTargetID = card.InPlayTargetID;
    Exhausted = card.Exhausted;
    Inactive = card.Inactive;
    // Must run before Markers is overwritten, since it compares with the old value. With 2 and 2,
    // a source with 3 gives 3 and 3; with Markers 2 and MarkersTemp 1, MarkersTemp stays 1.
    if (MarkersTemp == Markers) MarkersTemp = card.Markers;  // if they differ, a change is still to be shown
    Markers = card.Markers;
    ExpireCountTotal = card.ExpireCountTotal;
    Play0EffectName = card.Play0EffectName;
    PlayEffectName = card.PlayEffectName;
    OngoingEffectName = card.OngoingEffectName;
    WarLevelAllySlot = card.WarLevelAllySlot;
    WarLevelLandmarkSlot = card.WarLevelLandmarkSlot;
    WarLevelGold = card.WarLevelGold;
    UpgAttackValue = card.UpgAttackValue;
    UpgPower = card.UpgPower;
    UpgText = card.UpgText;
    HasUpgradeData = card.HasUpgradeData;
    IsUpgrade = card.IsUpgrade;
    IsJunk = card.IsJunk;
    _mods = card._mods;
}

// ---- values derived from the record ----

bool ServerCard::IsRealCardType() const {
    using enum CardMainType;
    // Money and packs give false, so the crates, gems and gold that the type constructor makes are
    // no real cards.
    return MainType == Ability || MainType == Consumable || MainType == Equipment || MainType == Resource ||
           MainType == War;
}

bool ServerCard::IsEquipment() const {
    return Type == CardType::EquipmentWeapon || Type == CardType::EquipmentArmor ||
           Type == CardType::EquipmentOther;
}

bool ServerCard::CanBeShot(int32_t range) const {
    // With a range of 0 and a PlayRange of 1 the reach is 1: enough for RangeAll, too short for
    // Range.
    const int32_t reach = range + PlayRange;
    return Attack == AttackType::Range ? reach > 1 : Attack != AttackType::RangeAll || reach > 0;
}

// Upgrades read from the server count too, since UpdateFromJSON turns AbilityUpgrade into Ability.
bool ServerCard::IsDeckCard() const { return Type == CardType::Ability || IsEquipment(); }

int32_t ServerCard::PowerActual() const {
    // A negative Power is passed on untouched, because the lower limit of 0 below would hide it.
    if (Power < 0) return Power;
    const auto hero = RunningBattle::Instance().SelectedOwnHero();
    const bool isPlayable = hero && (Class == HeroClass::All || Class == hero->Class);
    // The hero's PowerCost shifts the cost up or down, but not below 0: Power 1 with a PowerCost
    // of -2 costs 0.
    return isPlayable ? std::max(Power + hero->PowerCost, 0) : Power;
}

int32_t ServerCard::PlayDiscardHandSizeReq() const {
    // A discard of 2 needs 3 cards, as the played card is in the hand as well. The special value
    // -1 needs 2; 0 needs none.
    return PlayDiscard == -1 ? 2 : PlayDiscard < 1 ? 0 : PlayDiscard + 1;
}

int32_t ServerCard::Price() const {
    switch (PriceType) {
        case MoneyType::Gold:
            return PriceGold;
        case MoneyType::Gem:
            return PriceGems;
        case MoneyType::WarToken:
            return PriceWar;
        case MoneyType::Resource:
            return PriceCards;
        default:
            return -1;
    }
}

int32_t ServerCard::AllowedInDeck() const { return ServerConst::RarityAllowedInDeck; }

std::string ServerCard::NameSafe() const {
    // Static, so that the pattern is built once and not at each call.
    static const engine::Pattern others("[^\\p{L}\\p{Nd}]+");
    return others.Replace(Name, "");
}
std::string ServerCard::NameShort() const { return UtilString::StripTags(Name); }

std::string ServerCard::TextForDisplay() const { return UtilString::CardText(Text); }
std::string ServerCard::TextUpgradeForDisplay() const { return UtilString::CardText(UpgText); }

const std::string& ServerCard::Hash() const {
    // The upgraded face needs all three: the wish to show it, an upgraded copy and the upgrade's
    // data. Each face has its own cache, so switching ShowUpgradedIfAny needs no ForgetFace.
    const bool upgraded = ShowUpgradedIfAny && NumberUpgraded > 0 && HasUpgradeData;
    std::string& hash = upgraded ? _hashU : _hash;
    if (!hash.empty()) return hash;
    // Faces are stored under this text: what goes into it, and in which order, stays as it is.
    const auto flag = [](bool set) { return set ? "1" : "0"; };
    const std::string face = Name + engine::EnumName(Type) + flag(upgraded || IsUpgrade) +
                             engine::EnumName(Class) + std::to_string(Rarity) + flag(ScopePos) +
                             flag(ScopeNeg) + Image + std::to_string(upgraded ? UpgPower : Power) +
                             (upgraded ? UpgText : Text) + engine::EnumName(Attack) +
                             std::to_string(upgraded ? UpgAttackValue : AttackValue);
    // The readable start comes from the name without spaces and signs, "Bo" for "Bolt"; the number
    // after it tells apart faces whose names start alike.
    hash = engine::Substring(NameSafe(), 0, 2) + std::to_string(UtilString::GetStableHashCode(face));
    return hash;
}
