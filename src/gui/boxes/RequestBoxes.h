#pragma once
#include "engine/core/Component.h"
#include "net/boxes/NetBoxes.h"

// Shows on the boxes of the interface what requests have to tell and to ask.
class RequestBoxes : public engine::Component, public NetBoxes {
  public:
    void OnCreated() override { NetBoxes::Use(this); }
    void OnDestroyed() override { NetBoxes::Use(nullptr); }

    void ShowLoading(const std::string& text, bool autoHide) override;
    void HideLoading() override;
    void RequestEnded() override;
    void ShowMessage(const Message& message) override;
    void Ask(const Question& question) override;
    void ShowConnectionError(const std::string& text) override;
};
