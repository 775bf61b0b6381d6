#pragma once
#include <memory>
#include <string>

class Certificate;
class Crowd;
class Site;

// Serves a site at a port: HTTP and WebSockets together, or HTTPS when a certificate is given.
class Listener {
  public:
    // Accepts connections when the constructor returns; throws when the port is taken. The
    // system chooses port 0.
    Listener(Site& site, Crowd& crowd, const std::string& address, int port,
             Certificate* certificate = nullptr);
    ~Listener();
    int PortNumber() const;

  private:
    class Port;
    std::unique_ptr<Port> _port;
};
