#pragma once
#include "engine/core/Component.h"
#include "net/boxes/NetBoxes.h"

class MessageBoxInput;

// Shows the messages and questions of requests in the boxes of the interface.
class RequestBoxes : public engine::Component, public NetBoxes {
  public:
    void OnCreated() override { NetBoxes::Use(this); }
    void OnDestroyed() override { NetBoxes::Use(nullptr); }

    std::function<void()> ShowLoading(const std::string& text) override;
    void RequestEnded() override;
    void ShowMessage(const Message& message) override;
    void Ask(const Question& question) override;
    void ShowConnectionError(const std::string& text) override;

  private:
    static void Ask(MessageBoxInput& box, const Question& question);
};
