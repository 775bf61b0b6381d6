#pragma once
#include "engine/core/Component.h"

#include <string>

namespace engine {
struct HttpRequest;
}

// Tells a game server what the content bundles hold: boards and obstacles with their sizes and options,
// figures with their variants, and the names of music, pictures and effects. Name and password of a developer
// come from QUILLVANE_UPLOAD_USER and QUILLVANE_UPLOAD_PASSWORD.
class DataUploader : public engine::Component {
  public:
    enum class ServerType { Local, Remote };

    std::string Server{}, RemoteServer{};  // see DevelopmentServer
    bool GameBoards = false, Obstacles = false, Models = false, Music = false, CardImages = false,
         SpecialEffects = false;

    void SendToLocalServer() { SendToServer(ServerType::Local); }
    void SendToRemoteServer() { SendToServer(ServerType::Remote); }
    void SendToServer(ServerType type);
    std::string Document() const;

  private:
    static std::string ReasonAgainst(ServerType type, const engine::HttpRequest& request);
};
