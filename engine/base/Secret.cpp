/*
 * Draws secrets from libsodium's random bytes, derives others with its hash, and keeps one in a
 * file. All leave as lowercase hex digits, and libsodium is woken before each use.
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
    // A repeated sodium_init returns 1, so only a negative result is failure. The static keeps it:
    // after one failure every later call throws too.
    static const bool isAwake = sodium_init() >= 0;
    if (!isAwake)
        throw std::runtime_error("this machine has no chance for secrets");
}

std::string digitsOf(const SecretBytes& bytes)
{
    // 32 bytes give 64 digits; sodium_bin2hex adds a closing zero, which pop_back removes.
    std::string digits(2 * bytes.size() + 1, '\0');
    sodium_bin2hex(digits.data(), digits.size(), bytes.data(), bytes.size());
    digits.pop_back();
    return digits;
}
} // namespace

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
    // The secret is the key, the purpose the message. The digits go in as text: 64 bytes, the
    // longest key this hash takes.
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
        if (secret.size() == 64 && secret.find_first_not_of("0123456789abcdef") == std::string::npos)
        {
            std::filesystem::permissions(path, ownerOnly); // whoever copied it may have forgotten
            return secret;
        }
    }
    // Also reached when the file holds anything but 64 lowercase digits, even one line break more;
    // its content is then replaced.
    const std::string secret = New();
    Files::SavePrivateText(path, secret);
    return secret;
}

} // namespace tarnwick
