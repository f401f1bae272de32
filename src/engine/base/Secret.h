#pragma once
#include <string>
#include <string_view>

namespace tarnwick
{

/// Secrets prove an identity: 64 hexadecimal digits that nobody can guess. Never write one to the log.
namespace Secret
{

std::string New();
/// Returns another secret, always the same for the same purpose. It does not reveal the original one.
std::string Derived(const std::string& secret, std::string_view purpose);
/// Identifies a secret where the secret itself must not be stored. The same secret always has the same hash.
std::string Hash(std::string_view secret);
/// A secret can sign texts. Anyone with its public key can check the signature, but learns nothing else.
std::string PublicKey(const std::string& secret);
std::string Signature(const std::string& secret, std::string_view text);
bool IsSignedBy(const std::string& publicKey, std::string_view text, const std::string& signature);
/// Reads the secret from a file that only its owner can read. Creates both if the file does not exist or holds no valid
/// secret. Throws std::runtime_error if that fails.
std::string OfFile(const std::string& path);

} // namespace Secret

} // namespace tarnwick
