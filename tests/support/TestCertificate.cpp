/*
 * Makes a fresh P-256 key and a certificate signed with it, both returned as PEM text. Make fills
 * in the fields, adds extensions through Add, signs, and lets Text collect what OpenSSL writes.
 */
#include "support/TestCertificate.h"

#include <openssl/evp.h>
#include <openssl/pem.h>
#include <openssl/x509v3.h>

#include <functional>
#include <memory>

namespace {

std::string Text(const std::function<void(BIO*)>& write) {
    const std::unique_ptr<BIO, decltype(&BIO_free)> memory(BIO_new(BIO_s_mem()), &BIO_free);
    write(memory.get());
    char* text = nullptr;
    const long size = BIO_get_mem_data(memory.get(), &text);
    // The pointer leads into the BIO's own memory, so the text is copied before the BIO is freed.
    return {text, static_cast<size_t>(size)};
}

void Add(X509* certificate, int kind, const std::string& value) {
    X509_EXTENSION* extension = X509V3_EXT_conf_nid(nullptr, nullptr, kind, value.c_str());
    // Adds a copy, so the extension is still freed here.
    X509_add_ext(certificate, extension, -1);
    X509_EXTENSION_free(extension);
}

}  // namespace

TestCertificate TestCertificate::Make(const std::string& address, long secondsLeft) {
    const std::unique_ptr<EVP_PKEY, decltype(&EVP_PKEY_free)> key(EVP_EC_gen("P-256"), &EVP_PKEY_free);
    const std::unique_ptr<X509, decltype(&X509_free)> certificate(X509_new(), &X509_free);
    X509* made = certificate.get();
    // Versions count from 0: 2 means X.509 v3, which extensions need.
    X509_set_version(made, 2);
    ASN1_INTEGER_set(X509_get_serialNumber(made), 1);
    X509_gmtime_adj(X509_getm_notBefore(made), -3600);
    // A negative secondsLeft gives a certificate that has already expired.
    X509_gmtime_adj(X509_getm_notAfter(made), secondsLeft);
    X509_set_pubkey(made, key.get());
    X509_NAME* name = X509_get_subject_name(made);
    const auto* common = reinterpret_cast<const unsigned char*>("Test server");
    X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, common, -1, -1, 0);
    X509_set_issuer_name(made, name);
    Add(made, NID_subject_alt_name, "IP:" + address);
    // Lets a client that is given this certificate as its CA accept it as the issuer.
    Add(made, NID_basic_constraints, "critical,CA:TRUE");
    // The signature covers the fields above, so it has to come after them.
    X509_sign(made, key.get(), EVP_sha256());
    return {
        .Certificate = Text([&](BIO* out) { PEM_write_bio_X509(out, made); }),
        .Key = Text([&](BIO* out) {
            PEM_write_bio_PrivateKey(out, key.get(), nullptr, nullptr, 0, nullptr, nullptr);
        }),
    };
}
