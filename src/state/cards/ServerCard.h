#pragma once
#include "engine/core/Clock.h"
#include "foundation/records/JSONSerializable.h"
#include "state/codes/CardCodes.h"
#include "state/codes/HeroEffect.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

class CardFields;

// Any card that the client knows: of the catalogue, owned, on offer, as a reward or ingredient, in a battle.
// Updates change the record of an owned card in place: code that keeps it sees the server's newer values. Two
// cards are equal if they have the same `CardID`.
class ServerCard : public IJSONSerializable {
  public:
    using CardType = DetailedCardType;
    enum class AttackType { No, Melee, MeleeAll, Range, RangeAll, RangeTile };
    enum class TargetType { Self, Ally, Enemy, Any, Tile, AnyAdjacent };
    enum class LocationType { Hand, Play };

    ServerCard() = default;
    explicit ServerCard(CardType type);
    explicit ServerCard(const engine::Json& node);
    ServerCard(const ServerCard& source, bool includeNumber);
    ServerCard(int32_t realCardID, int32_t gameCardID, int32_t playTargetID);  // a catalogue card in a battle
    ServerCard(const ServerCard&) = delete;
    ServerCard& operator=(const ServerCard&) = delete;

    // From the server's compact text, "101|101|Bolt|a|...", or "id|catalogue id|target" in a battle. With
    // "onlyBaseData" the owned numbers stay. A text that cannot be read is logged, and the fields before the
    // fault are taken.
    void UpdateFromJSON(const engine::Json& node, const JSONOptions& options = {}) override;
    // Copies what the card is and does, who owns it in a battle, on which unit it lies, its markers, and
    // whether it is exhausted or inactive. The other fields stay, such as the numbers of copies, the price,
    // `New` and `ExpireCount`.
    void CopyFrom(const ServerCard& card);
    void UpdatePrice(std::string_view currency, int32_t value);
    void ReadPlayTarget(std::string_view text);

    bool HasMod(std::string_view key) const { return FindMod(key) != nullptr; }
    std::optional<std::string> GetMod(std::string_view key) const;

    bool IsRealCardType() const;
    bool IsDeckCard() const;
    bool IsEquipment() const;
    // What the card costs the hero that is selected in the battle. The same as `Power` if no hero is
    // selected, or if the selected hero can't play the card.
    int32_t PowerActual() const;
    int32_t PlayDiscardHandSizeReq() const;  // how many cards the hand must hold to play this one
    int32_t Price() const;                   // -1 for a free card
    bool IsFree() const { return PriceType == MoneyType::None; }
    int32_t AllowedInDeck() const;
    bool MarkAsNew() const { return _markAsNew && !IgnoreForNew; }
    void SetMarkAsNew(bool mark) { _markAsNew = mark; }
    int32_t PurchaseAmountPerBuy() const { return _purchaseAmountPerBuy; }
    void SetPurchaseAmountPerBuy(int32_t amount) { _purchaseAmountPerBuy = amount < 1 ? 1 : amount; }
    std::string NameSafe() const;   // letters and digits only
    std::string NameShort() const;  // on one line, without tags and the text in them
    std::string TextForDisplay() const;
    std::string TextUpgradeForDisplay() const;
    // The key under which the card's rendered face is stored. Computed once: call `ForgetFace` when the
    // record becomes another card.
    const std::string& Hash() const;
    void ForgetFace() { _hash = _hashU = {}; }

    void InitFilterTags();
    bool HasCardFilterTag(CardFilterType tag) const;  // false for all tags before InitFilterTags

    // ---- the catalogue; entries are replaced, never removed ----
    static RecordTable<ServerCard> StandardCards, ConsumableCards0, ConsumableCards1;
    static void ReadStandardCards(const engine::Json& cards) { ReadCards(cards, StandardCards); }
    static void ReadConsumableCards(const engine::Json& groups);
    static void ReadCards(const engine::Json& cards, RecordTable<ServerCard>& table);
    static const RecordTable<ServerCard>* getConsumableCards(std::string_view group);  // "heal", "power"

    // ---- for sorting: below 0 when a comes first ----
    static int CompareByType(const ServerCard& a, const ServerCard& b);
    static int CompareByClass(const ServerCard& a, const ServerCard& b);
    static int CompareByRarity(const ServerCard& a, const ServerCard& b);

    // ---- rewards (ServerCardRewards.cpp) ----
    // Null if the reward gives no card.
    static std::shared_ptr<ServerCard> CreateCardFromReward(const engine::Json& reward);
    // An entry that gives no card is nullptr in the list, so that the places match.
    static RecordList<ServerCard> CreateCardsFromRewards(const engine::Json& rewards);

