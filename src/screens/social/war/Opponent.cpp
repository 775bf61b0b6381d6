#include "screens/social/war/Opponent.h"

#include "engine/authored/Registry.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "foundation/look/EffectConfig.h"
#include "foundation/text/Util.h"
#include "screens/social/chat/ShownMessage.h"

AUTHORED(Opponent, GUIElement, UsernameLabel, ClanLabel, RankLabel, StrengthLabel, WinPointsLabel, GoldLabel,
         GoldContainer, LevelImage, PosUsernameWithClan, PosUsernameNoClan, ClickAttack, SetFontSize);

void Opponent::Init(const engine::Json& entry, Callback clicked) {
    _clickCallback = std::move(clicked);
    OpponentUserID = entry["uid"].Int();
    const bool hasClan = entry.Has("cn");
    UsernameLabel->SetText(ShownName(std::string(entry["un"].TextOr(""))));
    UsernameLabel->Host().Transform().SetPosition(
        (hasClan ? PosUsernameWithClan : PosUsernameNoClan)->Transform().Position());
    ClanLabel->SetText(ShownName(std::string(entry["cn"].TextOr(""))));
    ClanLabel->Host().SetActive(hasClan);

    const engine::Json prize = entry["x"];
    RankLabel->SetText("#" + Util::ToGUI(prize["rank"].Int() + 1));
    StrengthLabel->SetText("Lvl " + std::to_string(entry["dsh"].Int()));
    if (LevelImage) LevelImage->SetSprite(EffectConfig::GetLevelSprite(std::string(entry["di"].TextOr(""))));
    const int32_t gold = prize["gold"].Int();
    GoldContainer->SetActive(gold >= 1);
    GoldLabel->SetText(Util::ToGUI(gold));
    WinPointsLabel->SetText(fmt::format("+{}<sprite name=\"war\" color=#FFD636FF>", prize["win"].Int()));
    WinPointsLabel->Host().SetActive(prize.Has("win"));
}

void Opponent::ClickAttack() {
    if (_clickCallback) _clickCallback(OpponentUserID);
}

void Opponent::SetFontSize(float size) {
    UsernameLabel->SetFontSize(size);
    RankLabel->SetFontSize(size);
}
