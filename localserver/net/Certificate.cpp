#include "net/Certificate.h"

#include "base/Files.h"

#include <openssl/evp.h>
#include <openssl/pem.h>
#include <openssl/x509v3.h>

#include <ctime>
#include <memory>
#include <stdexcept>

namespace {

// Valid from the year 2000 to 9999, so that a device with a wrong clock accepts the certificate, too.
constexpr std::time_t ValidFrom = 946'684'800, ValidTo = 253'402'300'799;

template <auto Free>
struct Freed {
    template <class Object>
    void operator()(Object* object) const {
        Free(object);
    }
};
using Key = std::unique_ptr<EVP_PKEY, Freed<EVP_PKEY_free>>;
using Paper = std::unique_ptr<X509, Freed<X509_free>>;
using Memory = std::unique_ptr<BIO, Freed<BIO_free_all>>;

void Check(bool holds) {
    if (!holds) throw std::runtime_error("no certificate could be made");
}

void AddExtension(X509* paper, int kind, const std::string& value) {
    const std::unique_ptr<X509_EXTENSION, Freed<X509_EXTENSION_free>> extension(
        X509V3_EXT_conf_nid(nullptr, nullptr, kind, value.c_str()));
    Check(extension && X509_add_ext(paper, extension.get(), -1));
}

std::string Text(const Memory& memory) {
    char* data = nullptr;
    const long size = BIO_get_mem_data(memory.get(), &data);
    return {data, std::size_t(size)};
}

void Make(const CertificateFiles& files, const std::string& address) {
    const Key key(EVP_EC_gen("P-256"));
    const Paper paper(X509_new());
    Check(key && paper);
    X509_set_version(paper.get(), 2);
    ASN1_INTEGER_set(X509_get_serialNumber(paper.get()), 1);
    Check(ASN1_TIME_set(X509_getm_notBefore(paper.get()), ValidFrom) &&
          ASN1_TIME_set(X509_getm_notAfter(paper.get()), ValidTo));
    X509_set_pubkey(paper.get(), key.get());
    X509_NAME* name = X509_get_subject_name(paper.get());
    const auto* title = reinterpret_cast<const unsigned char*>("Quillvane local content");
    X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_UTF8, title, -1, -1, 0);
    X509_set_issuer_name(paper.get(), name);
    AddExtension(paper.get(), NID_basic_constraints, "critical,CA:TRUE");
    AddExtension(paper.get(), NID_subject_alt_name, "DNS:localhost,IP:" + address);
    Check(X509_sign(paper.get(), key.get(), EVP_sha256()) > 0);

    const Memory paperText(BIO_new(BIO_s_mem()));
    const Memory keyText(BIO_new(BIO_s_mem()));
    Check(PEM_write_bio_X509(paperText.get(), paper.get()) == 1);
    Check(PEM_write_bio_PrivateKey(keyText.get(), key.get(), nullptr, nullptr, 0, nullptr, nullptr) == 1);
    WriteFile(files.Key, Text(keyText));
    WriteFile(files.Certificate, Text(paperText));
}

bool IsFor(const CertificateFiles& files, const std::string& address) {
    const auto read = [](const std::string& file, auto* from) {
        const std::string text = ReadFile(file).value_or("");
        const Memory memory(BIO_new_mem_buf(text.data(), int(text.size())));
        return from(memory.get(), nullptr, nullptr, nullptr);
    };
    const Paper paper(read(files.Certificate, PEM_read_bio_X509));
    const Key key(read(files.Key, PEM_read_bio_PrivateKey));
    return paper && key && X509_check_private_key(paper.get(), key.get()) == 1 &&
           X509_check_ip_asc(paper.get(), address.c_str(), 0) == 1 &&
           ASN1_TIME_cmp_time_t(X509_get0_notBefore(paper.get()), ValidFrom) == 0;
}

}  // namespace

Certificate::Certificate(const std::filesystem::path& folder, const std::string& address)
    : _own{folder / "certificate.pem", folder / "certificate.key"},
      _strange{folder / "strange.pem", folder / "strange.key"} {
    for (const CertificateFiles& files : {_own, _strange})
        if (!IsFor(files, address)) Make(files, address);
}
