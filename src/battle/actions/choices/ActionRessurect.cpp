/*
 * Asks whether the player pays for a resurrection or, when the server tells that it has happened,
 * refreshes the currencies and completes. The question runs from ShowPrice through ClickOK to
 * Answer, which sends "1" or "0"; on this path the action does not complete itself.
 */
#include "battle/actions/choices/ActionRessurect.h"

#include "battle/actions/reading/ActionTable.h"
#include "battle/board/BattleBoxes.h"
#include "engine/core/Log.h"
#include "state/campaign/ServerCampaign.h"
#include "state/hub/GameManager.h"
#include "state/upward/CurrencyBar.h"

BATTLE_ACTION("res", ActionRessurect);

void ActionRessurect::DoReadJSON(const engine::Json& element) {
    _blockID = element["bid"].Int();
    // Without a cost the -1 stays, and the check in ClickOK then passes for a balance of 0 or
    // more.
    if (element.Has("cost")) _gemCost = element["cost"].Int();
    _doRessurect = element["doRessurect"].Int() == 1;
}

void ActionRessurect::OnPerform(bool) {
    engine::LogInfo("RESSURECT ACTION!!!");
    if (!_doRessurect) return _choice.Ask([this] { ShowPrice(); });
    CurrencyBar::Instance().RefreshCurrencies();
    ActionCompleted();
}

void ActionRessurect::ShowPrice() {
    BattleBoxes::Instance().Pay(
        {.Title = "Ressurect?",
         .Text = "A modest offering to the Gods will reverse this defeat, and ressurect "
                 "your heroes at 1/2 life!",
         .Gems = _gemCost},
        _choice.Heard([this](bool pays) {
            if (pays) return ClickOK();
            engine::LogInfo("RESSURECT CANCEL!!!");
            Answer("0");
        }));
}

void ActionRessurect::ClickOK() {
    engine::LogInfo("RESSURECT OK!!!");
    const ServerCampaign* campaign = Quillvane::GameManager::Campaign();
    // With a Gold2 of 30 and a cost of 50 nothing is sent, so the question stays open and is asked
    // anew when the pay box drops its handler.
    if (campaign && campaign->Gold2 < _gemCost)
        BattleBoxes::Instance().BuyGems(_gemCost);
    else
        Answer("1");
}

void ActionRessurect::Answer(const char* doRessurect) {
    _choice.Send({{"t", "res"}, {"blockid", std::to_string(_blockID)}, {"res", doRessurect}});
}

void ActionRessurect::OnEnded() { BattleBoxes::Instance().HidePay(); }
