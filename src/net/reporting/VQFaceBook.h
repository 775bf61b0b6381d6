#pragma once
#include "engine/core/Component.h"
#include "engine/data/Json.h"

#include <string>

// Hands the social network the events that the game server lists in its replies.
class VQFaceBook : public engine::Component {
  public:
    static engine::Ref<VQFaceBook> Instance;

    std::string AppID{};  // if empty, no events are sent

    static void LogEvents(const engine::Json& names);
    static void LogEvents2(const engine::Json& events);  // {"ev": name, "ps": [{"n": key, "v": value}]}
    static void LogEvent(const std::string& name);

    void OnCreated() override;
    void OnPaused(bool paused) override;

  private:
    void Activate(const char* when) const;
};
