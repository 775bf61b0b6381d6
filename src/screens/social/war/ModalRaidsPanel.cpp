#include "screens/social/war/ModalRaidsPanel.h"

#include "engine/authored/Registry.h"
#include "engine/ui/Label.h"
#include "foundation/sound/AudioUtil.h"
#include "gui/lists/ScrollInfinite.h"
#include "state/hub/GameManager.h"
#include "state/war/ServerWar.h"

#include <algorithm>

AUTHORED(ModalRaidsPanel, GUIElement, Title, RaidsList, MessageLabel, SoundShow, OnBack);

engine::Ref<ModalRaidsPanel> ModalRaidsPanel::Instance;

namespace {

constexpr float SoundDelay = 0.2F;

const char* TitleOf(ModalRaidsPanel::ShowType type) {
    switch (type) {
        case ModalRaidsPanel::ShowType::NewDefenses:
            return "You were Attacked!";
        case ModalRaidsPanel::ShowType::All:
            return "Raid Report";
        default:
            return "Defense Report";
    }
}

// The empty space on either side of a list of one or two raids, in widths of a raid's card.
float Margin(size_t raids) { return raids == 1 ? 1.5F : raids == 2 ? 0.5F : 0; }

}  // namespace

void ModalRaidsPanel::Show(ShowType type) {
    Host().SetActive(true);
    FadeIn(true);
    AudioUtil::PlayClip2D(SoundShow, 1, SoundDelay);
    Title->SetText(TitleOf(type));

    ServerWar& war = *Quillvane::GameManager::War();
    RecordList<ServerWarRaidInfo> raids = war.DefenseList;
    if (type == ShowType::NewDefenses) std::erase_if(raids, [](const auto& raid) { return !raid->New; });
    std::ranges::stable_sort(raids, std::greater(), [](const auto& raid) { return raid->Time; });
    RaidsList->PaddingLeft = RaidsList->PaddingRight = RaidsList->ElementSizeActual() * Margin(raids.size());
    RaidsList->SetList(MakeListObjects(raids));
    RaidsList->Host().SetActive(!raids.empty());
    MessageLabel->Host().SetActive(raids.empty());
    war.MarkDefensesViewed();
}
