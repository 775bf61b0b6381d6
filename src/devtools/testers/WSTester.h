#pragma once
#include "engine/core/Component.h"

#include <string>

// Opens many WebSockets to a server and logs what each receives.
class WSTester : public engine::Component {
  public:
    int32_t TesterNumber = 0;
    std::string HostName = "{server}";  // see DevelopmentServer

    void OnEnabled() override;

  private:
    engine::Routine MakeAllConnections();
    engine::Routine MakeConnection();
};
