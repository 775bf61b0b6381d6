/*
 * Turns a card's compact text into the fields of a ServerCard. CardFields first finds where each
 * field ends, then cuts out and converts single fields on demand. UpdateFromJSON chooses between
 * the short battle form, which leans on the catalogue, and the long form, which carries everything
 * itself. Fields are assigned while they are read, so a fault, which ends up in the one catch,
 * leaves the earlier ones changed. Modifiers with a meaning here go to their own fields; the rest
 * are kept as text pairs for HasMod and GetMod.
 */
#include "engine/core/Numbers.h"
#include "foundation/text/Util.h"
#include "foundation/text/UtilString.h"
#include "net/package/NetRollback.h"
#include "state/cards/ServerCard.h"
#include "state/codes/ServerConst.h"

#include <algorithm>
#include <array>
#include <bit>
#include <cstring>

namespace {

// The number of fields in a text with upgrade data, the last at place 33. It is also how many
// field ends CardFields can keep.
constexpr size_t UpgradedFields = 34;

// Unlike other compact records, a card must have its numbers: an empty one is a fault.
int32_t ToNumber(std::string_view text) {
    if (text.size() == 1 && text[0] >= '0' && text[0] <= '9') return text[0] - '0';  // usually one digit
    if (const auto number = engine::ParseNumber<int32_t>(text)) return *number;
    engine::Check(!text.empty(), "A number is missing");
    return Util::ToInt(text);
}

int32_t ToCount(std::string_view text) { return text.empty() ? 0 : ToNumber(text); }

template <class Enum>
Enum ToMember(std::string_view text) {
    // Stands for "not found", so no enumerator may have the value -1.
    constexpr Enum unknown = Enum(-1);
    Enum value = engine::EnumFromName(text, unknown);
    if (value == unknown) value = engine::EnumFromText(text, unknown);
    if (value == unknown) engine::Fail("\"" + std::string(text) + "\" is no such type");
    return value;
}

}  // namespace

// The fields of a card's compact text, which are separated by "|".
class CardFields {
  public:
    explicit CardFields(std::string_view text) : _text(text) {
        // Searches eight letters at a time, since the text of a large collection has a million letters.
        size_t place = 0;
        // Each pass takes the lowest marked bit and then clears it. A bar in byte 2 sets bit 23,
        // and 23 / 8 gives 2 again.
        for (; place + 8 <= text.size(); place += 8)
            for (uint64_t bars = BarsAmongEight(text.data() + place); bars != 0; bars &= bars - 1)
                AddEnd(place + static_cast<size_t>(std::countr_zero(bars)) / 8);
        for (; place < text.size(); ++place)
            if (text[place] == '|') AddEnd(place);
        // The end of the text closes the last field, so "a|b" has two fields and an empty text has
        // one empty field.
        AddEnd(text.size());
    }

    size_t Count() const { return _count; }
    // Inline, since each of thousands of cards has some 30 fields.
    [[gnu::always_inline]] std::string_view operator[](size_t place) const {
        if (place >= _count) FailAtEnd();
        const size_t start = place == 0 ? 0 : _ends[place - 1] + 1;
        return _text.substr(start, _ends[place] - start);
    }
    int32_t Int(size_t place) const { return ToNumber((*this)[place]); }
    int32_t CountAt(size_t place) const { return ToCount((*this)[place]); }
    bool IsSet(size_t place) const { return (*this)[place] == "1"; }

  private:
    [[noreturn, gnu::cold]] void FailAtEnd() const {
        engine::Fail("The card ends after " + std::to_string(_count) + " fields");
    }
    // Sets the highest bit of each byte that holds a bar. The first letter is the lowest byte.
    static uint64_t BarsAmongEight(const char* letters) {
        constexpr uint64_t bar = 0x7C7C7C7C7C7C7C7C, lowBits = 0x7F7F7F7F7F7F7F7F;
        static_assert(std::endian::native == std::endian::little);
        uint64_t word = 0;
        std::memcpy(&word, letters, sizeof word);
        word ^= bar;  // a bar is 0 now
        // The sum sets a byte's highest bit if any of its lower seven is set, and can't carry into
        // the next byte, as 0x7F + 0x7F is 0xFE. Adding the word itself covers letters above 0x7F.
        // What remains after the inversion are the bytes that were 0.
        return ~(((word & lowBits) + lowBits) | word | lowBits);
    }
    void AddEnd(size_t place) {
        // Ends beyond the capacity are dropped, so further fields are ignored and Count never
        // exceeds 34.
        if (_count < _ends.size()) _ends[_count++] = place;
    }

