#include "screens/battle/rewards/WarCounter.h"

#include "engine/animation/Animator.h"
#include "engine/authored/Registry.h"
#include "engine/data/Json.h"
#include "engine/data/Random.h"
#include "engine/ui/Label.h"
#include "foundation/sound/AudioUtil.h"
#include "foundation/text/Util.h"

AUTHORED(WarCounter, GUIElement, UsernameLabel, RankTitleLabel, RankLabel, RankDifLabel, ShowSound,
         ShowSoundDelay, ShowScore);

void WarCounter::Show(const engine::Json& player) {
    Host().SetActive(true);
    if (auto* animator = Host().Get<engine::Animator>())
        animator->SetFloat("FloatSpeed", engine::Random::Float(0.6F, 1));
    if (ShowSound) AudioUtil::PlayClip2D(ShowSound, 1, ShowSoundDelay);

    const int32_t rank = player["new"].Int(), change = player["scm"].Int();
    UsernameLabel->SetText(player["n"].TextOr(""));
    RankLabel->SetText(Util::ToGUI(rank));
    RankTitleLabel->SetText(player["old"].Int() == rank ? "Rank" : "New Rank");
    RankDifLabel->Host().SetActive(ShowScore);
    RankDifLabel->SetText("<sprite name=\"war\" color=#FFD636FF><#FFAE1CFF>" +
                          std::string(change >= 1 ? "+" : "") + Util::ToGUI(change));
}
