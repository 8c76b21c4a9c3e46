#include "system/network/certificate.h"

#include <openssl/evp.h>
#include <openssl/pem.h>
#include <openssl/ssl.h>
#include <openssl/x509v3.h>

#include "system/network/client_stream.h"

namespace vorn {
namespace {

using Bio = std::unique_ptr<BIO, decltype(&BIO_free)>;

// What `write` puts into a buffer.
template <class Write>
std::string PemText(Write write) {
  const Bio out(BIO_new(BIO_s_mem()), &BIO_free);
  if (!out || write(out.get()) != 1) throw TlsError("The certificate can't be written");
  char* text = nullptr;
  const long size = BIO_get_mem_data(out.get(), &text);
  return std::string(text, static_cast<size_t>(size));
}

bool AddHostName(X509* certificate, const std::string& host) {
  const std::unique_ptr<X509_EXTENSION, decltype(&X509_EXTENSION_free)> names(
      X509V3_EXT_conf_nid(nullptr, nullptr, NID_subject_alt_name, ("DNS:" + host).c_str()),
      &X509_EXTENSION_free);
  return names && X509_add_ext(certificate, names.get(), -1);
}

}  // namespace

Certificate::Certificate(const std::string& host, std::chrono::seconds life)
    : key_(EVP_EC_gen("P-256"), &EVP_PKEY_free), certificate_(X509_new(), &X509_free) {
  const auto* const owner = reinterpret_cast<const unsigned char*>("Self-signed");
  X509* const x509 = certificate_.get();
  const bool made = key_ && x509 && X509_set_version(x509, X509_VERSION_3) &&
                    ASN1_INTEGER_set(X509_get_serialNumber(x509), 1) &&
                    ASN1_TIME_set(X509_getm_notBefore(x509), 0) &&
                    X509_gmtime_adj(X509_getm_notAfter(x509), life.count()) &&
                    X509_set_pubkey(x509, key_.get()) &&
                    X509_NAME_add_entry_by_txt(X509_get_subject_name(x509), "O", MBSTRING_ASC,
                                               owner, -1, -1, 0) &&
                    X509_set_issuer_name(x509, X509_get_subject_name(x509)) &&
                    AddHostName(x509, host) && X509_sign(x509, key_.get(), EVP_sha256());
  if (!made) throw TlsError("No certificate can be made for " + host);
}

Certificate Certificate::FromSecretPem(std::string_view pem) {
  const Bio in(BIO_new_mem_buf(pem.data(), static_cast<int>(pem.size())), &BIO_free);
  Certificate read;
  read.certificate_.reset(PEM_read_bio_X509(in.get(), nullptr, nullptr, nullptr), &X509_free);
  read.key_.reset(PEM_read_bio_PrivateKey(in.get(), nullptr, nullptr, nullptr), &EVP_PKEY_free);
  if (!read.certificate_ || !read.key_ ||
      !X509_check_private_key(read.certificate_.get(), read.key_.get())) {
    throw TlsError("That is no certificate with its key");
  }
  return read;
}

std::string Certificate::Pem() const {
  return PemText([&](BIO* out) { return PEM_write_bio_X509(out, certificate_.get()); });
}

std::string Certificate::SecretPem() const {
  return Pem() + PemText([&](BIO* out) {
           return PEM_write_bio_PrivateKey(out, key_.get(), nullptr, nullptr, 0, nullptr, nullptr);
         });
}

bool Certificate::Equip(SSL_CTX& context) const {
  return SSL_CTX_set_min_proto_version(&context, TLS1_2_VERSION) &&
         SSL_CTX_use_certificate(&context, certificate_.get()) &&
         SSL_CTX_use_PrivateKey(&context, key_.get());
}

std::shared_ptr<SSL> Certificate::Accept(int socket) const {
  const std::unique_ptr<SSL_CTX, decltype(&SSL_CTX_free)> context(SSL_CTX_new(TLS_server_method()),
                                                                  &SSL_CTX_free);
  if (!context || !Equip(*context)) throw TlsError("The certificate can't be used");
  const std::shared_ptr<SSL> ssl(SSL_new(context.get()), &SSL_free);
  return ssl && SSL_set_fd(ssl.get(), socket) && SSL_accept(ssl.get()) == 1 ? ssl : nullptr;
}

}  // namespace vorn