    std::string_view _text;
    std::array<size_t, UpgradedFields> _ends{};
    size_t _count = 0;
};

void ServerCard::UpdateFromJSON(const engine::Json& node, const JSONOptions& options) {
    // Done before the text is read, so an update that leaves the copies alone makes both numbers
    // equal. If 3 and then 5 copies are sent, the old number is 3; after a following
    // "onlyBaseData" update both are 5.
    ServerOldNumber = ServerNumber;
    try {
        const CardFields fields(node.View());
        if (fields.Count() < 4)
            ReadShort(fields);
        else
            ReadLong(fields, options.contains("onlyBaseData"));
        // A card read without a fault thus never keeps the type AbilityUpgrade: IsUpgrade alone
        // tells it from other abilities.
        if (Type == CardType::AbilityUpgrade) {
            IsUpgrade = true;
            Type = CardType::Ability;
        }
    } catch (const std::exception& fault) {
        const std::string text = "CARD READ FAILED: " + std::string(node.View()) + "\n" + fault.what();
        engine::LogException(engine::Fault(text));
    }
}

void ServerCard::ReadShort(const CardFields& fields) {
    engine::Check(fields.Count() == 3, "This is no card");
    // The catalogue must have been read before, as the short text says nothing about what the card
    // does. CopyFrom comes first because it would overwrite the id and the target set below.
    if (const auto* card = StandardCards.Find(fields.Int(1))) CopyFrom(**card);
    CardID = fields.Int(0);
    ReadPlayTarget(fields[2]);
}

// The places up to 30 are required: a shorter text fails at the first one it lacks. Between 31 and
// 33 fields, the card is complete but has no upgrade data.
void ServerCard::ReadLong(const CardFields& fields, bool onlyBaseData) {
    CardID = fields.Int(0);
    RealCardID = fields.Int(1);
    Name = UtilString::WithLineBreaks(fields[2]);
    const std::optional<CardType> type = ServerConst::Short2CardType(fields[3]);
    if (!type) engine::Fail("There is no card type \"" + std::string(fields[3]) + "\"");
    Type = *type;
    MainType = ServerConst::ToCardType(fields[4]);
    SubType = ServerConst::ToCardSubType(fields[5]);
    IsUpgrade = fields.IsSet(6);
    Image = fields[7];
    const int32_t rarity = fields.Int(8);
    // A negative rarity is the mark of junk, and is stored as 0.
    if (rarity < 0) IsJunk = true;
    Rarity = std::max(rarity, 0);
    // Two flags in one number: 1 is positive, 2 negative, 3 both.
    const int32_t scope = fields.Int(9);
    ScopePos = scope & 1;
    ScopeNeg = scope & 2;
    Power = fields.Int(10);
    Class = ServerConst::ToHeroClass(fields[11]);
    Attack = ToMember<AttackType>(fields[12]);
    AttackValue = fields.Int(13);
    Target = ToMember<TargetType>(fields[14]);
    Text = fields[15];
    // For gems and gold the text itself is the amount, so "50" gives 50 here.
    if (Type == CardType::Gems || Type == CardType::Gold) TextNumberValue = fields.Int(15);
    OwnerUserID = fields.Int(16);
    ReadMods(fields[17]);
    ReadPlayTarget(fields[18]);
    Exhausted = fields.IsSet(19);
    Inactive = fields.IsSet(20);
    // "n" becomes -2, the total that never expires; an empty field is 0.
    ExpireCountTotal = fields[21] == "n" ? -2 : fields.CountAt(21);
    ExpireCount = fields.CountAt(22);
    Markers = MarkersTemp = fields.CountAt(23);
    Play0EffectName = fields[24];
    PlayEffectName = fields[25];
    OngoingEffectName = fields[26];
    // Both are parsed even if they are not stored, so a missing number is a fault in either case,
    // and neither is taken when one fails.
    const int32_t number = fields.Int(27), upgraded = fields.Int(28);
    if (!onlyBaseData) {
        Number = ServerNumber = number;
        NumberUpgraded = upgraded;
        CopiesEdition = NetRollback::NewEdition();
    }
    UpdatePrice(fields[29], fields.Int(30));
    HasUpgradeData = fields.Count() >= UpgradedFields;
    if (!HasUpgradeData) return;
    UpgPower = fields.Int(31);
    UpgAttackValue = fields.Int(32);
    UpgText = fields[33];
}

