/*
 * Fills in the parts of a hero's badge from plain values. Level, renown and portrait are set apart
 * from each other, and a missing label, portrait image or sprite leaves that part as it is.
 */
#include "gui/counters/GUILevelBadge.h"

#include "content/AssetBundleManager.h"
#include "engine/authored/Registry.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "foundation/look/GameConfig.h"
#include "foundation/text/Util.h"

AUTHORED(GUILevelBadge, Component, LabelHeroLevel, RenownStars, Portrait);

// With three stars, a renown of 2 leaves star 0 disabled (2 < 3) and lights star 1 (2 >= 2) and
// star 2 (2 >= 1).
void GUILevelBadge::Set(int level, int renown) {
    if (level >= 0 && LabelHeroLevel) LabelHeroLevel->SetText(Util::ToGUI(level));
    if (renown < 0 || !GameConfig::Instance) return;
    const GameConfig& colors = *GameConfig::Instance;
    // `RenownStars` begins with the star that is won last.
    for (size_t star = 0; star < RenownStars.size(); ++star)
        RenownStars[star]->SetColor(renown >= 3 - static_cast<int>(star) ? colors.RenownStarActive
                                                                         : colors.RenownStarDisabled);
}

void GUILevelBadge::SetPortrait(const std::string& portrait) {
    if (!Portrait || !AssetBundleManager::Instance) return;
    // If no sprite is found, the previous portrait stays.
    if (const auto sprite = AssetBundleManager::Instance->GetPortrait(portrait + "_pts"))
        Portrait->SetSprite(sprite);
}

void GUILevelBadge::ShowRank(bool show) {
    // The label's parent is switched, so whatever else lies below that parent is shown or hidden
    // with it.
    if (LabelHeroLevel) LabelHeroLevel->Host().Parent()->SetActive(show);
    for (const auto& star : RenownStars) star->Host().SetActive(show);
}