    // ---- what the card is (first the fields that lists read of every card) ----
    int32_t CardID = 0;      // id of this record: a catalogue card, an owned stack, or one card of a battle
    int32_t RealCardID = 0;  // id of the card in the catalogue
    CardType Type = CardType::Ability;
    CardMainType MainType = CardMainType::NA;
    CardSubType SubType = CardSubType::NA;
    HeroClass Class = HeroClass::None;
    int32_t Rarity = 0;

    // ---- copies ----
    int32_t Number = 0, NumberUpgraded = 0, NumberRequired = 0;
    int32_t UsedInDecks = 0;                        // copies in the deck that has most of them
    int32_t ServerNumber = 0, ServerOldNumber = 0;  // owned copies as last sent, and as sent before
    uint32_t CopiesEdition = 0;                     // changes each time the server sends the copies
    int32_t DismantleCustomAmount = 0;
    bool Craftable = false;
    std::string NumberString{};

    // ---- name, picture and texts ----
    std::string Name{};
    std::string Image{};
    std::string ImageRemote{};  // a store product's picture, as the server names it
    std::string Text{};
    int32_t TextNumberValue = 0;  // amount of money, or copies that a reward gives
    bool IsUpgrade = false, IsJunk = false;
    bool HasUpgradeData = false;
    int32_t UpgPower = 0, UpgAttackValue = 0;
    std::string UpgText{};

    // ---- what the card does ----
    int32_t Power = 0;
    AttackType Attack = AttackType::No;
    bool HitsAll() const { return Attack == AttackType::MeleeAll || Attack == AttackType::RangeAll; }
    // Whether a hero of this range can hit anything: a Range attack needs a reach of at least 2 tiles, a
    // RangeAll attack 1, others none.
    bool CanBeShot(int32_t range) const;
    int32_t AttackValue = 0;
    TargetType Target = TargetType::Self;
    bool ScopeNeg = false, ScopePos = false;
    int32_t PlayRange = 0, PlayIgnoreObstacles = 0, PlayDiscard = 0, PlayBlastRange = 0;
    HeroEffect PlayRequireEffect = HeroEffect::None;
    bool PlayReqAttack = false, PlayReqMove = false, PlayReqSprint = false;
    std::vector<int32_t> PlayToolTips{};
    std::set<std::string, std::less<>> PlaySpecialRules{};
    std::string Play0EffectName{}, PlayEffectName{}, OngoingEffectName{};
    int32_t WarLevelAllySlot = 0, WarLevelLandmarkSlot = 0, WarLevelGold = 0;

    // ---- in a battle ----
    int32_t OwnerUserID = 0;
    int32_t InPlayTargetID = 0, InPlayTargetUserID = 0;  // -1: none
    bool Exhausted = false, Inactive = false;
    int32_t ExpireCountTotal = 0, ExpireCount = 0;  // a total of -2 never expires
    int32_t Markers = 0, MarkersTemp = 0;
    std::string DrawnByCard{};

    // ---- in the store, as a reward ----
    MoneyType PriceType = MoneyType::None;
    int32_t PriceGold = 0, PriceGems = 0, PriceWar = 0, PriceCards = 0;
    int32_t UniqueID = 0;  // the card's place on the store's shelf, from 0
    float Odds = 0;
    std::shared_ptr<ServerCard> ReplaceCard{};

    // ---- marks in lists ----
    bool New = false;
    engine::Clock::Ticks LastNew = 0;
    bool IgnoreForNew = false;
    bool ShowUpgradedIfAny = false;

  private:
    const std::string* FindMod(std::string_view key) const;
    void ReadLong(const CardFields& fields, bool onlyBaseData);
    void ReadShort(const CardFields& fields);
    void ReadMods(std::string_view text);
    void ReadMod(std::string_view key, std::string_view value);

    std::vector<std::pair<std::string, std::string>> _mods{};
    std::optional<uint32_t> _filterTags{};
    int32_t _purchaseAmountPerBuy = 1;
    bool _markAsNew = false;
    mutable std::string _hash{}, _hashU{};
};
ENUM_NAMES(ServerCard::AttackType, No, Melee, MeleeAll, Range, RangeAll, RangeTile)
ENUM_NAMES(ServerCard::TargetType, Self, Ally, Enemy, Any, Tile, AnyAdjacent)

inline bool operator==(const ServerCard& a, const ServerCard& b) { return a.CardID == b.CardID; }

template <>
struct JSONTraits<ServerCard> : ShortIDTraits {};
