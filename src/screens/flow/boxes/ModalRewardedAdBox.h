#pragma once
#include "engine/core/Routine.h"
#include "gui/elements/GUIElement.h"
#include "gui/elements/IGUIModalScreen.h"

#include <cstdint>
#include <functional>

class GUIButton;

// Offers a video that opens a locked card of a battle's loot. Calls one of the two callbacks, once.
class ModalRewardedAdBox : public GUIElement, public IGUIModalScreen {
  public:
    using Callback = std::function<void()>;
    static engine::Ref<ModalRewardedAdBox> Instance;

    engine::Ref<GUIButton> ButtonShowAd{};

    void Show_UnlockRewardCard(int32_t gameID, Callback clickOKCallback, Callback clickCancelCallback);
    void ClickOK();
    void ClickCancel();

    void OnSubmit() override {}
    void OnBack() override { ClickCancel(); }
    void DoAwake() override;

  private:
    engine::Routine LetGo();
    void AdShowSucces();
    void AdShowFailed();
    void Close(Callback& answer);

    Callback _clickOKCallback{}, _clickCancelCallback{};
    int32_t _gameID = -1;
    engine::RoutineHandle _letGo{};
    bool _showingAd = false;  // from the request until the reward is granted or given up
};
