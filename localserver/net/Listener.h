#pragma once
#include <memory>
#include <string>

class Certificate;
class Crowd;
class Site;

// Serves a site at a port: HTTP and WebSockets together, or HTTPS when a certificate is given.
class Listener {
  public:
    // Accepts connections as soon as the constructor returns; throws when the port is taken. For port 0 the
    // system chooses a free one.
    Listener(Site& site, Crowd& crowd, const std::string& address, int port,
             Certificate* certificate = nullptr);
    ~Listener();
    int PortNumber() const;

  private:
    class Port;
    std::unique_ptr<Port> _port;
};
