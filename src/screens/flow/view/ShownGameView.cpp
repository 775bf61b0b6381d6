#include "screens/flow/view/ShownGameView.h"

#include "engine/authored/Registry.h"
#include "gui/counters/InfoBarCampaign.h"
#include "gui/screens/GUIRoot.h"
#include "gui/screens/GUIScreen.h"
#include "net/status/ScreenWatch.h"
#include "screens/flow/menu/PanelReady.h"

AUTHORED(ShownGameView, Component);

void ShownGameView::OnStarted() {
    if (GUIRoot::Instance)
        GUIRoot::Instance->OnScreenChanged.Add(this, [](GUIScreen* screen) { ScreenWatch::Tell(screen); });
}

void ShownGameView::SetCurrencies(const Currencies& amounts) {
    InfoBarCampaign* bar = InfoBarCampaign::Instance.Get();
    if (!bar) return;
    if (amounts.Gold) bar->SetGold(*amounts.Gold);
    if (amounts.Gems) bar->SetGems(*amounts.Gems);
    if (amounts.WarTokens) bar->SetWarCoins(*amounts.WarTokens);
}

void ShownGameView::AddCurrencies(const Currencies& amounts) {
    InfoBarCampaign* bar = InfoBarCampaign::Instance.Get();
    if (!bar) return;
    if (amounts.Gold) bar->ModifyGold(*amounts.Gold, true);
    if (amounts.Gems) bar->ModifyGems(*amounts.Gems, true);
    if (amounts.WarTokens) bar->ModifyWarCoins(*amounts.WarTokens, true);
}

void ShownGameView::RefreshCurrencies() {
    if (InfoBarCampaign::Instance) InfoBarCampaign::Instance->UpdateCounters();
}

void ShownGameView::ShowMainMenu() {
    if (PanelReady::Instance) PanelReady::Instance->Show();
}

void ShownGameView::SetTapTiming(float seconds, float distanceSquared) {
    if (!GUIRoot::Instance) return;
    GUIRoot::Instance->ClickCutoffTimer = seconds;
    GUIRoot::Instance->ClickCutoffDistance = distanceSquared;
}
