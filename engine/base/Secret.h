#pragma once
#include <string>
#include <string_view>

namespace tarnwick
{

/// What proves an identity: 64 hexadecimal digits that nobody can guess. Never in the log.
namespace Secret
{

std::string New();
/// Another one, always the same for that purpose, from which nobody learns this one.
std::string Derived(const std::string& secret, std::string_view purpose);
/// By which one is known where it must not be kept; the same for the same.
std::string Hash(std::string_view secret);
/// A secret can sign. Whoever has its public key can tell that it did, and learns nothing else.
std::string PublicKey(const std::string& secret);
std::string Signature(const std::string& secret, std::string_view text);
bool IsSignedBy(const std::string& publicKey, std::string_view text, const std::string& signature);
/// Reads the secret of a file that only its user can read, and makes both where there is none. Throws
/// std::runtime_error where that cannot be done.
std::string OfFile(const std::string& path);

} // namespace Secret

} // namespace tarnwick
