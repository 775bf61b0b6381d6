#include "screens/battle/rewards/PanelNewHero.h"

#include "engine/authored/Registry.h"
#include "engine/core/Log.h"
#include "engine/core/Surely.h"
#include "engine/ui/Label.h"
#include "foundation/text/Util.h"
#include "gui/models/ModelDisplay.h"
#include "gui/models/ModelDisplayer.h"
#include "screens/battle/rewards/RewardParts.h"
#include "state/campaign/ServerCampaign.h"
#include "state/cards/ServerHero.h"
#include "state/hub/GameManager.h"
#include "state/upward/GameView.h"

AUTHORED(PanelNewHero, RewardScreen, AnchorPoint, TextHeroName, PopupTemplate, FirstEffect, RevealEffect,
         EffectSound, ModelScale, DelayIntroText, DelayEffect, DelayHero, DelayHide);

bool PanelNewHero::ShouldShow() {
    int32_t hero = -1;
    for (const engine::Json& reward : RewardJSON["rws"]["hero"].Elements())
        if (reward["t"].View() == "hero") hero = reward["v"].Int();
    const ServerCampaign* campaign = Quillvane::GameManager::Campaign();
    _newHero = campaign && hero > 0 ? campaign->GetServerHero(hero) : nullptr;
    if (hero > 0 && !_newHero) engine::LogError("New hero " + std::to_string(hero) + " has no record");
    return _newHero != nullptr;
}

void PanelNewHero::DoShow() {
    Host().SetActive(true);
    AnchorPoint->SetActive(false);
    if (ModelDisplayer::Instance) {
        ModelDisplay& display = ModelDisplayer::Instance->AddHeroModel(_newHero->Model, *AnchorPoint);
        display.Host().Transform().SetLocalScale(ModelScale);
        display.Show(false);
        _modelDisplay = display;
    }
    CallLater(DelayIntroText, &PanelNewHero::DoShowIntro);
    CallLater(DelayEffect, &PanelNewHero::DoShowEffect);
    CallLater(DelayHero, &PanelNewHero::DoShowHero);
    CallLater(DelayHide, &PanelNewHero::DoComplete);
    RewardParts::PlayMusicOnce(EffectSound);
    if (engine::Object* effect = ShowEffect(FirstEffect, 2, 1))
        effect->Transform().SetLocalAngles({0, 297, 0});
}

engine::Object* PanelNewHero::ShowEffect(const Part& effect, float forward, float up) const {
    if (!effect || !_modelDisplay) return nullptr;
    const engine::Transform& place = _modelDisplay->Host().Transform();
    return &engine::CopyAt(*effect, place.Position() + forward * place.Forward() + glm::vec3(0, up, 0));
}

void PanelNewHero::DoShowIntro() { RewardParts::PopUp(PopupTemplate, Host(), "New Hero\nUnlocked!", 160); }

void PanelNewHero::DoShowEffect() { ShowEffect(RevealEffect, -2, 0.7F); }

void PanelNewHero::DoShowHero() {
    AnchorPoint->SetActive(true);
    TextHeroName->SetText(Util::ToRichText(_newHero->Name, "15"));
    if (_modelDisplay) _modelDisplay->Show(true);
}

// If a help text waits for the player, the page ends when he has closed that.
void PanelNewHero::DoComplete() {
    GameView::Instance().ShowNextHelp(engine::Surely(*this, [this] { Complete(); }));
}
