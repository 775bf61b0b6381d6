#include "screens/flow/view/ShownGameView.h"

#include "cards/face/CardScreenGrabber.h"
#include "engine/authored/Registry.h"
#include "gui/screens/GUIRoot.h"
#include "gui/screens/GUIScreen.h"
#include "net/status/ScreenWatch.h"
#include "screens/flow/menu/PanelReady.h"

AUTHORED(ShownGameView, Component);

void ShownGameView::OnStarted() {
    if (GUIRoot::Instance)
        GUIRoot::Instance->OnScreenChanged.Add(this, [](GUIScreen* screen) { ScreenWatch::Tell(screen); });
}

void ShownGameView::ShowMainMenu() {
    if (PanelReady::Instance) PanelReady::Instance->Show();
}

void ShownGameView::QueueCardFaces(const RecordList<ServerCard>& cards) {
    if (CardScreenGrabber::Instance) CardScreenGrabber::Instance->EnqueueCards(cards);
}

void ShownGameView::SetTapTiming(float seconds, float distanceSquared) {
    if (!GUIRoot::Instance) return;
    GUIRoot::Instance->ClickCutoffTimer = seconds;
    GUIRoot::Instance->ClickCutoffDistance = distanceSquared;
}
