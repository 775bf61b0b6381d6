#pragma once
#include <memory>
#include <string>

class Site;

// Where the certificate of an HTTPS port lies. Files are read for each connection, so that they can be
// replaced.
struct CertificateFiles {
    std::string Certificate{};
    std::string Key{};
};

// Serves a site at a port: HTTP and WebSockets together, or HTTPS when a certificate is given.
class Listener {
  public:
    // Accepts connections when the constructor returns; throws when the port is taken.
    Listener(Site& site, const std::string& address, int port, CertificateFiles certificate = {});
    ~Listener();

  private:
    class Port;
    std::unique_ptr<Port> _port;
};
