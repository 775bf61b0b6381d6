#pragma once
#include <atomic>
#include <filesystem>
#include <string>

struct CertificateFiles {
    std::string Certificate{};
    std::string Key{};
};

// The certificate of the content port, made at the first start and for a new address. Clients get its file in
// order to trust it.
class Certificate {
  public:
    Certificate(const std::filesystem::path& folder, const std::string& address);

    CertificateFiles Files() const { return _isTrusted ? _own : _strange; }
    // With false the port shows another certificate, for a test that clients refuse it.
    void SetTrusted(bool isTrusted) { _isTrusted = isTrusted; }

  private:
    CertificateFiles _own;
    CertificateFiles _strange;
    std::atomic<bool> _isTrusted = true;
};
