/*
 * Labels a pack card with fixed texts chosen by its key and adds a star when a certain card is
 * near. The key is the Text of the card record; it selects both the entry in TextsOfPacks and the
 * pack's rules, from which ShowStreak reads the player's count. The extra text and the star start
 * hidden: selection shows the first, ShowStreak the second.
 */
#include "cards/hookins/HookInPack.h"

#include "cards/widget/GUICard.h"
#include "engine/authored/Registry.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "foundation/look/GameConfig.h"
#include "gui/screens/GUIRoot.h"
#include "state/cards/ServerCard.h"
#include "state/hub/GameManager.h"
#include "state/rules/ServerRules.h"

#include <map>

AUTHORED(HookInPack, HookIn, ExtraInfo, LabelNumber, LabelTitle, LabelExtraInfo, StarInfo, ColorStarEpic,
         ColorStarMythic);

namespace {

struct PackTexts {
    const char* Number = nullptr;  // null: the number is hidden
    const char* Title = nullptr;
    const char* Extra = nullptr;
};
// A new kind of pack needs an entry here. For an unknown key Refresh leaves the labels as they
// were. Title and Extra must not be null, since they are set without a check.
const std::map<std::string, PackTexts, std::less<>> TextsOfPacks{
    {"cp", {"5", "Card\nPack", "<size=-15>At Least</size>\n1 Rare"}},
    {"cp2", {"3", "Card\nEpic\nPack", "<size=-15>All epic</size>\nor better"}},
    {"eq", {nullptr, "Arms\nChest", "<size=-15>1 piece of</size>\nequipment"}},
    {"eqx5", {nullptr, "War\nChest", "<size=-15>5 pieces, at</size>\nleast 1 Rare"}},
};

const PackInfo* FindPack(std::string_view key) {
    const ServerRules* rules = Quillvane::GameManager::Rules();
    // Without rules, or for a key they do not hold, the result is null, and ShowStreak then just
    // hides the star.
    if (!rules) return nullptr;
    const auto found = rules->PackInfo.find(key);
    return found == rules->PackInfo.end() ? nullptr : found->second.get();
}

}  // namespace

void HookInPack::OnCreated() {
    ExtraInfo->SetActive(false);
    if (StarInfo) StarInfo->Host().Parent()->SetActive(false);
}

void HookInPack::Refresh() {
    if (!_card || !_card->Card) return;
    const bool isPack = _card->Card->Type == ServerCard::CardType::Pack;
    Host().SetActive(isPack);
    if (!isPack) return;
    const std::string& key = _card->Card->Text;
    if (const auto found = TextsOfPacks.find(key); found != TextsOfPacks.end()) {
        const PackTexts& texts = found->second;
        LabelNumber->Host().SetActive(texts.Number != nullptr);
        if (texts.Number) LabelNumber->SetText(texts.Number);
        LabelTitle->SetText(texts.Title);
        LabelExtraInfo->SetText(texts.Extra);
    }
    // While a pack is being opened, the count to the next certain card would give away what is in it.
    const bool isOpening = GUIRoot::Instance && GUIRoot::Instance->HasActiveModalScreens();
    // During an opening the star is not touched at all, so it stays as it was.
    if (StarInfo && !isOpening) ShowStreak(FindPack(key));
}

void HookInPack::ShowStreak(const PackInfo* pack) {
    struct Note {
        const char* Rarity;
        // The note shows only if the player gets the certain card after opening at most this many packs.
        int32_t Most;
        const char* Word;
        engine::Color Color;
        bool IsGold;
    };
    engine::Object& star = *StarInfo->Host().Parent();
    // Hidden first, so the star stays off if neither note fits. The first one that fits ends the
    // loop, so Mythic goes before Epic.
    star.SetActive(false);
    for (const Note& note :
         {Note{"4", 5, "Mythic!", ColorStarMythic, true}, Note{"3", 4, "Epic!", ColorStarEpic, false}}) {
        if (!pack || !pack->StreaksUser.Has(note.Rarity)) continue;
        const int32_t left = pack->StreaksUser.Get(note.Rarity);
        // With a full streak of 10 for "4", 5 packs left show the note and 6 do not. With a full
        // streak of 3, 3 left show nothing and 2 do.
        if (left > note.Most || left >= pack->Streaks.Get(note.Rarity)) continue;
        StarInfo->SetText("Open <size=+30>" + std::to_string(left) +
                          "</size>\nmore for\n<line-height=110%>\n<size=+30>" + note.Word);
        if (const GameConfig* config = GameConfig::Instance.Get())
            StarInfo->SetMaterial(note.IsGold ? config->TitleFontPresetGold : config->TitleFontPresetSilver);
        if (auto* image = star.Get<engine::Image>()) image->SetColor(note.Color);
        star.SetActive(true);
        return;
    }
}