// At most one of the four prices is set and the others are cleared, so a change of currency leaves
// no old price behind.
void ServerCard::UpdatePrice(std::string_view currency, int32_t value) {
    PriceType = ServerConst::ToMoneyType(currency);
    PriceGold = PriceType == MoneyType::Gold ? value : 0;
    PriceGems = PriceType == MoneyType::Gem ? value : 0;
    PriceWar = PriceType == MoneyType::WarToken ? value : 0;
    PriceCards = PriceType == MoneyType::Resource ? value : 0;
}

void ServerCard::ReadPlayTarget(std::string_view text) {
    // The target is a user or a unit, not both: "G5" sets the user to 5, "5" the unit, and an
    // empty text leaves both at -1.
    InPlayTargetID = InPlayTargetUserID = -1;
    if (text.starts_with('G'))
        InPlayTargetUserID = ToNumber(text.substr(1));
    else if (!text.empty())
        InPlayTargetID = ToNumber(text);
}

// ---- modifiers ----

void ServerCard::ReadMods(std::string_view text) {
    // The text names only the modifiers that the card has, so those of an earlier read must be
    // cleared first, also when the new text is empty.
    PlayBlastRange = DismantleCustomAmount = PlayIgnoreObstacles = PlayDiscard = PlayRange = 0;
    PlayRequireEffect = HeroEffect::None;
    PlayReqAttack = PlayReqMove = PlayReqSprint = false;
    DrawnByCard.clear();
    PlaySpecialRules.clear();
    PlayToolTips.clear();
    WarLevelAllySlot = WarLevelLandmarkSlot = WarLevelGold = 0;
    _mods.clear();
    if (text.empty()) return;
    Util::ProcessCSVPairs(text,
                          [this](std::string_view key, std::string_view value) { ReadMod(key, value); });
}

void ServerCard::ReadMod(std::string_view key, std::string_view value) {
    static constexpr std::pair<std::string_view, int32_t ServerCard::*> numbers[] = {
        {"r", &ServerCard::PlayRange},
        {"o", &ServerCard::PlayIgnoreObstacles},
        {"d", &ServerCard::PlayDiscard},
        {"b", &ServerCard::PlayBlastRange},
        {"ds", &ServerCard::DismantleCustomAmount},
        {"wa", &ServerCard::WarLevelAllySlot},
        {"wg", &ServerCard::WarLevelGold},
        {"wl", &ServerCard::WarLevelLandmarkSlot},
    };
    for (const auto& [name, field] : numbers) {
        if (name != key) continue;
        // A key that is found here does not reach _mods, so HasMod("r") is false even for a card
        // with a PlayRange.
        this->*field = ToNumber(value);
        return;
    }
    if (key == "ec") {
        DrawnByCard = value;
    } else if (key == "re") {
        // An unknown effect name is no fault: the requirement stays as it was, which is None after
        // the reset in ReadMods.
        PlayRequireEffect = ServerConst::Short2Effect(value).value_or(PlayRequireEffect);
    } else if (key == "ratk") {
        // The key alone sets the flag; its value is not looked at.
        PlayReqAttack = true;
    } else if (key == "rmv") {
        PlayReqMove = true;
    } else if (key == "rspr") {
        PlayReqSprint = true;
    } else if (key == "sr" || key == "use") {
        // "sr" has the number of a condition ("001"), "use" has words about the card's effect ("hurt").
        for (const std::string_view rule : Util::Split(value, ',')) PlaySpecialRules.emplace(rule);
    } else if (key == "tt") {
        // Keeps the order and repeats of the tips, unlike the set of rules above.
        for (const std::string_view tip : Util::Split(value, ',')) PlayToolTips.push_back(ToNumber(tip));
    } else {
        // Keeps each key once: if the text repeats one, the last value counts.
        std::erase_if(_mods, [&](const auto& mod) { return mod.first == key; });
        _mods.emplace_back(key, value);
    }
}

const std::string* ServerCard::FindMod(std::string_view key) const {
    // The pointer leads into _mods, so it holds only until the modifiers are read or copied again.
    // GetMod returns a copy instead.
    for (const auto& [name, value] : _mods)
        if (name == key) return &value;
    return nullptr;
}

std::optional<std::string> ServerCard::GetMod(std::string_view key) const {
    const std::string* value = FindMod(key);
    return value ? std::optional(*value) : std::nullopt;
}
