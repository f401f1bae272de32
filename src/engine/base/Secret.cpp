/*
 * Creates, derives and hashes secrets with libsodium and signs texts with them, passing all bytes
 * in and out as hexadecimal digits. A secret is the seed of a key pair, so the public key can be
 * computed again at any time and need not be stored. The library must be started before its other
 * functions are used, which wakeSodium ensures.
 */
#include "engine/base/Secret.h"
#include "engine/base/Files.h"
#include <array>
#include <filesystem>
#include <sodium.h>
#include <stdexcept>

namespace tarnwick
{

namespace
{
using SecretBytes = std::array<unsigned char, 32>;

void wakeSodium()
{
    // Runs once, even if several threads arrive together. sodium_init returns 1 if the library is
    // already running, which is no failure. After a real failure, each later call throws again.
    static const bool isAwake = sodium_init() >= 0;
    if (!isAwake)
        throw std::runtime_error("the cryptography library cannot start, so no secret can be created or used");
}

template <size_t Size>
std::string digitsOf(const std::array<unsigned char, Size>& bytes)
{
    // sodium_bin2hex also writes a closing zero, which needs room here and is dropped afterwards.
    std::string digits(2 * bytes.size() + 1, '\0');
    sodium_bin2hex(digits.data(), digits.size(), bytes.data(), bytes.size());
    digits.pop_back();
    return digits;
}
// The array sets the length: a 32-byte key needs exactly 64 digits, a 64-byte signature 128. After
// a false result, `bytes` may be partly filled and must not be used.
template <size_t Size>
bool readDigits(const std::string& digits, std::array<unsigned char, Size>& bytes)
{
    size_t count = 0;
    return digits.size() == 2 * Size &&
           sodium_hex2bin(bytes.data(), Size, digits.data(), digits.size(), nullptr, &count, nullptr) == 0 &&
           count == Size;
}

struct SigningKey
{
    std::array<unsigned char, crypto_sign_PUBLICKEYBYTES> Public;
    std::array<unsigned char, crypto_sign_SECRETKEYBYTES> Private;

    explicit SigningKey(const std::string& secret)
    {
        wakeSodium();
        SecretBytes seed;
        if (!readDigits(secret, seed))
            throw std::invalid_argument("the secret is malformed");
        crypto_sign_seed_keypair(Public.data(), Private.data(), seed.data());
    }
};
} // namespace

std::string Secret::PublicKey(const std::string& secret) { return digitsOf(SigningKey(secret).Public); }

std::string Secret::Signature(const std::string& secret, std::string_view text)
{
    const SigningKey key(secret);
    std::array<unsigned char, crypto_sign_BYTES> signature;
    crypto_sign_detached(signature.data(), nullptr, reinterpret_cast<const unsigned char*>(text.data()), text.size(),
                         key.Private.data());
    return digitsOf(signature);
}

bool Secret::IsSignedBy(const std::string& publicKey, std::string_view text, const std::string& signature)
{
    wakeSodium();
    std::array<unsigned char, crypto_sign_PUBLICKEYBYTES> key;
    std::array<unsigned char, crypto_sign_BYTES> bytes;
    // Malformed digits count as not signed instead of throwing. The order matters, because the
    // arrays hold nothing useful until both have been read.
    return readDigits(publicKey, key) && readDigits(signature, bytes) &&
           crypto_sign_verify_detached(bytes.data(), reinterpret_cast<const unsigned char*>(text.data()), text.size(),
                                       key.data()) == 0;
}

std::string Secret::New()
{
    wakeSodium();
    SecretBytes bytes;
    randombytes_buf(bytes.data(), bytes.size());
    return digitsOf(bytes);
}

std::string Secret::Derived(const std::string& secret, std::string_view purpose)
{
    wakeSodium();
    SecretBytes bytes;
    // The key of this hash is the text of the secret, not its decoded bytes; 64 characters are the
    // most the library accepts. Changing either input changes the derived secret.
    crypto_generichash(bytes.data(), bytes.size(), reinterpret_cast<const unsigned char*>(purpose.data()),
                       purpose.size(), reinterpret_cast<const unsigned char*>(secret.data()), secret.size());
    return digitsOf(bytes);
}

std::string Secret::Hash(std::string_view secret)
{
    wakeSodium();
    SecretBytes bytes;
    crypto_generichash(bytes.data(), bytes.size(), reinterpret_cast<const unsigned char*>(secret.data()), secret.size(),
                       nullptr, 0);
    return digitsOf(bytes);
}

std::string Secret::OfFile(const std::string& path)
{
    constexpr auto ownerOnly = std::filesystem::perms::owner_read | std::filesystem::perms::owner_write;
    if (Files::FileExists(path))
    {
        std::string secret = Files::ReadText(path);
        // Accepts just what digitsOf writes for 32 bytes. Upper-case digits or one extra character
        // make the content invalid, and a new secret replaces it.
        if (secret.size() == 64 && secret.find_first_not_of("0123456789abcdef") == std::string::npos)
        {
            std::filesystem::permissions(path, ownerOnly); // a copy of the file may have lost them
            return secret;
        }
    }
    const std::string secret = New();
    // Saved before it is returned, so that no caller uses a secret the next run would not know if
    // saving throws.
    Files::SavePrivateText(path, secret);
    return secret;
}

} // namespace tarnwick
